#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <ctime>
#include <iomanip>
#include <set>
#include <sstream>

#include "game/core/utilities/presentation_random.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/meta/store/model/offers/ladder_reward_claims.h"
#include "game/meta/store/model/offers/offers_provider.h"
#include "game/meta/store/model/purchases/purchase_provider.h"
#include "game/meta/store/model/store_messages.h"
#include "game/online/providers/claims/recovery_dialog_definition.h"
#include "tests/game/meta/store/model/shopping.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr const char* c_getOffers = "Offers_GetOffers";
constexpr std::int64_t c_hour = 3'600'000, c_day = 24 * c_hour;

class Offers : public Shopping {
protected:
    Offers() {
        Messaging::AddListener(Messages::OnOffersRefreshed, this, &Offers::OnRefreshed);
        Messaging::AddListener(Messages::OnOfferExpired, this, &Offers::OnExpired);
        Messaging::AddListener(Messages::OnPlayerOfferRecordRefreshed, this, &Offers::OnRecord);
    }

    // Offers as a list of JSON objects, with single quotes.
    void Receive(std::string offers, std::string records = "") {
        const std::string answer =
            "{'scriptData': {'globalOffers': [" + offers + "], 'currentPlayerOfferEntries': [" + records + "]}}";
        Levers().AnswerNextWith(c_getOffers, Json(answer));
        Provider().FetchNow(true, true);
        ASSERT_TRUE(RunUntil([&] { return told.contains("refreshed"); }));
        told.erase("refreshed");
        RunFor(3.1);  // only so many fetches are allowed in a while
    }
    static std::string Json(std::string text) {
        std::ranges::replace(text, '\'', '"');
        return text;
    }
    static std::string In(std::int64_t milliseconds) {
        const std::time_t time = (ServerTime::UnixMillisecondsNow() + milliseconds) / 1000;
        std::ostringstream text;
        text << std::put_time(std::gmtime(&time), "'%Y-%m-%dT%H:%M:%SZ'");
        return text.str();
    }
    std::string Held() {
        std::string ids;
        for (const OfferPtr& offer : Provider().GetAllGlobalOffers())
            ids += offer->offerInstanceId + (offer->GetOfferStatus() == OfferState::Running ? " " : "! ");
        return ids;
    }
    static OffersProvider& Provider() { return *OffersProvider::Instance(); }

    std::multiset<std::string> told;

private:
    void OnRefreshed() { told.insert("refreshed"); }
    void OnExpired(const std::string& id) { told.insert(id); }
    void OnRecord() { told.insert("record"); }
};

OffersProvider::PlayerOfferRecord::State StateOf(const std::string& offerId) {
    const auto* const record = OffersProvider::Instance()->GetOfferRecord(offerId);
    return record ? record->state : OffersProvider::PlayerOfferRecord::State();
}

}  // namespace

TEST_F(Offers, TellTheirStatePercentagesAndPrices) {
    const auto offer = ReadRecord<Offer>(ParseJson(R"({"status": "PAUSED",
        "config": {"UI": {"promotionType": "primetime"}, "discountFactor": 0.755, "bonusFactor": 1.125},
        "modifiedCosts": {"a": [{"currency": "pebbles", "amount": 1}, {"currency": "softCurrency", "amount": 5},
                                {"currency": "hardCurrency", "amount": 30}], "b": []}})"));
    EXPECT_EQ(offer.GetOfferStatus(), OfferState::Paused);
    EXPECT_EQ(offer.GetOfferType(), OfferType::PrimeTime);
    EXPECT_EQ(offer.GetDiscountPercentage(), 24);
    EXPECT_EQ(offer.GetBonusPercentage(), 12);
    EXPECT_EQ(std::pair(offer.DiscountFactor(), offer.BonusFactor()), std::pair(0.755f, 1.125f));

    const UICostPtr usual = UICost::FromInGameCurrency(CurrencyType::hardCurrency, 40);
    EXPECT_EQ(offer.GetDiscountedCost("a", usual)->CurrencyAmount(), 30);
    EXPECT_EQ(offer.GetDiscountedCost("a", usual)->PreOfferCurrencyAmount(), 40);
    EXPECT_EQ(offer.GetDiscountedCost("a", nullptr)->CurrencyType(), CurrencyType::softCurrency);
    EXPECT_EQ(offer.GetDiscountedCost("a", UICost::FromInGameCurrency(CurrencyType::runes, 40)), nullptr);
    EXPECT_EQ(offer.GetDiscountedCost("b", nullptr), nullptr);
    EXPECT_EQ(offer.GetDiscountedCost("c", nullptr), nullptr);

    const auto strange = ReadRecord<Offer>(ParseJson(R"({"status": "resting", "endDate": "soon",
        "config": {"UI": {"promotionType": "1"}, "bonusFactor": 3e38, "discountFactor": -3e38}})"));
    EXPECT_EQ(strange.GetOfferStatus(), OfferState::Running);
    EXPECT_EQ(strange.GetOfferType(), OfferType::Unknown);
    EXPECT_FALSE(strange.GetExpiryTime());
    EXPECT_GT(strange.GetBonusPercentage(), 0);
}

