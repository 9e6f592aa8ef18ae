#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/core/services/tutorial_progress.h"
#include "game/core/text/text.h"
#include "game/meta/chests/model/claims/free_chests.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/meta/chests/model/claims/promo_codes.h"
#include "game/meta/chests/model/slots/slot_prices.h"
#include "game/meta/chests/model/slots/slot_requests.h"
#include "game/meta/chests/opening/chest_messages.h"
#include "game/online/providers/claims/tracked_responses_provider.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/player_requests.h"
#include "tests/game/client/online/test_client.h"

namespace {

using services::Json;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

constexpr const char* c_claim = "Gacha_ClaimBoxContents";

class Chests : public testing::Test, public TestClient {
protected:
    Chests() {
        SignIn();
        Messaging::AddListener(Messages::OnRequestTriggerTutorial, this, &Chests::OnTutorialTrigger);
        Messaging::AddListener(Messages::OnCometUnlockFailed, this, &Chests::OnClaimFailed);
    }

    bool Claim(GachaClaimType type, const GachaClaimPayload& payload = {}) {
        return GachaManager::Instance()->StartGachaBoxClaim(
            type, payload, 0,
            [this](bool gotData, const ClaimedGacha* claimed, const std::string& rawError) {
                told.push_back(gotData ? "got " + claimed->gachaDefId : "failed: " + rawError);
                if (gotData) TrackedResponsesProvider::Instance()->OnFinishOpeningGacha(claimed->trackedResponseId);
            },
            true);
    }
    void AwaitEnd() {
        ASSERT_TRUE(RunUntil([] { return !GachaManager::Instance()->IsBusy(); }, 60));
        EXPECT_FALSE(UIDialogManager::Instance()->IsDialogActiveOrQueued<DialogInstance_Server>());
        RunFor(1);
    }
    std::string TakeMessage() {
        RunFor(1);
        const auto* const dialog = ShownDialog<DialogDefinition_Info>();
        const std::string body = dialog ? dialog->BodyStringID : "";
        while (HasDialog()) {
            AnswerDialog({});
            RunFor(1);
        }
        return body;
    }
    std::size_t PendingOnServer() { return Ask("TrackedResponses_GetPending").ScriptData()["trackedResponses"].Size(); }
    void WinChest() {
        GachaManager::Dev_AwardNextMatchWinBox();
        RunFor(1);
    }
    static PlayerData& Me() { return PlayerManager::Player(); }
    static const MatchWinGachaBox* ChestIn(int slot) { return Me().Inventory()->GetCometForMatchWinSlot(slot); }

    std::vector<std::string> told;

private:
    void OnTutorialTrigger(const std::string& trigger) { told.push_back(trigger); }
    void OnClaimFailed() { told.push_back("OnCometUnlockFailed"); }
};

}  // namespace

TEST_F(Chests, AreOpenedOnceWhateverIsLost) {
    const struct {
        const char* name;
        std::function<void()> mishap;
        std::vector<std::string> told;
        const char* message;
    } cases[] = {
        {"nothing", [] {}, {"OnGachaClaimed", "got PeriodicFree"}, ""},
        {"the answer", [&] { Levers().LoseNextAnswer(c_claim); }, {"got PeriodicFree", "OnGachaClaimed"}, ""},
        {"an answer without data",
         [&] { Levers().AnswerNextWith(c_claim, "{}"); },
         {"OnCometUnlockFailed",
          "failed: No opened gachas found on the server. raw=got server response but scriptData "
          "failed to deserialize."},
         "STR_GACHACLAIM_ERROR_DIDNT_COMPLETE"},
        {"the request",
         [&] { Levers().LoseNextRequest(c_claim); },
         {"OnCometUnlockFailed", R"(failed: No opened gachas found on the server. raw={"error":"timeout"})"},
         "STR_GACHACLAIM_ERROR_DIDNT_COMPLETE"},
        {"the room on the disk",
         [&] { Levers().FailNext(c_claim, "SERVER_ERROR"); },
         {"OnCometUnlockFailed", R"(failed: No opened gachas found on the server. raw={"error":"SERVER_ERROR"})"},
         "STR_DIALOG_NOT_SAVED_BODY"},
    };
    PassTime(3 * 8 * 3600 * 1000);
    for (const auto& loss : cases) {
        SCOPED_TRACE(loss.name);
        loss.mishap();
        ASSERT_TRUE(Claim(GachaClaimType::Periodic));
        AwaitEnd();
        EXPECT_EQ(std::exchange(told, {}), loss.told);
        EXPECT_EQ(TakeMessage(), *loss.message ? QM::Text::Get(loss.message) : "");
        EXPECT_EQ(PendingOnServer(), 0u);
    }
    const Json sent = RequestsSeen(c_claim).front();
    EXPECT_EQ(sent.ToText(),
              R"({"claimType":"Periodic","hardCurrencyProvided":0,"useGachaTracking":0,"useResponseTracking":1})");
}

