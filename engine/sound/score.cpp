#include "engine/sound/score.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cmath>
#include <map>
#include <span>

#include "engine/base/error.h"
#include "engine/sound/samples.h"

namespace engine {
namespace {

using ScoreWords = std::vector<std::string>;

constexpr double c_beatRounding = 1e-6;
constexpr int c_deepestNesting = 8;        // of patterns, and of scores that extend: deeper only in a circle
constexpr int c_mostScoreSteps = 100'000;  // repeats of repeats must not take the memory
constexpr std::size_t c_mostParts = 16;
constexpr std::size_t c_longestScoreWord = 200;

[[noreturn]] void RaiseAbout(std::string_view word, std::string_view what) {
    throw Error("\"" + std::string(word) + "\" " + std::string(what));
}

// A statement ends at ";" and at a line that isn't indented.
std::vector<ScoreWords> StatementsOf(std::string_view text) {
    std::vector<ScoreWords> statements(1);
    for (std::size_t at = 0; at < text.size();) {
        const auto letter = static_cast<unsigned char>(text[at]);
        if (text.substr(at, 2) == "//") {
            at = text.find('\n', at);
        } else if (letter == ';' || std::isspace(letter)) {
            ++at;
            const bool newLine = letter == '\n' && at < text.size() && text[at] != ' ' && text[at] != '\t';
            if (letter == ';' || newLine) statements.emplace_back();
        } else {
            const std::size_t end = text.find_first_of("; \t\r\n\v\f", at);
            const std::string_view word = text.substr(at, end - at);
            if (word.size() > c_longestScoreWord) RaiseAbout(word.substr(0, 20), "begins a word that is too long");
            statements.back().emplace_back(word);
            at = end;
        }
    }
    std::erase_if(statements, [](const ScoreWords& words) { return words.empty(); });
    return statements;
}

// Takes "1.5", "+2" or "1/3" off the front.
double TakeScoreNumber(std::string_view& text, std::string_view word) {
    const auto take = [&] {
        if (text.starts_with('+')) text.remove_prefix(1);
        double number = 0;
        const auto read = std::from_chars(text.data(), text.data() + text.size(), number, std::chars_format::fixed);
        if (read.ec != std::errc()) RaiseAbout(word, "lacks a number");
        text.remove_prefix(read.ptr - text.data());
        return number;
    };
    double number = take();
    if (text.starts_with('/')) {
        text.remove_prefix(1);
        number /= take();
    }
    return number;
}

double WithinRange(double number, double lowest, double highest, std::string_view word) {
    if (!(number >= lowest && number <= highest)) RaiseAbout(word, "is out of range");
    return number;
}

// The number after the word at `index`.
double NumberAfter(const ScoreWords& words, std::size_t index, double lowest, double highest) {
    if (index + 1 >= words.size()) RaiseAbout(words[index], "lacks a number");
    const std::string both = words[index] + " " + words[index + 1];
    std::string_view text = words[index + 1];
    const double number = TakeScoreNumber(text, both);
    if (!text.empty()) RaiseAbout(both, "is no number");
    return WithinRange(number, lowest, highest, both);
}

// Takes "f#" or "bb" off the front, and answers the semitones above c.
std::optional<int> TakePitchName(std::string_view& text) {
    constexpr int c_semitones[] = {9, 11, 0, 2, 4, 5, 7};
    if (text.empty() || text[0] < 'a' || text[0] > 'g') return std::nullopt;
    const int accidental = text.size() < 2 ? 0 : text[1] == '#' ? 1 : text[1] == 'b' ? -1 : 0;
    const int semitones = c_semitones[text[0] - 'a'] + accidental;
    text.remove_prefix(accidental ? 2 : 1);
    return semitones;
}

class ScoreReader {
public:
    explicit ScoreReader(const Score::FindText& findText) : m_findText(findText) {}

    void Read(std::string_view text, int depth) {
        for (const ScoreWords& words : StatementsOf(text)) {
            CountStep();
            if (words[0] == "extends" && words.size() == 2) {
                const std::string* const base = m_findText ? m_findText(words[1]) : nullptr;
                if (!base || depth == c_deepestNesting) RaiseAbout(words[1], base ? "extends itself" : "is no score");
                Read(*base, depth + 1);
            } else if (words.size() > 1 && words[1] == "=") {
                m_patterns[words[0]].assign(words.begin() + 2, words.end());
            } else if (std::isupper(static_cast<unsigned char>(words[0][0]))) {
                ReadPart(words);
            } else {
                ReadSetting(words);
            }
        }
    }

