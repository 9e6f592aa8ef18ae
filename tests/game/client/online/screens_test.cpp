#include <gmock/gmock.h>

#include "engine/device/input.h"
#include "engine/objects/scene.h"
#include "engine/time/clock.h"
#include "game/core/text/text.h"
#include "game/match/flow/game_manager.h"
#include "game/online/matchmaking/game_server_real_time.h"
#include "game/online/matchmaking/matchmaking_requests.h"
#include "game/online/providers/claims/recovery_dialog_definition.h"
#include "game/online/providers/claims/tracked_responses_provider.h"
#include "game/online/providers/online_surroundings.h"
#include "game/online/screens/login_screen.h"
#include "game/online/screens/login_widgets.h"
#include "game/online/screens/matchmaking_panel.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/rewards/reward_item.h"
#include "game/sim/sync/hash_buffer.h"
#include "game/social/model/players/social_data_store.h"
#include "game/social/presence/presence.h"
#include "game/social/presence/social_messages.h"
#include "game/ui/cameras/ui_camera.h"
#include "game/ui/input/pointer_input_module.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/standard_dialogs/auth_conflict.h"
#include "game/ui/text/ui_text.h"
#include "game/widgets/dialogs/match_dialogs.h"
#include "services/backend/real_time_client.h"
#include "services/backend/traffic.h"
#include "tests/game/client/online/test_client.h"
#include "tests/game/client/online/test_platform.h"

namespace {

using services::Json;
using testing::HasSubstr;
using testing::IsEmpty;

class OnlineScreens : public testing::Test, public TestClient {
public:
    ~OnlineScreens() override { EXPECT_THAT(errors, IsEmpty()); }

