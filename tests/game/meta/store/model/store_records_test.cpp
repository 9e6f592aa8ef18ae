#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/meta/store/model/deals/daily_deals_provider.h"
#include "game/meta/store/model/offers/offers_provider.h"
#include "game/meta/store/model/purchases/bought_good.h"

namespace {

using testing::ElementsAre;

template <class Record>
Record Read(const char* json) {
    return ReadRecord<Record>(ParseJson(json));
}

TEST(StoreRecords, AGoodKeepsItsCostsInTheServersOrder) {
    const auto good = Read<VirtualGood>(
        R"({"shortCode": "shopComet1", "type": "VGOOD", "tags": ["comet"],
            "currencyCosts": {"shopShard1": 40, "hardCurrency": 6000000000}})");
    std::vector<std::string> costs;
    for (const auto& [currency, amount] : good.currencyCosts) costs.push_back(currency + std::to_string(amount));
    EXPECT_THAT(costs, ElementsAre("shopShard140", "hardCurrency6000000000"));
}

TEST(StoreRecords, AnOfferBringsItsGoodsPricesAndLadder) {
    const auto offer = Read<Offer>(R"({
        "offerInstanceId": "o1", "endDate": "2026-12-27T00:00:00Z",
        "config": {"targetItems": ["gold1"], "UI": {"storeSectionIds": ["softCurrency"]}, "bonusFactor": 1.5,
                   "ladderRewards": [[{"currencyType": "softCurrency", "amountToGive": 5}], []]},
        "modifiedCosts": {"gold1": [{"currencyType": "hardCurrency", "amount": 30}]},
        "customVirtualGoods": {"pack1": {"gachaDef": {"gachaBoxType": "ShopCometStepUp"}, "virtualGood": {"shortCode": "pack1"},
                                         "rewardDef": {"rewardId": "pack1", "rewardItems": [{"unitId": "uFootman"}]},
                                         "storeTimer": {"pack1": {"timerEnd": 1700000000000}}}}})");
    EXPECT_TRUE(offer.HasBonus());
    EXPECT_FALSE(offer.HasDiscount());
    EXPECT_TRUE(offer.GetExpiryTime().has_value());
    EXPECT_THAT(offer.config.UI.storeSectionIds, ElementsAre("softCurrency"));
    EXPECT_EQ(offer.config.ladderRewards.at(0).at(0).AmountToGive(), 5);
    EXPECT_EQ(offer.modifiedCosts.Find("gold1")->at(0).Amount(), 30);
    const VirtualGoodCompleteData& pack = *offer.customVirtualGoods.Find("pack1");
    EXPECT_EQ(pack.gachaDef->gachaBoxType, "ShopCometStepUp");
    EXPECT_EQ(pack.rewardDef->rewardItems.at(0).UnitId(), "uFootman");
    EXPECT_EQ(pack.storeTimer.Find("pack1")->timerEnd, 1'700'000'000'000);
}

TEST(StoreRecords, APurchaseNamesWhatItCostAndGave) {
    const auto answer = Read<BuyVirtualGoodResponseIntercepted>(R"({"scriptData": {
        "trackedResponseId": "store|7",
        "result": {"virtualGoodCode": "shopComet1", "rewardItems": [{"instantGachaBoxId": "ShopComet1"}],
                   "currencyShortCode": "hardCurrency", "currencyConsumed": 60}}})");
    EXPECT_EQ(answer.scriptData->trackedResponseId, "store|7");
    EXPECT_TRUE(answer.scriptData->result->IsAGachaTypeResult());
    EXPECT_EQ(answer.scriptData->result->currencyConsumed, 60);
}

TEST(StoreRecords, ADealNeedsACardItsCopiesAndAPrice) {
    const std::pair<const char*, bool> cases[] = {
        {R"({"unitId": "uFootman", "rewards": [{"unitId": "uFootman", "amountToGive": 20}], "cost": {"amount": 10}})",
         true},
        {R"({"unitId": "uFootman", "rewards": [{"unitId": "uFootman"}]})", false},
        {R"({"unitId": "uFootman", "rewards": [], "cost": {"amount": 10}})", false},
        {R"({"rewards": [{"unitId": "uFootman"}], "cost": {"amount": 10}})", false}};
    for (const auto& [json, isValid] : cases) EXPECT_EQ(Read<DailyDeal>(json).IsValid(), isValid) << json;
}

}  // namespace
