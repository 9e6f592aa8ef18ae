/*
 * Breaks a marked text into lines that fit a width, and finds the pen position of each character
 * and the base line of each line. The advances are measured once, then the ends of the lines are
 * sought, a second time with whole phrases if there are several lines. Only then are lines added
 * from the top down, each starting from the height reached so far. The rules for line breaks are
 * process state: they count for texts laid out after they are set.
 */
#include "engine/text/text_layout.h"

#include <algorithm>
#include <utility>

#include "engine/base/process_state.h"
#include "engine/base/work_done.h"
#include "engine/text/utf8.h"

namespace engine {
namespace {

struct LineBreakRules {
    // No line ends with one of these, unless there is no other place to break.
    std::u32string leading;
    // No line begins with one of these, under the same condition.
    std::u32string following = U".,";
};

// The zero-width and the ideographic space count, too. A no-break space does not, so no line ends
// at it.
bool IsBlank(char32_t character) {
    return character == ' ' || character == '\t' || character == '\n' || character == '\r' || character == 0x200B ||
           character == 0x3000;
}

// Scripts written without blanks: a line may end after any character. Korean has blanks between its words.
bool IsWrittenWithoutBlanks(char32_t character) {
    constexpr std::pair<char32_t, char32_t> ranges[] = {{0x2E80, 0x2FDF},   {0x3001, 0x30FF}, {0x31F0, 0x4DBF},
                                                        {0x4E00, 0x9FFF},   {0xF900, 0xFAFF}, {0xFF01, 0xFF9F},
                                                        {0x20000, 0x3FFFF}, {0x3105, 0x312F}};
    return std::ranges::any_of(ranges,
                               [=](auto range) { return character >= range.first && character <= range.second; });
}

// Where words have no blanks between them, a line reads best that ends with a clause or with a particle.
bool EndsPhrase(char32_t before, char32_t after) {
    // After a blank, or between characters of other scripts, the place is as good as the end of a
    // phrase.
    if (IsBlank(before) || !(IsWrittenWithoutBlanks(before) || IsWrittenWithoutBlanks(after))) return true;
    constexpr std::u32string_view marks = U"、。！？：", particles = U"はがをにでとのもへやてたばる";
    const bool isHiragana = after >= 0x3041 && after <= 0x309F;
    // A particle counts only when no hiragana follows, as it could be part of a longer word:
    // "私は|東京" may break there, "私はこの" may not.
    return marks.find(before) != marks.npos || (!isHiragana && particles.find(before) != particles.npos);
}

class TextWrapper {
public:
    TextWrapper(const MarkedText& text, const TextFormat& format)
        : m_text(text), m_characters(text.characters), m_format(format) {
        for (int i = 0; i < Count(); ++i) m_advances.push_back(Advance(i));
    }

    TextLayout LayOut() {
        // One more than there are characters, for the pen behind the last. An empty text has this
        // one pen and no lines.
        m_layout.pens.resize(m_characters.size() + 1);
        std::vector<int> ends = EndsOfLines();
        if (ends.size() > 1) {
            m_keepsPhrases = true;
            std::vector<int> endsOfPhrases = EndsOfLines();
            // Phrases are kept only if that costs no additional line.
            if (endsOfPhrases.size() <= ends.size()) ends = std::move(endsOfPhrases);
        }
        int begin = 0;
        for (const int end : ends) AddLine(std::exchange(begin, end), end);
        // A line that is only begun has its height, too.
        if (Count() > 0 && m_characters.back().character == '\n') AddLine(Count(), Count());
        return std::move(m_layout);
    }

private:
    int Count() const { return static_cast<int>(m_characters.size()); }
    char32_t At(int i) const { return m_characters[i].character; }

    float Advance(int i) const {
        const TextCharacter& character = m_characters[i];
        if (character.character == '\n' || character.character == '\r') return 0;
        float advance = 0;
        if (character.picture >= 0) {
            advance = TextPictureHeight * m_text.pictures[character.picture].aspect;
        } else {
            advance =
                m_format.font->GlyphOf(character.character == '\t' ? ' ' : character.character, character.bold).advance;
            // Belongs to the left character of the pair, so that the pens need no correction
            // later.
            if (i + 1 < Count()) advance += m_format.font->Kerning(character.character, At(i + 1));
        }
        // What has no advance of its own gets no spacing either.
        if (advance == 0) return 0;
        // Character spacing is in hundredths of the font size. At size 20, an advance of 0.5 with
        // scale 2, spacing 0.1 and character spacing 5 gives (1 + 0.1 + 0.05) * 20 = 23.
        return (advance * character.scale + character.spacing + m_format.characterSpacing / 100) * m_format.size;
    }

