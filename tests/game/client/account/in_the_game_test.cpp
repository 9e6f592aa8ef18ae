#include <gmock/gmock.h>

#include "game/frontend/account/login.h"
#include "game/online/session/game_server_backend.h"
#include "game/online/session/requests_handler.h"
#include "game/player/model/player_manager.h"
#include "game/social/presence/presence.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/text/ui_text.h"
#include "tests/game/client/application/real_client.h"
#include "tests/game/client/online/test_platform.h"

namespace {

class AccountInTheGame : public testing::Test, public RealClient {
protected:
    void TearDown() override { EXPECT_THAT(errors, testing::IsEmpty()); }

    static std::string TextAt(const std::string& path) { return Find(path)->GetComponent<UIText>()->Text(); }
    static void Enter(const std::string& text) {
        engine::InputSource::Type(text);
        Wait(0.1);
        Hit(engine::Key::Enter);
    }
    static void Hit(engine::Key key) {
        engine::InputSource::Press(key);
        Wait(0.1);
        engine::InputSource::Release(key);
        Wait(2);
    }

    bool StartsWithWhatIsNew() {
        bool seen = false;
        Restart();
        Await("the front end", [&] {
            seen = seen || Find("DLG_WhatsNew");
            GoOn();
            return State() == GameStates::FrontEnd && IsUncovered();
        });
        Wait(2);
        return seen || Find("DLG_WhatsNew");
    }
};

TEST_F(AccountInTheGame, TheSecondStartShowsWhatIsNewAndNoOther) {
    EXPECT_FALSE(StartsWithWhatIsNew());
    EXPECT_TRUE(StartsWithWhatIsNew());
    EXPECT_FALSE(StartsWithWhatIsNew());
}

TEST_F(AccountInTheGame, NameSwitchesAndSeenNewsOutlastARestart) {
    EnterFrontEnd();
    Tap("OpenNews");
    Tap("DLG_EmbeddedWebView/Done");
    Tap("PlayerInfoOverlay/Player");
    Tap("DLG_PlayerProfile/Name");
    Enter("Ada");
    Tap("DLG_PlayerProfile/Close");
    Tap("CurrencyOverlay/Options");
    Tap("Music/Switch");
    Tap("About/Privacy");
    Tap("DLG_GDPRWebView/First");
    Tap("About/Credits");
    Tap("CreditsScreen/Back");
    Tap("OptionsMenuScreen/Back");
    Tap("CurrencyOverlay/Options");

    Restart();
    Tap("DLG_WhatsNew/Continue");
    EnterFrontEnd();
    Await("the news", [] { return Find("OpenNews") != nullptr; });
    EXPECT_FALSE(Find("OpenNews/Unseen"));
    EXPECT_EQ(PlayerManager::Player().DisplayName(), "Ada");
    EXPECT_EQ(engine::StoredSettings::GetInt("MusicEnabled", 1), 0);
}

TEST_F(AccountInTheGame, EscapeGoesBackOneStepAndNoLockIsLeft) {
    EnterFrontEnd();
    Tap("CurrencyOverlay/Options");
    Tap("OptionsMenuScreen/EnterCode");
    Wait(2);
    Hit(engine::Key::Escape);
    EXPECT_EQ(ScreenManager::Instance()->CurrentScreen()->Name(), "OptionsMenuScreen");
    Tap("About/Credits");
    for (const char* shown : {"OptionsMenuScreen", "HomeScreen"}) {
        Wait(2);
        EXPECT_TRUE(MatchInviteLocks::AnyIsHeld());
        Hit(engine::Key::Escape);
        EXPECT_EQ(ScreenManager::Instance()->CurrentScreen()->Name(), shown);
    }
    EXPECT_FALSE(MatchInviteLocks::AnyIsHeld());
    EXPECT_TRUE(FindInReach("CurrencyOverlay/Options"));
}

TEST_F(AccountInTheGame, TheSecondStartAsksForOneTap) {
    EnterFrontEnd();
    Restart();
    Tap("DLG_WhatsNew/Continue");
    Await("home", IsAtHome);
    Wait(3);
    EXPECT_TRUE(IsAtHome()) << Whereabouts();
}

TEST_F(AccountInTheGame, EscapeOnTheLoginScreenAsksToQuit) {
    Start();
    Tap("DLG_GDPRConfirmation/Accept");
    for (const bool quits : {false, true}) {
        Await("the login", [] { return IsUncovered() && FindInReach("LoginScreen/NewPlayer"); });
        Wait(1);
        Hit(engine::Key::Escape);
        Tap(quits ? "DLG_General/Second" : "DLG_General/First");
        EXPECT_EQ(engine::Loop::QuitRequested(), quits);
    }
}

TEST_F(AccountInTheGame, ANewPlayerIsLinkedToThePlatformThatIsSignedIn) {
    TestPlatform platform;
    changeServerSettings = TestPlatform::BelieveEveryCredential;
    beforeFirstFrame = [&] { platform.HandIn(); };
    Start();
    Tap("DLG_GDPRConfirmation/Accept");
    Tap("LoginScreen/NewPlayer");
    EnterFrontEnd();
    const std::string playerId = GameServerBackend::Instance()->UserId();
    EXPECT_EQ(PlayerManager::Player().DisplayName(), "Marrow");

    Tap("CurrencyOverlay/Options");
    Tap("LogOutNative");
    Tap("DLG_General/Second");
    Await("the login", [] { return FindInReach("LoginScreen/Continue") != nullptr; });
    Await("the same player", [&] {
        TapIfInReach("LoginScreen/Continue");
        return GameServerBackend::IsSignedIn();
    });
    EXPECT_EQ(GameServerBackend::Instance()->UserId(), playerId);
    Stop();  // while the platform lives
}

// The player "Marrow", whose account is that of the device's platform, has just logged out.
class AfterLoggingOut : public AccountInTheGame {
protected:
    void SetUp() override {
        changeServerSettings = TestPlatform::BelieveEveryCredential;
        beforeFirstFrame = [this] { platform.HandIn(); };
        Start();
        Tap("DLG_GDPRConfirmation/Accept");
        Tap("LoginScreen/Continue");
        Tap("DLG_General/First");
        EnterFrontEnd();
        playerId = GameServerBackend::Instance()->UserId();
        Tap("CurrencyOverlay/Options");
        Tap("LogOutNative");
        Tap("DLG_General/Second");
    }
    void TearDown() override {
        AccountInTheGame::TearDown();
        Stop();  // while the platform lives
    }

