#include <algorithm>
#include <set>

#include "server/data/day.h"
#include "server/play/feature.h"
#include "server/rules/quests.h"
#include "server/rules/reward_items.h"

// Cards that are cheap until midnight. Each player's are drawn once a day.
namespace server {
namespace {

int64_t Today(const Turn& turn) {
    return turn.now / kMillisecondsADay;
}

std::vector<const CardDefinition*> CardsForDeal(const GameData& data, const Json& deal, int tier) {
    std::vector<const CardDefinition*> cards;
    for (const CardDefinition& card : data.Cards()) {
        const bool fits = !card.IsGeneral() && card.rarity == deal["rarity"].AsInt();
        if (fits && card.drops && card.unlockedAtTier <= tier) cards.push_back(&card);
    }
    return cards;
}

// False: today's lie there already.
bool DrawDeals(Call& call) {
    const auto known =
        call.database.First("SELECT 1 FROM daily_deals WHERE player = ? AND day = ?", {call.player.Id(), Today(call)});
    if (known) return false;
    call.database.Run("DELETE FROM daily_deals WHERE player = ?", {call.player.Id()});
    std::set<const CardDefinition*> drawn;
    for (const Json& deal : call.data.File("daily_deals")["deals"].Items()) {
        std::vector<const CardDefinition*> cards = CardsForDeal(call.data, deal, call.player.Load().tier);
        std::erase_if(cards, [&](const CardDefinition* card) { return drawn.contains(card); });
        const auto isFull = [&](const CardDefinition* card) { return call.player.HasAtHighestLevel(*card); };
        if (!std::ranges::all_of(cards, isFull)) std::erase_if(cards, isFull);
        if (cards.empty()) continue;
        const CardDefinition* const card = call.world.AnyOf(cards);
        drawn.insert(card);
        call.database.Run("INSERT INTO daily_deals VALUES (?, ?, ?, ?, 0)",
                          {call.player.Id(), Today(call), deal["dealReference"].AsString(), card->unitId});
    }
    return true;
}

// As clients know it; it is sold by these very numbers.
Json DescribeDeal(const GameData& data, const Row& drawn) {
    for (const Json& deal : data.File("daily_deals")["deals"].Items()) {
        if (deal["dealReference"].AsString() != drawn.Text(0)) continue;
        const int64_t copies = deal["copies"].AsInt();
        return Json::Object(
            {{"unitId", drawn.Text(1)},
             {"dealReference", drawn.Text(0)},
             {"unlockLevel", deal["unlockLevel"]},
             {"alreadyBought", drawn.Int(2) != 0},
             {"rewards", Json::Array({Json::Object({{"unitId", drawn.Text(1)}, {"amountToGive", copies}})})},
             {"cost",
              Json::Object({{"currencyType", kSoftCurrency}, {"amount", copies * deal["goldPerCopy"].AsInt()}})}});
    }
    return {};  // the data has no such deal any more
}

std::vector<Json> DealsOfToday(Call& call) {
    std::vector<Json> deals;
    for (const Row& row :
         call.database.All("SELECT slot, unit, bought FROM daily_deals WHERE player = ? AND day = ? ORDER BY rowid",
                           {call.player.Id(), Today(call)})) {
        Json deal = DescribeDeal(call.data, row);
        if (!deal.IsNull() && call.data.FindCard(row.Text(1))) deals.push_back(std::move(deal));
    }
    return deals;
}

Json GetDeals(Call& call) {
    const bool areNew = DrawDeals(call);
    Json answer = Json::Object({{"currentDealIndex", Today(call)},
                                {"dealsExpireAtUTC", (Today(call) + 1) * kMillisecondsADay},
                                {"currentDeals", Json::Array()},
                                {"newDeals", areNew}});
    for (Json& deal : DealsOfToday(call)) answer["currentDeals"].Add(std::move(deal));
    return answer;
}

Json BuyDeal(Call& call) {
    const std::vector<Json> deals = DealsOfToday(call);
    const auto deal =
        std::ranges::find_if(deals, [&](const Json& one) { return one["unitId"].AsString() == call.Text("unitId"); });
    if (deal == deals.end()) throw Refusal("NO_SUCH_DEAL");
    const Json& cost = (*deal)["cost"];
    if ((*deal)["alreadyBought"].AsBool()) throw Refusal("ALREADY_BOUGHT");
    if (call.player.Load().level < (*deal)["unlockLevel"].AsInt()) throw Refusal("DEAL_IS_LOCKED");
    const bool isPrice = cost["currencyType"].AsString() == call.Text("currencyCode") &&
                         cost["amount"].AsInt() == call.Int("currencyAmount");
    if (!isPrice) throw Refusal("PRICE_HAS_CHANGED");

    call.player.Spend(cost["currencyType"].AsString(), cost["amount"].AsInt());
    call.database.Run("UPDATE daily_deals SET bought = 1 WHERE player = ? AND day = ? AND unit = ?",
                      {call.player.Id(), Today(call), call.Text("unitId")});
    Json answer = Json::Object({{"costPaid", cost}, {"rewards", GrantRewards(call, call.player, (*deal)["rewards"])}});
    call.player.Track("dd_purchase", answer);
    CountDeed(call, call.player, deeds::kDealBought, 1, (*deal)["dealReference"].AsString());
    return answer;
}

void CheckDeals(const DataCheck& file, const GameData& data) {
    std::set<std::string> references;
    for (const DataCheck& deal : file["deals"].Items(1)) {
        deal["dealReference"].Require(references.insert(deal["dealReference"].Text()).second, "is there twice");
        deal["rarity"].Int(0, 3);
        deal["copies"].Int(1, 10'000);
        deal["goldPerCopy"].Int(1, 100'000);
        deal["unlockLevel"].Int(1, data.LevelForXp(DataCheck::kLargest));
        deal.Require(!CardsForDeal(data, deal.Value(), 1).empty(), "the first tier has no such card");
    }
}

}  // namespace

Feature DailyDealsFeature() {
    return {
        .name = "daily deals",
        .rules = {{"DailyDeals_GetDeals", {}, GetDeals},
                  {"DailyDeals_PurchaseDeal",
                   {Attribute::Text("unitId"), Attribute::Text("currencyCode"),
                    Attribute::Int("currencyAmount", 0, INT64_MAX)},
                   BuyDeal}},
        .tables = {R"(CREATE TABLE daily_deals (player TEXT, day INTEGER, slot TEXT, unit TEXT, bought INTEGER,
                       PRIMARY KEY (player, slot)))"},
        .dataFile = "daily_deals",
        .checkData = CheckDeals,
    };
}

}  // namespace server
