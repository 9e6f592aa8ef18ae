#include <gmock/gmock.h>

#include <algorithm>

#include "engine/device/device.h"
#include "game/core/settings/settings.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/online/providers/online_surroundings.h"
#include "game/online/providers/property_provider.h"
#include "game/online/requests/server_time.h"
#include "game/online/session/blocking_spinner.h"
#include "game/online/session/server_message_provider.h"
#include "game/online/session/servers.h"
#include "game/ui/standard_dialogs/auth_conflict.h"
#include "game/ui/standard_dialogs/server_maintenance.h"
#include "game/ui/standard_dialogs/update_required.h"
#include "services/analytics.h"
#include "tests/game/client/online/test_client.h"
#include "tests/game/client/online/test_platform.h"

namespace {

using services::Json;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

constexpr const char* c_statusFile = "corvane/live/config/config.json";

class TestPopup : public UIConnectionLostPopup {
public:
    TestPopup() { Set(this); }
    void Show(bool, const std::string&, const std::string&) override { shown = true; }
    void Hide() override { shown = false; }
    bool IsShown() const override { return shown; }
    bool shown = false;
};

class Online : public testing::Test, public TestClient {
public:
    ~Online() override { EXPECT_THAT(errors, IsEmpty()); }

    void ExpectTheSamePlayerAgain(const std::string& player) {
        ASSERT_TRUE(RunUntil([&] { return phase != Phase::FrontEnd; }));
        ASSERT_TRUE(RunUntil([&] { return phase != Phase::Booting; }, 60));
        EXPECT_EQ(phase, Phase::FrontEnd);
        EXPECT_EQ(Session().UserId(), player);
        RunFor(2);
        EXPECT_FALSE(HasDialog());
        EXPECT_THAT(reloads, ElementsAre("server_maint_dialog_closed"));
        reloads.clear();
    }
    void OnAuthEnded(AuthEndResult result) { endings.push_back(result); }
    void HearEndings() { Messaging::AddListener(Messages::OnAuthEnded, this, &Online::OnAuthEnded); }

