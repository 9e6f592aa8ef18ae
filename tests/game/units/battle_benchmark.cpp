#include <benchmark/benchmark.h>

#include <atomic>
#include <cstdlib>
#include <new>

#include "game/units/movement/base.h"
#include "game/units/movement/lockstep_collider.h"
#include "game/units/targeting/unit_targeting_component.h"
#include "tests/game/units/melee.h"

// What a simulated frame costs with real units in close combat, which part of them takes how much of it, and whether
// it leaves the heap alone.

static std::atomic<std::int64_t> s_allocations;

// Not inlined: the compiler would warn of a free() without its malloc().
[[gnu::noinline]] void* operator new(std::size_t size) {
    ++s_allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept {
    std::free(memory);
}
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept {
    std::free(memory);
}

namespace {

template <class Measure>
void InMelee(benchmark::State& state, const Measure& measure) {
    {
        Melee melee(static_cast<int>(state.range(0)));
        measure(melee);
    }
    engine::ResetProcess();
}

void Frame(benchmark::State& state) {
    InMelee(state, [&](Melee& melee) {
        for (auto _ : state) melee.Step();
    });
}

// Of frames in which nothing is spawned.
void HeapAllocations(benchmark::State& state) {
    InMelee(state, [&](Melee& melee) {
        std::int64_t frames = 0, allocations = 0;
        for (auto _ : state) {
            const int spawned = melee.SpawnedSoFar();
            const std::int64_t before = s_allocations;
            melee.Step();
            if (melee.SpawnedSoFar() != spawned) continue;
            ++frames;
            allocations += s_allocations - before;
        }
        state.counters["allocations/frame"] = static_cast<double>(allocations) / static_cast<double>(frames);
    });
}

// One part of every unit's frame. In no time, so that the battle stands still.
template <class Step>
void OfEachUnit(benchmark::State& state, const Step& step) {
    InMelee(state, [&](Melee& melee) {
        for (auto _ : state) {
            for (UnitBase* unit : melee.units) step(*unit);
        }
    });
}
void Decisions(benchmark::State& state) {
    OfEachUnit(state, [](UnitBase& unit) { unit.GetComponent<engine::BehaviourTree>()->Tick(); });
}
void Movement(benchmark::State& state) {
    OfEachUnit(state, [](UnitBase& unit) { unit.MoveComponent()->LockstepSimulate(Fixed()); });
}
void Attacks(benchmark::State& state) {
    OfEachUnit(state, [](UnitBase& unit) { unit.AttackComponent()->LockstepSimulate(Fixed()); });
}
void ChoiceOfTarget(benchmark::State& state) {
    OfEachUnit(state, [](UnitBase& unit) { unit.Targeter()->FindTarget(false); });
}
void Collisions(benchmark::State& state) {
    InMelee(state, [&](Melee& melee) {
        const std::vector<LockstepEntity*> bodies(melee.units.begin(), melee.units.end());
        std::int32_t unitHash = 0, edgeHash = 0;
        for (auto _ : state) LockstepCollider::ResolveCollisions(bodies, unitHash, edgeHash);
    });
}

void Sizes(benchmark::internal::Benchmark* benchmark) {
    benchmark->Arg(20)->Arg(60)->Arg(200)->Unit(benchmark::kMicrosecond);
}
BENCHMARK(Frame)->Apply(Sizes);
BENCHMARK(HeapAllocations)->Apply(Sizes);
BENCHMARK(Decisions)->Apply(Sizes);
BENCHMARK(Movement)->Apply(Sizes);
BENCHMARK(Attacks)->Apply(Sizes);
BENCHMARK(ChoiceOfTarget)->Apply(Sizes);
BENCHMARK(Collisions)->Apply(Sizes);

}  // namespace
