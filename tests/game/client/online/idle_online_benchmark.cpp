// What a frame costs with every provider signed in and idle, beside one of a client without a session.

#include <benchmark/benchmark.h>

#include <cstdlib>

#include "engine/canvas/canvas.h"
#include "engine/canvas/event_system.h"
#include "engine/objects/scene.h"
#include "tests/game/client/online/test_client.h"

namespace {

thread_local std::int64_t s_allocations = 0;

// Without the interface, whose pointer and canvases have a benchmark of their own.
void MeasureFrames(benchmark::State& state) {
    if (engine::EventSystem* const events = engine::EventSystem::Current()) events->SetEnabled(false);
    while (engine::Canvas* const canvas = engine::Scenes::FindFirst<engine::Canvas>())
        canvas->sceneObject().SetActive(false);
    engine::Loop::RunFrame(1);
    const std::int64_t before = s_allocations;
    for (auto _ : state) engine::Loop::RunFrame(1e-6);
    const auto allocations = static_cast<double>(s_allocations - before);
    state.counters["allocations"] = allocations;
}

void EmptyFrame(benchmark::State& state) {
    MeasureFrames(state);
}
BENCHMARK(EmptyFrame);

void FrameWithoutASession(benchmark::State& state) {
    StartOfflineClientProcess();
    UIStage::Open(QM::Language::en_GB, 1920, 1080);
    UIStage::Settle();
    MeasureFrames(state);
    engine::ResetProcess();
}
BENCHMARK(FrameWithoutASession);

void FrameSignedInAndIdle(benchmark::State& state) {
    TestClient client;
    client.SignIn();
    client.RunFor(5);
    MeasureFrames(state);
}
BENCHMARK(FrameSignedInAndIdle);

}  // namespace

[[gnu::noinline]] void* operator new(std::size_t size) {
    ++s_allocations;
    return std::malloc(size);
}
[[gnu::noinline]] void operator delete(void* memory) noexcept {
    std::free(memory);
}
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept {
    std::free(memory);
}
