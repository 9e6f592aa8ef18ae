#include <benchmark/benchmark.h>

#include "engine/base/reset.h"
#include "game/core/data/json.h"
#include "game/player/catalogue/unit_catalogue.h"
#include "game/player/model/cards/inventory.h"

// Sorting should grow little faster than the collection, and a deck edit hardly at all.
namespace {

PlayerInventory OwnAllOf(std::int64_t count) {
    using services::Json;
    engine::ResetProcess();
    PlayerInventory inventory;
    Json cards = Json::Array();
    for (int i = 0; i < count; ++i) {
        const std::string id = "card" + std::to_string(i * 7919 % count);
        cards.Add(Json::Object({{"unitId", id}, {"rarity", i % 4}, {"playerSpawnable", Json::Object()}}));
        inventory.AddOrReplaceUnit({{id, 1 + i % 9}});
    }
    UnitCatalogue::MakeCurrent({QM::Json::Deserialize(cards.ToText(), true), 1});
    return inventory;
}

void SortCollection(benchmark::State& state) {
    const PlayerInventory inventory = OwnAllOf(state.range(0));
    for (auto _ : state) benchmark::DoNotOptimize(inventory.GetOwnedUnits(nullptr, CardSortMode::Rarity));
}
BENCHMARK(SortCollection)->Arg(20)->Arg(200);

void EditDeck(benchmark::State& state) {
    OwnAllOf(state.range(0));
    DeckData deck("general", {"card1", "card2", "card3", "card4", "card5", "card6", "card7"});
    for (auto _ : state)
        benchmark::DoNotOptimize(deck.ReplaceCard("card3", "card9") && deck.ReplaceCard("card9", "card3"));
}
BENCHMARK(EditDeck)->Arg(20)->Arg(200);

}  // namespace