    std::vector<AuthEndResult> endings;
};

TEST_F(Online, NothingConnectsBeforeConsentAndThenOneTapMakesAPlayer) {
    consents = false;
    Start();
    RunFor(2);
    EXPECT_EQ(Session().State(), BackEndState::NotPermitted);
    EXPECT_FALSE(ServerMaintenanceProvider::Instance()->HasConfigDownloaded());

    Compliance::SetGDPRAccepted(true);
    SignIn();
    EXPECT_TRUE(Session().NewPlayer());
    EXPECT_THAT(Session().DisplayName(), testing::MatchesRegex("User[0-9]{6}"));
    EXPECT_TRUE(ClientCompatibilityProvider::IsAuthenticatedAndCompatible());
    EXPECT_EQ(PropertyProvider::UnitUpgradeSettings()->rarities.size(), 4u);
    EXPECT_NEAR(ServerTime::UnixMillisecondsNow(), Own().GetServer().Now(), 200);
    EXPECT_EQ(RequestsSeen("Tideglass_Analytics_Event").at(0)["stringArg2"].AsString(), "Authenticating");

    engine::StoredSettings::Save();
    std::string plain = testing::PrintToString(log);
    for (const auto& file : std::filesystem::directory_iterator(folder)) {
        if (file.is_regular_file() && file.path() != services::BackendClient::Current().Secrets().File()) {
            plain += engine::ReadFile(file.path()).value_or("");
        }
    }
    EXPECT_THAT(plain, HasSubstr(Session().UserDeviceID()));
    EXPECT_EQ(plain.find(GameServerBackend::Password()), plain.npos);
    EXPECT_EQ(plain.find(services::BackendClient::Current().SavedToken()), plain.npos);
}

TEST_F(Online, ARestartIsTheSamePlayerByTokenOrElseByCredentials) {
    SignIn();
    const std::string player = Session().UserId(), device = Session().UserDeviceID();
    Restart();
    EXPECT_EQ(Session().UserId(), player);
    EXPECT_EQ(Session().UserDeviceID(), device);
    EXPECT_THAT(RequestsSeen(".authentication"), IsEmpty());

    Levers().RefuseTokens(player);
    Restart();
    EXPECT_EQ(Session().UserId(), player);
    EXPECT_EQ(RequestsSeen(".authentication").size(), 1u);
}

TEST_F(Online, ThePopUpStaysWhileTheServerIsAwayAndTheVersionIsCheckedAgain) {
    SignIn();
    TestPopup popup;
    Levers().SetOffline(true);
    EXPECT_TRUE(RunUntil([&] { return popup.shown; }, 1));
    RunFor(5);
    EXPECT_TRUE(popup.shown);
    Levers().SetOffline(false);
    EXPECT_TRUE(RunUntil([&] { return !popup.shown && RequestsSeen("SetClientVersion").size() == 2; }));

    RunFor(1);
    Session().LogOut();
    EXPECT_FALSE(RunUntil([&] { return popup.shown; }, 3));
    EXPECT_EQ(Session().State(), BackEndState::Available);
    EXPECT_FALSE(GameServerBackend::HasLoginCredentials());
}

// Claims and purchases show such a wait until somebody is signed in again.
TEST_F(Online, AnEndedSessionIsToldAlsoWhileSomethingWaitsForTheServer) {
    SignIn();
    BlockingSpinner spinner;
    spinner.Show();
    RunFor(0.5);
    Levers().EndSessions(Session().UserId());
    EXPECT_TRUE(AwaitDialog<DialogDefinition_General>());
}

TEST_F(Online, FiveMinutesOfThePopUpAskWhetherToReload) {
    SignIn();
    TestPopup popup;
    const auto asked = [] { return GSRequestTracker::GetRequestTrackingData("CheckIsReloadRequired").SentCount; };
    const auto loseServerFor = [&](double seconds) {
        Levers().SetOffline(true);
        EXPECT_TRUE(RunUntil([&] { return popup.shown; }, 1));
        RunFor(seconds);
    };
    const auto findServer = [&] {
        Levers().SetOffline(false);
        EXPECT_TRUE(RunUntil([&] { return !popup.shown && GameServerBackend::IsSignedIn(); }, 120));
        RunFor(2);
    };
    loseServerFor(20);  // each pop-up counts anew
    findServer();
    loseServerFor(305);
    EXPECT_EQ(asked(), 0);  // a request counts when it ends, here by its time-out
    RunFor(10);
    EXPECT_EQ(asked(), 1);

    // A question that nobody answered doesn't stand in the way of the next.
    RunFor(300);
    EXPECT_EQ(asked(), 2);
    findServer();
    EXPECT_FALSE(HasDialog());
    EXPECT_THAT(reloads, IsEmpty());
}

TEST_F(Online, WithoutAStatusFileThePopUpShowsUntilItIsThere) {
    Start();
    TestPopup popup;
    Own().GetFiles().Hide(c_statusFile);
    RunFor(2);
    EXPECT_TRUE(popup.shown);
    Own().GetFiles().Restore(c_statusFile);
    EXPECT_TRUE(RunUntil([&] { return !popup.shown && Session().IsAvailable(); }, 2));
    const auto tellsWhy = [](const std::string& line) { return line.find("the server's status") != line.npos; };
    EXPECT_EQ(std::ranges::count_if(log, tellsWhy), 1) << "however often it was tried";
}

TEST_F(Online, AMissingOrDamagedStatusFileIsAskedForOnceASecond) {
    Start();
    TestPopup popup;
    int asked = 0;
    const services::WebRequest::LocalServer server = services::WebRequest::ServeLocally({});
    services::WebRequest::ServeLocally([&](std::string_view target) {
        ++asked;
        return server(target);
    });
    Own().GetFiles().Hide(c_statusFile);
    RunFor(5);
    Own().GetFiles().Replace(c_statusFile, "{\"Serv");
    RunFor(5);
    EXPECT_NEAR(asked, 10, 2);
}

TEST_F(Online, ALostConnectionFreezesALessonAndWaitsForAnyOtherMatch) {
    struct Battle : RunningMatch {
        bool IsIdle() const override { return false; }
        bool IsTutorialMatch() const override { return isLesson; }
        bool IsFrozen() const override { return frozen; }
        void FreezeGame(bool freeze) override { frozen = freeze; }
        bool isLesson = false;
        bool frozen = false;
    } battle;
    SignIn();
    TestPopup popup;
    RunningMatch::Set(&battle);
    const struct { bool isLesson, wasFrozen; } cases[] = {{false, false}, {true, false}, {true, true}};
    for (const auto [isLesson, wasFrozen] : cases) {
        battle.isLesson = isLesson;
        battle.frozen = wasFrozen;
        engine::Device::Current().reachability = engine::NetworkReachability::NotReachable;
        RunFor(2);
        EXPECT_EQ(popup.shown, isLesson);
        EXPECT_EQ(battle.frozen, isLesson);
        engine::Device::Current().reachability = engine::NetworkReachability::ReachableViaLocalAreaNetwork;
        RunFor(2);
        EXPECT_FALSE(popup.shown);
        EXPECT_EQ(battle.frozen, wasFrozen);
    }
}

TEST_F(Online, MaintenanceAtBootEndsByItself) {
    SignIn();
    const std::string player = Session().UserId();
    for (const char* status : {R"({"ServerState": 0, "PullRate": -1})", R"({"ServerState": 7})", "[]", "{\"Serv", ""}) {
        SCOPED_TRACE(status);
        Stop();
        Start();
        Own().GetFiles().Replace(c_statusFile, status);
        const auto* const dialog = AwaitDialog<DialogDefinition_ServerMaintenance>();
        ASSERT_TRUE(dialog);
        EXPECT_EQ(dialog->ButtonStringID, "");
        RunFor(6);
        EXPECT_EQ(Session().State(), BackEndState::NotPermitted);
        Own().GetFiles().Restore(c_statusFile);
        ExpectTheSamePlayerAgain(player);
    }
}

TEST_F(Online, MaintenanceIsToldAgainOnceTheServerHasBeenRestarted) {
    const auto isTold = [] { return ShownDialog<DialogDefinition_ServerMaintenance>() != nullptr; };
    Start();
    TestPopup popup;
    Own().GetFiles().Replace(c_statusFile, R"({"ServerState": 0})");
    ASSERT_TRUE(RunUntil(isTold));
    Own().GetFiles().Hide(c_statusFile);
    ASSERT_TRUE(RunUntil([&] { return popup.shown && !isTold(); }));
    Own().GetFiles().Restore(c_statusFile);
    Own().GetFiles().Replace(c_statusFile, R"({"ServerState": 0})");
    EXPECT_TRUE(RunUntil([&] { return isTold() && !popup.shown; }));
}

TEST_F(Online, MaintenanceThatEndsAsItsDialogOpensLeavesNoDialog) {
    Start();
    Own().GetFiles().Replace(c_statusFile, R"({"ServerState": 0, "PullRate": 1000})");
    RunUntil([] { return ServerMaintenanceProvider::Instance()->HasConfigDownloaded(); });
    Own().GetFiles().Restore(c_statusFile);
    EXPECT_TRUE(RunUntil([&] { return phase == Phase::Login && !HasDialog(); }, 5));
}

TEST_F(Online, MaintenanceInPlayAndAnEndedSessionLeadBackToTheSamePlayer) {
    SignIn();
    const std::string player = Session().UserId();
    for (const bool sessionEnds : {false, true}) {
        sessionEnds ? Levers().EndSessions(player) : Levers().Push(player, "ServerUnderMaintenance", Json::Object());
        const auto* const dialog = AwaitDialog<DialogDefinition_General>();
        ASSERT_TRUE(dialog);
        EXPECT_EQ(dialog->Title, "STR_DIALOG_DISCONNECT_UNKNOWN_REASON_TITLE");
        RunFor(1);
        EXPECT_FALSE(UIDialogManager::Instance()->PeekDialog());
        Levers().LoseNextRequest(".authentication");
        AnswerDialog("button0");
        ExpectTheSamePlayerAgain(player);
    }
}

TEST_F(Online, AnIncompatibleBuildIsToldToUpdateAndFetchesNothing) {
    Start();
    Levers().ChangeData("versions",
                        [](Json& versions) { versions["oldestClient"] = versions["newestClient"] = "9.1.0"; });
    RunUntil([&] { return phase == Phase::Login && Session().IsAvailable(); });
    Session().Login();
    const auto* const dialog = AwaitDialog<DialogDefinition_UpdateRequired>();
    ASSERT_TRUE(dialog);
    EXPECT_THAT(dialog->BodyStringID, HasSubstr("9.1.0"));
    RunFor(5);
    for (const auto& request : Levers().RequestsSeen()) {
        EXPECT_THAT(request.key, testing::AnyOf(".registration", ".accountDetails", "Tideglass_Analytics_Event",
                                                "SetUserDeviceId", "SetClientVersion"));
    }
}

TEST_F(Online, ASignInOnAnotherDeviceLogsThisOneOut) {
    SignIn();
    const auto other = AnotherDevice();
    std::string userName, password;
    GameServerBackend::GetSavedCredentials(userName, password);
    Ask(*other, services::BackendRequest::Authentication(userName, password));
    Ask(*other, SetUserDeviceIdRequest("elsewhere").Request());
    EXPECT_TRUE(RunUntil([&] { return phase == Phase::Login; }));
    EXPECT_THAT(reloads, ElementsAre("player_logged_in_other_device"));
}

TEST_F(Online, DetailsThatComeAfterTheSessionsEndSignNobodyIn) {
    SignIn();
    Levers().AnswerNextWith(".accountDetails", R"({"userId": "late", "displayName": "Late"})");
    Levers().DelayNext("GetServerTime", 200);
    GSRequestTracker::Send(BaseRequest("GetServerTime"));
    Session().RefreshPlayerDetails();
    RunFor(0.1);
    Levers().EndSessions(Session().UserId());  // the details then arrive on a line that stays open
    GameServerBackend::ClearSavedCredentials();
    RunFor(0.5);
    EXPECT_NE(Session().UserId(), "late");
    EXPECT_FALSE(GameServerBackend::HasLoginCredentials());
}

// The answer to an earlier question may lack what the last one is about.
TEST_F(Online, LostDetailsAreAskedForUntilTheLastWhoWantsThemHasAnAnswer) {
    SignIn();
    const auto asked = [&] { return RequestsSeen(".accountDetails").size(); };
    const std::size_t before = asked();
    Levers().DelayNext(".accountDetails", 200);
    Levers().LoseNextAnswer(".accountDetails");
    for (int wish = 0; wish < 2; ++wish) Session().RefreshPlayerDetails();
    RunFor(10);
    EXPECT_EQ(asked(), before + 3);
    RunFor(20);
    EXPECT_EQ(asked(), before + 3);
}

TEST_F(Online, UnreadableAnswersAtBootAreAskedForAgain) {
    Start();
    Levers().AnswerNextWith(".accountDetails", "{}");
    Levers().AnswerNextWith("SetClientVersion", R"({"scriptData": {"compatible": "yes"}})");
    Levers().AnswerNextWith("SetClientVersion", R"({"scriptData": {"compatible": true}})");
    Levers().AnswerNextWith(".propertySet", R"({"propertySet": {"KillSwitches": []}})");
    Levers().AnswerNextWith(".propertySet", "{}");
    SignIn();
    EXPECT_TRUE(PropertyProvider::KillSwitches()->trackedResponsesEnabled);
    EXPECT_NEAR(ServerTime::UnixMillisecondsNow(), Own().GetServer().Now(), 200);
}

TEST_F(Online, APushListenerThatWasRemovedMeanwhileIsSkipped) {
    struct Listener : engine::Object {
        void Hear(const services::ScriptMessage&) {
            ++heard;
            if (removes) ServerMessageProvider::RemoveServerMessageListener({removes, &Listener::Hear});
        }
        int heard = 0;
        Listener* removes = nullptr;
    } first, second;
    SignIn();
    first.removes = &second;
    for (Listener* listener : {&first, &first, &second}) {
        ServerMessageProvider::AddServerMessageListener({listener, &Listener::Hear});
    }
    Levers().Push(Session().UserId(), "", Json::Object());
    Levers().Push(Session().UserId(), "news", Json::Object());
    RunFor(0.2);
    EXPECT_EQ(first.heard, 1);
    EXPECT_EQ(second.heard, 0);
}

TEST_F(Online, ChangedCardsOfferAReloadWhenTheGameResumes) {
    struct OldCatalogue : ReceivedCatalogue {
        bool GotUnitDefs() const override { return true; }
    } catalogue;
    SignIn();
    ReceivedCatalogue::Set(&catalogue);
    for (int resumed = 0; resumed < 2; ++resumed) Messaging::Dispatch(Messages::OnApplicationFocusChanged, true);
    ASSERT_TRUE(AwaitDialog<DialogDefinition_General>());
    EXPECT_EQ(RequestsSeen("CheckIsReloadRequired").size(), 1u);
    Messaging::Dispatch(Messages::OnApplicationFocusChanged, true);
    RunFor(1);
    AnswerDialog("button0");
    RunFor(1);
    EXPECT_FALSE(HasDialog()) << "the question was open";
    Messaging::Dispatch(Messages::OnApplicationFocusChanged, true);
    ASSERT_TRUE(AwaitDialog<DialogDefinition_General>());
    AnswerDialog("button1");
    EXPECT_THAT(reloads, ElementsAre("server_requested_reboot"));
}

TEST_F(Online, TelemetryIsSentAsTheServerAsks) {
    Start();
    Levers().AnswerNextWith("SetClientVersion", R"({"scriptData": {"compatible": true, "gsSettings": {"connectivity":
        {"telemetry": {"sendTimeoutTelemetry": true, "generalRequestTracking": {"enabled": true, "sendCount": 99}}}}}})");
    SignIn();
    Levers().LoseNextRequest("GetServerTime");
    ServerTime::Refresh();
    RunFor(11);
    const auto& events = services::Analytics::LastEvents();
    ASSERT_EQ(events.size(), 1u);
    EXPECT_EQ(events[0].name, "conn_requestTimedOut");
    EXPECT_EQ(events[0].values["requestId"].AsString(), "GetServerTime");
    EXPECT_FALSE(ServerTime::IsServerRefreshRequired());

    const std::size_t keys = GSRequestTracker::GetAllRequestTrackingData().size();
    Messaging::Dispatch(Messages::OnApplicationFocusChanged, false);
    EXPECT_EQ(events.size(), 1 + keys);
    EXPECT_THAT(GSRequestTracker::GetAllRequestTrackingData(), IsEmpty());
}

