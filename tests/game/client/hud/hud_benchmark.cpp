/*
 * Plays the same battle twice, once without the HUD and once with it, and reports the typical
 * frame time of each and their ratio as counters. Each measurement builds its own battle, plays
 * past the intro, puts the units in place and lets them act before it times any frame.
 */
#include <algorithm>
#include <vector>

#include "game/match/flow/match_configuration.h"
#include "game/player/catalogue/deck_data.h"
#include "tests/game/client/hud/played_battle.h"

#include <benchmark/benchmark.h>
#include <chrono>
// What the HUD adds to a frame of a battle, without the drawing: the same fight with it and without, and their ratio.

namespace {

double MicrosecondsAFrame(int units, bool withHUD) {
    PlayedBattle battle;
    if (!withHUD) battle.application.emplace().ShowArena();
    battle.Begin(DeckData("generalBrugnarr", {"uFootman"}), [](MatchConfiguration& config) {
        config.m_botInitData.botDeck = DeckData("generalBrugnarr", {"uFootman"});
    });
    battle.RunPastIntro();
    // Neighbours i and i + 1 face each other across the middle, five columns to a row: unit 13
    // stands at 6 + 6 % 5 * 2 = 8 and 2 + 1 = 3, unit 12 at 8 and -3.
    for (int i = 0; i < units; ++i)
        battle.Spawn("uFootman", i % 2 == 0, 6 + i / 2 % 5 * 2, (2 + i / 10) * (i % 2 == 0 ? -1 : 1));
    battle.RunFor(2);

    std::vector<double> frames;
    for (int i = 0; i < 120; ++i) {
        const auto begin = std::chrono::steady_clock::now();
        battle.RunFrame();
        frames.push_back(std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - begin).count());
    }
    // The median, here entry 60 of 120, isn't moved by a few slow frames as a mean would be.
    std::ranges::sort(frames);
    return frames[frames.size() / 2];
}

void FrameWithHUD(benchmark::State& state) {
    for (auto _ : state) {
        const double without = MicrosecondsAFrame(static_cast<int>(state.range(0)), false);
        const double with = MicrosecondsAFrame(static_cast<int>(state.range(0)), true);
        state.counters["without_us"] = without;
        state.counters["with_us"] = with;
        state.counters["ratio"] = with / without;
    }
}
BENCHMARK(FrameWithHUD)->Arg(10)->Arg(60)->Iterations(1);

}  // namespace
