#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/core/services/season_pass.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/meta/store/model/dialogs.h"
#include "game/meta/store/model/purchases/purchase_provider.h"
#include "game/meta/store/model/store_messages.h"
#include "tests/game/meta/store/model/shopping.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr const char* c_buy = "Store_PurchaseItemRequest";
constexpr std::int64_t c_aDay = 24 * 3'600'000;

class Purchasing : public Shopping {
protected:
    Purchasing() { Messaging::AddListener(Messages::OnVirtualGoodPurchaseComplete, this, &Purchasing::OnComplete); }

    bool Buy(const std::string& storeId) {
        return PurchaseProvider::Instance()->StartPurchase(
            storeId, [this](bool success) { told.push_back(success ? "bought" : "failed"); });
    }
    void AwaitEnd() {
        ASSERT_TRUE(RunUntil([] { return !PurchaseProvider::Instance()->IsPurchaseInProgress(); }, 60));
        EXPECT_FALSE(UIDialogManager::Instance()->IsDialogActiveOrQueued<DialogInstance_Server>());
    }
    std::string TakeMessage() {
        RunFor(1);
        const auto* const dialog = ShownDialog<DialogDefinition_General>();
        const std::string body = dialog ? dialog->BodyText : "";
        while (HasDialog()) {
            AnswerDialog({});
            RunFor(1);
        }
        return body;
    }
    void PassADay() {
        Levers().MoveClock(c_aDay);
        Award(CurrencyType::shopShard1, 1);  // the server keeps the time of what it writes
    }
    static StoreItemPtr Item(const std::string& id) { return StoreManager::Instance()->GetStoreItem(id); }

    std::vector<std::string> told;

private:
    void OnComplete(bool success, const std::string& storeId) { told.push_back(storeId + (success ? "+" : "-")); }
};

}  // namespace

TEST_F(Purchasing, ArePaidAndGrantedOnceWhateverIsLost) {
    const struct {
        const char* name;
        std::function<void()> mishap;
        bool succeeds;
    } cases[] = {
        {"nothing", [] {}, true},
        {"the answer", [&] { Levers().LoseNextAnswer(c_buy); }, true},
        {"the request", [&] { Levers().LoseNextRequest(c_buy); }, false},
        {"the answer, and the first list of what is pending",
         [&] {
             Levers().LoseNextAnswer(c_buy);
             Levers().LoseNextAnswer("TrackedResponses_GetPending");
         },
         true},
    };
    GoHome();
    for (const char* good : {"goldPack1", "spellPack"}) {
        for (const auto& loss : cases) {
            SCOPED_TRACE(std::string(good) + ": " + loss.name);
            const std::int64_t gems = Held(CurrencyType::hardCurrency);
            const int count = Item(good)->PurchasedCount();
            loss.mishap();
            ASSERT_TRUE(Buy(good));
            EXPECT_FALSE(Buy(good)) << "one at a time";
            AwaitEnd();
            const std::string id = good;
            EXPECT_EQ(std::exchange(told, {}), loss.succeeds ? std::vector<std::string>({id + "+", "bought"})
                                                             : std::vector<std::string>({id + "-", "failed"}));
            EXPECT_EQ(TakeMessage(), loss.succeeds ? "" : QM::Text::Get("STR_GENERIC_CONNECTION_ERROR_BODY"));
            EXPECT_EQ(Held(CurrencyType::hardCurrency) < gems, loss.succeeds);
            EXPECT_EQ(Item(good)->PurchasedCount(), count + loss.succeeds);
            ExpectToHoldWhatTheServerSays();
            EXPECT_EQ(PendingOnServer(), 0u);
        }
    }
}