TEST_F(Online, ThePushTokenIsUploadedAndTheServerCanBeSwitched) {
    SignIn();
    Session().OnRemoteNotifTokenReceived("");
    Session().OnRemoteNotifTokenReceived("ring");
    RunFor(0.2);
    ASSERT_EQ(RequestsSeen("SetPushNotificationToken").size(), 1u);

    Servers servers;
    servers.ServerList = {{"Other", "key", "secret"}, {"Ours", "", ""}};
    EXPECT_EQ(servers.GetDataForServer(2), nullptr);
    EXPECT_EQ(servers.GetIndexOfServerByApiKey("nobody's"), -1);
    const Servers::ServerData& ours = *servers.GetDataForServer(servers.GetIndexOfServerByName("Ours"));
    Session().SwitchServer({ours.apiKey, ours.apiSecret});
    EXPECT_TRUE(RunUntil([] { return !Session().IsAuthenticated(); }));
    EXPECT_TRUE(RunUntil([] { return Session().IsAuthenticated(); }));
    EXPECT_EQ(services::BackendClient::Current().settings.serverName, "(Unknown)");
}

// The signature was worked out with Python's hmac and hashlib.
TEST_F(Online, ASignedAddressNeedsTheServersClock) {
    Start();
    S3Settings& settings = S3Settings::Instance();
    settings.m_S3Endpoint = "s3.north-1.example.org";
    settings.m_S3Region = "north-1";
    settings.m_S3AccessKeyID = "KEY";
    settings.m_S3SecretAccessKey = "not/a+secret";
    EXPECT_THROW(S3FileRetriever::PreSignedAddress("a"), engine::Error);
    ServerTime::SetServerTime(1'706'745'599'500);
    EXPECT_EQ(S3FileRetriever::PreSignedAddress("legal/terms of use.html"),
              "https://corvane.s3.north-1.example.org/live/legal/terms%20of%20use.html?X-Amz-Algorithm=AWS4-HMAC-SHA256"
              "&X-Amz-Credential=KEY%2F20240131%2Fnorth-1%2Fs3%2Faws4_request&X-Amz-Date=20240131T235959Z"
              "&X-Amz-Expires=86400&X-Amz-SignedHeaders=host"
              "&X-Amz-Signature=8232d9a9545a137dfe9d179de547891b8cd160f40d60eac96ed6e5d1cc5bbc07");
}

