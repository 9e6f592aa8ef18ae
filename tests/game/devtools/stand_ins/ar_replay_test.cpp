/*
 * Plays a battle's replay through the real interface, moves it onto a simulated table in augmented
 * reality and checks which controls, surroundings and warnings show in each state. The fixture
 * brings up the replay and presses the drawer's buttons. The test then goes through one single
 * replay, so each step relies on the view that the one before has left.
 */
#include "game/ar/model/ar_mode_manager.h"
#include "game/ar/ui/ar_mode_event_hook.h"
#include "game/core/text/text.h"
#include "game/devtools/stand_ins/simulated_room.h"
#include "game/match/flow/game_manager.h"
#include "tests/game/devtools/developers_client.h"

namespace {

class ReplayOnTheTable : public DevelopersClient {
protected:
    void WatchReplay() {
        EnterFrontEnd();
        WatchOwnBattle(15);  // it must outlast all that is done while it plays
        Wait(4);
    }
    // The clock is tapped only if the button is not within reach, so callers need not know whether
    // the drawer is open.
    static void Press(const std::string& button) {
        if (!FindInReach("Drawer/" + button)) Tap("Toolbar/Clock");
        Tap("Drawer/" + button);
        Wait(0.5);
    }
};

TEST_F(ReplayOnTheTable, ShowsTheWholeSceneryAndHidesItsControls) {
    WatchReplay();
    EXPECT_FALSE(Find("Drawer/Surroundings") || Find("Drawer/Display")) << "they are for the table";
    Press("AR");
    Await("the battle on the table",
          [] { return ARModeManager::Instance()->PlacementState() == ARModeManager::ARState::ItemPlaced; });
    Wait(1);
    Step("replay with its scenery");
    EXPECT_FALSE(ARView::Instance().showsNormalEnvironment) << "the arena allows it";
    Press("Surroundings");
    EXPECT_TRUE(ARView::Instance().showsNormalEnvironment);
    Step("replay on a slab");
    Press("Surroundings");
    const engine::Vec3 eye = ARView::CurrentCamera()->transform().Position();
    EXPECT_FALSE(Find("ARFade")) << "who stands at the table sees it: " << eye.x << ' ' << eye.y << ' ' << eye.z;
    // The cast holds only while the simulated room is the installed ARKit; with another one it
    // throws std::bad_cast and the test fails here.
    SimulatedRoom::Eye& walker = dynamic_cast<SimulatedRoom&>(services::ARKit::Get()).eye;
    walker.position.z -= 6;
    Wait(0.1);
    EXPECT_EQ(TextAt("ARFadeWords"), QM::Text::Get("STR_AR_CAMERA_MOVE_CLOSER"));
    walker.position.z += 6;
    Wait(0.5);
    EXPECT_FALSE(Find("ARFade"));
    EXPECT_TRUE(Find("Toolbar/Replay"));
    Press("Display");
    EXPECT_FALSE(Find("Toolbar/Replay"));
    Step("replay alone");
    // Display had hidden the toolbar, so leaving augmented reality has to bring it back.
    Press("AR");
    EXPECT_TRUE(Find("Toolbar/Replay"));
    EXPECT_FALSE(Find("Drawer/Surroundings") || Find("Drawer/Display"));
    EXPECT_TRUE(ARView::Instance().showsNormalEnvironment) << "the next time";
    The<ARModeEventHook>().PauseGame(true);
    EXPECT_TRUE(GameManager::Instance()->IsFrozen()) << "in a replay one may";
}

}  // namespace