    Score Finish() {
        if (m_written.size() > c_mostParts) throw Error("a score has 16 parts at most");
        m_score.tail = m_tail.value_or(m_score.loops ? 3 : m_score.tail);
        if (m_score.loops) m_score.beats = static_cast<double>(m_chords.size()) * m_score.beatsInBar;
        for (Written& written : m_written) {
            m_part = &written;
            Play(written.words, {.semitones = written.transpose}, 0);
            m_score.beats = std::max(m_score.beats, written.beats);
        }
        if (m_score.loops && !IsMultiple(m_score.beats, m_score.beatsInBar)) throw Error("the loop ends in mid-bar");
        if (m_score.Length() > c_longestClip) throw Error("the score is longer than 5 minutes");
        for (Written& written : m_written) {
            if (m_score.loops) RepeatToTheEnd(written);
            if (written.overChords) FollowChords(written.part);
            m_score.parts.push_back(std::move(written.part));
        }
        return std::move(m_score);
    }

private:
    struct Written {
        Score::Part part;
        ScoreWords words;
        int transpose = 0;
        double hold = 1;  // the share of its length that a note sounds
        bool overChords = false;
        double beats = 0;
    };
    // A pattern begins with the length and velocity of its caller, and doesn't change them.
    struct Manner {
        double length = 1;
        int velocity = 100;
        int semitones = 0;
        int steps = 0;  // along the key's scale
    };

    static bool IsMultiple(double beats, double of) { return std::abs(std::remainder(beats, of)) < c_beatRounding; }

    void ReadSetting(const ScoreWords& words) {
        const std::string& name = words[0];
        if (name == "tempo") {
            m_score.tempo = NumberAfter(words, 0, 1, 2000);
        } else if (name == "bar") {
            m_score.beatsInBar = static_cast<int>(NumberAfter(words, 0, 1, 64));
        } else if (name == "tail") {
            m_tail = NumberAfter(words, 0, 0, 10);
        } else if (name == "reverb") {
            m_score.reverb = static_cast<int>(NumberAfter(words, 0, 0, 127));
        } else if (name == "key") {
            ReadKey(words);
        } else if (name == "chords") {
            m_chords.assign(words.begin() + 1, words.end());
            std::erase(m_chords, "|");
        } else if (name == "loop") {
            m_score.loops = true;
        } else if (name == "preload") {
            m_score.preload = true;
        } else {
            RaiseAbout(name, "is no setting");
        }
    }

    void ReadKey(const ScoreWords& words) {
        std::string_view name = words.size() == 3 ? std::string_view(words[1]) : "";
        const std::optional<int> tonic = TakePitchName(name);
        if (!tonic || (words[2] != "major" && words[2] != "minor")) throw Error("expected a key such as \"d minor\"");
        m_tonic = *tonic;
        m_majorTonic = (*tonic + (words[2] == "minor" ? 15 : 12)) % 12;
    }

    // "Horn as lead volume 90: notes". It takes the place of an earlier part that was given the same name.
    void ReadPart(const ScoreWords& words) {
        const auto colon = std::ranges::find_if(words, [](const std::string& word) { return word.ends_with(':'); });
        if (colon == words.end()) RaiseAbout(words[0], "is followed by neither \":\" nor \"=\"");
        ScoreWords head(words.begin(), colon + 1);
        head.back().pop_back();
        const std::optional<Instrument> instrument = InstrumentByName(head[0]);
        if (!instrument) RaiseAbout(head[0], "is no instrument");

        Written written;
        written.part.name = head[0];
        written.part.instrument = *instrument;
        written.words.assign(colon + 1, words.end());
        for (std::size_t i = 1; i < head.size(); i += 2) {
            if (head[i] == "as" && i + 1 < head.size()) {
                written.part.name = head[i + 1];
                std::erase_if(m_written, [&](const Written& other) { return other.part.name == head[i + 1]; });
            } else if (head[i] == "volume") {
                written.part.volume = static_cast<int>(NumberAfter(head, i, 0, 127));
            } else if (head[i] == "pan") {
                written.part.pan = static_cast<int>(NumberAfter(head, i, -100, 100));
            } else if (head[i] == "transpose") {
                written.transpose = static_cast<int>(NumberAfter(head, i, -127, 127));
            } else if (head[i] == "over" && i + 1 < head.size() && head[i + 1] == "chords") {
                written.overChords = true;
            } else if (head[i] == "hold") {
                written.hold = NumberAfter(head, i, 0.01, 16);
            } else {
                RaiseAbout(head[i], "is nothing that a part has");
            }
        }
        m_written.push_back(std::move(written));
    }

    void CountStep() {
        if (++m_steps > c_mostScoreSteps) throw Error("the score has too many notes");
    }

    void Play(const ScoreWords& words, Manner manner, int depth) {
        for (const std::string& word : words) {
            CountStep();
            if (word != "|") {
                PlayWord(word, manner, depth);
            } else if (!IsMultiple(m_part->beats, m_score.beatsInBar)) {
                const int bar = static_cast<int>(m_part->beats / m_score.beatsInBar) + 1;
                RaiseAbout(m_part->part.name, "has a bar of the wrong length near bar " + std::to_string(bar));
            }
        }
    }