// --- With a platform's account

class SocialSignIn : public Online {
public:
    SocialSignIn() { changeServerSettings = TestPlatform::BelieveEveryCredential; }

    std::string MakeOwnerOfAccount() {
        const auto other = AnotherDevice();
        Ask(*other, services::BackendRequest::SocialConnect("GY", platform.ServerAuthCode(), "Owner", true));
        return other->UserId();
    }

    TestPlatform platform;
};

TEST_F(SocialSignIn, EveryWayEndsOnceAndTheAutomaticOneCallsBack) {
    using enum AuthEndResult;
    const struct {
        const char* name;
        bool platformAgrees;
        bool platformIsReady;
        const char* serverSays;  // null: what its rules say
        DialogChoice answer;
        AuthEndResult ending;
    } cases[] = {
        {"failed", false, true, nullptr, {}, Failure},
        {"not ready", true, false, nullptr, {}, Failure},
        {"nobody's account", true, true, nullptr, {}, Failure},
        {"expired", true, true, "EXPIRED", {}, Failure},
        {"online elsewhere", true, true, "ALREADY_ONLINE", "button0", Failure},
        {"conflict, dismissed", true, true, "ACCOUNT_SWITCH", "", Canceled},
        {"conflict, cancelled", true, true, "ACCOUNT_SWITCH", "Cancel", Canceled},
        {"conflict, logged out", true, true, "ACCOUNT_ALREADY_LINKED", "LogOut", Failure},
        {"conflict, not rebound", true, true, "ACCOUNT_SWITCH", "UseMine", Failure},
    };
    for (const auto& way : cases) {
        SCOPED_TRACE(way.name);
        Stop();
        Start();
        HearEndings();
        RunUntil([&] { return phase == Phase::Login && Session().IsAvailable(); });
        platform = {};
        platform.Connect();
        RunFor(0.1);
        platform.isSignedIn = way.platformAgrees && way.platformIsReady;
        platform.succeeds = way.platformAgrees;
        platform.becomesReady = way.platformIsReady;
        if (way.serverSays) Levers().FailNext(".socialConnect", way.serverSays);
        std::vector<bool> told;
        LoginProvider::Instance()->TryToAutoLoginToNativeSocialPlatform([&](bool success) { told.push_back(success); });
        RunFor(2);
        if (way.answer) AnswerDialog(way.answer);
        RunFor(1);
        Messaging::Dispatch(Messages::OnBackEndAuthenticated, true);
        EXPECT_THAT(told, ElementsAre(false));
        EXPECT_THAT(std::exchange(endings, {}), ElementsAre(way.ending));
        EXPECT_FALSE(HasDialog());
    }
}

