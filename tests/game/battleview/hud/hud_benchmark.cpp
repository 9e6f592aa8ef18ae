// What the HUD and the effects add to a frame of a battle: the same fight in the same arena without both, with the
// effects, and with both. Once only its work before the drawing, once with the drawing at the graphics level Low.
#include <benchmark/benchmark.h>

#include <ctime>

#include "engine/window/window.h"
#include "game/match/flow/match_configuration.h"
#include "game/platform/performance/performance_manager.h"
#include "game/player/catalogue/deck_data.h"
#include "game/sim/host/battle_presentation.h"
#include "tests/game/battleview/hud/played_battle.h"

namespace {

enum class Shown { Neither, Effects, Both };

// The mean of the processor's time: hits come in bursts, which a median would hide.
double MicrosecondsAFrame(int units, Shown shown, bool drawn) {
    PlayedBattle battle;
    if (shown != Shown::Both) battle.application.emplace().ShowArena();
    battle.Begin(DeckData("generalBrugnarr", {"uFootman"}), [](MatchConfiguration& config) {
        config.m_botInitData.botDeck = DeckData("generalBrugnarr", {"uFootman"});
    });
    battle.RunPastIntro();
    for (int i = 0; i < units; ++i)
        battle.Spawn("uFootman", i % 2 == 0, 6 + i / 2 % 5 * 2, (2 + i / 10) * (i % 2 == 0 ? -1 : 1));
    battle.RunFor(1);  // until all are revealed, which is an effect too
    if (shown == Shown::Neither) BattleLooks::Set(nullptr);
    battle.RunFor(2);
    if (drawn) {
        engine::Window::Open({.offscreen = true});
        PerformanceManager::StartForDrawing(PerformanceConfigType::Low);
        battle.RunFor(1);  // shaders and pictures are made
    }

    const int frames = drawn ? 30 : 120;
    const std::clock_t begin = std::clock();
    for (int i = 0; i < frames; ++i) battle.RunFrame();
    const double seconds = static_cast<double>(std::clock() - begin) / CLOCKS_PER_SEC;
    if (drawn) engine::Window::Close();
    return seconds * 1e6 / frames;
}

void FrameWithHUDAndEffects(benchmark::State& state) {
    const int units = static_cast<int>(state.range(0));
    const bool drawn = state.range(1) != 0;
    for (auto _ : state) {
        const double neither = MicrosecondsAFrame(units, Shown::Neither, drawn);
        const double effects = MicrosecondsAFrame(units, Shown::Effects, drawn);
        const double both = MicrosecondsAFrame(units, Shown::Both, drawn);
        state.counters["neither_us"] = neither;
        state.counters["effects_us"] = effects;
        state.counters["both_us"] = both;
        state.counters["ratio"] = both / neither;
    }
}
BENCHMARK(FrameWithHUDAndEffects)->ArgNames({"units", "drawn"})->ArgsProduct({{10, 60}, {0, 1}})->Iterations(1);

}  // namespace