TEST_F(Purchasing, AreAskedForEveryHalfMinuteHoweverOftenTheListIsLost) {
    Levers().LoseNextAnswer(c_buy);
    for (int list = 0; list < 7; ++list) Levers().LoseNextAnswer("TrackedResponses_GetPending");
    ASSERT_TRUE(Buy("goldPack1"));
    double pause = 0, longest = 0;
    ASSERT_TRUE(RunUntil(
        [&] {
            pause = TrackedResponsesProvider::Instance()->IsFetching() ? 0 : pause + c_frame;
            longest = std::max(longest, pause);
            return !PurchaseProvider::Instance()->IsPurchaseInProgress();
        },
        400));
    EXPECT_NEAR(longest, 30, 0.5);
    EXPECT_THAT(told, ElementsAre("goldPack1+", "bought"));
}

TEST_F(Purchasing, TellWhyTheyFailed) {
    const std::pair<services::Json, const char*> cases[] = {
        {ParseJson(R"({"OFFER_EXPIRED_OR_UNKNOWN": true})"), "STR_USER_ERROR_STORE_PURCHASE_OFFER_EXPIRED_BODY"},
        {"PRICE_HAS_CHANGED", "STR_USER_ERROR_STORE_PURCHASE_FAILED_BODY"},
        {"SERVER_ERROR", "STR_DIALOG_NOT_SAVED_BODY"},
    };
    for (const auto& [error, body] : cases) {
        Levers().FailNext(c_buy, error);
        ASSERT_TRUE(Buy("goldPack1"));
        AwaitEnd();
        EXPECT_EQ(TakeMessage(), QM::Text::Get(body));
    }
    EXPECT_THAT(std::exchange(told, {}),
                ElementsAre("goldPack1-", "failed", "goldPack1-", "failed", "goldPack1-", "failed"));

    Levers().AnswerNextWith(c_buy, R"({"scriptData": {"trackedResponseId": "store|1", "result": {
        "virtualGoodCode": "goldPack1", "currencyShortCode": "hardCurrency", "currencyConsumed": 50}}})");
    const std::int64_t gems = Held(CurrencyType::hardCurrency);
    ASSERT_TRUE(Buy("goldPack1"));
    AwaitEnd();
    EXPECT_EQ(Held(CurrencyType::hardCurrency), gems - 50) << "the server took it";
    EXPECT_THAT(told, ElementsAre("goldPack1-", "failed"));
}

TEST_F(Purchasing, DontStartWithoutGoodPriceOrMoney) {
    EXPECT_FALSE(Buy("unknown"));
    bool topupShown = false;
    const auto dear = UICost::FromInGameCurrency(CurrencyType::hardCurrency, 1'000'000);
    EXPECT_FALSE(PurchaseProvider::Instance()->StartPurchase("goldPack1", dear, {}, {}, topupShown));
    EXPECT_TRUE(topupShown);
    EXPECT_FALSE(PurchaseProvider::Instance()->IsPurchaseInProgress());
    EXPECT_FALSE(PurchaseProvider::Instance()->StartPurchase("goldPack1", UICost::FromRealMoney("1 EUR", "EUR", 1), {},
                                                             {}, topupShown));
    EXPECT_FALSE(topupShown);
    EXPECT_THAT(RequestsSeen(c_buy), IsEmpty());
}

TEST_F(Purchasing, MayFollowOneAnother) {
    const auto buyAnother = [this](bool /*success*/) { EXPECT_TRUE(Buy("goldPack2")); };
    ASSERT_TRUE(PurchaseProvider::Instance()->StartPurchase("goldPack1", buyAnother));
    AwaitEnd();
    EXPECT_THAT(told, ElementsAre("goldPack1+", "goldPack2+", "bought"));
    const auto sent = RequestsSeen(c_buy);
    EXPECT_EQ(sent.front().ToText(), R"({"shortCode":"goldPack1","virtualGoodSourceHint":"?","quantity":1,)"
                                     R"("currencyShortCode":"hardCurrency","currencyToSpend":50,"offerId":null})");
}

