/*
 * Plays battles on a simulated table and checks that augmented reality gives back what it takes,
 * wherever it is interrupted. A snapshot of the borrowed settings is made before it is switched on
 * and compared with a new one after it is off. In between, the tests wait for a state of
 * ARModeManager, from the search for a surface to the placed battle. For about a second after
 * switching off, a new start is ignored, so tests that start again wait first. The rest covers
 * replays, pausing, looking from below, and fingers on the field.
 */
#include "engine/content/content.h"
#include "engine/device/device.h"
#include "engine/device/render_settings.h"
#include "engine/sound/audio_source.h"
#include "game/appflow/offline/offline_match.h"
#include "game/ar/model/ar_mode_manager.h"
#include "game/ar/ui/ar_mode_event_hook.h"
#include "game/core/messages/application_messages.h"
#include "game/core/text/text.h"
#include "game/devtools/console/console_commands.h"
#include "game/devtools/stand_ins/simulated_room.h"
#include "game/devtools/traffic/traffic_log.h"
#include "game/match/flow/game_manager.h"
#include "game/online/matchmaking/matchmaking_manager.h"
#include "game/platform/performance/performance_manager.h"
#include "game/sim/replay/replay.h"
#include "game/sim/replay/replay_recorder.h"
#include "tests/game/client/journeys/card_player.h"
#include "tests/game/devtools/developers_client.h"