    static engine::SceneObject* Shown(const std::string& name) {
        engine::SceneObject* found = nullptr;
        engine::Scenes::ForEachActive([&](engine::Component& component) {
            if (component.sceneObject().Name() == name) found = &component.sceneObject();
            return !found;
        });
        return found;
    }
    static std::string TextOf(const std::string& name) {
        std::string text = "hidden";
        engine::Scenes::ForEachActive([&](engine::Component& component) {
            const auto* const label = dynamic_cast<UIText*>(&component);
            if (label && label->sceneObject().Name() == name) text = label->Text();
            return true;
        });
        return text;
    }
    void Tap(const std::string& name) {
        ASSERT_TRUE(Shown(name)) << name;
        const auto corners = engine::RectTransform::Of(*Shown(name))->WorldCorners();
        const engine::Vec3 middle = UICamera::GetMainUICamera()->WorldToScreen((corners[0] + corners[2]) / 2);
        for (const engine::TouchPhase touch : {engine::TouchPhase::Began, engine::TouchPhase::Ended}) {
            engine::InputSource::Finger({.phase = touch, .position = {middle.x, middle.y}});
            Frame();
        }
    }
};

class LoggingIn : public OnlineScreens {
public:
    LoggingIn() {
        changeServerSettings = TestPlatform::BelieveEveryCredential;
        Start();
        RunUntil([&] { return phase == Phase::Login; });
        Messaging::AddListener(Messages::OnPlayerLoggedIn, this, &LoggingIn::OnPlayerLoggedIn);
    }
    void ShowScreen() {
        UIStage::Show("LoginScreen");  // its panel shows the screen
        RunFor(1);
    }
    std::string MakeOwnerOfAccount() {
        const auto other = AnotherDevice();
        Ask(*other, services::BackendRequest::SocialConnect("GY", platform.ServerAuthCode(), "Owner", true));
        return other->UserId();
    }
    void OnPlayerLoggedIn() { ++loggedIn; }
    // The first answer comes two seconds after its time-out has brought the button back.
    void SignUpWhileTheServerIsSlow(bool pressesAgain) {
        ShowScreen();
        Levers().DelayNext(".registration", 12'000);
        Tap("NewPlayer");
        ASSERT_TRUE(RunUntil([] { return Shown("NewPlayer"); }, 11));
        RunFor(1);  // until the spinner has gone
        if (pressesAgain) Tap("NewPlayer");
        ASSERT_TRUE(RunUntil([&] { return loggedIn == 1; }));
        const std::string player = Session().UserId();
        RunFor(15);
        EXPECT_EQ(loggedIn, 1);
        EXPECT_EQ(RequestsSeen(".registration").size(), pressesAgain ? 2u : 1u);
        EXPECT_EQ(Session().UserId(), player);
        EXPECT_EQ(Ask(services::BackendClient::Current(), services::BackendRequest::AccountDetails())
                      .body["userId"]
                      .AsString(),
                  player);
        EXPECT_FALSE(HasDialog() || Shown("NewPlayer"));
        Restart();
        EXPECT_EQ(Session().UserId(), player);
    }

    TestPlatform platform;
    int loggedIn = 0;
};

TEST_F(LoggingIn, OneTapMakesAPlayerAndEveryFailureGivesTheButtonBack) {
    ShowScreen();
    EXPECT_FALSE(Shown("Platform") || Shown("Continue") || Shown("Asking"));
    engine::Scenes::FindFirst<LoginScreen>()->OnLoginWithSocialAccountClicked();

    Levers().FailNext(".registration", "NOPE");
    Levers().LoseNextRequest(".registration");
    for (int failure = 0; failure < 2; ++failure) {
        Tap("NewPlayer");
        EXPECT_TRUE(RunUntil([] { return Shown("NewPlayer") && !HasDialog(); }, 11));
        RunFor(1);
    }
    EXPECT_EQ(RequestsSeen(".registration").size(), 2u);

    Levers().SetOffline(true);
    RunFor(1);
    Tap("NewPlayer");
    EXPECT_FALSE(Shown("NewPlayer"));
    Levers().SetOffline(false);
    EXPECT_TRUE(RunUntil([&] { return loggedIn == 1; }));
    EXPECT_EQ(TextOf("Status"), QM::Text::Get("STR_BACKEND_CONNECTED"));
    EXPECT_FALSE(HasDialog());
}

TEST_F(LoggingIn, OneTapMakesAPlayerWhenItsAnswerComesAfterTheTimeOut) {
    SignUpWhileTheServerIsSlow(false);
}

TEST_F(LoggingIn, TwoTapsMakeOnePlayerWhenTheFirstAnswerComesAfterTheTimeOut) {
    SignUpWhileTheServerIsSlow(true);
}

TEST_F(LoggingIn, ATapWhileSomebodyIsSignedInRegistersNobody) {
    ShowScreen();
    Session().Login();
    ASSERT_TRUE(RunUntil([] { return GameServerBackend::IsSignedIn(); }));
    Tap("NewPlayer");
    EXPECT_TRUE(RunUntil([&] { return loggedIn == 1; }));
    EXPECT_EQ(RequestsSeen(".registration").size(), 1u);
    EXPECT_FALSE(HasDialog());
}

TEST_F(LoggingIn, ANewPlayerTakesTheSavedOnesPlaceOnlyOnceTheServerHasRefusedThatOne) {
    Session().Login();
    ASSERT_TRUE(RunUntil([&] { return phase == Phase::FrontEnd; }));
    const std::string player = Session().UserId();
    Levers().RefuseTokens(player);
    Levers().SetOffline(true);
    RunFor(0.5);
    Levers().SetOffline(false);
    ASSERT_TRUE(RunUntil([] { return Session().State() == BackEndState::Available; }));
    ShowScreen();
    engine::Scenes::FindFirst<LoginScreen>()->OnNewUserClicked();  // by a finger once no dialog lies over it
    ASSERT_TRUE(RunUntil([] { return GameServerBackend::IsSignedIn(); }));
    EXPECT_EQ(Session().UserId(), player);

    Levers().RefuseTokens(player);
    GameServerBackend::SetPassword("another's");
    Restart();
    EXPECT_NE(Session().UserId(), player);
    EXPECT_EQ(RequestsSeen(".authentication").size(), 1u);
}

TEST_F(LoggingIn, TheGamesServiceFailsAndThenMakesAPlayerOfItsName) {
    platform.answersAtOnce = platform.succeeds = false;
    platform.Connect();
    ShowScreen();
    EXPECT_TRUE(Shown("Asking"));
    platform.AnswerNow();
    RunFor(0.2);
    EXPECT_FALSE(Shown("Asking") || Shown("Continue"));

    platform.answersAtOnce = true;
    Tap("Platform");
    ASSERT_TRUE(AwaitDialog<DialogDefinition_General>());
    AnswerDialog("button0");
    RunFor(1);
    platform.succeeds = true;
    Tap("Platform");
    ASSERT_TRUE(AwaitDialog<DialogDefinition_General>());
    EXPECT_FALSE(Shown("NewPlayer"));
    AnswerDialog("button0");
    EXPECT_TRUE(RunUntil([&] { return loggedIn == 1; }));
    EXPECT_EQ(Session().DisplayName(), "Marrow");
    EXPECT_FALSE(HasDialog());
}

TEST_F(LoggingIn, TheOwnerOfTheGamesServicesAccountIsSignedInWithoutATap) {
    const std::string owner = MakeOwnerOfAccount();
    platform.answersAtOnce = false;
    platform.Connect();
    ShowScreen();
    EXPECT_FALSE(GameServerBackend::IsSignedIn());
    engine::SceneObject& unseen = engine::SceneObject::New("Unseen");
    unseen.SetActive(false);
    const auto& link = unseen.AddComponent<SocialLoginButton>();
    EXPECT_EQ(link.Dev_Status(), "NotLoggedIn");

    platform.AnswerNow();
    RunFor(5);
    EXPECT_EQ(loggedIn, 1);
    EXPECT_EQ(Session().UserId(), owner);
    EXPECT_FALSE(HasDialog() || Shown("Asking"));
    EXPECT_EQ(link.Dev_Status(), "LoggedIn");
    platform.isSignedIn = false;
    EXPECT_EQ(link.Dev_Status(), "AuthenticatedOnServer");
}

TEST_F(LoggingIn, ANewPlayerMayGiveWayToTheOneOfTheGamesServicesAccount) {
    platform.Connect();
    ShowScreen();
    RunFor(2);
    const std::string owner = MakeOwnerOfAccount();
    Tap("NewPlayer");
    ASSERT_TRUE(AwaitDialog<DialogDefinition_AuthConflict>());
    AnswerDialog("UseTheirs");
    ASSERT_TRUE(AwaitDialog<DialogDefinition_General>());
    AnswerDialog("button1");
    RunFor(5);
    EXPECT_EQ(Session().UserId(), owner);
    EXPECT_THAT(reloads, testing::ElementsAre("account_swapped"));
    EXPECT_EQ(loggedIn, 0) << "the reload leads on";
    EXPECT_FALSE(HasDialog());
}

TEST_F(LoggingIn, TheButtonAboutNotificationsLeadsOn) {
    ShowScreen();
    Session().Login();
    RunFor(2);
    EXPECT_EQ(loggedIn, 0);
    engine::Scenes::FindFirst<LoginScreen>()->OnIOSNotificationPermissionClicked();
    RunFor(2);
    EXPECT_EQ(loggedIn, 1);
}

TEST_F(LoggingIn, AfterAnAutomaticSignInThatFindsNobodyOneTapMakesAPlayer) {
    platform.Connect();
    ShowScreen();
    RunFor(2);
    EXPECT_EQ(RequestsSeen(".socialConnect").size(), 1u);
    EXPECT_FALSE(GameServerBackend::IsSignedIn() || HasDialog() || Shown("Asking"));

    Tap("NewPlayer");
    RunFor(5);
    EXPECT_EQ(loggedIn, 1);
    EXPECT_FALSE(HasDialog());
}

TEST_F(OnlineScreens, TheBattleButtonComesBackAfterACancelAndAfterAMatchThatCannotStart) {
    SignIn();
    UIStage::Show("online/matchmaking_panel");
    const auto other = AnotherPlayer();
    Tap("Battle");
    std::set<std::string> texts;
    RunUntil([&] { return texts.insert(TextOf("Status")), false; }, 4);
    EXPECT_EQ(texts.size(), 3u + texts.count(""));
    Tap("Cancel");
    RunFor(0.5);
    EXPECT_TRUE(Shown("Cancelling"));
    RunFor(0.5);

    Levers().AnswerNextWith("Matchmaking_StartBotMatch", R"({"scriptData": {"gameSettings": {},
        "botData": {"aiDef": "standard", "botDeck": {"general": {"unitId": "nobody"}, "units": []}}}})");
    Tap("Battle");
    ASSERT_TRUE(RunUntil([] { return Shown("Connecting"); }));
    RunFor(1);
    EXPECT_TRUE(Shown("Battle"));
    EXPECT_FALSE(PointerInputModule_QM::IsBlockingAllInput());
    errors.clear();  // they tell of that deck

