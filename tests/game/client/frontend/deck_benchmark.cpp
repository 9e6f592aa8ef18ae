// A resting frame of the deck page against one that refreshes every card, and what a drop costs by the number of cards.

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "engine/base/work_done.h"
#include "game/frontend/deck/card.h"
#include "game/frontend/deck/deck_screen.h"
#include "game/player/model/player_manager.h"
#include "game/ui/screens/screen_manager.h"
#include "tests/game/client/application/real_client.h"

namespace {

// The page is fetched and dereferenced only after the two seconds, by which time it has to be
// loaded.
DeckScreen& OpenDeckPage(RealClient& client) {
    client.EnterFrontEnd();
    ScreenManager::Instance()->Show<DeckScreen>();
    client.Wait(2);
    return *ScreenManager::Instance()->GetLoadedScreenByType<DeckScreen>();
}

// The counters are divided by the number of iterations, so the caller passes the work of the whole
// loop and not of one round.
void CountWork(benchmark::State& state, const engine::WorkDone& done) {
    state.counters["layouts"] =
        benchmark::Counter(static_cast<double>(done.layouts), benchmark::Counter::kAvgIterations);
    state.counters["meshes"] = benchmark::Counter(static_cast<double>(done.meshes), benchmark::Counter::kAvgIterations);
}

void DeckFrame(benchmark::State& state, bool refreshesCards) {
    RealClient client;
    // Collected once ahead of the loop, so the search is not part of the measured frame. This
    // works because the loop never changes which cards the page holds.
    const auto cards = OpenDeckPage(client).sceneObject().GetComponentsBelow<FrontEndCard>();
    // Taken after the page has opened, which keeps the layouts and meshes of opening it out of the
    // averages.
    const engine::WorkDone before = engine::WorkDone::SoFar();
    for (auto _ : state) {
        if (refreshesCards) std::ranges::for_each(cards, &FrontEndCard::RefreshUI);
        engine::Loop::RunFrame(RealClient::c_frame);
    }
    state.counters["cards"] = static_cast<double>(cards.size());
    CountWork(state, engine::WorkDone::Since(before));
}
BENCHMARK_CAPTURE(DeckFrame, resting, false)->Iterations(200)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(DeckFrame, refreshing, true)->Iterations(200)->Unit(benchmark::kMicrosecond);

// The server's catalogue gets so many cards, all of which a new player owns: its first ones, and copies of troops.
void ServeCards(server::Levers& levers, std::int64_t count) {
    using services::Json;
    // Fifteen ids, and the count includes them: 20 adds five copies, 200 adds 185, and 15 or fewer
    // adds none.
    const std::vector<std::string> inDecks = {"generalBrugnarr", "generalLordArgentor",
                                              "uFootman",        "uLancer",
                                              "uArcher",         "uDrake",
                                              "hCrusher",        "sFrost",
                                              "sWave",           "uSquad",
                                              "uGunner",         "uMortar",
                                              "uMedic",          "hRammer",
                                              "sBarrage"};
    levers.ChangeData("new_player", [](Json& player) { player["without"] = Json::Array(); });
    levers.ChangeData("definitions", [&](Json& definitions) {
        Json served = Json::Array();
        for (Json unit : definitions.Items()) {
            // Other units stay in the catalogue and are only marked, so they do not add to the
            // cards that can be collected.
            if (std::ranges::find(inDecks, unit["unitId"].AsString()) == inDecks.end())
                unit["collectableState"] = "UNCOLLECTABLE";
            served.Add(unit);
        }
        for (std::int64_t copy = std::ssize(inDecks); copy < count; ++copy) {
            // Copies take the first three definitions in turn: uCopy15 comes from the first,
            // uCopy16 from the second, uCopy18 from the first again. The running number keeps the
            // ids distinct.
            Json unit = definitions.At(static_cast<std::size_t>(copy % 3));
            unit["unitId"] = "uCopy" + std::to_string(copy);
            served.Add(unit);
        }
        // Replaced only at the end, because both loops above still read the old list.
        definitions = served;
    });
}

// The frame in which the finger lets go of the collection's first card over the deck, with the server's answer in the
// next.
void Drop(benchmark::State& state) {
    RealClient client;
    client.Start();
    // Served before the front end is entered, so that the page is built from the enlarged
    // catalogue.
    ServeCards(client.Levers(), state.range(0));
    DeckScreen& page = OpenDeckPage(client);
    page.OnInventoryScrolled();
    client.Wait(1);
    const PlayerData& player = PlayerManager::Player();
    const auto touch = [&](engine::TouchPhase phase, engine::Vec2 position, double seconds) {
        engine::InputSource::Finger({.phase = phase, .position = position});
        client.Wait(seconds);
    };
    engine::WorkDone done;
    for (auto _ : state) {
        // Looked up afresh in each round, since the drop before has changed the collection.
        const auto cards = RealClient::Find("Collection/Cards")->GetComponentsBelow<FrontEndCard>();
        const FrontEndCard& card = **std::ranges::find_if_not(cards, &FrontEndCard::IsGeneral);
        // Kept as a string of its own, because after the drop this card may show another unit.
        const std::string unitId = card.UnitId();
        const engine::Vec2 target = RealClient::MiddleOf(*RealClient::Find("Socket2"));
        // The finger rests on the card for 0.7 s and then moves to the socket. Both steps lie
        // outside the measured time and work.
        touch(engine::TouchPhase::Began, RealClient::MiddleOf(card.sceneObject()), 0.7);
        touch(engine::TouchPhase::Moved, target, 0.2);

        const engine::WorkDone before = engine::WorkDone::SoFar();
        const auto start = std::chrono::steady_clock::now();
        // Two frames are measured, one for the release and one for the server's answer. The clock
        // is read before the work is added up, so that the bookkeeping is not timed.
        touch(engine::TouchPhase::Ended, target, 2 * RealClient::c_frame);
        state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        done.layouts += engine::WorkDone::Since(before).layouts;
        done.meshes += engine::WorkDone::Since(before).meshes;

        client.Wait(0.5);
        // A drop that missed would be cheap and make the figures look good, so the run is reported
        // as failed instead. The wait above gives the change time to arrive.
        if (!player.IsCardEquipped(unitId)) state.SkipWithError("the card is not in the deck");
    }
    state.counters["cards"] = static_cast<double>(page.sceneObject().GetComponentsBelow<FrontEndCard>().size());
    CountWork(state, done);
}
// Manual time makes the benchmark use the times set in the loop instead of the whole round with
// its waits.
BENCHMARK(Drop)->Arg(20)->Arg(200)->Iterations(20)->UseManualTime()->Unit(benchmark::kMicrosecond);

// The worst that a drop can do: every card of the collection moves up by one place, and so shows another unit.
void EveryCardMoves(benchmark::State& state) {
    RealClient client;
    client.Start();
    ServeCards(client.Levers(), state.range(0));
    OpenDeckPage(client);
    auto& list = *RealClient::Find("DeckScreen/Collection")->GetComponent<FrontEndCardList>();
    std::vector<std::string> unitIds = PlayerManager::Player().GetOwnedUnits(nullptr, CardSortMode::Tier);
    // The first filling and its settling happen before the work is counted, so the loop sees only
    // changes to a list that is already shown.
    list.SetUnits(unitIds);
    client.Wait(0.5);
    const engine::WorkDone before = engine::WorkDone::SoFar();
    for (auto _ : state) {
        // Turns a, b, c into b, c, a: the first unit goes to the end, and every place gets a
        // different unit while the number of cards stays the same.
        std::ranges::rotate(unitIds, unitIds.begin() + 1);
        list.SetUnits(unitIds);
        engine::Loop::RunFrame(RealClient::c_frame);
    }
    state.counters["cards"] = static_cast<double>(unitIds.size());
    CountWork(state, engine::WorkDone::Since(before));
}
BENCHMARK(EveryCardMoves)->Arg(20)->Arg(200)->Iterations(40)->Unit(benchmark::kMicrosecond);

}  // namespace