TEST_F(SocialSignIn, AReloadEndsTheAutomaticAttempt) {
    Start();
    RunUntil([&] { return phase == Phase::Login && Session().IsAvailable(); });
    platform.Connect();
    RunFor(0.1);
    std::vector<bool> told;
    LoginProvider::Instance()->TryToAutoLoginToNativeSocialPlatform([&](bool success) { told.push_back(success); });
    Messaging::Dispatch(Messages::OnRequestReloadGame, "test");
    Frame();
    EXPECT_THAT(told, ElementsAre(false));
    RunFor(5);
    EXPECT_EQ(told.size(), 1u) << "whatever became of it";
}

TEST_F(SocialSignIn, AnAccountWithoutAPlayerMakesOneWhenAskedAndGetsCredentials) {
    Start();
    HearEndings();
    RunUntil([&] { return phase == Phase::Login && Session().IsAvailable(); });
    platform.Connect();
    for (const char* choice : {"button1", "button0"}) {
        TestPlatform::Login();
        ASSERT_TRUE(AwaitDialog<DialogDefinition_General>());
        AnswerDialog(choice);
    }
    EXPECT_TRUE(RunUntil([&] { return phase == Phase::FrontEnd && GameServerBackend::HasLoginCredentials(); }));
    EXPECT_THAT(endings, ElementsAre(AuthEndResult::Canceled, AuthEndResult::Success));
}