    TestPlatform platform;
    std::string playerId;
};

TEST_F(AfterLoggingOut, OnlyAYesToThePlayersCardLeadsHome) {
    const std::function<void()> refusals[] = {[&] { Tap("ConfirmLoginDetailsScreen/No"); },
                                              [] {
                                                  Wait(1);
                                                  Hit(engine::Key::Escape);
                                              },
                                              [] {
                                                  for (const bool paused : {true, false})
                                                      engine::Loop::ApplicationPaused(paused);
                                              }};
    for (const auto& refuse : refusals) {
        Tap("LoginScreen/Continue");
        Await("the card", [] { return FindInReach("ConfirmLoginDetailsScreen/No") != nullptr; });
        EXPECT_EQ(TextAt("Card/PlayerName"), "Marrow");
        EXPECT_EQ(TextAt("Card/Level/Figure"), "1");
        refuse();
        Wait(1);
        EXPECT_FALSE(GameServerBackend::IsSignedIn());
    }
    Tap("LoginScreen/Continue");
    AwaitInReach("ConfirmLoginDetailsScreen/Yes");
    Wait(1);
    ASSERT_TRUE(TapIfInReach("ConfirmLoginDetailsScreen/Yes"));
    for (const bool paused : {true, false}) engine::Loop::ApplicationPaused(paused);
    EXPECT_TRUE(GameServerBackend::IsSignedIn()) << "a pause during the fade takes the yes back";
    EnterFrontEnd();
    EXPECT_EQ(GameServerBackend::Instance()->UserId(), playerId);
    EnterBattle();
}

TEST_F(AfterLoggingOut, QuittingBeforeTheCardLeavesNobodySignedIn) {
    Tap("LoginScreen/Continue");
    Await("the card", [] { return FindInReach("ConfirmLoginDetailsScreen/No") != nullptr; });
    engine::Loop::Quit();
    engine::Loop::RunFrame(c_frame);
    EXPECT_FALSE(GSRequestsHandler::HasGameServerAuthToken() || GameServerBackend::HasLoginCredentials());
}

TEST_F(AfterLoggingOut, AConflictShowsTheOtherAccountsCard) {
    Tap("LoginScreen/NewPlayer");
    EnterFrontEnd();
    PlayerManager::Player().SetDisplayName("Somebody else");
    TestPlatform::Login();
    Await("the conflict", [] { return FindInReach("DLG_AuthConflict/Theirs") != nullptr; });
    Wait(1);
    EXPECT_EQ(TextAt("Summary/PlayerName"), "Marrow");
    EXPECT_EQ(TextAt("Summary/Level/Figure"), "1");
}

TEST_F(AccountInTheGame, PracticeCanStartOnlyWithUnitsAndWhileItIsAllowed) {
    const auto makePanel = []() -> UIPanel_SinglePlayer& {
        const auto& original =
            dynamic_cast<engine::SceneObject&>(*engine::Content::Load("frontend/account/single_player"));
        return *engine::Instantiate(original).GetComponent<UIPanel_SinglePlayer>();
    };
    const auto canStart = [](UIPanel_SinglePlayer& panel) {
        Wait(0.1);
        return panel.sceneObject().GetComponentBelow<StyledButton>()->Interactable();
    };
    Start();
    Tap("DLG_GDPRConfirmation/Accept");
    Await("the login", [] { return FindInReach("LoginScreen/NewPlayer") != nullptr; });
    EXPECT_FALSE(canStart(makePanel()));
    EnterFrontEnd();
    UIPanel_SinglePlayer& panel = makePanel();
    EXPECT_TRUE(canStart(panel));
    panel.SetActive(false);
    EXPECT_FALSE(canStart(panel));
}

}  // namespace
