/*
 * Puts a figure from the details screen into a simulated room and tries what can be done with it
 * there: following a person, recording, resizing, dragging, sharing and leaving. The fixture opens
 * the details of one unit, and PutOnTheTable goes on from there until the figure is placed. The
 * tests then change the room's person or eye, or tap and drag as a player would, and measure the
 * figure's transform. Time has to pass between a change and its check, because the figure reacts
 * over several frames.
 */
#include "engine/device/data_folder.h"
#include "engine/window/clipboard.h"
#include "game/ar/model/ar_mode_manager.h"
#include "game/ar/model/bodies/bone_controller.h"
#include "game/ar/ui/ar_share_experience_button.h"
#include "game/devtools/stand_ins/simulated_room.h"
#include "game/frontend/details/details_screen.h"
#include "tests/game/devtools/developers_client.h"

namespace {

class FigureInTheRoom : public DevelopersClient {
protected:
    void SetUp() override {
        EnterFrontEnd();
        // Reset leaves no other screen beneath. The wait gives the figure time to load, as
        // Figure() relies on its being there.
        ScreenManager::Instance()->Show<UnitDetailsScreen>(UnitDetailsScreen::LinkPayload{{"unitId", "uFootman"}},
                                                           StackInteraction::Reset);
        Wait(2);
    }
    // The cast is to a reference, so it throws if another kind of room is installed.
    static SimulatedRoom& Room() { return dynamic_cast<SimulatedRoom&>(services::ARKit::Get()); }
    static engine::Transform& Figure() {
        return *The<UnitDetailsScreen>().GetCharacterStage()->GetLoadedCharacterTransform();
    }
    // The direction in which the left arm points: down, turned by the arm's rotation. Its y is
    // near -1 when the arm hangs and near 0 when it is held out level.
    static engine::Vec3 RaisedArm() {
        return Figure().sceneObject().FindChild("Pose/Size/Model/Body/ArmL")->transform().Rotation() *
               engine::Vec3{0, -1, 0};
    }
    // Starts from the details screen and ends with the figure placed. The last tap answers what
    // then lies over the screen, so that the tests can reach the buttons.
    void PutOnTheTable() {
        Tap("Viewer/ViewInAR");
        Await("the figure on the table",
              [] { return ARModeManager::Instance()->PlacementState() == ARModeManager::ARState::ItemPlaced; });
        Wait(1);
        Step("figure on the table");
        Tap("First");
        Wait(0.5);
    }
};

TEST_F(FigureInTheRoom, DoesWhatThePersonThereDoesAndItIsRecorded) {
    // The person stands still, so that the arm and the step set below are the only movements to be
    // measured.
    Room().person.movesAlone = false;
    PutOnTheTable();
    const engine::Vec3 place = Figure().Position();
    Tap("Bodies/Follow");
    Wait(0.5);
    Step("help before following");
    Tap("First");
    Wait(2);
    EXPECT_TRUE(Find("Sign/Follows"));
    const engine::Vec3 hangs = RaisedArm();
    // Within about 26 degrees of straight down.
    EXPECT_LT(hangs.y, -0.9f);
    Tap("Following/Record");
    // The arm goes up by 90 degrees, which makes it level, and the person moves by 0.5, which the
    // figure has to copy from the place noted above.
    Room().person.armLift = 90;
    Room().person.step = 0.5f;
    Wait(1);
    Step("figure follows");
    EXPECT_LT(std::abs(RaisedArm().y), 0.1f) << "out from the side";
    EXPECT_NEAR(engine::Length(Figure().Position() - place), 0.5f, 0.05f);
    Tap("Following/EndRecord");
    Wait(0.5);
    EXPECT_EQ(DialogName(), "DLG_General");
    MocapClipData clip;
    clip.LoadData(engine::ReadFile(engine::DataFolder::Path() / "cache" / "mocapData.json").value_or(""));
    // The recording ran for more than the second waited above.
    EXPECT_GT(clip.Frames().size(), 30u);
    // Captures a single pose, which is written under the figure's own name and read back as a clip
    // of one frame.
    Figure().GetComponent<BoneController>()->CapturePoseData();
    clip.LoadData(
        engine::ReadFile(engine::DataFolder::Path() / "cache" / (Figure().Name() + "_TPose.json")).value_or(""));
    ASSERT_EQ(clip.Frames().size(), 1u);
    EXPECT_TRUE(clip.Frames().front().GetBoneEntry(static_cast<int>(JointIndices::LeftArm)));
    Tap("First");
    // Turned around, the eye has the person behind it, and the sign must say that he is lost.
    Room().eye.yaw = 180;
    Wait(2);
    EXPECT_TRUE(Find("Sign/Lost"));
    Room().eye.yaw = 0;
    // The same button again ends the following.
    Tap("Bodies/Follow");
    Wait(0.5);
    EXPECT_FALSE(Find("Sign/Follows"));
    // The same button again leaves the room: the figure returns to the origin and the tools are
    // gone.
    Tap("Viewer/ViewInAR");
    Wait(1);
    EXPECT_LT(engine::Length(Figure().Position()), 0.01f);
    EXPECT_FALSE(Find("ARTools"));
}

TEST_F(FigureInTheRoom, GrowsWithItsSliderAndIsExplainedAgain) {
    PutOnTheTable();
    const auto size = [] { return ARModeManager::Instance()->GetNormalisedScale(); };
    const engine::Vec2 middle = MiddleOf(*Find("ARTools/ARSize"));
    // First up by 60 pixels, then from there down by 120. Comparing the two ends makes the test
    // independent of the size at the start.
    Drag(middle, middle + engine::Vec2{0, 60});
    const float large = size();
    Drag(middle + engine::Vec2{0, 60}, middle - engine::Vec2{0, 60});
    EXPECT_LT(size(), large - 0.3f);
    Tap("ARTools/icon_button");
    Await("the words about it", [] { return !DialogName().empty(); });
    Tap("First");
}

// Measured on the screen, where the finger is: the drag starts on the figure itself and goes 80
// pixels to the right, and the figure may miss that by less than 20.
TEST_F(FigureInTheRoom, FollowsAFingerOverTheTable) {
    PutOnTheTable();
    const auto seenAt = [] {
        const engine::Vec3 pixel = ARModeManager::Instance()->ARCamera()->WorldToScreen(Figure().Position());
        return engine::Vec2{pixel.x, pixel.y};
    };
    const engine::Vec2 before = seenAt(), way{80, 0};
    Drag(before, before + way);
    EXPECT_LT(engine::Length(seenAt() - before - way), 20);
}

TEST_F(FigureInTheRoom, IsBackInItsCampAfterTheScreenWasLeftInTheRoom) {
    PutOnTheTable();
    EXPECT_FALSE(Find("Preview/Country"));
    Tap("Viewer/Next");
    Wait(1);
    Step("the next figure in its place");
    // Left by the back button with the figure still in the room, so the screen has to switch the
    // view off itself.
    Tap("Viewer/Back");
    Wait(1.5);
    EXPECT_FALSE(ARView::IsOn());
    ScreenManager::Instance()->Show<UnitDetailsScreen>(UnitDetailsScreen::LinkPayload{{"unitId", "uLancer"}},
                                                       StackInteraction::Reset);
    Wait(2);
    Step("back in its camp");
    // The surroundings that were hidden in the room are back, and the options can be reached
    // again.
    EXPECT_TRUE(Find("Preview/Country"));
    EXPECT_TRUE(FindInReach("CurrencyOverlay/Options"));
}

TEST_F(FigureInTheRoom, CanBePutThereAgainAfterTheOptions) {
    Tap("CurrencyOverlay/Options");
    Await("the options", [] { return Shown() == "OptionsMenuScreen"; });
    Wait(1);
    PressEscape();
    Wait(2);
    PutOnTheTable();
    Tap("Bodies/Follow");
    Wait(0.5);
    // Switched off while the help before following is still open. The tap then answers a question
    // whose room is gone, and must not start the following.
    ARModeManager::Instance()->DisableAR();
    Wait(0.5);
    Tap("First");
    Wait(0.5);
    EXPECT_FALSE(ARModeManager::Instance()->IsMocapActive()) << "nobody stands there any more";
}

TEST_F(FigureInTheRoom, HasAPageThatIsShared) {
    Tap("Viewer/Share");
    Wait(0.5);
    Step("sharing a figure");
    Tap("First");
    Wait(0.5);
    const std::string link =
        "https://corvane.example/ar-experience/footman/"
        "89c2ccaHR0cHM6Ly9pbnZpdGUuY29ydmFuZS5leGFtcGxlL1VTRFpNaW5pUGFnZQ==";
    // The letter outside ASCII is hashed as a question mark, as the note says.
    EXPECT_EQ(ARModeShareExperienceButton::CalculateMD5Hash("a\u00e9b"), "0166d849f21a9d699d896ea2a79a375f") << "a?b";
    EXPECT_TRUE(std::filesystem::exists(engine::DataFolder::Path() / "cache" / "ShareArExperience.jpg"));
    // The link is looked for within the text, as other words may stand around it.
    EXPECT_NE(engine::Clipboard::Text().find(link), std::string::npos) << engine::Clipboard::Text();
    Tap("First");
    Tap("Viewer/Next");
    Wait(1);
    EXPECT_FALSE(Find("Viewer/Share")) << "the next one has none";
}

}  // namespace
