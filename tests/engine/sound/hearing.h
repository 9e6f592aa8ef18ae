#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "engine/base/log.h"
#include "engine/base/reset.h"
#include "engine/content/content.h"
#include "engine/sound/audio_clock.h"
#include "engine/sound/audio_output.h"
#include "engine/sound/wav_file.h"
#include "engine/time/loop.h"

// A sound that begins in the mix. Clicks have levels that are powers of two, so a sum tells which began together.
struct Click {
    double time;
    int level;

    bool operator==(const Click& other) const { return level == other.level && std::abs(time - other.time) < 1e-3; }
    friend void PrintTo(const Click& click, std::ostream* out) { *out << click.level << " at " << click.time; }
};

// A content folder of the test's own, and the mix as a file.
class Hearing {
public:
    static constexpr int c_unit = 200;  // the sample of level 1

    Hearing() {
        engine::ResetProcess();
        std::filesystem::create_directories(folder);
        engine::SetLogSink([this](engine::LogLevel level, std::string_view line) {
            if (level != engine::LogLevel::Info) complaints.emplace_back(line);
        });
    }
    ~Hearing() {
        engine::ResetProcess();
        engine::SetLogSink(nullptr);
        std::filesystem::remove_all(folder);
    }

    std::filesystem::path Write(const std::string& file, const std::string& text) const {
        std::filesystem::create_directories((folder / file).parent_path());
        std::ofstream(folder / file) << text;
        return folder / file;
    }
    // Steady at that level for `sounds` seconds, then silent.
    std::filesystem::path WriteWav(const std::string& name, int level, double seconds, double sounds = 1e9) const {
        std::vector<std::int16_t> values(2 * std::lround(seconds * engine::c_mixRate));
        std::fill_n(values.begin(), 2 * std::lround(std::min(sounds, seconds) * engine::c_mixRate), level * c_unit);
        const std::filesystem::path file = Write(name + ".wav", "");
        engine::WavWriter(file).Write(values);
        return file;
    }
    std::filesystem::path WriteClick(const std::string& name, int level, double seconds) const {
        return WriteWav(name, level, seconds, 0.001);
    }

    void Listen() const { engine::AudioOutput::OpenFile(folder / "mix.out"); }
    void Pass(double seconds) const { PassUntil(engine::AudioClock::Now() + seconds); }
    void PassUntil(double time) const {
        for (double left; (left = time - engine::AudioClock::Now()) > 1e-9;)
            engine::Loop::RunFrame(std::min(left, frame));
    }

    // Ends the listening.
    engine::Samples Mix() const {
        engine::AudioOutput::Close();
        return engine::ReadWav(folder / "mix.out", 3600);
    }
    std::vector<Click> Clicks() const {
        const engine::Samples mix = Mix();
        std::vector<Click> clicks;
        for (std::size_t i = 0; i + 24 < mix.Frames(); ++i) {
            if (mix.values[2 * i] == 0) continue;
            clicks.push_back({static_cast<double>(i) / mix.rate, (mix.values[2 * (i + 24)] + c_unit / 2) / c_unit});
            i += 96;
        }
        return clicks;
    }
    static double LevelAt(const engine::Samples& mix, double time, int side = 0) {
        return mix.values.at(2 * std::lround(time * mix.rate) + side) / static_cast<double>(c_unit);
    }

    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("hearing_" + std::to_string(getpid()));
    double frame = 1.0 / 60;
    std::vector<std::string> complaints;
};

// The largest change from one sample to the next, among the frames from `first` to `last`. The wave goes round.
inline int LargestStep(const engine::Samples& samples, long first, long last) {
    const long count = static_cast<long>(samples.values.size());
    int largest = 0;
    for (long i = 2 * first + count; i < 2 * last + count; ++i) {
        largest = std::max(largest, std::abs(samples.values[(i + 2) % count] - samples.values[i % count]));
    }
    return largest;
}

// Where a loop begins again, the wave jumps no more than around it and the level has no hole.
inline testing::AssertionResult IsSeamless(const engine::Samples& loop) {
    constexpr double c_beating = 0.03;  // notes a tone apart rise and fall together faster than this
    const int step = LargestStep(loop, -1, 0);
    const int around = std::max(LargestStep(loop, -480, -1), LargestStep(loop, 0, 480));
    const double hole = loop.Loudness(loop.Seconds() - c_beating) - loop.Loudness(0, c_beating);
    if (step <= around && hole < 3) return testing::AssertionSuccess();
    return testing::AssertionFailure() << "a step of " << step << " among " << around << ", a hole of " << hole
                                       << " dB";
}