TEST_F(Chests, AreOpenedOneAtATimeForWhoeverAsked) {
    ASSERT_TRUE(Claim(GachaClaimType::Periodic));
    EXPECT_FALSE(Claim(GachaClaimType::Periodic));
    EXPECT_THAT(TakeMessage(), HasSubstr("IN_PROGRESS"));
    AwaitEnd();
    EXPECT_THAT(std::exchange(told, {}), ElementsAre("OnGachaClaimed", "got PeriodicFree"));

    Levers().DelayNext(c_claim, 2000);
    ASSERT_TRUE(Claim(GachaClaimType::Promo, "FIRSTCOMET"));
    Messaging::Dispatch(Messages::OnLogout);
    AwaitEnd();
    EXPECT_THAT(told, IsEmpty());
    EXPECT_EQ(PendingOnServer(), 1u);
}

TEST_F(Chests, TheirKindsAreAskedForUntilTheyHaveComeAndOffersAddTheirOwn) {
    const auto requests = [&] { return RequestsSeen("GetGachaDefinitions").size(); };
    Stop();
    Start();
    for (int failure = 0; failure < 2; ++failure) Levers().FailNext("GetGachaDefinitions", "SERVER_ERROR");
    GachaDefinition special;
    special.gachaBoxType = "OfferChest";
    GachaManager::AddOrUpdateGachaDefinition(special);
    SignIn();
    ASSERT_TRUE(RunUntil([] { return GachaManager::GetDefinitionByType("PeriodicFree") != nullptr; }, 10));
    EXPECT_EQ(requests(), 3u);
    EXPECT_TRUE(GachaManager::GetDefinitionByType("OfferChest"));
    EXPECT_TRUE(RunUntil([] { return Me().HasReceivedInventory(); }));
    RunFor(20);
    EXPECT_EQ(requests(), 3u);
}

