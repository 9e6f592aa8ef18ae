#include <benchmark/benchmark.h>

#include <chrono>
#include <filesystem>

#include "engine/base/log.h"
#include "engine/sound/audio_output.h"
#include "engine/sound/voice_mixer.h"
#include "engine/time/loop.h"
#include "game/appflow/offline/offline_match.h"
#include "game/audio/reactions/awaited_audio.h"
#include "game/client/game_types.h"
#include "game/client/offline_sound.h"

namespace {

template <class Work>
double SecondsOf(Work work) {
    const auto begin = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
}

// Against the time that they play. The argument: how many of them have another pitch, as in a fast replay.
void MixThirtyTwoVoices(benchmark::State& state) {
    constexpr int c_frames = 512;
    const auto samples =
        std::make_shared<engine::Samples>(engine::Samples{std::vector<std::int16_t>(4 * engine::c_mixRate, 100)});
    std::vector<engine::VoiceOrder> orders;
    for (int i = 0; i < 32; ++i) {
        orders.push_back({.voice = i + 1u, .samples = samples, .loop = true, .pitch = i < state.range(0) ? 1.06 : 1});
    }
    engine::VoiceMixer mixer;
    mixer.Submit(orders);
    std::vector<float> wave(2 * c_frames);
    for (auto _ : state) mixer.Mix(wave);
    state.counters["for a second of sound"] = {
        static_cast<double>(c_frames) / engine::c_mixRate,
        benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert};
}
BENCHMARK(MixThirtyTwoVoices)->Arg(0)->Arg(32);

// With a file as the output, a frame waits for the clips that were asked for in the one before.
void LoadAMatchsSound(benchmark::State& state) {
    RegisterGameTypes();
    engine::SetLogSink([](engine::LogLevel, std::string_view) {});
    double seconds = 0;
    for (auto _ : state) {
        engine::Content::Open();
        OfflineMatch match({7, {*OfflineMatch::LoadDeck("A"), *OfflineMatch::LoadDeck("B")}});
        engine::AudioOutput::OpenFile("/dev/null");
        seconds += SecondsOf([] { LoadOfflineMatchSound([] { engine::Loop::RunFrame(1.0 / 60); }); });
    }
    state.counters["of the limit"] = {seconds / c_longestAudioWait, benchmark::Counter::kAvgIterations};
}
BENCHMARK(LoadAMatchsSound)->Unit(benchmark::kMillisecond)->Iterations(3);

}  // namespace