    UIPanel_Matchmaking::SetPanelEnabled(false);
    Frame();
    EXPECT_TRUE(Shown("Grey") && !Shown("Battle"));
}

TEST_F(OnlineScreens, ALeftOverDailyRewardIsShownAtHomeAndNotPaidAgain) {
    struct AnyHome : RecoveredRewards {
        bool IsHomeScreen(const BaseScreen&) const override { return true; }
        std::shared_ptr<RewardItem> ReadReward(const Json& reward) const override {
            return installed.ReadReward(reward);
        }
        const RecoveredRewards& installed = Get();
    };
    SignIn();
    AnyHome home;
    RecoveredRewards::Set(&home);
    const auto gold = [] { return PlayerManager::Player().GetCurrencyCount(*CurrencyHelper::Find("softCurrency")); };
    const std::int64_t before = gold();
    Levers().AnswerNextWith("TrackedResponses_GetPending", R"({"scriptData": {"trackedResponses": {
        "dailyLoginRewards|1": {"currencyType": "softCurrency", "amountToGive": 50},
        "dailyLoginRewards|2": {"unitId": "uFootman", "amountToGive": 3}}}})");
    TrackedResponsesProvider::Instance()->InvalidateStateAndRefetch();
    Messaging::Dispatch(Messages::OnScrnShowCompl, &engine::SceneObject::New("Home").AddComponent<BaseScreen>());
    for (const bool isCard : {false, true}) {
        RunFor(1.5);
        EXPECT_EQ(TextOf("Title"), QM::Text::Get("STR_RECOVERED_REWARD_DAILYLOGIN_TITLE"));
        EXPECT_THAT(TextOf("Body"), HasSubstr(isCard ? "<b>" : "50"));
        EXPECT_EQ(Shown("Card") != nullptr, isCard);
        Tap("Collect");
    }
    RunFor(1);
    EXPECT_FALSE(HasDialog());
    EXPECT_EQ(gold(), before);
}

