#include <gmock/gmock.h>

#include "game/core/text/text.h"
#include "game/online/providers/claims/recovery_dialog_definition.h"
#include "game/online/providers/claims/tracked_response_flow_manager.h"
#include "game/online/providers/claims/tracked_responses_provider.h"
#include "game/online/providers/online_surroundings.h"
#include "game/ui/input/pointer_input_module.h"
#include "game/ui/screens/base_screen.h"
#include "tests/game/client/online/test_client.h"

namespace {

using services::Json;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

constexpr const char* c_claim = "ConsumePendingRewards";
constexpr const char* c_list = "TrackedResponses_GetPending";
constexpr const char* c_resolve = "TrackedResponses_MarkResolved";

struct PayRequest : BaseRequest {
    PayRequest() : BaseRequest(c_claim) {
        SetEventAttribute("rewardEntryType", "MatchPlayed");
        SetEventAttribute("useTrackedResponses", true);
    }
};

struct Pay : TrackableScriptData {
    void Fields(RecordFields& field) {
        TrackableScriptData::Fields(field);
        field("results", results);
    }
    int Amount() const {
        return results.empty() ? 0 : static_cast<int>(results[0]["rewardItems"].At(0)["amountToGive"].AsInt());
    }
    std::vector<Json> results;
};

// Takes the place of the game's own flow for the pay of a match.
class PayFlow : public TrackedResponseFlowManager<PayFlow, TrackableResponse<Pay>, Pay> {
public:
    static void Describe(engine::TypeBuilder<PayFlow>& type) { type.Class<TrackedResponseFlowManager>("PayFlow"); }
    bool AutoInstantiate() const override { return false; }
    bool ShouldRun() const override { return false; }

    std::vector<int> recovered;

private:
    std::string TrackedResponsePrefix() const override { return "consume_p_rew"; }
    bool HandleHomescreenTrackedResponseResolution(const Pay& pay) override {
        recovered.push_back(pay.Amount());
        return true;
    }
};

class Claims : public testing::Test, public TestClient, public RecoveredRewards, public Purchases {
public:
    Claims() { SignInAtHome(); }
    ~Claims() override { EXPECT_THAT(errors, IsEmpty()); }

    void SignInAtHome() {
        Restart();
        RecoveredRewards::Set(this);
        Purchases::Set(this);
        engine::SceneObject::New("Flow").AddComponent<PayFlow>();
        Tracked().InvalidateStateAndRefetch();
        ComeHome();
    }
    void ComeHome() {
        Messaging::Dispatch(Messages::OnScrnShowCompl, &engine::SceneObject::New("Home").AddComponent<BaseScreen>());
        RunFor(3);
    }
    void EarnPay() {
        Ask("Matchmaking_StartBotMatch", R"({"type": 1})");
        Ask("Matchmaking_EndBotMatch", R"({"winnerIdx": 0, "playerScore": 3, "opponentScore": 0})");
    }
    bool Claim(bool resends = true) {
        const auto told = [this](bool success, const Pay* pay, const std::string& rawError, const std::string& id) {
            outcomes.push_back(success ? std::to_string(pay->Amount()) : rawError);
            Tracked().MarkTrackedResponseAsResolved(id);
        };
        return PayFlow::Instance()->StartPurchaseOrClaim(SpinnerAppearance::Imposing, {}, PayRequest(), told, true,
                                                         true, resends, true);
    }
    void AwaitEnd() {
        ASSERT_TRUE(RunUntil([] { return !PayFlow::Instance()->IsBusy(); }, 60));
        EXPECT_FALSE(PointerInputModule_QM::IsBlockingAllInput());
        EXPECT_FALSE(UIDialogManager::Instance()->IsDialogActiveOrQueued<DialogInstance_Server>());
        RunFor(3);
    }
    std::int64_t Gold() {
        const auto details = Ask(services::BackendClient::Current(), services::BackendRequest::AccountDetails());
        return details.body["currencies"]["softCurrency"].AsInt();
    }
    void ListAsPending(const std::string& responses) {
        Levers().AnswerNextWith(c_list, R"({"scriptData": {"trackedResponses": {)" + responses + "}}}");
        Tracked().DEBUG_RunBootLogicNow = true;
        RunFor(1);
    }
    static TrackedResponsesProvider& Tracked() { return *TrackedResponsesProvider::Instance(); }