TEST_F(Chests, SlotsEndAsTheServerHasThemWhateverIsLost) {
    constexpr const char* c_start = "Gacha_StartMatchWinBoxUnlock";
    constexpr const char* c_rush = "Gacha_RushMatchWinBox";
    std::vector<SlotAnswer> answers;
    const auto note = [&](SlotAnswer answer) { answers.push_back(answer); };
    const auto gems = [] { return Me().GetCurrencyCount(CurrencyType::hardCurrency); };
    const auto settled = [&](SlotAnswer answer) {
        return RunUntil([&] { return !answers.empty(); }, 60) && std::exchange(answers, {}) == std::vector{answer};
    };
    GachaManager::Dev_AwardCurrency(CurrencyType::hardCurrency, 100);
    WinChest();
    WinChest();

    Levers().LoseNextRequest(c_start);
    StartMatchWinBoxUnlock(0, note);
    EXPECT_TRUE(settled(SlotAnswer::Failed));
    Levers().FailNext(c_start, "SERVER_ERROR");
    StartMatchWinBoxUnlock(0, note);
    EXPECT_TRUE(settled(SlotAnswer::NotSaved));
    EXPECT_FALSE(ChestIn(0)->isUnlocking);
    Levers().LoseNextAnswer(c_start);
    StartMatchWinBoxUnlock(0, note);
    EXPECT_TRUE(settled(SlotAnswer::Done));
    EXPECT_TRUE(ChestIn(0)->IsActivelyUnlocking());
    StartMatchWinBoxUnlock(1, note);
    EXPECT_TRUE(settled(SlotAnswer::Outdated)) << "one at a time";
    EXPECT_FALSE(ChestIn(1)->isUnlocking);

    const std::int64_t before = gems(), price = GetNowHardCurrencyCost(*ChestIn(0));
    Levers().LoseNextRequest(c_rush);
    RushMatchWinBox(0, static_cast<int>(price), note);
    EXPECT_TRUE(settled(SlotAnswer::Failed));
    EXPECT_EQ(gems(), before);
    Levers().LoseNextAnswer(c_rush);
    RushMatchWinBox(0, static_cast<int>(price), note);
    EXPECT_TRUE(settled(SlotAnswer::Done));
    EXPECT_TRUE(ChestIn(0)->IsUnlockCompleted());
    EXPECT_EQ(gems(), before - price);
    RushMatchWinBox(1, GetNowHardCurrencyCost(*ChestIn(1)), note);
    EXPECT_TRUE(settled(SlotAnswer::Done));
    const std::int64_t reckoned = gems();
    Ask("Player_GetInventory");
    EXPECT_EQ(gems(), reckoned) << "the server tells the same";
}

TEST_F(Chests, ACodeGivesOneChestAndSaysWhyItGivesNone) {
    std::vector<std::string> feedback;
    const auto enter = [&](const char* code) {
        EXPECT_TRUE(ClaimPromoCode(code, [&](const PromoCodeFeedback& answer) {
            feedback.push_back(answer.messageId + (answer.isGood ? "!" : ""));
        }));
        AwaitEnd();
    };
    enter("NOSUCHCODE");
    enter("FIRSTCOMET");
    EXPECT_EQ(TakeMessage(), "STR_PROMO_CODE_SUCCESS_BODY");
    RunFor(3);
    TrackedResponsesProvider::Instance()->InvalidateStateAndRefetch();
    RunFor(1);
    EXPECT_THAT(feedback, ElementsAre("CODE_NOT_RECOGNIZED", "SUCCESS!"));
    EXPECT_EQ(PendingOnServer(), 1u) << "it waits until the player has seen it";
    EXPECT_FALSE(ClaimPromoCode("FIRSTCOMET", {}));
    EXPECT_EQ(TakeMessage(), QM::Text::Get("STR_GACHACLAIM_ERROR_PENDING_CLAIM"));
}

TEST_F(Chests, AFreeOneIsForeseenButNeverAFourth) {
    constexpr std::int64_t c_interval = 8 * 3600 * 1000;
    FreeChestForecast forecast;
    forecast.ReadInventory();
    const int atFirst = forecast.PendingBoxCount();
    EXPECT_FALSE(forecast.CountIfDue());
    for (int due = atFirst; due < 4; ++due) {
        PassTime(c_interval + 60'000);
        EXPECT_EQ(forecast.CountIfDue(), due < 3);
    }
    EXPECT_EQ(forecast.PendingBoxCount(), 3);
    EXPECT_TRUE(forecast.IsFull());

    Me().UpdateInventoryWithPeriodicBoxes(std::vector<PeriodicGachaBox>{}, 1);  // long ago: the server knows more
    forecast.ReadInventory();
    EXPECT_EQ(forecast.PendingBoxCount(), 0);
    RunFor(2);
    forecast.ReadInventory();
    EXPECT_EQ(forecast.PendingBoxCount(), 3);
}
