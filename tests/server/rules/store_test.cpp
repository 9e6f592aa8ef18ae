#include "server/rules/store.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <set>

#include "server/play/feature.h"
#include "tests/server/rules/test_server.h"

namespace server_test {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

struct Shopper : NewPlayer {
    using NewPlayer::NewPlayer;

    int64_t Balance(std::string_view currency) { return PlayerData()["currencies"][currency].AsInt(); }
    int Copies(const std::string& unitId) {
        const Json inventory = Do("Player_GetInventory")["playerInventory"];
        for (const Json& card : inventory["unitList"].Items()) {
            if (card["unitId"].AsString() == unitId) return static_cast<int>(card["levelProgress"].AsInt());
        }
        return 0;
    }
    std::vector<std::string> ShownIn(std::string_view section) {
        std::vector<std::string> ids;
        const Json layout = Do("JaggedList_GetLayout", J("{'listId': 'store'}"));
        for (const Json& one : layout["sectionData"].Items()) {
            if (one["sectionId"].AsString() != section) continue;
            for (const Json& tile : one["tileRows"].At(0)["tiles"].Items())
                ids.push_back(tile["tileDataId"].AsString());
        }
        return ids;
    }
    // The first running offer for that good; null for none.
    Json OfferFor(const std::string& good) {
        const Json offers = Do("Offers_GetOffers");
        for (const Json& offer : offers["globalOffers"].Items()) {
            const std::vector<Json>& targets = offer["config"]["targetItems"].Items();
            if (std::ranges::count(targets, Json(good)) > 0 && offer["status"] == "running") return offer;
        }
        return {};
    }

    static Json Purchase(std::string_view good, int64_t amount, std::string_view currency = "hardCurrency",
                         const Json& offerId = {}) {
        return Json::Object({{"shortCode", good},
                             {"virtualGoodSourceHint", "?"},
                             {"quantity", 1},
                             {"currencyShortCode", currency},
                             {"currencyToSpend", amount},
                             {"offerId", offerId}});
    }
    Json Buy(std::string_view good, int64_t amount, std::string_view currency = "hardCurrency",
             const Json& offerId = {}) {
        return Do("Store_PurchaseItemRequest", Purchase(good, amount, currency, offerId));
    }
    std::string Refused(const Json& purchase) { return ErrorOf("Store_PurchaseItemRequest", purchase); }
};

// The server's clock stands on Tuesday, the second day of the offers' two weeks.
class Store : public testing::Test {
protected:
    static constexpr int64_t kUntilSaturday = 4 * kDay, kUntilStepUp = 6 * kDay;

    TestServer& HostOfRichPlayers() {
        host.Levers().ChangeData("new_player", [](Json& start) {
            start["currencies"] = J("{'softCurrency': 50000, 'hardCurrency': 5000, 'shopShard1': 60}");
        });
        return host;
    }
    void Edit(std::string_view goodId, const std::function<void(Json&)>& edit) {
        host.Levers().ChangeData("store", [&](Json& store) {
            Json goods = Json::Array();
            for (Json good : store["goods"].Items()) {
                if (good["shortCode"].AsString() == goodId) edit(good);
                goods.Add(std::move(good));
            }
            store["goods"] = goods;
        });
    }
    void MoveToRealm(int tier) {
        const Json properties = ann.Ask(".propertySet", J("{'shortCode': 'Client'}"))["propertySet"];
        const Json& begin = properties["ProgressionSettings"]["tiers"].At(tier - 1)["rankPointsMin"];
        const int64_t now = ann.PlayerData()["rankPoints"].AsInt();
        ann.Do("DEV_AwardRankPoints", Json::Object({{"rankPoints", begin.AsInt() - now}}));
    }