TEST_F(SocialSignIn, AConflictKeepsMineOrSwapsToTheirsAndReloads) {
    SignIn();
    const std::string myName = GameServerBackend::Username();
    const auto resolve = [&](const char* choice) {
        platform.Connect();
        TestPlatform::Login();
        const auto* const conflict = AwaitDialog<DialogDefinition_AuthConflict>();
        ASSERT_TRUE(conflict);
        EXPECT_EQ(conflict->ConflictedPlayer->GetString("displayName"), "Owner");
        AnswerDialog(choice);
        ASSERT_TRUE(AwaitDialog<DialogDefinition_General>());
        AnswerDialog("button1");
        RunFor(5);
    };
    const std::string theirs = MakeOwnerOfAccount();

    // A reload drops the first conflict from the queue, and the next is shown all the same.
    DialogDefinition_Info(true, "", "", "").EnqueueNow();
    platform.Connect();
    TestPlatform::Login();
    RunFor(1);
    Messaging::Dispatch(Messages::OnRequestReloadGame, "test");
    RunFor(1);

    resolve("UseTheirs");
    EXPECT_THAT(reloads, ElementsAre("test", "account_swapped"));
    EXPECT_EQ(Session().UserId(), theirs);
    EXPECT_TRUE(GameServerBackend::HasLoginCredentials());
    EXPECT_NE(GameServerBackend::Username(), myName);
    EXPECT_FALSE(HasDialog());

    Session().LogOut();
    RunUntil([] { return Session().IsAvailable(); });
    Session().Login();
    RunFor(2);
    const std::string third = Session().UserId();
    resolve("UseMine");
    EXPECT_EQ(Session().UserId(), third);
    EXPECT_TRUE(Ask(services::BackendClient::Current(), services::BackendRequest::AccountDetails())
                    .body["externalIds"]
                    .Has("GY"));
}

}  // namespace