namespace {

using ARState = ARModeManager::ARState;

class BattleOnTheTable : public DevelopersClient {
protected:
    // A missing camera or listener gives an empty name instead of a crash, so two snapshots
    // without one are equal.
    static std::string NameOf(const engine::Component* part) { return part ? part->Name() : ""; }
    // What augmented reality borrows.
    struct Borrowed {
        // The defaults read the present state, so constructing a Borrowed is taking the snapshot.
        PerformanceConfig* level = PerformanceManager::CurrentConfig();
        int frameRate = engine::Clock::TargetFrameRate();
        float shadowDistance = engine::RenderSettings::Current().shadowDistance;
        int interfaceLayers = UICamera::GetMainUICamera()->layers;
        // Kept by name and not by address: a camera that was made anew under the same name counts
        // as the same.
        std::string camera = NameOf(engine::Camera::Main()), ears = NameOf(engine::AudioListener::Current());
        bool operator==(const Borrowed&) const = default;
        // GoogleTest prints the values with this when two snapshots differ.
        friend void PrintTo(const Borrowed& all, std::ostream* out) {
            *out << all.level->Name() << ' ' << all.frameRate << ' ' << all.shadowDistance << ' ' << all.interfaceLayers
                 << ' ' << all.camera << ' ' << all.ears;
        }
    };
    static ARModeManager& Mode() { return *ARModeManager::Instance(); }
    static SimulatedRoom& Room() { return dynamic_cast<SimulatedRoom&>(services::ARKit::Get()); }
    static void AwaitState(ARState state) {
        Await("augmented reality", [state] { return Mode().PlacementState() == state; });
    }
};

TEST_F(BattleOnTheTable, StandsThereAfterFiveSecondsAndLeavesAllAsItWas) {
    EnterFrontEnd();
    EnterBattle();
    const Borrowed before;
    Mode().EnableAR();
    AwaitState(ARState::SearchingForPlane);
    // Proves that the snapshot notices something, without which the comparison afterwards would
    // mean little.
    EXPECT_NE(before, Borrowed());
    Wait(1.5);
    Step("looking for a surface");
    Wait(2.8);
    Step("surface found");
    // By now 1.5 + 2.8 + 0.5 = 4.8 seconds have been waited, just short of the five.
    Wait(0.5);
    EXPECT_NE(Mode().PlacementState(), ARState::ItemPlaced);
    AwaitState(ARState::ItemPlaced);
    Mode().DisableAR();
    Frame();
    EXPECT_EQ(before, Borrowed());
    Mode().EnableAR();
    Wait(0.5);
    EXPECT_FALSE(Mode().IsARActive()) << "in the second after it was switched off, nothing is heard";

    // Lets that second pass, so that the next start is heard.
    Wait(1);
    // Without the pivot nothing can be placed, so the mode stays at the state before.
    engine::Destroy(Mode().GetARModeSettings()->m_placedItemPivot.Get());
    Mode().EnableAR();
    AwaitState(ARState::PlaneSelected);
    Wait(3);
    EXPECT_EQ(Mode().PlacementState(), ARState::PlaneSelected) << "it is tried again and again,";
    const auto isReport = [](const auto& entry) { return entry->MatchesSearch({"OnPlaceItem"}); };
    // Three seconds of failed attempts leave a single entry in the log.
    EXPECT_EQ(std::ranges::count_if(TrafficLog::Instance().Entries(), isReport), 1) << "and told once";
}

TEST_F(BattleOnTheTable, NeedsTheCameraAndSaysSo) {
    EnterFrontEnd();
    EnterBattle();
    const Borrowed before;
    // The room refuses the camera. A dialog must say why, and nothing may have been borrowed by
    // then.
    Room().letsUseItsCamera = false;
    Mode().EnableAR();
    Wait(0.5);
    EXPECT_THAT(DialogText(), testing::HasSubstr(QM::Text::Get("STR_AR_CAMERAPERMISSION_BODY")));
    EXPECT_FALSE(Mode().IsARActive());
    EXPECT_EQ(before, Borrowed());
}

// It is switched off after each number of frames, and nothing that it took is missing.
TEST_F(BattleOnTheTable, CanBeLeftAtEveryStepOfSwitchingOn) {
    EnterFrontEnd();
    EnterBattle();
    const Borrowed before;
    // From 0 frames, off in the same frame as on, up to 11.
    for (int frames = 0; frames < 12; ++frames) {
        Mode().EnableAR();
        for (int frame = 0; frame < frames; ++frame) Frame();
        Mode().DisableAR();
        Frame();  // the ears follow the camera
        EXPECT_EQ(before, Borrowed()) << frames;
        // Longer than the second in which a start is ignored, so the next round can begin. It also
        // gives a delayed step of switching on the time to show itself in the check below.
        Wait(1.1);
        EXPECT_FALSE(Mode().IsARActive()) << frames;
    }
}

TEST_F(BattleOnTheTable, EndsWithItsBattleHoweverThatEnds) {
    // The battle is ended in four ways while augmented reality is on. None of them calls DisableAR
    // here.
    const std::pair<const char*, void (*)()> ways[] = {
        {"won", [] { WinBattle(); }},
        {"left", [] { GameManager::Instance()->ExitGame(GameManager::QuitType::Quit); }},
        {"cut off", [] { GameManager::Instance()->ExitGame(GameManager::QuitType::Disconnected); }},
        {"reloaded", [] { Messaging::Dispatch(Messages::OnRequestReloadGame, "dev_menu_triggered"); }},
    };
    EnterFrontEnd();
    // Taken once, before the first battle: what one way left behind would show in the later rounds
    // too.
    const Borrowed atHome;
    for (const auto& [way, end] : ways) {
        EnterBattle();
        Mode().EnableAR();
        AwaitState(ARState::SearchingForPlane);
        end();
        Wait(2);
        GoHome();
        EXPECT_FALSE(ARView::IsOn()) << way;
        EXPECT_EQ(atHome, Borrowed()) << way;
    }
}

// Augmented reality must not touch the simulation: the recorded battle, run again without it, may
// not diverge.
TEST_F(BattleOnTheTable, ReplaysAsItWasPlayed) {
    EnterFrontEnd();
    EnterBattle();
    Mode().EnableAR();
    AwaitState(ARState::ItemPlaced);
    Mode().DisableAR();
    Wait(2);
    // Fetched while the game manager is still there, before the client is stopped.
    const QM::QMDataObjectPtr recording = GameManager::Instance()->GetReplayRecorder()->Document();
    Stop();
    // The client is gone, and the offline match needs the content, so it is opened again.
    engine::Content::Open();
    EXPECT_EQ(OfflineMatch(std::make_shared<GameReplay>(recording)).Run().divergence, "");
}

TEST_F(BattleOnTheTable, IsHiddenFromWhoLooksFromBelow) {
    EnterFrontEnd();
    EnterBattle();
    Mode().EnableAR();
    AwaitState(ARState::ItemPlaced);
    The<ARModeEventHook>().PauseGame(true);
    EXPECT_FALSE(GameManager::Instance()->IsFrozen()) << "somebody plays against him";
    Wait(0.5);
    ConsoleCommands::Run("arl");
    Wait(0.1);
    Step("battle on the table");
    EXPECT_EQ(TextAt("Readout/Panel/Brightness/Intensity"), "1333.0");
    EXPECT_FALSE(Find("ARFade"));
    SimulatedRoom::Eye& eye = Room().eye;
    // A copy, whereas eye refers to the room's own: writing to eye moves the view, and this brings
    // it back.
    const SimulatedRoom::Eye above = eye;
    // Looks up at the table from a height of 0.5.
    eye = {{0, 0.5f, 0.6f}, 0, -10};
    Wait(0.3);
    Step("battle on the table from below");
    // Compared exactly: after 0.3 seconds the fade has come to its end.
    EXPECT_EQ(At("ARFade").GetComponent<engine::CanvasGroup>()->Alpha(), 0.95f);
    EXPECT_EQ(TextAt("ARFadeWords"), QM::Text::Get("STR_AR_CAMERA_BELOW_ARENA"));
    eye = above;
    Wait(0.3);
    EXPECT_FALSE(Find("ARFade"));
}

// In practice the pause does freeze the battle, unlike in the test before, where somebody plays
// against him.
TEST_F(BattleOnTheTable, CanBeLookedAtStandingStillInPractice) {
    EnterFrontEnd();
    MatchmakingManager::Instance()->BeginMatch(LockstepManager::Mode::Singleplayer,
                                               MatchmakingManager::MatchEntryPoint::DeckTest);
    const auto isFrozen = [] { return GameManager::Instance()->IsFrozen(); };
    Await(
        "practice", [] { return GameManager::Instance()->IsInGameplayState(); }, 120);
    Mode().EnableAR();
    AwaitState(ARState::ItemPlaced);
    Tap("Pausing/Pause");
    EXPECT_TRUE(isFrozen());
    Step("paused on the table");
    Tap("Pausing/GoOn");
    EXPECT_FALSE(isFrozen());
    Tap("Pausing/Pause");
    // Switched off during the pause. The battle has to go on, or it would stand still after the
    // table is gone.
    Mode().DisableAR();
    Wait(0.1);
    EXPECT_FALSE(isFrozen());
}

TEST_F(BattleOnTheTable, ACardLeavesTheFieldWhereItIsAndFingersMoveIt) {
    EnterFrontEnd();
    EnterBattle();
    Mode().EnableAR();
    AwaitState(ARState::ItemPlaced);
    const engine::Vec2 middle{float(engine::Device::Current().screenWidth) / 2,
                              float(engine::Device::Current().screenHeight) / 2};
    // The finger goes down in one session and comes up after it. The next session must not take it
    // for a drag still going on.
    Finger(engine::TouchPhase::Began, middle);
    Mode().DisableAR();  // by a button, say: the finger is still on it
    Finger(engine::TouchPhase::Ended, middle);
    Wait(1.1);
    Mode().EnableAR();
    AwaitState(ARState::ItemPlaced);
    // The camera's parent is what the fingers move, not the battle, whose coordinates stay as the
    // simulation has them.
    const auto place = [] { return Mode().ARCamera()->transform().Parent()->Position(); };
    const engine::Vec3 before = place();
    CardPlayer player;
    Await("a card", [&] {
        player.TakeATurn();
        return player.CardsPlayed() > 0;
    });
    // Playing a card is a drag as well, and it must not have moved the field.
    EXPECT_EQ(place(), before);

    // The middle of the field is the origin of the world. Its pixel is where the drags below take
    // hold.
    const engine::Vec3 origin = Mode().ARCamera()->WorldToScreen({});
    const engine::Vec2 field{origin.x, origin.y};
    Drag(field, field + engine::Vec2{100, 0});
    EXPECT_NE(place(), before);
    // Back again, so that field is still the right pixel for the two fingers.
    Drag(field + engine::Vec2{100, 0}, field);

    // Apart by 128 pixels, of which the first 50 don't count.
    const float size = Mode().GetNormalisedScale();
    // Half the way between the fingers grows from {60, 0} to {124, 32}: they start 120 pixels
    // apart and end 248 across and 64 up. Both are moved in small steps, so that it is a gesture
    // and not a jump.
    for (int step = 0; step <= 16; ++step) {
        const engine::Vec2 half{60 + 4.0f * step, 2.0f * step};
        const auto phase = step == 0 ? engine::TouchPhase::Began : engine::TouchPhase::Moved;
        Finger(phase, field - half, 0);
        Finger(phase, field + half, 1);
    }
    Frame();
    // The scale falls as the fingers part, but doesn't run into its lower end.
    EXPECT_LT(Mode().GetNormalisedScale(), size);
    EXPECT_GT(Mode().GetNormalisedScale(), 0);
    // The slider has to follow the gesture, or the next touch on it would start from an old value.
    EXPECT_FLOAT_EQ(At("OnTheTable/Size").GetComponent<engine::Slider>()->Value(), Mode().GetNormalisedScale());
}

}  // namespace
