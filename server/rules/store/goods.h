#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "server/data/game_data.h"

namespace server {

// What content/server/store.json sells. Its tags mean the same to clients.
class Good {
public:
    explicit Good(const Json& record) : m_record(&record) {}

    const std::string& Id() const { return (*m_record)["shortCode"].AsString(); }
    const Json& Costs() const { return (*m_record)["currencyCosts"]; }
    const Json& Rewards() const { return (*m_record)["rewardItems"]; }
    Json ForCatalogue() const;  // without its rewards, of which clients are told apart
    Json RewardDefinition() const;

    bool HasTag(std::string_view tag) const;
    bool IsPack() const { return HasTag("pack") || HasTag("packs") || HasTag("specialpack"); }
    bool ComesWithOffers() const { return HasTag("offer_vg"); }
    bool IsPass() const { return HasTag("vipPass"); }
    std::optional<int64_t> PurchaseLimit() const;
    std::optional<int64_t> TimeOnSale() const;  // from the moment at which a player first sees it
    bool IsOfferedIn(int tier) const;
    int LowestTier() const;
    std::string_view TierGroup() const;  // of which only one is shown; empty for none

private:
    const Json* m_record;
};

std::optional<Good> FindGood(const GameData& data, std::string_view id);
std::vector<Good> AllGoods(const GameData& data);

void CheckGoods(const DataCheck& goods, const GameData& data);

}  // namespace server
