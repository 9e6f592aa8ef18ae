#include "engine/sound/synthesizer.h"

#include <fluidsynth.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <future>
#include <iterator>
#include <memory>
#include <mutex>
#include <span>
#include <tuple>

#include "engine/base/error.h"
#include "engine/base/free_memory.h"

namespace engine {
namespace {

constexpr const char* c_soundFontName = "TimGM6mb.sf2";
constexpr float c_scorePeak = 0.708f;
constexpr int c_bendRange = 24;  // semitones
constexpr std::size_t c_framesAtOnce = 4096;

using FluidSettings = std::unique_ptr<fluid_settings_t, decltype(&delete_fluid_settings)>;
using FluidSynth = std::unique_ptr<fluid_synth_t, decltype(&delete_fluid_synth)>;

// A synthesizer that was used gives other samples than a new one, so each score gets its own. Reading the font is what
// costs: it is read once for all scores that are played after each other, and lent to them.
class SoundFont {
public:
    SoundFont() {
        for (const char* folder : {"/usr/local/share/sounds/sf2", "/usr/share/sounds/sf2", "/usr/share/soundfonts"}) {
            const std::filesystem::path file = std::filesystem::path(folder) / c_soundFontName;
            std::error_code missing;
            if (!std::filesystem::exists(file, missing)) continue;
            if (fluid_synth_sfload(m_owner.get(), file.c_str(), 0) != FLUID_FAILED) return;
        }
        throw Error(std::string("this machine has no sound font \"") + c_soundFontName + "\"");
    }

    FluidSynth NewSynth() const {
        static std::mutex firstOneFillsTables;
        const std::lock_guard lock(firstOneFillsTables);
        FluidSynth synth(new_fluid_synth(m_settings.get()), delete_fluid_synth);
        if (!synth) throw Error("the synthesizer can't be made");
        return synth;
    }
    fluid_sfont_t* Font() const { return fluid_synth_get_sfont(m_owner.get(), 0); }

private:
    static FluidSettings NewSettings() {
        static std::mutex oneAtATime;
        const std::lock_guard lock(oneAtATime);
        for (int level = FLUID_ERR; level < LAST_LOG_LEVEL; ++level) fluid_set_log_function(level, nullptr, nullptr);
        // It would ask each sound system for its devices, while another thread may be closing them.
        const char* noDrivers[] = {nullptr};
        fluid_audio_driver_register(noDrivers);
        FluidSettings settings(new_fluid_settings(), delete_fluid_settings);
        fluid_settings_setnum(settings.get(), "synth.sample-rate", c_mixRate);
        fluid_settings_setint(settings.get(), "synth.polyphony", 128);
        fluid_settings_setint(settings.get(), "synth.chorus.active", 0);
        fluid_settings_setint(settings.get(), "synth.lock-memory", 0);
        fluid_settings_setint(settings.get(), "synth.threadsafe-api", 0);
        fluid_settings_setnum(settings.get(), "synth.reverb.room-size", 0.6);
        fluid_settings_setnum(settings.get(), "synth.reverb.damp", 0.4);
        fluid_settings_setnum(settings.get(), "synth.reverb.width", 0.8);
        return settings;
    }

    FluidSettings m_settings = NewSettings();
    FluidSynth m_owner = NewSynth();
};

// A font to itself, for as long as it lives. Each takes 9 MB: only one is kept when the last has come back.
class BorrowedFont {
public:
    BorrowedFont() {
        const std::lock_guard lock(Shelf().mutex);
        if (std::vector<std::unique_ptr<SoundFont>>& fonts = Shelf().fonts; fonts.empty()) {
            m_font = std::make_unique<SoundFont>();
        } else {
            m_font = std::move(fonts.back());
            fonts.pop_back();
        }
        ++Shelf().lent;
    }
    ~BorrowedFont() {
        const std::lock_guard lock(Shelf().mutex);
        Shelf().fonts.push_back(std::move(m_font));
        if (--Shelf().lent > 0 || Shelf().fonts.size() == 1) return;
        Shelf().fonts.resize(1);
        GiveBackFreeMemory();
    }
    const SoundFont& operator*() const { return *m_font; }

private:
    struct Fonts {
        std::mutex mutex;  // also while one is read or freed: they share their samples
        std::vector<std::unique_ptr<SoundFont>> fonts;
        int lent = 0;
    };
    static Fonts& Shelf() {
        static Fonts& shelf = *new Fonts;  // threads may still play while the process ends
        return shelf;
    }