TEST_F(Offers, ComeEndAndGo) {
    const std::string sale = "{'offerInstanceId': 'sale', 'endDate': " + In(2 * c_hour) +
                             ", 'config': {'targetItems': ['goldPack1'], 'UI': {'promotionType': 'PrimeTime',"
                             " 'storeSectionIds': ['gold']}}, 'modifiedRewards': {'goldPack1':"
                             " [{'currencyType': 'softCurrency', 'amountToGive': 750}]}}";
    const std::string later = "{'offerInstanceId': 'later', 'endDate': " + In(3 * c_hour) + "}";
    Receive(sale + ",7," + later + ",{'offerInstanceId': 'endless', 'config': {'targetItems': ['goldPack1']}}");
    EXPECT_EQ(Held(), "sale later endless ");
    EXPECT_TRUE(CurrentOffers::Get().HasPrimeTimeOffer());
    EXPECT_EQ(Provider().GetActiveOfferByProductId("goldPack1")->offerInstanceId, "sale");
    EXPECT_TRUE(Provider().GetActiveOfferByStoreSectionId("gold", OfferType::PrimeTime));
    EXPECT_FALSE(Provider().GetActiveOfferByStoreSectionId("gold", OfferType::Standard));
    EXPECT_EQ(Provider().GetOfferRewardsbyProductId("goldPack1").front().AmountToGive(), 750);
    EXPECT_THAT(Provider().GetOfferRewardsbyProductId("goldPack2"), IsEmpty());

    Receive("{'offerInstanceId': 'sale'}, {'offerInstanceId': 'endless', 'status': 'paused'}");
    EXPECT_EQ(Held(), "sale endless! ");
    EXPECT_TRUE(Provider().HasPrimeTimeOffer()) << "it keeps its old data while its status is the same";

    Levers().AnswerNextWith(c_getOffers, "{}");  // the server's own offers begin and end, too
    PassTime(2 * c_hour + 60'000);
    RunFor(0.5);
    EXPECT_TRUE(told.contains("sale"));
    EXPECT_TRUE(Provider().OffersHaveExpired());
    EXPECT_FALSE(Provider().HasPrimeTimeOffer());
    EXPECT_EQ(Provider().GetActiveOfferByProductId("goldPack1"), nullptr);
    EXPECT_EQ(Provider().GetRecentOrActiveOfferFromInstanceId("sale")->status, "ended");
}

TEST_F(Offers, BringGoodsOfTheirOwn) {
    const auto bringing = [](const char* id, const char* tags) {
        return std::string("{'offerInstanceId': '") + id +
               "', 'config': {'targetItems': ['own'], 'UI': {'promotionType': 'TimedVirtualGood'}},"
               " 'customVirtualGoods': {'own': {'virtualGood': {'shortCode': 'own', 'tags': ['offer_vg'" +
               tags +
               "]}, 'rewardDef': {'rewardId': 'own', 'rewardItems': [{'unitId': 'uDrake', 'amountToGive': 2}]},"
               " 'storeTimer': {'own': {'timerEnd': 4102444800000}}}, 'empty': {}}}";
    };
    Receive(bringing("first", ", 'pack', 'expiry_timer_5h'") + "," + bringing("second", ""));
    const StoreItemPtr own = StoreManager::Instance()->GetStoreItem("own");
    ASSERT_TRUE(own);
    EXPECT_TRUE(own->IsPack()) << "of two goods with the same id the first counts";
    EXPECT_TRUE(own->IsExpiryTimerRunning());
    EXPECT_TRUE(own->ShouldShowInStore());
    EXPECT_THAT(Provider().GetAllGlobalOffers().front()->GetCustomStoreItems(), ElementsAre(own));
    Receive("");
    EXPECT_FALSE(own->ShouldShowInStore());
}

TEST_F(Offers, AreFetchedAnewWhenTheServerSaysSo) {
    const auto fetches = [&] { return RequestsSeen(c_getOffers).size(); };
    const std::string me = Session().UserId();
    const std::size_t before = fetches();
    QM::PresentationRandom().Seed(1);  // clients wait for some seconds each, so as not to ask all at once
    Levers().Push(me, "Offers_ForceRefetch", services::Json::Object());
    Levers().Push(me, "Offers_Other", services::Json::Object());
    RunFor(9);
    EXPECT_EQ(fetches(), before + 1);

    Levers().Push(me, "Offers_ForceRefetch", services::Json::Object());
    RunFor(0.1);
    Provider().OnApplicationPaused(true);
    Provider().OnApplicationPaused(false);
    RunFor(9);
    EXPECT_EQ(fetches(), before + 2);
}

// The highest that is earned and unclaimed; the ladder that is shown claims its last one itself.
TEST_F(Offers, PayRewardsThatWereNeverReceived) {
    const auto offer = [](const char* status) {
        return std::string("{'offerInstanceId': 'ladder', 'status': '") + status +
               "', 'config': {'hasProgression': true, 'ladderStepsBetweenRewards': 2, 'ladderRewards': "
               "[[{'unitId': 'a'}, {'unitId': 'b'}, {'unitId': 'c'}]]}}";
    };
    const auto record = [](int steps, const char* claimed) {
        return "{'offerInstanceId': 'ladder', 'state': {'progression': " + std::to_string(steps) +
               ", 'claimedRewards': [" + claimed + "]}}";
    };
    const struct {
        const char* status;
        int steps;
        const char* claimed;
        int claims;  // -1: nothing
    } cases[] = {{"running", 1, "", -1},        {"running", 4, "0", 1},    {"running", 5, "", 1},
                 {"running", 5, "1", 0},        {"running", 6, "0,1", -1}, {"running", 6, "1,2", 0},
                 {"ended", 6, "0,1", 2},        {"ended", 99, "2", 1},     {"ended", 6, "0,1,2", -1},
                 {"ended", -2147483647, "", -1}};
    constexpr const char* c_claim = "Offers_ClaimLadderReward";
    for (const auto& [status, steps, claimed, claims] : cases) {
        SCOPED_TRACE(std::string(status) + " " + std::to_string(steps) + " [" + claimed + "]");
        const std::size_t before = RequestsSeen(c_claim).size();
        Levers().AnswerNextWith(c_claim, "{\"scriptData\": {}}");
        Receive("");
        Receive(offer(status), record(steps, claimed));
        const auto sent = RequestsSeen(c_claim);
        ASSERT_EQ(sent.size(), before + (claims == -1 ? 0 : 1));
        if (claims != -1) {
            EXPECT_EQ(sent.back()["rewardIndex"].AsInt(), claims);
        }
    }
}

// One is claimed by itself; the other was paid already, and the client never heard of it.
TEST_F(Offers, AStepsRewardThatWasNeverReceivedIsShown) {
    const std::int64_t gold = Me().GetCurrencyCount(CurrencyType::softCurrency);
    const auto paid = [](int amount) {
        return "'awardedReward': {'currencyType': 'softCurrency', 'amountToGive': " + std::to_string(amount) + "}";
    };
    Levers().AnswerNextWith("Offers_ClaimLadderReward",
                            Json("{'scriptData': {'trackedResponseId': 'a', " + paid(30) + "}}"));
    Receive("{'offerInstanceId': 'ladder', 'config': {'ladderStepsBetweenRewards': 1, 'ladderRewards': [[{}, {}]]}}",
            "{'offerInstanceId': 'ladder', 'state': {'progression': 1}}");
    const auto* shown = AwaitDialog<DialogDefinition_TrackedResponseRecovery>();
    ASSERT_TRUE(shown);
    EXPECT_EQ(shown->TitleId, "STR_RECOVERED_REWARD_STEP_UP_COMET_TITLE");
    EXPECT_EQ(Me().GetCurrencyCount(CurrencyType::softCurrency), gold + 30);
    AnswerDialog({});

    Levers().AnswerNextWith("TrackedResponses_GetPending",
                            Json("{'scriptData': {'trackedResponses': {'offer_ladderReward|1': {" + paid(20) + "}}}}"));
    TrackedResponsesProvider::Instance()->InvalidateStateAndRefetch();
    GoHome();
    shown = AwaitDialog<DialogDefinition_TrackedResponseRecovery>();
    ASSERT_TRUE(shown);
    EXPECT_EQ(shown->TitleId, "STR_RECOVERED_REWARD_GENERIC_TITLE");
    EXPECT_EQ(shown->Reward->AmountToGive(), 20);
}

// Nobody looks at a ladder that is over, and a week later the server has forgotten what it owes.
TEST_F(Offers, PayAllThatALadderOwesOnceItIsOver) {
    constexpr const char* c_claim = "Offers_ClaimLadderReward";
    const auto record = [](const std::string& claimed) {
        return "{'offerInstanceId': 'ladder', 'state': {'progression': 3, 'claimedRewards': [" + claimed + "]}}";
    };
    // The first claim brings none, as where its answer was lost.
    for (const std::string& known : {std::string("null"), record("2, 1"), record("2, 1, 0")}) {
        Levers().AnswerNextWith(
            c_claim, Json("{'scriptData': {'awardedReward': {'currencyType': 'softCurrency', 'amountToGive': 30}, "
                          "'contextAgnosticPayloads': {'playerOfferEntryRecord': " +
                          known + "}}}"));
    }
    const std::int64_t gold = Me().GetCurrencyCount(CurrencyType::softCurrency);
    Receive(
        "{'offerInstanceId': 'ladder', 'status': 'ended', "
        "'config': {'ladderStepsBetweenRewards': 1, 'ladderRewards': [[{}, {}, {}]]}}",
        record(""));
    std::vector<std::int64_t> claimed;
    for (const services::Json& claim : RequestsSeen(c_claim)) claimed.push_back(claim["rewardIndex"].AsInt());
    EXPECT_THAT(claimed, ElementsAre(2, 1, 0));
    EXPECT_EQ(Me().GetCurrencyCount(CurrencyType::softCurrency), gold + 90);
}

// With the server's own step-up offer. Some rewards are claimed at once, as its ladder does; the others come by
// themselves, also after the end.
TEST_F(Offers, AWeekOfPurchasesPaysEachRewardOfTheLadderOnce) {
    Award(CurrencyType::hardCurrency, 5000);
    OfferPtr ladder;
    for (int quarter = 0; quarter < 60 && !ladder; ++quarter) {
        for (const OfferPtr& offer : Provider().GetAllActiveGlobalOffers())
            if (offer->config.hasProgression &&
                *offer->GetExpiryTime() > ServerTime::UTCTimeNow() + std::chrono::hours(150))
                ladder = offer;
        if (ladder) break;
        PassTime(c_day / 4);
        RunFor(10);  // the server asks for a fetch
    }
    ASSERT_TRUE(ladder);
    const std::string offerId = ladder->offerInstanceId, good = ladder->config.targetItems.front();
    Provider().EnrollInOffer(offerId);
    ASSERT_TRUE(RunUntil([&] { return told.contains("record"); }));

    const int rewards = static_cast<int>(ladder->config.ladderRewards.front().size());
    const int steps = rewards * ladder->config.ladderStepsBetweenRewards;
    for (int bought = 0; bought < steps; ++bought) {
        if (bought % 2 == 1) Levers().LoseNextAnswer("Store_PurchaseItemRequest");
        ASSERT_TRUE(PurchaseProvider::Instance()->StartPurchase(good, nullptr, offerId, {}));
        ASSERT_TRUE(RunUntil([] { return !PurchaseProvider::Instance()->IsPurchaseInProgress(); }, 60));
        RunFor(1);
        if (bought == 1) {
            const auto give = [](const RewardItem& reward, const std::string& trackingId, const ToldHoldings& told) {
                told.Give([&] { RewardHelper::ProcessRewardItem(reward, false); });
                TrackedResponsesProvider::Instance()->MarkTrackedResponseAsResolved(trackingId);
            };
            EXPECT_TRUE(OffersLadderRewardClaimProvider::Instance()->StartRewardClaim(offerId, 0, give));
            ASSERT_TRUE(RunUntil([&] { return StateOf(offerId).claimedRewards == std::vector{0}; }));
        }
        PassTime(c_day / 2);
    }
    for (int fetch = 0; fetch < rewards + 2; ++fetch) {
        PassTime(c_day / 2);
        Provider().FetchNow(true, true);
        RunFor(12);
    }
    const auto claims = RequestsSeen("Offers_ClaimLadderReward");
    std::set<std::int64_t> paid;
    for (const services::Json& claim : claims) EXPECT_TRUE(paid.insert(claim["rewardIndex"].AsInt()).second);
    EXPECT_EQ(std::ssize(paid), rewards);
    ExpectToHoldWhatTheServerSays();
}
