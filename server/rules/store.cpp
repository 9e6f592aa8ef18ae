#include "server/rules/store.h"

#include <algorithm>

#include "server/play/feature.h"
#include "server/rules/quests.h"
#include "server/rules/reward_items.h"
#include "server/rules/seasons.h"
#include "server/rules/store/circles.h"
#include "server/rules/store/shelf.h"
#include "server/rules/tutorial.h"

namespace server {
namespace {

constexpr std::string_view kQuestPoints = "questPoints";

// The offer of that id, if it covers the good now.
std::optional<OfferRun> OfferFor(const Turn& turn, const Good& good, std::string_view offerId) {
    for (const OfferRun& offer : RunningOffers(turn)) {
        if (offer.Id() == offerId && offer.Covers(good)) return offer;
    }
    return std::nullopt;
}

Json GetCatalogue(Call& call) {
    const Shelf shelf(call, call.player);
    Json answer = Json::Object({{"virtualGoods", Json::Array()},
                                {"rewards", Json::Array()},
                                {"previouslyBought", shelf.PurchasesToJson()},
                                {"storeTimers", shelf.TimersToJson()}});  // without it clients take nothing
    for (const Good& good : AllGoods(call.data)) {
        if (good.ComesWithOffers()) continue;
        // It opens over the whole screen. Who has just learnt to play finds enough at home: it greets him next time.
        if (good.HasTag("starterpack") && !HasCompletedTraining(call, call.player)) continue;
        answer["virtualGoods"].Add(good.ForCatalogue());
        answer["rewards"].Add(good.RewardDefinition());
    }
    return answer;
}

// Without what this player has bought out or isn't shown. What is locked stays.
Json GetLayout(Call& call) {
    if (call.Text("listId") != "store") throw Refusal("UNKNOWN_LIST");
    const Shelf shelf(call, call.player);
    const auto isHidden = [&](const Json& tile) {
        const std::optional<Good> good = FindGood(call.data, tile["tileDataId"].AsString());
        return good && !shelf.Shows(*good);
    };
    Json sections = Json::Array();
    for (const Json& described : call.data.File("store")["layout"].Items()) {
        Json section = described;
        section["tileRows"] = Json::Array();
        for (const Json& describedRow : described["tileRows"].Items()) {
            Json row = describedRow;
            row["tiles"] = Json::Array();
            for (const Json& tile : describedRow["tiles"].Items()) {
                if (!isHidden(tile)) row["tiles"].Add(tile);
            }
            if (row["tiles"].Size() > 0) section["tileRows"].Add(row);
        }
        if (section["tileRows"].Size() > 0) sections.Add(section);
    }
    return Json::Object({{"sectionData", sections}});
}

Json StartTimer(Call& call) {
    const std::optional<Good> good = FindGood(call.data, call.Text("shortCode"));
    Shelf shelf(call, call.player);
    if (!good || !good->TimeOnSale() || !shelf.Shows(*good)) throw Refusal("NO_SUCH_TIMER");
    shelf.BeginTimeOnSale(*good);
    return Json::Object({{"storeTimers", shelf.TimersToJson()}});
}

Json Purchase(Call& call) {
    const std::string& good = call.Text("shortCode");
    const std::string offerId = call.attributes["offerId"].AsString();
    const Price price{call.Text("currencyShortCode"), call.Int("currencyToSpend")};
    const Json rewards = BuyGood(call, call.player, good, price, offerId);
    Json answer = Json::Object({{"result", Json::Object({{"virtualGoodCode", good},
                                                         {"rewardItems", rewards},
                                                         {"offerInstanceId", offerId},
                                                         {"currencyShortCode", price.currency},
                                                         {"currencyConsumed", price.amount}})}});
    call.player.Track("store", answer);
    if (Json entry = OfferEntry(call, call.player, offerId); !entry.IsNull()) {
        answer["contextAgnosticPayloads"]["playerOfferEntryRecord"] = std::move(entry);
    }
    return answer;
}

void CheckLayout(const DataCheck& layout) {
    for (const DataCheck& section : layout.Items(1)) {
        section["sectionId"].Text();
        section["sectionNameLoc"].Text();
        for (const DataCheck& row : section["tileRows"].Items(1)) {
            row["tileHeight"].Int(1, 4);
            int64_t room = 4;
            for (const DataCheck& tile : row["tiles"].Items(1)) {
                room -= tile["tileWidth"].Int(1, 4);
                tile["tileDataId"].Text();
                tile["tilePrefabType"].Text();
            }
            row.Require(room >= 0, "is wider than four cells");
        }
    }
}

void CheckPopups(const DataCheck& file, const GameData& data) {
    for (const char* currency : {"soft", "hard"}) {
        for (const char* list : {"storeIds", "filterableStoreIds"}) {
            for (const Json& id : data.Property("CurrencyPopupContents")[currency][list].Items()) {
                file["goods"].Require(FindGood(data, id.AsString()).has_value(),
                                      "\"CurrencyPopupContents\" names " + id.ToText());
            }
        }
    }
}

void CheckStore(const DataCheck& file, const GameData& data) {
    CheckGoods(file["goods"], data);
    CheckLayout(file["layout"]);
    CheckPopups(file, data);
    CheckCircles(file["goods"], data);
}

}  // namespace

std::vector<Price> PricesOfGood(Turn& turn, const Player& player, std::string_view storeId, std::string_view offerId) {
    const std::optional<Good> good = FindGood(turn.data, storeId);
    if (!good) return {};
    std::vector<Price> prices;
    // In every realm: or else the comets for quests would stop there.
    if (offerId.empty() && good->Costs().Has(kQuestPoints) && storeId == CometForQuestPoints(turn, player)) {
        prices.push_back({std::string(kQuestPoints), good->Costs()[kQuestPoints].AsInt()});
    }
    if (!Shelf(turn, player).Sells(*good)) return prices;
    if (!offerId.empty()) {
        const std::optional<OfferRun> offer = OfferFor(turn, *good, offerId);
        if (!offer) return {};
        prices = offer->Costs(*good);
    }
    for (const auto& [currency, amount] : good->Costs().Members()) {
        if (currency != kQuestPoints) prices.push_back({currency, amount.AsInt()});
    }
    return prices;
}

Json BuyGood(Turn& turn, Player& player, std::string_view storeId, const Price& price, std::string_view offerId) {
    const std::optional<Good> good = FindGood(turn.data, storeId);
    if (!good) throw Refusal("NOT_ON_SALE");
    const std::optional<OfferRun> offer = OfferFor(turn, *good, offerId);
    if (!offerId.empty() && !offer) throw OfferIsOver();
    const std::vector<Price> prices = PricesOfGood(turn, player, storeId, offerId);
    if (prices.empty()) throw Shelf(turn, player).IsOver(*good) ? OfferIsOver() : Refusal("NOT_ON_SALE");
    if (std::ranges::count(prices, price) == 0) throw Refusal("PRICE_HAS_CHANGED");
    player.Spend(price.currency, price.amount);
    CountPurchase(turn, player, *good);
    if (price.currency == kQuestPoints) OnCometBoughtForQuestPoints(turn, player);
    if (offer && offer->HasLadder()) AddLadderStep(turn, player, *offer);
    return GrantRewards(turn, player, offer ? offer->Rewards(*good) : good->Rewards());
}

std::optional<int> SeasonOfLastPass(Turn& turn, const Player& player) {
    const std::optional<Row> row =
        turn.database.First("SELECT season FROM season_passes WHERE player = ? ORDER BY season DESC", {player.Id()});
    return row ? std::optional(static_cast<int>(row->Int(0))) : std::nullopt;
}

bool HasSeasonPass(Turn& turn, const Player& player) {
    return SeasonOfLastPass(turn, player) == RunningSeason(turn);
}

void GiveSeasonPass(Turn& turn, Player& player) {
    turn.database.Run("INSERT OR IGNORE INTO season_passes VALUES (?, ?)", {player.Id(), RunningSeason(turn)});
}

Feature StoreFeature() {
    return {
        .name = "store",
        .rules = {{"Store_GetVirtualGoodsRequest", {Attribute::Text("tag").Optional()}, GetCatalogue},
                  {"JaggedList_GetLayout", {Attribute::Text("listId")}, GetLayout},
                  {"Store_StartProductTimer", {Attribute::Text("shortCode"), Attribute::Text("timerType")}, StartTimer},
                  {"Store_PurchaseItemRequest",
                   {Attribute::Text("shortCode"), Attribute::Text("virtualGoodSourceHint").Optional(),
                    Attribute::Int("quantity", 1, 1), Attribute::Text("currencyShortCode"),
                    Attribute::Int("currencyToSpend", 1, INT64_MAX), Attribute::Text("offerId").Optional()},
                   Purchase}},
        .tables = {"CREATE TABLE season_passes (player TEXT, season INTEGER, PRIMARY KEY (player, season))",
                   "CREATE TABLE purchases (player TEXT, good TEXT, count INTEGER, PRIMARY KEY (player, good))",
                   "CREATE TABLE store_timers (player TEXT, good TEXT, ends_at INTEGER, PRIMARY KEY (player, good))"},
        .dataFile = "store",
        .checkData = CheckStore,
    };
}

}  // namespace server