    std::unique_ptr<SoundFont> m_font;
};

struct SynthEvent {
    enum Kind { Off, Bend, On };  // the order at one moment
    std::size_t frame;
    Kind kind;
    int channel;
    int key;
    int value;
};

std::size_t FramesIn(double seconds) {
    return static_cast<std::size_t>(std::llround(seconds * c_mixRate));
}

// Of the notes that begin between two frames, counted from the first of them.
std::vector<SynthEvent> EventsOf(const Score& score, std::size_t from, std::size_t to) {
    constexpr int c_unbent = 8192;
    constexpr int c_bendSteps = 64;
    std::vector<SynthEvent> events;
    for (int channel = 0; channel < static_cast<int>(score.parts.size()); ++channel) {
        for (const Score::Note& note : score.parts[channel].notes) {
            if (const std::size_t begin = FramesIn(score.SecondsOf(note.beat)); begin < from || begin >= to) continue;
            const auto at = [&](double share) {
                return FramesIn(score.SecondsOf(note.beat + share * note.length)) - from;
            };
            events.push_back({at(0), SynthEvent::Bend, channel, 0, c_unbent});
            events.push_back({at(0), SynthEvent::On, channel, note.key, note.velocity});
            events.push_back({std::max(at(1), at(0) + 1), SynthEvent::Off, channel, note.key, 0});
            for (int step = 1; note.bend != 0 && step < c_bendSteps; ++step) {
                const int bend = static_cast<int>(c_unbent * note.bend / c_bendRange * step / c_bendSteps);
                events.push_back({at(1.0 * step / c_bendSteps), SynthEvent::Bend, channel, 0, c_unbent + bend});
            }
        }
    }
    std::ranges::stable_sort(events, {}, [](const SynthEvent& event) { return std::tuple(event.frame, event.kind); });
    return events;
}

class Performance {
public:
    Performance(const Score& score, const SoundFont& font) : m_score(score), m_font(font), m_synth(font.NewSynth()) {
        const int fontId = fluid_synth_add_sfont(m_synth.get(), font.Font());
        fluid_synth_reverb_on(m_synth.get(), -1, score.reverb > 0);
        for (int channel = 0; channel < static_cast<int>(score.parts.size()); ++channel) {
            const Score::Part& part = score.parts[channel];
            fluid_synth_program_select(m_synth.get(), channel, fontId, part.instrument.bank, part.instrument.program);
            fluid_synth_pitch_wheel_sens(m_synth.get(), channel, c_bendRange);
            fluid_synth_cc(m_synth.get(), channel, 7, part.volume);
            fluid_synth_cc(m_synth.get(), channel, 10, 64 + part.pan * 63 / 100);
            fluid_synth_cc(m_synth.get(), channel, 91, score.reverb);
        }
    }
    ~Performance() { fluid_synth_remove_sfont(m_synth.get(), m_font.Font()); }

    // `roomFrom` gives the memory that begins with a frame, as far as it goes.
    template <class RoomFrom>
    void Play(const std::vector<SynthEvent>& events, std::size_t frames, const RoomFrom& roomFrom,
              const std::atomic<bool>* cancelled) {
        std::size_t done = 0;
        const auto renderTo = [&](std::size_t end) {
            while (done < std::min(end, frames)) {
                if (cancelled && *cancelled) throw Error("cancelled");
                const std::span<float> room = roomFrom(done);
                const std::size_t count = std::min({std::min(end, frames) - done, room.size() / 2, c_framesAtOnce});
                float* const to = room.data();
                fluid_synth_write_float(m_synth.get(), static_cast<int>(count), to, 0, 2, to, 1, 2);
                done += count;
            }
        };
        for (const SynthEvent& event : events) {
            renderTo(event.frame);
            Tell(event);
        }
        renderTo(frames);
    }

    std::vector<std::string> silentNotes;

private:
    void Tell(const SynthEvent& event) {
        fluid_synth_t* const synth = m_synth.get();
        if (event.kind == SynthEvent::Off) return void(fluid_synth_noteoff(synth, event.channel, event.key));
        if (event.kind == SynthEvent::Bend) return void(fluid_synth_pitch_bend(synth, event.channel, event.value));
        const int before = fluid_synth_get_active_voice_count(synth);
        fluid_synth_noteon(synth, event.channel, event.key, event.value);
        if (fluid_synth_get_active_voice_count(synth) == before && before < fluid_synth_get_polyphony(synth)) {
            silentNotes.push_back(m_score.parts[event.channel].name + " on key " + std::to_string(event.key));
        }
    }

    const Score& m_score;
    const SoundFont& m_font;
    FluidSynth m_synth;
};

// Left and right in turn. Its blocks go back to the system one by one, as the samples are made from them.
class Wave {
public:
    explicit Wave(std::size_t frames) : m_length(2 * frames) {
        for (std::size_t i = 0; i < m_length; i += c_block) m_blocks.emplace_back(std::min(c_block, m_length - i));
    }
    std::size_t Length() const { return m_length; }
    void Shorten(std::size_t length) { m_length = length; }
    float& operator[](std::size_t i) { return m_blocks[i / c_block][i % c_block]; }
    std::span<float> RoomFrom(std::size_t i) { return std::span(m_blocks[i / c_block]).subspan(i % c_block); }