class Invitation : public OnlineScreens {
public:
    Invitation() {
        SignIn();
        guest = AnotherPlayer();
        const auto join = services::BackendRequest::Event("Guilds_Join", R"({"teamId": "foxes"})");
        for (services::BackendClient* const member : {&services::BackendClient::Current(), guest.get()}) {
            Ask(*member, join);
        }
        guest->scriptMessage.Add([this](const services::ScriptMessage& push) {
            const bool isNew = push.ExtCode() == "FeedEvent" && !push.Data()["deleted"].AsBool();
            if (isNew && push.Data()["event"]["type"] == "privateMatchInvite") event = push.Data()["event"];
        });
    }
    void Invite(const std::string& playerId) {
        DialogDefinition_PrivateMatchmaker(playerId, DialogDefinition_PrivateMatchmaker::Context::Sender).EnqueueNow();
        RunFor(1);
    }
    bool Acknowledge(bool accepted, BundleCompatibility compatibility = BundleCompatibility::Complete) {
        const Matchmaking_AcknowledgePrivateUnrankedMatchRequest request(event["id"].AsString(), accepted,
                                                                         compatibility, {});
        return !Ask(*guest, request.Request()).HasErrors();
    }
    // From here on the guest enters the match that is found, and says what the relay waits for.
    void LetGuestPlay() {
        relay.emplace(*guest);
        const auto hear = [this](const services::Packet& packet) {
            NetData version;
            version.SetText(1, ClientCompatibilityProvider::Instance()->GetMatchmakingVersionString(true));
            if (packet.opCode == 9100) relay->SendData(2000, services::Delivery::Reliable, {}, {0});
            if (packet.opCode == 2100) relay->SendData(1000, services::Delivery::Reliable, version, {0});
            if (packet.bytes) heardBytes.push_back(packet);
        };
        guest->matchFound.Add([this, hear](const services::MatchFound& match) {
            relay->Configure(match, {[](bool) {}, [](int) {}, [](int) {}, hear});
            relay->Connect();
        });
    }
    void Accept() {
        ASSERT_TRUE(Acknowledge(true));
        EXPECT_EQ(TextOf("Body"), QM::Text::Get("STR_DIALOG_PRIVATE_INVITE_ACCEPTED"));
        const std::string matchGroup = event["payload"].Get("matchGroup").AsString();
        guest->Send(services::BackendRequest::Matchmaking("MULTI_1VS1_U", matchGroup));
    }
    void ExpectToldAndClose(const char* textId) {
        RunFor(0.2);
        EXPECT_EQ(TextOf("Body"), QM::Text::Get(textId));
        AnswerDialog("button0");
        RunFor(1);
    }