    // A name, then marks: ":" length, "@" velocity, "~" bend, "*" times, "+" and "-" semitones, "^" steps.
    void PlayWord(std::string_view word, Manner& manner, int depth) {
        const std::string_view name = word.substr(0, word.find_first_of(":@~*+-^"));
        Manner own = manner;
        double bend = 0;
        int times = 1;
        for (std::string_view marks = word.substr(name.size()); !marks.empty();) {
            const char mark = marks[0];
            marks.remove_prefix(1);
            const double number = TakeScoreNumber(marks, word);
            const auto whole = [&](int lowest, int highest) {
                return static_cast<int>(WithinRange(number, lowest, highest, word));
            };
            switch (mark) {
                case ':':
                    own.length = WithinRange(number, 1e-3, 1e3, word);
                    break;
                case '@':
                    own.velocity = whole(1, 127);
                    break;
                case '~':
                    bend = WithinRange(number, -24, 24, word);
                    break;
                case '*':
                    times = whole(1, c_mostScoreSteps);
                    break;
                case '+':
                    own.semitones += whole(0, 127);
                    break;
                case '-':
                    own.semitones -= whole(0, 127);
                    break;
                case '^':
                    own.steps += whole(-70, 70);
                    break;
                default:
                    RaiseAbout(word, "has an unknown mark");
            }
        }
        manner.length = own.length;
        manner.velocity = own.velocity;

        const auto pattern = m_patterns.find(name);
        for (int i = 0; i < times; ++i) {
            CountStep();
            if (pattern == m_patterns.end()) {
                PlayChord(name, own, bend);
            } else {
                if (depth == c_deepestNesting) RaiseAbout(name, "contains itself");
                Play(pattern->second, own, depth + 1);
            }
        }
    }

    void PlayChord(std::string_view names, const Manner& manner, double bend) {
        for (std::size_t at = 0; names != "r" && at <= names.size();) {
            const std::size_t end = std::min(names.find(',', at), names.size());
            const int key = KeyOf(names.substr(at, end - at), manner);
            CountStep();
            m_part->part.notes.push_back({m_part->beats, manner.length * m_part->hold, key, manner.velocity, bend});
            at = end + 1;
        }
        m_part->beats += manner.length;
    }

    int KeyOf(std::string_view name, const Manner& manner) const {
        if (const std::optional<int> drum = DrumKeyByName(name)) return *drum;
        std::string_view octave = name;
        const std::optional<int> pitch = TakePitchName(octave);
        if (!pitch || octave.size() != 1 || octave[0] < '0' || octave[0] > '9') {
            RaiseAbout(name, "is no note, drum or pattern");
        }
        const int key = AlongScale(*pitch + 12 * (octave[0] - '0' + 1), manner.steps);
        return static_cast<int>(WithinRange(key + manner.semitones, 0, 127, name));
    }

    int AlongScale(int key, int steps) const {
        for (int left = std::abs(steps); left > 0; left -= IsInScale(key)) key += steps < 0 ? -1 : 1;
        return key;
    }

    // From the key's first note to that one, the shorter way.
    int StepsTo(std::string_view root) const {
        std::string_view rest = root;
        const std::optional<int> pitch = TakePitchName(rest);
        for (int steps = -3; pitch && rest.empty() && steps <= 3; ++steps) {
            if ((AlongScale(m_tonic, steps) - *pitch) % 12 == 0) return steps;
        }
        RaiseAbout(root, "is no note of the key");
    }

    // The part is written for the key's first chord; each bar is moved to its own.
    void FollowChords(Score::Part& part) const {
        if (m_chords.empty()) RaiseAbout(part.name, "has no chords to follow");
        for (Score::Note& note : part.notes) {
            const auto bar = static_cast<std::size_t>((note.beat + c_beatRounding) / m_score.beatsInBar);
            note.key = std::clamp(AlongScale(note.key, StepsTo(m_chords[bar % m_chords.size()])), 0, 127);
        }
    }

    bool IsInScale(int key) const { return "x.x.xx.x.x.x"[((key - m_majorTonic) % 12 + 12) % 12] == 'x'; }

    void RepeatToTheEnd(Written& written) {
        if (written.beats == 0 || !IsMultiple(m_score.beats, written.beats)) {
            RaiseAbout(written.part.name, "doesn't fit into the loop a whole number of times");
        }
        const std::vector<Score::Note> once = written.part.notes;
        for (long round = 1; round < std::lround(m_score.beats / written.beats); ++round) {
            for (Score::Note note : once) {
                CountStep();
                note.beat += round * written.beats;
                written.part.notes.push_back(note);
            }
        }
    }

    const Score::FindText& m_findText;
    Score m_score;
    std::optional<double> m_tail;
    ScoreWords m_chords;  // a root for each bar
    int m_tonic = 0;
    int m_majorTonic = 0;  // of the major key that has the same notes
    std::map<std::string, ScoreWords, std::less<>> m_patterns;
    std::vector<Written> m_written;
    Written* m_part = nullptr;
    int m_steps = 0;
};

}  // namespace

Score Score::Parse(std::string_view text, const FindText& findText) {
    ScoreReader reader(findText);
    reader.Read(text, 0);
    return reader.Finish();
}

}  // namespace engine
