#include "server/rules/store/circles.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "server/rules/chests/contents.h"
#include "server/rules/reward_items.h"
#include "server/rules/store/offers.h"

namespace server {
namespace {

using Amounts = std::map<std::string, double>;  // by currency

// Something that can be bought again and again, with the most that it can give.
struct Repeatable {
    std::string currency;
    double cost = 0;
    Amounts gains;
};

// What a guild pays for a card: all of them can be given away.
double GoldFor(const GameData& data, const Json& cards) {
    const CardDefinition* const card = data.FindCard(cards["unitId"].AsString());
    const int64_t rarity = card ? card->rarity : cards["rarity"].AsInt(-1);
    if (rarity < 0 || (card && card->IsGeneral())) return 0;
    return data.File("feeds")["thanks"].At(static_cast<size_t>(rarity))["softCurrency"].AsDouble();
}

void AddMost(Amounts& gains, const GameData& data, const Json& rewards, int tier) {
    for (const Json& item : rewards.Items()) {
        const Json& reward = RewardAtTier(item, tier);
        if (reward.Has("currencyType")) gains[reward["currencyType"].AsString()] += reward["amountToGive"].AsDouble();
        gains[std::string(kSoftCurrency)] += GoldFor(data, reward) * reward["amountToGive"].AsDouble();
        if (!reward.Has("instantGachaBoxId")) continue;
        const Json contents = ContentsOf(data, {reward["instantGachaBoxId"].AsString(), tier});
        for (const auto& [currency, drop] : contents["currencies"].Members()) {
            gains[currency] += drop["guaranteed"].AsDouble() + drop["randomRange"].AsDouble();
        }
        const auto addMostOf = [&](const Json& set) {
            double most = 0;
            for (const Json& stack : set.Items()) {
                most = std::max(most, std::ceil(stack["guaranteed"].AsDouble()) * GoldFor(data, stack));
            }
            gains[std::string(kSoftCurrency)] += most;
        };
        addMostOf(FeaturedSet(contents));
        for (const auto& [name, set] : contents["cardDropSets"].Members()) addMostOf(set);
    }
}

std::vector<Repeatable> OrdinaryPurchases(const GameData& data, int tier) {
    std::vector<Repeatable> purchases;
    for (const Good& good : AllGoods(data)) {
        if (good.PurchaseLimit()) continue;
        Amounts gains;
        AddMost(gains, data, good.Rewards(), tier);
        for (const auto& [currency, amount] : good.Costs().Members()) {
            purchases.push_back({currency, amount.AsDouble(), gains});
        }
    }
    return purchases;
}

// Also those that never run together: gold can wait for the weekend. A ladder counts from end to end.
void AddPurchasesUnderOffers(std::vector<Repeatable>& purchases, const GameData& data, int tier) {
    for (const Json& record : data.File("offers")["offers"].Items()) {
        const OfferRun offer(record, {});
        const int64_t ladder = std::ssize(offer.LadderRewards(tier).Items());
        const int64_t times = ladder == 0 ? 1 : ladder * offer.Config()["ladderStepsBetweenRewards"].AsInt(1);
        for (const Json& id : offer.Config()["targetItems"].Items()) {
            const std::optional<Good> good = FindGood(data, id.AsString());
            if (!good || good->PurchaseLimit()) continue;
            Amounts gains;
            for (int64_t i = 0; i < times; ++i) AddMost(gains, data, offer.Rewards(*good), tier);
            AddMost(gains, data, offer.LadderRewards(tier), tier);
            std::vector<Price> costs = offer.Costs(*good);
            for (const auto& [currency, amount] : good->Costs().Members()) costs.push_back({currency, amount.AsInt()});
            for (const Price& cost : costs) {
                purchases.push_back({cost.currency, static_cast<double>(cost.amount * times), gains});
            }
        }
    }
}

// The most of a currency that one unit of it can be turned into.
double MostMadeOf(const std::string& currency, const std::vector<Repeatable>& purchases) {
    constexpr int kRounds = 100;
    Amounts worth = {{currency, 1.0}};  // of one unit of each other currency
    double most = 0;
    for (int round = 0; round < kRounds; ++round) {
        for (const Repeatable& purchase : purchases) {
            double gain = 0;
            for (const auto& [gained, amount] : purchase.gains) gain += amount * worth[gained];
            gain /= std::max(purchase.cost, 1.0);
            double& known = purchase.currency == currency ? most : worth[purchase.currency];
            known = std::max(known, gain);
        }
    }
    return most;
}

}  // namespace

void CheckCircles(const DataCheck& store, const GameData& data) {
    for (int tier = 1; tier <= data.TierCount(); ++tier) {
        std::vector<Repeatable> purchases = OrdinaryPurchases(data, tier);
        AddPurchasesUnderOffers(purchases, data, tier);
        for (const std::string_view currency : {kSoftCurrency, kHardCurrency}) {
            const bool makesMore = MostMadeOf(std::string(currency), purchases) > 1;
            store.Require(!makesMore,
                          "in tier " + std::to_string(tier) + " a circle of purchases makes " + std::string(currency));
        }
    }
}

}  // namespace server