    bool IsHomeScreen(const BaseScreen&) const override { return true; }
    void OpenChest(const ClaimedGacha& claim) override { outcomes.push_back(claim.gachaDefId); }
    bool IsAGachaTypeResult(const Json& result) const override { return result.Has("chest"); }
    bool ReplayPurchaseResultAfterReboot(const Json& response) override {
        outcomes.push_back(response["name"].AsString());
        return true;
    }

    std::vector<std::string> outcomes;
};

TEST_F(Claims, PayOnceWhateverIsLost) {
    const struct {
        const char* name;
        std::function<void()> mishap;
        std::size_t requests;
    } cases[] = {
        {"nothing", [] {}, 1},
        {"the request", [&] { Levers().LoseNextRequest(c_claim); }, 2},
        {"the answer", [&] { Levers().LoseNextAnswer(c_claim); }, 1},
        {"the answer, and the list is unreadable",
         [&] {
             Levers().LoseNextAnswer(c_claim);
             Levers().AnswerNextWith(c_list, R"({"scriptData": {"trackedResponses": 7}})");
         },
         1},
        {"an unreadable answer", [&] { Levers().AnswerNextWith(c_claim, R"({"scriptData": {"results": 7}})"); }, 2},
    };
    for (const auto& lost : cases) {
        SCOPED_TRACE(lost.name);
        EarnPay();
        const std::int64_t before = Gold();
        const int sentBefore = GSRequestTracker::GetRequestTrackingData(c_claim).SentCount;
        lost.mishap();
        ASSERT_TRUE(Claim());
        AwaitEnd();
        EXPECT_THAT(std::exchange(outcomes, {}), ElementsAre("20"));
        EXPECT_EQ(Gold() - before, 20);
        EXPECT_EQ(GSRequestTracker::GetRequestTrackingData(c_claim).SentCount - sentBefore, lost.requests);
        EXPECT_EQ(Ask(c_list).ScriptData()["trackedResponses"].Size(), 0u);
    }
}

TEST_F(Claims, ARestartBeforeTheAnswerShowsTheRewardAtHomeOnce) {
    EarnPay();
    Levers().LoseNextAnswer(c_claim);
    Claim();
    RunFor(1);
    SignInAtHome();
    EXPECT_THAT(PayFlow::Instance()->recovered, ElementsAre(20));
    SignInAtHome();
    EXPECT_THAT(PayFlow::Instance()->recovered, IsEmpty());
    EXPECT_THAT(outcomes, IsEmpty());
}

TEST_F(Claims, WhatWasSeenIsNotShownAgainThoughTheServerWasNeverTold) {
    EarnPay();
    Levers().LoseNextRequest(c_resolve);
    Claim();
    AwaitEnd();
    SignInAtHome();
    EXPECT_THAT(PayFlow::Instance()->recovered, IsEmpty());
    EXPECT_EQ(Ask(c_list).ScriptData()["trackedResponses"].Size(), 0u);
    EXPECT_EQ(engine::StoredSettings::GetText("TrRsResolved"), "");

    // A reload in between fetches a list that has it.
    EarnPay();
    std::string shown;
    const auto show = [&](bool, const Pay*, const std::string&, const std::string& id) { shown = id; };
    PayFlow::Instance()->StartPurchaseOrClaim(SpinnerAppearance::Imposing, {}, PayRequest(), show, true, true, true,
                                              true);
    AwaitEnd();
    Messaging::Dispatch(Messages::OnReloadGame);
    RunFor(3);
    ASSERT_TRUE(Tracked().AreTrackedResponsesPending("consume_p_rew"));
    Levers().LoseNextRequest(c_resolve);
    Tracked().MarkTrackedResponseAsResolved(shown);
    ComeHome();
    EXPECT_THAT(PayFlow::Instance()->recovered, IsEmpty());
}

TEST_F(Claims, WhatAnotherServerHasLeftCostsNoConnection) {
    std::string left = "store|" + std::string(3'000'000, 'x');
    for (int i = 0; i < 2000; ++i) left += ",x,store|" + std::to_string(i);
    engine::StoredSettings::SetText("TrRsResolved", left);
    SignInAtHome();
    EXPECT_FALSE(RunUntil([] { return !Session().IsAvailable(); }, 10));
    EXPECT_TRUE(engine::StoredSettings::GetText("TrRsResolved").empty());
}

TEST_F(Claims, FailuresAreToldToCallerAndPlayer) {
    const auto expectTold = [&](const char* textId) {
        const auto* const dialog = AwaitDialog<DialogDefinition_Info>();
        ASSERT_TRUE(dialog);
        EXPECT_EQ(dialog->BodyStringID, QM::Text::Get(textId));
        AnswerDialog("button0");
    };
    Levers().LoseNextRequest(c_claim);
    EXPECT_TRUE(Claim(false));
    EXPECT_FALSE(Claim());
    AwaitEnd();
    expectTold("STR_GACHACLAIM_ERROR_DIDNT_COMPLETE");

    Levers().FailNext(c_claim, "NOPE");
    Claim();
    AwaitEnd();
    expectTold("STR_GACHACLAIM_ERROR_GENERIC");
    Levers().FailNext(c_claim, "SERVER_ERROR");
    Claim();
    AwaitEnd();
    expectTold("STR_DIALOG_NOT_SAVED_BODY");
    EXPECT_THAT(outcomes, ElementsAre(HasSubstr("No Tracked Response found on the server. raw="), HasSubstr("NOPE"),
                                      HasSubstr("SERVER_ERROR")));

    EarnPay();
    Ask(services::BackendClient::Current(), PayRequest().Request());
    Tracked().InvalidateStateAndRefetch();
    RunFor(3);
    EXPECT_FALSE(Claim());
    expectTold("STR_GACHACLAIM_ERROR_PENDING_CLAIM");
    RunFor(1);
    EXPECT_THAT(PayFlow::Instance()->recovered, ElementsAre(20));
}

// Nothing is asked or taken in the name of whoever signs in next.
TEST_F(Claims, EndWithoutAWordWhenThePlayerLogsOut) {
    Levers().LoseNextRequest(c_claim);
    ASSERT_TRUE(Claim());
    RunFor(1);
    Session().LogOut();
    ASSERT_TRUE(RunUntil([] { return !PayFlow::Instance()->IsBusy(); }, 2));
    EXPECT_FALSE(HasDialog());
    EXPECT_EQ(outcomes.size(), 1u);
    ASSERT_TRUE(RunUntil([] { return Session().IsAvailable(); }));
    Session().Login();
    RunFor(15);
    EXPECT_EQ(outcomes.size(), 1u);
    EXPECT_EQ(RequestsSeen(c_claim).size(), 1u);
}

TEST_F(Claims, LeftoversComeOneGroupAfterTheOther) {
    std::string pays;
    for (int i = 0; i < 12; ++i) pays += ", \"consume_p_rew|" + std::to_string(i) + "\": {}";
    ListAsPending(
        R"("no bar": {}, "unknown|1": {}, "gacha|1": {"gachaDefId": "chest"}, "consume_p_rew|bad": {"results": 1},
                     "store|1": {"name": "purchase", "scriptData": {"result": {"chest": 1}}})" +
        pays);
    for (int announced = 0; announced < 2; ++announced) {
        ASSERT_TRUE(AwaitDialog<DialogDefinition_Info>());
        EXPECT_THAT(PayFlow::Instance()->recovered, IsEmpty());
        AnswerDialog("button0");
    }
    RunFor(1);
    EXPECT_THAT(outcomes, ElementsAre("purchase", "chest"));
    EXPECT_EQ(PayFlow::Instance()->recovered.size(), 10u);
    Tracked().OnFinishOpeningGacha("gacha|1");
    RunFor(1);
    EXPECT_EQ(RequestsSeen(c_resolve).size(), 12u);
}

}  // namespace
