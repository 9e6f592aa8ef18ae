/*
 * Checks that daily deals change at midnight, are fetched again until new ones come, and are paid
 * for and granted once even if a message is lost. The fixture gives the player money and counts
 * the expiry messages, while the tests move the clock and script the server's mishaps.
 * DailyDealsProvider holds the deals, and a purchase goes through DailyDealsPurchaseProvider,
 * after which deals, cards and server state are compared.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/meta/store/model/deals/daily_deals_provider.h"
#include "game/meta/store/model/deals/deal_purchases.h"
#include "game/meta/store/model/store_messages.h"
#include "tests/game/meta/store/model/shopping.h"

namespace {

using testing::ElementsAre;

constexpr const char* c_getDeals = "DailyDeals_GetDeals";
constexpr const char* c_buyDeal = "DailyDeals_PurchaseDeal";

class Deals : public Shopping {
protected:
    Deals() {
        // Enough soft currency that a purchase fails only through the mishap under test.
        Award(CurrencyType::softCurrency, 10'000);
        Messaging::AddListener(Messages::OnDailyDealExpired, this, &Deals::OnChanged);
    }

    // Goes one second past the end, so the deals have surely expired and don't just reach their
    // last moment.
    void PassMidnight() { PassTime(std::chrono::milliseconds(Provider().TimeUntilDealsExpire()).count() + 1000); }
    std::vector<std::string> Cards() {
        std::vector<std::string> ids;
        for (const DailyDeal& deal : Provider().Deals()) ids.push_back(deal.unitId);
        return ids;
    }
    int Copies(const std::string& unitId) { return Me().GetUnitOrDefault(unitId).levelProgress; }
    static DailyDealsProvider& Provider() { return *DailyDealsProvider::Instance(); }

    int changes = 0;

private:
    void OnChanged() { ++changes; }
};

}  // namespace

TEST_F(Deals, ChangeAtMidnightAlsoWhenTheAnswerIsLost) {
    const std::vector<std::string> yesterday = Cards();
    ASSERT_EQ(yesterday.size(), 4u);
    EXPECT_TRUE(Provider().ShouldShowStoreNotifications());
    Provider().ClearStoreNotifications();
    EXPECT_FALSE(Provider().ShouldShowStoreNotifications());
    // Slots count from 1 and the list from 0, so "deal2" is the second entry. An unknown slot
    // gives null.
    EXPECT_EQ(Provider().GetDailyDealBySlotID("deal2")->unitId, yesterday[1]);
    EXPECT_EQ(Provider().GetDailyDealBySlotID("deal9"), nullptr);

    PassMidnight();
    RunFor(2);
    // More than 23 hours left can only mean that a new day's deals are in, as the old ones had run
    // out.
    EXPECT_GT(Provider().TimeUntilDealsExpire(), std::chrono::hours(23));
    EXPECT_TRUE(Provider().ShouldShowStoreNotifications());
    EXPECT_EQ(changes, 1);

    Provider().ClearStoreNotifications();
    Levers().LoseNextAnswer(c_getDeals);
    PassMidnight();
    EXPECT_TRUE(RunUntil([] { return Provider().TimeUntilDealsExpire() > std::chrono::hours(23); }));
    EXPECT_TRUE(Provider().ShouldShowStoreNotifications());
    const std::size_t fetches = RequestsSeen(c_getDeals).size();
    RunFor(60);
    EXPECT_EQ(RequestsSeen(c_getDeals).size(), fetches) << "they are known now";
}

TEST_F(Deals, AreAskedForAgainWhileTheServerStillHasTheOldOnes) {
    const std::string old =
        R"({"scriptData": {"dealsExpireAtUTC": 1700000000000, "newDeals": false, "currentDeals": [
            {"unitId": "uDrake", "rewards": [{"unitId": "uDrake", "amountToGive": 1}], "cost": {"currencyType": "softCurrency", "amount": 5}},
            {"unitId": "uDrake", "rewards": [{"unitId": "uDrake", "amountToGive": 1}]}]}})";
    // Three old answers are lined up, so the fourth request is the first to get new deals. After 5
    // seconds two have been sent, at 0 and 2; the others follow at about 6 and 14.
    const std::size_t before = RequestsSeen(c_getDeals).size();
    for (int answer = 0; answer < 3; ++answer) Levers().AnswerNextWith(c_getDeals, old);
    PassMidnight();
    RunFor(1);
    EXPECT_THAT(Cards(), ElementsAre("uDrake")) << "one without a price can't be shown";
    RunFor(4);
    EXPECT_EQ(RequestsSeen(c_getDeals).size(), before + 2);
    EXPECT_TRUE(RunUntil([&] { return Cards().size() == 4; }));
    EXPECT_EQ(RequestsSeen(c_getDeals).size(), before + 4) << "after 2, 4 and 8 seconds";
}

TEST_F(Deals, ArePaidAndGrantedOnceWhateverIsLost) {
    const struct {
        const char* name;
        std::function<void()> mishap;
        // The failing case comes first and leaves its deal unbought, so the next case can buy the
        // same one.
        bool succeeds;
    } cases[] = {{"the request", [&] { Levers().LoseNextRequest(c_buyDeal); }, false},
                 {"nothing", [] {}, true},
                 {"the answer", [&] { Levers().LoseNextAnswer(c_buyDeal); }, true}};
    std::size_t next = 0;
    for (const auto& loss : cases) {
        SCOPED_TRACE(loss.name);
        const DailyDeal deal = Provider().Deals()[next];
        const int copies = Copies(deal.unitId);
        std::vector<bool> ended;
        loss.mishap();
        // The price is built from the deal's own cost, so the payment matches what was offered.
        const auto price = UICost::FromInGameCurrency(deal.cost->CurrencyType(), deal.cost->Amount());
        ASSERT_TRUE(DailyDealsPurchaseProvider::Instance()->StartPurchase(
            deal.unitId, price, [&](bool success) { ended.push_back(success); }));
        ASSERT_TRUE(RunUntil([&] { return !ended.empty(); }, 60));
        RunFor(1);
        // A mishap may leave dialogs open, one after another, and they must be gone before the
        // next case.
        while (HasDialog()) {
            AnswerDialog({});
            RunFor(1);
        }
        // A list rather than a flag also catches a callback that comes twice.
        EXPECT_THAT(ended, ElementsAre(loss.succeeds));
        EXPECT_EQ(Copies(deal.unitId), copies + (loss.succeeds ? deal.rewards.front().AmountToGive() : 0));
        EXPECT_EQ(Provider().Deals()[next].alreadyBought, loss.succeeds);
        ExpectToHoldWhatTheServerSays();
        // Nothing may be left waiting on the server, or the purchase could still be granted later.
        EXPECT_EQ(PendingOnServer(), 0u);
        // Adds 1 after a success and 0 after a failure, so a bought deal is not tried again.
        next += loss.succeeds;
    }
}

TEST_F(Deals, ThatAreLockedSayForHowLong) {
    DailyDeal deal;
    deal.unlockLevel = Me().Level() + 2;
    EXPECT_TRUE(deal.IsLockedByPlayerLevel());
    EXPECT_EQ(deal.LevelsUntilUnlock(), 2);
    // An unlock level of 0 locks for nobody, whatever the player's level.
    deal.unlockLevel = 0;
    EXPECT_FALSE(deal.IsLockedByPlayerLevel());
}
