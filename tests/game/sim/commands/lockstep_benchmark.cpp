#include <benchmark/benchmark.h>

#include <cmath>

#include "engine/base/log.h"
#include "tests/game/sim/test_match.h"

// What a simulated frame and a hash capture cost as a match grows. The arena grows with it, so that the cost for each
// entity should stay the same.
namespace {

int HalfArenaFor(int entities) {
    return 2 * static_cast<int>(std::ceil(std::sqrt(entities) * 2));
}

void SimulatedFrame(benchmark::State& state) {
    const int count = static_cast<int>(state.range(0));
    TestMatch match(HalfArenaFor(count));
    match.Start();
    match.SpawnWanderers(count);
    int frame = 0;
    for (auto _ : state) match.Entities().Simulate(++frame, match.Manager().TimeStep());
    state.SetComplexityN(count);
    state.counters["ns/entity"] = benchmark::Counter(
        static_cast<double>(count), benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}

void HashCapture(benchmark::State& state) {
    const int count = static_cast<int>(state.range(0));
    TestMatch match(HalfArenaFor(count));
    match.Start();
    match.SpawnWanderers(count);
    match.RunFrames(1);
    LockStepEntityHashBufferFast buffer;
    for (auto _ : state) buffer.Capture(match.Entities(), 1);
    state.SetComplexityN(count);
}

BENCHMARK(SimulatedFrame)->Arg(50)->Arg(500)->Arg(5000)->Complexity(benchmark::oN)->Unit(benchmark::kMicrosecond);
BENCHMARK(HashCapture)->Arg(50)->Arg(500)->Arg(5000)->Complexity(benchmark::oN)->Unit(benchmark::kMicrosecond);

}  // namespace
