#include <benchmark/benchmark.h>

#include <atomic>
#include <cstdlib>
#include <new>

#include "game/units/bullet_manager.h"
#include "game/units/lockstep_collider.h"
#include "game/units/move_component_base.h"
#include "game/units/unit_targeting_component.h"
#include "tests/game/units/test_battle.h"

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

// Two lines of units that have met and go on fighting for ever.
class Melee : public TestBattle {
public:
    explicit Melee(int count) {
        engine::SceneObject::New("bullets").AddComponent<BulletManager>();
        constexpr const char* c_kinds[] = {"footman", "gunner", "lancer", "footman", "dragon", "archer"};
        constexpr int c_row = 16;
        for (int i = 0; i < count; ++i) {
            const bool isNear = i % 2 == 0;
            const int place = i / 2;
            const int z = 3 + place / c_row * 2;
            UnitBase& unit = Place(c_kinds[place % std::size(c_kinds)], isNear ? near : far, place % c_row * 2 - c_row,
                                   isNear ? -z : z);
            LockstepAttackable::Of(unit)->SetInitialHealth(Fixed::CreateFromInt(500000), true);
            units.push_back(&unit);
        }
        RunFrames(200);
    }
    void Step() { Entities().Simulate(++m_frame, Manager().TimeStep()); }

    int SpawnedSoFar() const {
        int newest = 0;
        for (const LockstepEntity* entity : Entities().GetEntities()) {
            newest = std::max(newest, entity->EntityId() % c_idsOfAPlayer);
        }
        return newest;
    }

    std::vector<UnitBase*> units;

private:
    static constexpr int c_idsOfAPlayer = 100000;
    int m_frame = 1000;
};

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
