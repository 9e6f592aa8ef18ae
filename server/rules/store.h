#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "server/play/player.h"

// The store, for other rules. A good is named by its store id; it may be sold under an offer, which has an id, too.
namespace server {

struct Price {
    std::string currency;
    int64_t amount = 0;
    bool operator==(const Price&) const = default;
};

// What this player may pay for the good at this moment: one of these. None: it isn't on sale to him, because it is
// unknown, bought out, hidden or of another realm, or because the offer is over.
std::vector<Price> PricesOfGood(Turn& turn, const Player& player, std::string_view storeId,
                                std::string_view offerId = {});

// Charges one of these prices, and refuses any other. Answers the rewards as they were granted, a list of reward items.
Json BuyGood(Turn& turn, Player& player, std::string_view storeId, const Price& price, std::string_view offerId = {});

// The pass of the running season. Whoever has it is VIP until that season ends.
bool HasSeasonPass(Turn& turn, const Player& player);
std::optional<int> SeasonOfLastPass(Turn& turn, const Player& player);  // nothing for who never had one
void GiveSeasonPass(Turn& turn, Player& player);

}  // namespace server