    float Peak() {
        float peak = 0;
        for (std::size_t i = 0; i < m_length; ++i) peak = std::max(peak, std::abs((*this)[i]));
        return peak;
    }
    std::vector<std::int16_t> TakeSamples(float gain) {
        std::vector<std::int16_t> samples;
        samples.reserve(m_length);
        for (std::vector<float>& block : m_blocks) {
            for (const float value : std::span(block).first(std::min(block.size(), m_length - samples.size()))) {
                samples.push_back(ToSample(value * gain));
            }
            block = std::vector<float>();  // {} would keep its memory
        }
        return samples;
    }

private:
    static constexpr std::size_t c_block = 1 << 19;
    std::size_t m_length;
    std::vector<std::vector<float>> m_blocks;
};

struct Passage {
    std::vector<float> ringing;  // what sounds on where the next one begins
    std::vector<std::string> silentNotes;
};

// Until its last note has died away, or all is over.
Passage PlayPassage(const Score& score, std::size_t from, std::size_t to, Wave& wave,
                    const std::atomic<bool>* cancelled) {
    constexpr double c_longestRinging = 4;
    const BorrowedFont font;
    const std::vector<SynthEvent> events = EventsOf(score, from, to);
    const std::size_t left = wave.Length() / 2 - from, own = to - from;
    const std::size_t ringing = (events.empty() ? 0 : events.back().frame) + FramesIn(c_longestRinging);
    const std::size_t frames = own == left ? left : std::min(ringing, left);
    Passage passage{std::vector<float>(2 * (std::max(frames, own) - own)), {}};
    const auto roomFrom = [&](std::size_t frame) {
        if (frame >= own) return std::span(passage.ringing).subspan(2 * (frame - own));
        const std::span<float> room = wave.RoomFrom(2 * (from + frame));
        return room.first(std::min(room.size(), 2 * (own - frame)));
    };
    Performance performance(score, *font);
    performance.Play(events, frames, roomFrom, cancelled);
    passage.silentNotes = std::move(performance.silentNotes);
    return passage;
}

// A battle waits for its theme: the passages of a long score are played side by side. Gives back its silent notes.
std::vector<std::string> PlayInPassages(const Score& score, Wave& wave, const std::atomic<bool>* cancelled) {
    constexpr double c_shortestPassage = 12;
    const std::size_t frames = wave.Length() / 2;
    const std::size_t count = std::clamp<std::size_t>(frames / FramesIn(c_shortestPassage), 1, 4);
    const auto beginOf = [=](std::size_t passage) { return frames * passage / count; };
    const auto play = [&](std::size_t i) { return PlayPassage(score, beginOf(i), beginOf(i + 1), wave, cancelled); };
    std::vector<std::future<Passage>> later;
    for (std::size_t i = 1; i < count; ++i) later.push_back(std::async(std::launch::async, play, i));

    std::vector<Passage> passages{play(0)};
    for (std::future<Passage>& passage : later) passages.push_back(passage.get());
    std::vector<std::string> silentNotes;
    for (std::size_t i = 0; i < count; ++i) {
        const std::size_t next = 2 * beginOf(i + 1);
        for (std::size_t j = 0; j < passages[i].ringing.size(); ++j) wave[next + j] += passages[i].ringing[j];
        std::ranges::move(passages[i].silentNotes, std::back_inserter(silentNotes));
    }
    return silentNotes;
}

void AddTailOntoStart(Wave& wave, std::size_t frames) {
    for (std::size_t i = 2 * frames; i < wave.Length(); ++i) wave[i % (2 * frames)] += wave[i];
    wave.Shorten(2 * frames);
}

void FadeLastFrames(Wave& wave, std::size_t frames) {
    const std::size_t count = std::min(2 * frames, wave.Length());
    for (std::size_t i = 0; i < count; ++i) wave[wave.Length() - 1 - i] *= static_cast<float>(i / 2) / frames;
}

}  // namespace

RenderedScore RenderScore(const Score& score, const std::atomic<bool>* cancelled) {
    const std::size_t played = std::max<std::size_t>(FramesIn(score.SecondsOf(score.beats)), 1);
    const std::size_t tail = FramesIn(score.tail);
    Wave wave(played + tail);
    std::vector<std::string> silentNotes = PlayInPassages(score, wave, cancelled);
    if (score.loops) {
        FadeLastFrames(wave, tail / 8);
        AddTailOntoStart(wave, played);
    } else {
        FadeLastFrames(wave, std::max(tail, FramesIn(0.005)));
    }

    const float peak = std::max(wave.Peak(), 1e-4f);  // what is quieter than this is silence, and stays so
    return {{wave.TakeSamples(c_scorePeak / peak)}, std::move(silentNotes)};
}

}  // namespace engine