TEST_F(Purchasing, OfWhoeverHasLoggedOutEndWithoutAnotherWord) {
    Levers().DelayNext(c_buy, 2000);
    ASSERT_TRUE(Buy("goldPack1"));
    Messaging::Dispatch(Messages::OnLogout);
    RunFor(0.1);
    EXPECT_FALSE(PurchaseProvider::Instance()->IsPurchaseInProgress());
    EXPECT_THAT(told, ElementsAre("goldPack1-", "failed"));
    RunFor(5);
    ExpectToHoldWhatTheServerSays();
    EXPECT_EQ(told.size(), 2u);
    EXPECT_EQ(PendingOnServer(), 1u) << "the next start shows it";
}

TEST_F(Purchasing, AreShownAfterARestartAndNotCountedAgain) {
    for (const char* good : {"goldPack1", "spellPack", "stepUpComet", "vipPass"}) {
        SCOPED_TRACE(good);
        const StoreItemPtr item = Item(good);
        if (!item) continue;
        Levers().LoseNextAnswer(c_buy);
        ASSERT_TRUE(Buy(good));
        RunFor(2);
        PassADay();
        Restart();
        const std::int64_t gold = Held(CurrencyType::softCurrency);
        ExpectToHoldWhatTheServerSays();
        GoHome();
        RunFor(3);
        if (HasDialog()) AnswerDialog("button0");  // a comet is announced
        RunFor(3);
        EXPECT_EQ(Held(CurrencyType::softCurrency), gold);
        ExpectToHoldWhatTheServerSays();
        EXPECT_EQ(PendingOnServer(), 0u);
    }
}

TEST_F(Purchasing, AreCountedOnceWheneverTheServerTellsHowManyThereWere) {
    GoHome();
    Levers().LoseNextAnswer(c_buy);
    ASSERT_TRUE(Buy("goldPack1"));
    RunFor(2);
    Item("goldPack1")->SetPreviouslyPurchased(1);  // while the client still asks what became of it
    AwaitEnd();
    EXPECT_EQ(Item("goldPack1")->PurchasedCount(), 1);

    Item("goldPack1")->SetPreviouslyPurchased(0);  // after a restart, until its catalogue comes
    EXPECT_TRUE(Purchases::Get().ReplayPurchaseResultAfterReboot(
        ParseJson(R"({"scriptData": {"trackedResponseId": "store|1", "result": {
        "virtualGoodCode": "goldPack1", "rewardItems": [{"currencyType": "softCurrency", "amountToGive": 1}]}}})")));
    EXPECT_EQ(Item("goldPack1")->PurchasedCount(), 1);
}

// The first is bought on the season's last day.
TEST_F(Purchasing, OfASeasonsPassAreForThatSeasonWheneverTheyAreShown) {
    for (const bool isOver : {true, false}) {
        SCOPED_TRACE(isOver);
        Levers().LoseNextAnswer(c_buy);
        ASSERT_TRUE(Buy("vipPass"));
        RunFor(2);
        if (isOver) PassADay();
        Restart();
        GoHome();
        EXPECT_TRUE(AwaitDialog<DialogDefinition_PurchaseSuccess_VipPass>());
        AnswerDialog({});
        RunFor(2);
        EXPECT_EQ(SeasonPass::IsVip(), !isOver);
    }
}

// One that nobody has seen yet isn't taken for the one whose request was lost.
TEST_F(Purchasing, LeaveEarlierOnesToTheHomeScreen) {
    Levers().LoseNextAnswer(c_buy);
    ASSERT_TRUE(Buy("goldPack1"));
    RunFor(2);
    Restart();
    ASSERT_TRUE(TrackedResponsesProvider::Instance()->AreTrackedResponsesPending("store"));
    const std::int64_t gems = Held(CurrencyType::hardCurrency);
    Levers().LoseNextRequest(c_buy);
    ASSERT_TRUE(Buy("goldPack1"));
    AwaitEnd();
    EXPECT_EQ(TakeMessage(), QM::Text::Get("STR_GENERIC_CONNECTION_ERROR_BODY"));
    EXPECT_EQ(Held(CurrencyType::hardCurrency), gems);
    EXPECT_EQ(PendingOnServer(), 1u);
    GoHome();
    EXPECT_EQ(PendingOnServer(), 0u);
    ExpectToHoldWhatTheServerSays();
}
