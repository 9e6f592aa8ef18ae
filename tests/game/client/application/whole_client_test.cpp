#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/time/clock.h"
#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/appflow/screens/general_purpose.h"
#include "game/appflow/screens/loading_screen.h"
#include "game/core/messages/application_messages.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_messages.h"
#include "game/online/session/game_server_backend.h"
#include "game/platform/privacy/compliance.h"
#include "game/tutorial/model/tutorials_manager.h"
#include "game/ui/text/ui_text.h"
#include "services/crash_reporting.h"
#include "tests/game/client/application/real_client.h"

namespace {

using AssetBundles::AssetBundleManager;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class WholeClient : public testing::Test, public RealClient, public QM::MessageTarget {
protected:
    void NoteStates() {
        Await(GameStates::Boot);
        CorvaneFSM::Instance()->OnStateChange() = [this](GameStates, GameStates state) { m_states.push_back(state); };
    }

    void ReadLegalPage(const std::string& button, const std::string& words) {
        Tap(button);
        Await(words, [&] { return Find("PageText") && Find("PageText")->GetComponent<UIText>()->Text() != "..."; });
        EXPECT_THAT(Find("PageText")->GetComponent<UIText>()->Text(), HasSubstr(words));
    }

    // Released references are given back a frame later.
    static void ExpectNothingOfAMatchIsLeft() {
        Wait(0.2);
        EXPECT_TRUE(GameManager::Instance()->IsInIdleState());
        EXPECT_FALSE(Find("[UnitsRoot]"));
        EXPECT_THAT(QM::SceneLoader::HeldBundles(), IsEmpty());
        for (const auto& [name, bundle] : AssetBundleManager::LoadedAssetBundles()) {
            if (!name.starts_with("units/ingame/") && !name.starts_with("arena/")) continue;
            EXPECT_EQ(bundle.m_refCountDirect, 0) << name;
        }
    }

    std::vector<GameStates> m_states;
};

TEST_F(WholeClient, NothingGoesToTheServerBeforeConsentAndTheNextStartAsksForNothing) {
    using enum GameStates;
    Start();
    NoteStates();
    ReadLegalPage("PrivacyPolicy", "Your password is kept only as a hash");
    Tap("DLG_GDPRWebView/First");
    ReadLegalPage("TermsOfUse", "<b>Fair play.</b>");
    UIDialogManager::Instance()->CompleteCurrentDialog(std::nullopt);  // without an answer: the boot asks again
    Wait(3);
    EXPECT_THAT(Levers().RequestsSeen(), IsEmpty());
    EXPECT_FALSE(GameServerBackend::Instance()->PermissionToConnect());
    EXPECT_FALSE(services::CrashReporting::CurrentStatus().enabled);

    Tap("Accept");
    Tap("NewPlayer");
    Await(FrontEnd);
    EXPECT_THAT(m_states, ElementsAre(Boot, BundlePreload, WaitForAuth, Login, BundlesCheckProgress, FrontEnd));
    EXPECT_TRUE(services::CrashReporting::CurrentStatus().initialised);
    const std::string player = GameServerBackend::Instance()->UserId();

    m_states.clear();
    Restart();
    Levers().ChangeData("properties", [](services::Json& all) { all["KillSwitches"]["whatsNewEnabled"] = false; });
    NoteStates();
    EnterFrontEnd();
    EXPECT_THAT(m_states, ElementsAre(Boot, BundlePreload, WaitForAuth, BundlesCheckProgress, FrontEnd));
    EXPECT_EQ(GameServerBackend::Instance()->UserId(), player);
    EXPECT_THAT(errors, IsEmpty());
}

TEST_F(WholeClient, WhoeverStartsDuringMaintenanceReadsWhenItEnds) {
    Start();
    Compliance::SetGDPRAccepted(true);
    const auto end = engine::Clock::UtcNow() + std::chrono::minutes(190) + std::chrono::seconds(30);
    const auto seconds = std::chrono::floor<std::chrono::seconds>(end).time_since_epoch().count();
    Own().GetFiles().Replace("corvane/live/config/config.json",
                             R"({"ServerState": 0, "EstTimeUp": )" + std::to_string(seconds) + "}");
    Await("the dialog", [] { return DialogName() == "DLG_ServerMaintenance"; });
    EXPECT_THAT(DialogText(), HasSubstr("03h 10m"));
}

TEST_F(WholeClient, ThreeMatchesLeaveNothingBehind) {
    using enum GameStates;
    Start();
    NoteStates();
    EnterFrontEnd();
    for (int match = 1; match <= 3; ++match) {
        SCOPED_TRACE(match);
        m_states.clear();
        EnterBattle();
        EXPECT_TRUE(IsUncovered());
        if (match > 1) WinBattle();  // the first is fought to its end
        Await(
            "the end", [] { return State() != InGame; }, 200);
        EnterFrontEnd();

        EXPECT_THAT(m_states, ElementsAre(PrepareGame, ArenaLoader, WaitForPlayers, InGame, GameResults, ExitingGame,
                                          BundlesCheckProgress, FrontEnd));
        ExpectNothingOfAMatchIsLeft();
        EXPECT_GT(AssetBundleManager::HasBundleDownloaded("units/mini_cards")->m_refCountDirect, match);
    }
    EXPECT_THAT(errors, IsEmpty());
}

// --- Reloads

TEST_F(WholeClient, ATestThatIsOverReloadsWithoutAFade) {
    EnterFrontEnd();
    CorvaneFSM::Instance()->ReloadHandler().DEV_RequestReloadAfterTestFinished("over");
    Await(GameStates::CleanUp, 0.2);
    EnterFrontEnd();
    EXPECT_THAT(errors, IsEmpty());
}

struct Moment {
    const char* name;
    GameStates state;
    bool (*hasCome)() = [] { return true; };
    bool afterAMatch = false;
};

class Reloading : public WholeClient, public testing::WithParamInterface<Moment> {
public:
    void Watch() {
        const Moment& moment = GetParam();
        m_hasFought |= State() == GameStates::InGame;
        if (m_asked || State() != moment.state || (moment.afterAMatch && !m_hasFought) || !moment.hasCome()) {
            return;
        }
        m_asked = true;
        // A fade would let the moment pass.
        if (State() <= GameStates::BundlesCheckProgress && !m_hasFought) {
            CorvaneFSM::Instance()->ReloadHandler().SetReloadType(ReloadRequired::ReloadType::Direct);
        }
        QM::Messaging::Dispatch(Messages::OnRequestReloadGame, "dev_menu_triggered");
    }

protected:
    void PlayUntilAsked() {
        GameManager& match = *GameManager::Instance();
        Await(
            "the moment",
            [&] {
                if (State() == GameStates::FrontEnd && !m_asked) TapIfInReach("Battle");
                if (!m_asked) GoOn();
                if (m_asked || !match.IsInGameplayState()) return m_asked;
                GetParam().state == GameStates::Disconnected ? match.ExitGame(GameManager::QuitType::Disconnected)
                                                             : WinBattle();
                return false;
            },
            120);
    }

