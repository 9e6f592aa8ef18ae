#include <benchmark/benchmark.h>

#include <chrono>

#include "engine/base/log.h"
#include "engine/time/loop.h"
#include "game/appflow/offline/offline_match.h"
#include "game/client/game_types.h"

// What a frame of a whole match costs, and who takes how much of it. battle_benchmark divides the simulation further.

namespace {

using engine::FrameStep;
using Time = std::chrono::steady_clock;

double Microseconds(Time::duration duration) {
    return std::chrono::duration<double, std::micro>(duration).count();
}

void WholeMatch(benchmark::State& state) {
    double frames = 0, matchSeconds = 0, playing = 0, simulation = 0, updates = 0, animation = 0, loading = 0;
    RegisterGameTypes();
    engine::SetLogSink([](engine::LogLevel, std::string_view) {});
    for (auto _ : state) {
        engine::Content::Open();
        OfflineMatch match({7, {*OfflineMatch::LoadDeck("A"), *OfflineMatch::LoadDeck("B")}});
        const Time::time_point start = Time::now();
        while (LockstepManager::Instance()->CurrentFrame() <= 0) match.RunFrame(OfflineMatch::c_frameSeconds);
        loading += Microseconds(Time::now() - start);

        Time::time_point last;
        const auto endsAt = [&](FrameStep step, double& part) {
            engine::Loop::Join(step, [&] {
                const Time::time_point now = Time::now();
                part += Microseconds(now - last);
                last = now;
            });
        };
        double before = 0, routines = 0;
        endsAt(FrameStep::UiEvents, before);
        endsAt(FrameStep::Update, updates);
        endsAt(FrameStep::Routines, routines);
        endsAt(FrameStep::Animation, animation);
        for (bool goesOn = true; goesOn;) {
            const Time::time_point begin = last = Time::now();
            goesOn = match.RunFrame(OfflineMatch::c_frameSeconds);
            playing += Microseconds(Time::now() - begin);
            simulation += LockstepManager::Instance()->LastFrameSimulationTime() * 1e6;
        }
        frames += match.GetResult().frames;
        matchSeconds += match.GetResult().frames / static_cast<double>(LockstepManager::c_fps);
    }
    const double total = loading + playing;
    state.counters["us/frame"] = playing / frames;
    state.counters["loading %"] = 100 * loading / total;
    state.counters["simulation %"] = 100 * simulation / total;
    state.counters["opponents %"] = 100 * (updates - simulation) / total;  // and the other updates
    state.counters["animation %"] = 100 * animation / total;
    state.counters["times real time"] = matchSeconds * 1e6 / playing;
    state.counters["with loading"] = matchSeconds * 1e6 / total;
}
BENCHMARK(WholeMatch)->Unit(benchmark::kMillisecond);

}  // namespace