    std::vector<int> EndsOfLines() {
        std::vector<int> ends;
        // Each end lies behind its begin, so this comes to an end even if the width is 0.
        for (int begin = 0; begin < Count(); begin = ends.back()) ends.push_back(EndOfLine(begin));
        return ends;
    }

    int EndOfLine(int begin) {
        // Room that was measured for this very text must be enough for it.
        const float room = m_format.width + 0.001f * m_format.size;
        float width = 0;
        for (int i = begin; i < Count(); ++i) {
            if (At(i) == '\n') return i + 1;
            width += m_advances[i];
            // Blanks may stick out of the line. Its first character is taken however wide it is.
            if (width > room && i > begin && !IsBlank(At(i))) return BreakBefore(begin, i);
        }
        return Count();
    }

    // The last place up to `limit` where a line may end. Within a word only if it alone is too long for the line.
    int BreakBefore(int begin, int limit) {
        // Skipped in the first search. If no phrase ends on this line, the plain search between
        // words follows.
        for (int i = limit; m_keepsPhrases && i > begin; --i) {
            if (IsPermitted(i) && IsBetweenWords(i) && EndsPhrase(At(i - 1), At(i))) return i;
        }
        for (int i = limit; i > begin; --i) {
            if (IsPermitted(i) && IsBetweenWords(i)) return i;
        }
        m_layout.splitsWords = true;
        for (int i = limit; i > begin; --i) {
            if (IsPermitted(i)) return i;
        }
        // The rules forbid every place, so they give way.
        return limit;
    }

    bool IsPermitted(int i) const {
        const auto& rules = ProcessState<LineBreakRules>();
        // Reads the character before, so `i` must be at least 1.
        return rules.leading.find(At(i - 1)) == rules.leading.npos &&
               rules.following.find(At(i)) == rules.following.npos;
    }

    bool IsBetweenWords(int i) const {
        const char32_t before = At(i - 1), after = At(i);
        if (IsBlank(after)) return false;  // blanks stay on the line that they end
        if (IsBlank(before) || m_characters[i - 1].picture >= 0) return true;
        // "well-known" may be parted after its hyphen; "-5" and "10-20" stay whole, and so does a
        // word with a hyphen in front.
        if (before == '-') return i > 1 && !IsBlank(At(i - 2)) && !(after >= '0' && after <= '9');
        return IsWrittenWithoutBlanks(before) || IsWrittenWithoutBlanks(after);
    }

    void AddLine(int begin, int end) {
        TextLine line{begin, end, 0, 0};
        float pen = 0;
        float scale = 0;  // of its largest character
        for (int i = begin; i < end; ++i) {
            m_layout.pens[i] = pen;
            pen += m_advances[i];
            if (IsBlank(At(i))) continue;
            // Set only by visible characters, so blanks at the end move the pen but do not widen
            // the line.
            line.width = pen;
            scale = std::max(scale, m_characters[i].scale);
        }
        // A line that follows writes this entry again, as its own first pen.
        m_layout.pens[end] = pen;
        // An empty line is as high as one of plain text.
        if (scale == 0) scale = 1;

        const bool isFirst = m_layout.lines.empty();
        const bool beginsParagraph = !isFirst && At(begin - 1) == '\n';
        const float between = m_format.lineSpacing + (beginsParagraph ? m_format.paragraphSpacing : 0);
        // Both spacings are in hundredths of the font size: 10 and 20 at size 30 move a new
        // paragraph down by 9.
        const float top = m_layout.size.y + (isFirst ? 0 : between / 100 * m_format.size);
        // The largest character decides, so that it does not reach into the line above.
        line.baseline = top + m_format.font->Ascender() * scale * m_format.size;
        m_layout.size = {std::max(m_layout.size.x, line.width),
                         top + m_format.font->LineHeight() * scale * m_format.size};
        m_layout.lines.push_back(line);
    }

    // The text and the format are only referred to and must outlive the wrapper.
    const MarkedText& m_text;
    const std::vector<TextCharacter>& m_characters;
    const TextFormat& m_format;
    std::vector<float> m_advances;
    bool m_keepsPhrases = false;
    TextLayout m_layout;
};

}  // namespace

// Replaces both sets, so the full stop and the comma must be among the new characters if they are
// still to count.
void SetLineBreakRules(std::string_view leadingCharacters, std::string_view followingCharacters) {
    ProcessState<LineBreakRules>() = {CharactersOf(leadingCharacters), CharactersOf(followingCharacters)};
}

TextLayout LayOutText(const MarkedText& text, const TextFormat& format) {
    ++WorkDone::SoFar().layouts;
    return TextWrapper(text, format).LayOut();
}

}  // namespace engine