    bool m_asked = false;
    bool m_hasFought = false;
};

TEST_P(Reloading, EndsInAFrontEndFromWhichAMatchCanBePlayed) {
    Start();
    NoteStates();
    for (const auto step : {engine::FrameStep::Callbacks, engine::FrameStep::Routines}) {
        engine::Loop::Join(step, [this] { Watch(); });
    }
    QM::Messaging::AddListener(Messages::OnPrepareGameComplete, this, &Reloading::Watch);
    PlayUntilAsked();
    Await("the reload", [&] { return std::ranges::count(m_states, GameStates::CleanUp) > 0; });
    EnterFrontEnd();
    EXPECT_EQ(std::ranges::count(m_states, GameStates::CleanUp), 1);
    ExpectNothingOfAMatchIsLeft();

    EnterBattle();
    Wait(1);
    EXPECT_GT(LockstepManager::Instance()->CurrentFrame(), 30);
    EXPECT_TRUE(IsUncovered());
    EXPECT_EQ(FindAll("[UnitsRoot]").size(), 1u);
    EXPECT_THAT(errors, IsEmpty());
}

template <GameManager::LoadingProgress milestone>
bool HasReached() {
    return GameManager::Instance()->GetLocalPlayer()->LoadingProgress() == static_cast<int>(milestone);
}

bool IsFrontEndHalfThere() {
    return engine::Scenes::Find(CorvaneFSM::c_frontend3DSceneName) != nullptr;
}

using Milestone = GameManager::LoadingProgress;

const Moment c_moments[] = {
    {"BeforeTheManifest", GameStates::BundlePreload},
    {"AtTheConsent", GameStates::WaitForAuth, [] { return RealClient::Find("Accept") != nullptr; }},
    {"WhileTheLoginLoads", GameStates::WaitForAuth, TutorialsManager_QM::IsFirstBoot},
    {"AtTheLogin", GameStates::Login},
    {"BeforeTheDownloads", GameStates::BundlesCheckProgress},
    {"WhileTheFrontEndsSoundsLoad", GameStates::BundlesCheckProgress,
     [] { return LoadingScreenGeneralPurpose::Instance()->IsFading(); }},
    {"WhileTheFrontEndLoads", GameStates::BundlesCheckProgress, IsFrontEndHalfThere},
    {"InTheFrontEnd", GameStates::FrontEnd, RealClient::IsUncovered},
    {"AsTheMatchIsPrepared", GameStates::PrepareGame},
    {"WhileTheLoadingScreenLoads", GameStates::ArenaLoader},
    {"WhileTheUnitsLoad", GameStates::ArenaLoader,
     [] { return LoadingScreen::NumActiveScreens() > 0 && ScreenFade::FadeAmount() == 0; }},
    {"WhileTheArtLoads", GameStates::ArenaLoader, HasReached<Milestone::WaitForAudioDone>},
    {"WhileTheGroundLoads", GameStates::ArenaLoader, HasReached<Milestone::InitDone>},
    {"WhileTheHUDsLoad", GameStates::ArenaLoader, HasReached<Milestone::GameplayDone>},
    {"WhileThePlayersWait", GameStates::WaitForPlayers},
    {"InTheBattle", GameStates::InGame},
    {"AfterADisconnection", GameStates::Disconnected},
    {"AtTheResults", GameStates::GameResults},
    {"AsTheMatchIsLeft", GameStates::ExitingGame},
    {"WhenTheMatchIsGone", GameStates::ExitingGame, [] { return GameManager::Instance()->IsInIdleState(); }},
    {"OnTheWayBack", GameStates::BundlesCheckProgress, IsFrontEndHalfThere, true},
};

INSTANTIATE_TEST_SUITE_P(WholeClient, Reloading, testing::ValuesIn(c_moments),
                         [](const auto& test) { return test.param.name; });

}  // namespace
