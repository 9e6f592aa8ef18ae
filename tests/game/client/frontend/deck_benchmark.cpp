// A resting frame of the deck page against one that refreshes every card, and what a drop costs by the number of cards.

#include <benchmark/benchmark.h>

#include <algorithm>

#include "game/frontend/deck/card.h"
#include "game/frontend/deck/deck_screen.h"
#include "game/player/model/player_manager.h"
#include "game/ui/screens/screen_manager.h"
#include "tests/game/client/application/real_client.h"

namespace {

DeckScreen& OpenDeckPage(RealClient& client) {
    client.EnterFrontEnd();
    ScreenManager::Instance()->Show<DeckScreen>();
    client.Wait(2);
    return *ScreenManager::Instance()->GetLoadedScreenByType<DeckScreen>();
}

void DeckFrame(benchmark::State& state, bool refreshesCards) {
    RealClient client;
    const auto cards = OpenDeckPage(client).sceneObject().GetComponentsBelow<FrontEndCard>();
    for (auto _ : state) {
        if (refreshesCards) std::ranges::for_each(cards, &FrontEndCard::RefreshUI);
        engine::Loop::RunFrame(RealClient::c_frame);
    }
    state.counters["cards"] = static_cast<double>(cards.size());
}
BENCHMARK_CAPTURE(DeckFrame, resting, false)->Iterations(200)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(DeckFrame, refreshing, true)->Iterations(200)->Unit(benchmark::kMicrosecond);

// The worst drop moves every card of the collection by one place. The catalogue has no 200 cards, so they repeat.
void CollectionAfterADrop(benchmark::State& state) {
    RealClient client;
    OpenDeckPage(client);
    auto& list = *RealClient::Find("DeckScreen/Collection")->GetComponentBelow<FrontEndCardList>();
    const PlayerData& player = PlayerManager::Player();
    const std::vector<std::string> owned = player.GetOwnedUnits(&player.EquippedDeck(), CardSortMode::Tier);
    std::vector<std::string> unitIds;
    while (std::ssize(unitIds) < state.range(0)) unitIds.push_back(owned[unitIds.size() % owned.size()]);
    list.SetUnits(unitIds);
    client.Wait(0.5);
    for (auto _ : state) {
        std::ranges::rotate(unitIds, unitIds.begin() + 1);
        list.SetUnits(unitIds);
        engine::Loop::RunFrame(RealClient::c_frame);
    }
}
BENCHMARK(CollectionAfterADrop)->Arg(20)->Arg(200)->Iterations(30)->Unit(benchmark::kMicrosecond);

}  // namespace