    std::unique_ptr<services::BackendClient> guest;
    std::optional<services::RealTimeClient> relay;  // the guest's
    std::vector<services::Packet> heardBytes;
    Json event;
};

TEST_F(Invitation, AcceptedItEndsInAnUnrankedMatch) {
    LetGuestPlay();
    Invite(guest->UserId());
    Accept();

    ASSERT_TRUE(RunUntil([] { return GameManager::Instance()->IsInGame(); }));
    EXPECT_EQ(GameManager::Instance()->MatchConfig().m_type, MatchConfiguration::MatchType::Unranked);
    EXPECT_EQ(GameManager::Instance()->GetRemotePlayer()->DisplayName(), "Other");
    EXPECT_FALSE(HasDialog());

    // The relay drops the player after the game was away twice.
    ASSERT_TRUE(RunUntil([] { return GameManager::Instance()->IsInGameplayState(); }));
    for (const int seconds : {95, 10}) {
        Messaging::Dispatch(Messages::OnApplicationFocusChanged, false);
        engine::Clock::SetUtcNow(engine::Clock::UtcNow() + std::chrono::seconds(seconds));
        Messaging::Dispatch(Messages::OnApplicationFocusChanged, true);
    }
    Own().GetRelay().DropPlayer(Session().UserId());
    RunFor(1);
    const Json record = RequestsSeen("LogDisconnect").at(0)["log"];
    EXPECT_EQ(record["reason"].AsString(), "ServerKickedPlayer");
    EXPECT_EQ(record["appSuspensionsDuringMatch"].AsString(), "2");
    EXPECT_EQ(record["longestSuspensionTime"].AsString(), "00:01:35");
}

TEST_F(Invitation, ClientsThatComputeDifferentMatchesTellEachOtherWhatTheyHave) {
    LetGuestPlay();
    Invite(guest->UserId());
    Accept();
    ASSERT_TRUE(RunUntil([] { return GameManager::Instance()->IsInGameplayState(); }));
    RunFor(1);

    GameServerRealTime& line = *GameServerRealTime::Instance();
    EXPECT_GT(line.GetParticipantPing(GameManager::Instance()->GetLocalPlayer()->PeerId()), 0);
    EXPECT_EQ(line.GetParticipantPing(line.AllRemotePeerIds().at(0)), 0) << "the way to the other isn't measured";
    auto& passed = services::Traffic::Instance().packetPassed;
    float echo = 0;
    const auto watching = passed.Add([&](const services::Packet& packet, services::Traffic::PacketDirection direction) {
        const bool isAnswer = packet.opCode == 9001 && direction == services::Traffic::PacketDirection::Outgoing;
        if (isAnswer) echo = packet.data.GetFloat(1);
    });
    NetData ping;
    ping.SetFloat(1, 1.5f);
    line.OnPacket({.opCode = 9000, .data = ping});
    EXPECT_EQ(echo, 1.5f);
    passed.Remove(watching);

    const int frame = LockstepManager::Instance()->CurrentFrame() / 15 * 15;
    NetData otherHash;
    otherHash.SetInt(1, frame);
    otherHash.SetInt(2, 1);
    relay->SendData(1003, services::Delivery::Reliable, otherHash, {0});
    ASSERT_TRUE(RunUntil([&] { return !heardBytes.empty(); }, 5));
    EXPECT_EQ(heardBytes.front().opCode, 1004);
    LockStepEntityHashBufferFast entities;
    ASSERT_TRUE(entities.Deserialise(*heardBytes.front().bytes));
    EXPECT_EQ(entities.AfterSimulationFrame(), frame);
    EXPECT_GT(entities.NumEntities(), 0);
}