    TestServer host{true, [](server::Settings& settings) { settings.development = true; }};
    Shopper ann{HostOfRichPlayers(), "Ann"};
};

TEST_F(Store, SendsTheRecordsByWhichItCharges) {
    const Json catalogue = ann.Do("Store_GetVirtualGoodsRequest", J("{'tag': 'not_daily_deal'}"));
    std::set<std::string> ids;
    for (const Json& good : catalogue["virtualGoods"].Items()) ids.insert(good["shortCode"].AsString());
    EXPECT_TRUE(ids.contains("goldPack1") && ids.contains("vipPass"));
    EXPECT_FALSE(ids.contains("stepUpComet")) << "its offer brings it";
    EXPECT_EQ(catalogue["storeTimers"], J("{'expiry': {}}"));
    const Json& comet = catalogue["virtualGoods"].At(8);
    EXPECT_EQ(comet["currencyCosts"].ToText(), R"({"hardCurrency":60,"questPoints":100,"shopShard1":40})")
        << "gems are the price";
    EXPECT_EQ(catalogue["rewards"].At(0),
              J("{'rewardId': 'goldPack1', 'rewardItems': [{'currencyType': 'softCurrency', 'amountToGive': 500}]}"));
}

TEST_F(Store, KeepsTheStarterPackForAfterTheTraining) {
    const auto isSold = [](Shopper& shopper) {
        const Json catalogue = shopper.Do("Store_GetVirtualGoodsRequest");
        return std::ranges::count(catalogue["virtualGoods"].Items(), Json("starterPack"),
                                  [](const Json& good) { return good["shortCode"]; }) == 1;
    };
    EXPECT_TRUE(isSold(ann));
    ann.Do("DEV_SetPlayerIsBeginner", J("{'isBeginner': 1}"));
    EXPECT_FALSE(isSold(ann));
}

TEST_F(Store, ChargesOnceGrantsOnceAndPushesNothing) {
    ann.inbox.clear();
    Json bought = ann.Buy("goldPack1", 50);
    EXPECT_TRUE(ann.inbox.empty()) << "the client subtracts and adds by itself";
    EXPECT_EQ(bought["result"],
              J("{'virtualGoodCode': 'goldPack1', 'offerInstanceId': '', 'currencyShortCode': 'hardCurrency',"
                " 'currencyConsumed': 50, 'rewardItems': [{'currencyType': 'softCurrency', 'amountToGive': 500}]}"));
    EXPECT_EQ(ann.Balance("hardCurrency"), 4950);
    EXPECT_EQ(ann.Gold(), 50'500);
    bought.Erase("SERVER_TIME");
    const std::string id = bought["trackedResponseId"].AsString();
    EXPECT_TRUE(id.starts_with("store|"));
    EXPECT_EQ(ann.Do("TrackedResponses_GetPending")["trackedResponses"],
              Json::Object({{id, Json::Object({{"scriptData", bought}})}}));
}

TEST_F(Store, ALostRequestCostsNothingAndALostAnswerIsKeptAlsoWhenTheServerDies) {
    host.Levers().LoseNextRequest("Store_PurchaseItemRequest");
    EXPECT_TRUE(ann.Ask("Store_PurchaseItemRequest", Shopper::Purchase("shopComet1", 60)).IsNull());
    ann.RestartServer();
    EXPECT_EQ(ann.Balance("hardCurrency"), 5000);
    EXPECT_EQ(ann.Do("TrackedResponses_GetPending")["trackedResponses"].Size(), 0u);

    host.Levers().LoseNextAnswer("Store_PurchaseItemRequest");
    EXPECT_TRUE(ann.Ask("Store_PurchaseItemRequest", Shopper::Purchase("shopComet1", 60)).IsNull());
    ann.RestartServer();
    const Json pending = ann.Do("TrackedResponses_GetPending")["trackedResponses"];
    ASSERT_EQ(pending.Size(), 1u);
    const Json reward = pending.Members()[0].second["scriptData"]["result"]["rewardItems"].At(0);
    EXPECT_EQ(reward["instantGachaBoxId"], "ShopComet1");
    EXPECT_EQ(ann.Balance("hardCurrency"), 4940);
    EXPECT_EQ(ann.Gold(), 50'000 + reward["gachaAwarded"]["currencies"]["softCurrency"].AsInt());
    for (const Json& unit : reward["gachaAwarded"]["units"].Items()) {
        EXPECT_GE(ann.Copies(unit["unitId"].AsString()), unit["count"].AsInt());
    }
}

TEST_F(Store, ShardsPayForACometToo) {
    ann.Buy("shopComet1", 40, "shopShard1");
    EXPECT_EQ(ann.Balance("shopShard1"), 20);
    EXPECT_EQ(ann.Balance("hardCurrency"), 5000);
    EXPECT_EQ(ann.Refused(Shopper::Purchase("shopComet1", 40, "shopShard1")), "NOT_ENOUGH_CURRENCY");
}

TEST_F(Store, AHostileClientBuysNothingThatIsNotOnSaleToHimAtThatPrice) {
    ann.Buy("starterPack", 45);
    const std::string discount = ann.OfferFor("shopComet1")["offerInstanceId"].AsString();
    const Json over = J("{'OFFER_EXPIRED_OR_UNKNOWN': true}");
    const auto no = [](const char* code) { return Json::Object({{"error", code}}); };
    const std::pair<Json, Json> cases[] = {
        {Shopper::Purchase("goldPack1", 49), no("PRICE_HAS_CHANGED")},
        {Shopper::Purchase("goldPack1", 50, "softCurrency"), no("PRICE_HAS_CHANGED")},
        {Shopper::Purchase("shopComet1", 45), no("PRICE_HAS_CHANGED")},  // only under the offer
        {Shopper::Purchase("starterPack", 45), no("NOT_ON_SALE")},       // bought out
        {Shopper::Purchase("tierPack2", 100), no("NOT_ON_SALE")},        // of another realm
        {Shopper::Purchase("shopComet3", 150), no("NOT_ON_SALE")},       // locked until realm 2
        {Shopper::Purchase("nonsense", 1), no("NOT_ON_SALE")},
        {Shopper::Purchase("stepUpComet", 90), over},
        {Shopper::Purchase("shopComet1", 45, "hardCurrency", "cometDiscount@2026-11-23"), over},
        {Shopper::Purchase("goldPack1", 50, "hardCurrency", discount), over},
    };
    const std::string before = Json::Array({ann.PlayerData(), ann.Do("TrackedResponses_GetPending")}).ToText();
    for (const auto& [purchase, error] : cases) {
        EXPECT_EQ(ann.Ask("Store_PurchaseItemRequest", purchase)["error"], error) << purchase.ToText();
    }
    Json two = Shopper::Purchase("goldPack1", 50);
    two["quantity"] = 2;
    EXPECT_EQ(ann.Refused(two), "INVALID_ATTRIBUTE");
    EXPECT_EQ(Json::Array({ann.PlayerData(), ann.Do("TrackedResponses_GetPending")}).ToText(), before);
}

TEST_F(Store, LaysOutFullRowsWithoutWhatIsBoughtOut) {
    EXPECT_THAT(ann.ShownIn("dailyDeals"), ElementsAre("deal1", "deal2", "deal3", "deal4"));
    EXPECT_THAT(ann.ShownIn("comets"), ElementsAre("freeComet", "shopComet1", "shopComet3", "shopComet5"));
    Edit("gemPack2", [](Json& good) { good["tags"] = J("['buyonce']"); });
    EXPECT_THAT(ann.ShownIn("hardCurrency"), ElementsAre("gemPack1", "gemPack2", "gemPack3", "gemPack4"));
    ann.Buy("gemPack2", 1000, "softCurrency");
    EXPECT_THAT(ann.ShownIn("hardCurrency"), ElementsAre("gemPack1", "gemPack3", "gemPack4"));
    EXPECT_EQ(ann.ErrorOf("JaggedList_GetLayout", J("{'listId': 'news'}")), "UNKNOWN_LIST");
}

TEST_F(Store, ATimerBeginsOnceAndEndsTheSale) {
    const Json starter = J("{'shortCode': 'starterPack', 'timerType': 'expiry'}");
    const Json end =
        Json::Object({{"expiry", Json::Object({{"starterPack", Json::Object({{"timerEnd", host.now + 2 * kDay}})}})}});
    EXPECT_EQ(ann.Do("Store_StartProductTimer", starter)["storeTimers"], end);
    host.now += 2 * kDay - 1;
    ann.RestartServer();
    EXPECT_EQ(ann.Do("Store_StartProductTimer", starter)["storeTimers"], end);
    EXPECT_EQ(ann.Do("Store_GetVirtualGoodsRequest")["storeTimers"], end);
    host.now += 1;
    EXPECT_EQ(ann.Ask("Store_PurchaseItemRequest", Shopper::Purchase("starterPack", 45))["error"],
              J("{'OFFER_EXPIRED_OR_UNKNOWN': true}"));
    for (const char* other : {"tierPack2", "goldPack1", "nonsense"}) {
        EXPECT_EQ(ann.ErrorOf("Store_StartProductTimer", Json::Object({{"shortCode", other}, {"timerType", "expiry"}})),
                  "NO_SUCH_TIMER");
    }
}

TEST_F(Store, ARunningTimerKeepsARealmsPackOnSaleInOthers) {
    MoveToRealm(2);
    ann.Do("Store_StartProductTimer", J("{'shortCode': 'tierPack2', 'timerType': 'expiry'}"));
    MoveToRealm(3);
    EXPECT_EQ(ann.Buy("tierPack2", 100)["result"]["rewardItems"].Size(), 4u);
    MoveToRealm(1);
    EXPECT_EQ(ann.Refused(Shopper::Purchase("tierPack3", 140)), "NOT_ON_SALE") << "it was never shown";
    ann.Buy("shopComet3", 150);  // unlocked by the highest realm
}

TEST_F(Store, OfAGroupOnlyThePackOfTheHighestRealmIsSold) {
    EXPECT_EQ(ann.Refused(Shopper::Purchase("grandArmyPack", 200)), "NOT_ON_SALE");
    ann.Buy("armyPack", 80);
    MoveToRealm(4);
    EXPECT_EQ(ann.Refused(Shopper::Purchase("armyPack", 80)), "NOT_ON_SALE");
    for (int count = 0; count < 5; ++count) ann.Buy("grandArmyPack", 200);
    EXPECT_EQ(ann.Refused(Shopper::Purchase("grandArmyPack", 200)), "NOT_ON_SALE");
    ann.Buy("armyPack", 80);
}

TEST_F(Store, ThePassIsSoldOnceASeasonAndMakesItsBuyerVip) {
    EXPECT_FALSE(ann.PlayerData()["scriptData"].Has("vipSeasonIndex"));
    EXPECT_EQ(ann.Buy("vipPass", 300)["result"]["rewardItems"], J("[{'flag': 'Vip'}]"));
    EXPECT_EQ(ann.PlayerData()["scriptData"]["vipSeasonIndex"], 2);
    EXPECT_EQ(ann.Refused(Shopper::Purchase("vipPass", 300)), "NOT_ON_SALE");
    host.now += 28 * kDay;
    ann.Buy("vipPass", 300);
    EXPECT_EQ(ann.PlayerData()["scriptData"]["vipSeasonIndex"], 3);

    TestClient eve(host);
    const Json account = eve.Ask(".registration", J("{'displayName': 'Eve', 'userName': 'eve', 'password': 'x',"
                                                    " 'scriptData': {'vipSeasonIndex': 3, 'a': 1}}"));
    EXPECT_EQ(account["scriptData"], J("{'a': 1}")) << "nobody makes himself VIP";
}

TEST_F(Store, AnOfferRunsAtAnyMomentOfAYearAndEachIsAnnounced) {
    std::set<std::string> seen, before;
    for (int hour = 0; hour < 365 * 24; hour += 12) {  // they begin and end at midnight
        std::set<std::string> running;
        const Json offers = ann.Do("Offers_GetOffers");
        for (const Json& offer : offers["globalOffers"].Items()) {
            const std::string& id = offer["offerInstanceId"].AsString();
            running.insert(id);
            seen.insert(id.substr(0, id.find('@')));
        }
        ASSERT_FALSE(running.empty()) << hour;
        ASSERT_EQ(!ann.TakePush("Offers_ForceRefetch").IsNull(), hour > 0 && running != before) << hour;
        before = running;
        host.Pass(12 * kHour);
    }
    EXPECT_THAT(seen, ElementsAre("cometDiscount", "primeTime", "stepUp"));
}

TEST_F(Store, ThePriceShownIsThePricePaid) {
    Json offer = ann.OfferFor("shopComet1");
    const std::string discount = offer["offerInstanceId"].AsString();
    EXPECT_EQ(offer["endDate"], "2026-12-05T00:00:00Z");
    EXPECT_EQ(offer["modifiedCosts"], J("{'shopComet1': [{'currencyType': 'hardCurrency', 'amount': 45}]}"));
    ann.Buy("shopComet1", 45, "hardCurrency", discount);
    ann.Buy("shopComet1", 60, "hardCurrency", discount);  // an ordinary price is right, too

    host.Pass(kUntilSaturday);
    EXPECT_EQ(
        ann.Ask("Store_PurchaseItemRequest", Shopper::Purchase("shopComet1", 45, "hardCurrency", discount))["error"],
        J("{'OFFER_EXPIRED_OR_UNKNOWN': true}"));
    offer = ann.OfferFor("goldPack1");
    EXPECT_EQ(offer["config"]["UI"], J("{'promotionType': 'PrimeTime', 'storeSectionIds': ['softCurrency']}"));
    const Json gold = J("[{'currencyType': 'softCurrency', 'amountToGive': 750}]");
    EXPECT_EQ(offer["modifiedRewards"]["goldPack1"], gold);
    EXPECT_EQ(ann.Buy("goldPack1", 50, "hardCurrency", offer["offerInstanceId"])["result"]["rewardItems"], gold);
}

TEST_F(Store, EachRewardOfALadderIsPaidOnceAlsoAfterItsOffer) {
    host.Pass(kUntilStepUp);
    const Json offer = ann.OfferFor("stepUpComet");
    const Json id = offer["offerInstanceId"];
    const Json& comet = offer["customVirtualGoods"]["stepUpComet"];
    EXPECT_EQ(comet["virtualGood"]["currencyCosts"], J("{'hardCurrency': 90}"));
    EXPECT_EQ(comet["gachaDef"]["gachaBoxType"], "ShopCometStepUp");
    EXPECT_EQ(offer["config"]["ladderRewards"].Size(), 8u) << "one for each tier";

    const auto claimOf = [&](int reward) { return Json::Object({{"offerInstanceId", id}, {"rewardIndex", reward}}); };
    EXPECT_EQ(ann.ErrorOf("Offers_ClaimLadderReward", claimOf(0)), "REWARD_NOT_EARNED");
    const Json enrolled = ann.Do("Offers_EnrollPlayer", Json::Object({{"offerInstanceId", id}}))["newEnrollment"];
    EXPECT_EQ(enrolled["state"], J("{'finalized': false, 'progression': 0, 'tierLock': 1, 'claimedRewards': []}"));
    Json record;
    for (int step = 1; step <= 9; ++step) {
        record = ann.Buy("stepUpComet", 90, "hardCurrency", id)["contextAgnosticPayloads"]["playerOfferEntryRecord"];
        EXPECT_EQ(record["state"]["progression"], step);
    }
    ann.Buy("stepUpComet", 90);  // no step without the offer
    const Json first = ann.Do("Offers_ClaimLadderReward", claimOf(0));
    EXPECT_EQ(first["awardedReward"], J("{'currencyType': 'softCurrency', 'amountToGive': 300}"));
    EXPECT_TRUE(first["trackedResponseId"].AsString().starts_with("offer_ladderReward|"));
    EXPECT_EQ(first["contextAgnosticPayloads"]["playerOfferEntryRecord"]["state"]["claimedRewards"], J("[0]"));
    EXPECT_EQ(ann.ErrorOf("Offers_ClaimLadderReward", claimOf(0)), "REWARD_ALREADY_CLAIMED");

    host.Pass(7 * kDay);
    Json offers = ann.Do("Offers_GetOffers");
    EXPECT_EQ(offers["globalOffers"].At(1)["status"], "ended") << "for who has rewards left";
    EXPECT_EQ(offers["currentPlayerOfferEntries"].At(0)["offerInstanceId"], id);
    for (const int reward : {3, 1, 2}) ann.Do("Offers_ClaimLadderReward", claimOf(reward));
    EXPECT_EQ(ann.Balance("shopShard3"), 20);
    EXPECT_EQ(ann.ErrorOf("Offers_ClaimLadderReward", claimOf(4)), "REWARD_NOT_EARNED");
    offers = ann.Do("Offers_GetOffers");
    EXPECT_EQ(offers["globalOffers"].Size(), 1u);
    EXPECT_EQ(offers["currentPlayerOfferEntries"].Size(), 0u);
}

TEST_F(Store, AnOffersOwnGoodThatIsBoughtOutIsNotSentAgain) {
    Edit("stepUpComet", [](Json& good) { good["tags"] = J("['comet', 'offer_vg', 'buyonce']"); });
    host.Pass(kUntilStepUp);
    const Json offer = ann.OfferFor("stepUpComet");
    ann.Buy("stepUpComet", 90, "hardCurrency", offer["offerInstanceId"]);
    EXPECT_FALSE(ann.OfferFor("stepUpComet").Has("customVirtualGoods"));
}

TEST_F(Store, DealsAreDrawnOnceADayAndBoughtOnce) {
    Json deals = ann.Do("DailyDeals_GetDeals");
    EXPECT_EQ(deals["newDeals"], true);
    EXPECT_EQ(deals["dealsExpireAtUTC"], host.now + kDay);
    std::set<std::string> units;
    for (const Json& deal : deals["currentDeals"].Items()) units.insert(deal["unitId"].AsString());
    EXPECT_EQ(units.size(), 4u) << "each of another card: " << deals.ToText();

    host.now += kDay - 1;
    ann.RestartServer();
    Json again = ann.Do("DailyDeals_GetDeals");
    EXPECT_EQ(again["newDeals"], false);
    EXPECT_EQ(again["currentDeals"], deals["currentDeals"]);

    const auto dealFor = [](const Json& deal, int64_t gold) {
        return Json::Object({{"unitId", deal["unitId"]}, {"currencyCode", "softCurrency"}, {"currencyAmount", gold}});
    };
    const Json common = deals["currentDeals"].At(0), epic = deals["currentDeals"].At(3);
    EXPECT_EQ(ann.ErrorOf("DailyDeals_PurchaseDeal", dealFor(common, 1)), "PRICE_HAS_CHANGED");
    EXPECT_EQ(ann.ErrorOf("DailyDeals_PurchaseDeal", dealFor(epic, 400)), "DEAL_IS_LOCKED");
    const std::string unitId = common["unitId"].AsString();
    const int copies = ann.Copies(unitId);
    const Json bought = ann.Do("DailyDeals_PurchaseDeal", dealFor(common, 200));
    EXPECT_EQ(bought["costPaid"], J("{'currencyType': 'softCurrency', 'amount': 200}"));
    EXPECT_EQ(bought["rewards"], common["rewards"]);
    EXPECT_TRUE(bought["trackedResponseId"].AsString().starts_with("dd_purchase|"));
    EXPECT_EQ(ann.Copies(unitId), copies + 20);
    EXPECT_EQ(ann.Gold(), 49'800);
    EXPECT_EQ(ann.ErrorOf("DailyDeals_PurchaseDeal", dealFor(common, 200)), "ALREADY_BOUGHT");

    host.now += 1;
    EXPECT_EQ(ann.ErrorOf("DailyDeals_PurchaseDeal", dealFor(deals["currentDeals"].At(1), 200)), "NO_SUCH_DEAL");
    EXPECT_EQ(ann.Do("DailyDeals_GetDeals")["newDeals"], true);
}

TEST_F(Store, DealsAreOfCardsThatCanStillGrowWhereThereAreAny) {
    ann.Do("DEV_UpgradeUnits", J("{'upgradeType': 'Level', 'upgradeAmount': 0, 'setupLevel': 1000}"));
    for (int day = 0; day < 3; ++day, host.now += kDay) {
        const Json deals = ann.Do("DailyDeals_GetDeals")["currentDeals"];
        ASSERT_EQ(deals.Size(), 4u) << "of the rarer ones she has all";
        const std::string owned = ann.Do("Player_GetInventory").ToText();
        for (const size_t common : {0, 1}) {
            EXPECT_THAT(owned, Not(HasSubstr(deals.At(common)["unitId"].AsString()))) << "which she hasn't got yet";
        }
    }
}

}  // namespace
}  // namespace server_test
