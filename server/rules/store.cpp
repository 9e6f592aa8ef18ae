#include "server/rules/store.h"

#include "server/play/feature.h"
#include "server/rules/seasons.h"

namespace server {

std::vector<Price> PricesOfGood(Turn&, const Player&, std::string_view, std::string_view) {
    return {};
}

Json BuyGood(Turn&, Player&, std::string_view, const Price&, std::string_view) {
    throw Refusal("NOT_ON_SALE");
}

bool HasSeasonPass(Turn& turn, const Player& player) {
    return turn.database
        .First("SELECT 1 FROM season_passes WHERE player = ? AND season = ?", {player.Id(), RunningSeason(turn)})
        .has_value();
}

void GiveSeasonPass(Turn& turn, Player& player) {
    turn.database.Run("INSERT OR IGNORE INTO season_passes VALUES (?, ?)", {player.Id(), RunningSeason(turn)});
}

Feature StoreFeature() {
    return {.name = "store",
            .tables = {"CREATE TABLE season_passes (player TEXT, season INTEGER, PRIMARY KEY (player, season))"}};
}

}  // namespace server