TEST_F(Invitation, AGuestWhoEntersAMatchRefusesButAClosedDialogNoLongerListens) {
    const SocialPlayerPtr player = SocialDataStore::Instance()->GetOrCreatePlayer(guest->UserId());
    Invite(guest->UserId());
    Messaging::Dispatch(Messages::OnSocialPlayerUpdate, guest->UserId());
    player->SetPresenceString("MP");
    Messaging::Dispatch(Messages::OnSocialPlayerUpdate, "somebody else");
    EXPECT_EQ(TextOf("Body"), QM::Text::Get("STR_DIALOG_PRIVATE_INVITE_PENDING"));
    Messaging::Dispatch(Messages::OnSocialPlayerUpdate, guest->UserId());
    ExpectToldAndClose("STR_DIALOG_PRIVATE_INVITE_REFUSED");

    Invite(guest->UserId());
    ASSERT_EQ(TextOf("Body"), QM::Text::Get("STR_DIALOG_PRIVATE_INVITE_PENDING"));
    AnswerDialog(std::nullopt);
    OwnPresence::Set("MM");
    Messaging::Dispatch(Messages::OnSocialPlayerUpdate, guest->UserId());
    EXPECT_EQ(OwnPresence::Code(), "MM");  // a refusal ends it
    EXPECT_FALSE(Acknowledge(true)) << "the challenge went with its dialog";
    RunFor(1);
    EXPECT_EQ(MatchmakingManager::Instance()->State(), MatchmakingState::Idle);
}

TEST_F(Invitation, EveryOtherEndIsTold) {
    Invite("nobody");
    ExpectToldAndClose("STR_USER_ERROR_PRIVATE_MATCHMAKING_INVITEE_UNAVAILABLE");

    Invite(guest->UserId());
    Acknowledge(false);
    RunFor(31);
    ExpectToldAndClose("STR_DIALOG_PRIVATE_INVITE_REFUSED");

    Invite(guest->UserId());
    Acknowledge(false, BundleCompatibility::InviterLacksContent);
    ExpectToldAndClose("STR_USER_ERROR_MATCH_INVITE_WAS_RECEIVED_YOUR");
    ExpectToldAndClose("STR_USER_ERROR_RECENT_BATTLE_NO_CONENT_BODY");

    Invite(guest->UserId());
    RunFor(30);
    ExpectToldAndClose("STR_DIALOG_PRIVATE_INVITE_TIMEDOUT");

    Invite(guest->UserId());
    Acknowledge(true);
    RunFor(12);
    ExpectToldAndClose("STR_DIALOG_PRIVATE_INVITE_FAILED");

    Invite(guest->UserId());
    EXPECT_EQ(Shown("Dismiss")->GetComponentBelow<UIText>()->Text(), QM::Text::Get("STR_CANCEL"));
    Tap("Dismiss");
    RunFor(0.5);
    EXPECT_FALSE(HasDialog());
    EXPECT_FALSE(Acknowledge(true));

    // Also one that the server names only then.
    const Json before = event;
    Levers().DelayNext("Matchmaking_RequestPrivateUnrankedMatch", 2000);
    Invite(guest->UserId());
    Tap("Dismiss");
    ASSERT_TRUE(RunUntil([&] { return event != before; }, 5));
    RunFor(0.5);
    EXPECT_FALSE(Acknowledge(true));
}

}  // namespace
