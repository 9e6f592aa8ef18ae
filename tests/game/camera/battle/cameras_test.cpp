/*
 * Checks the battle cameras with content written as JSON: how CameraManager blends and switches
 * between them, and how single cameras answer touches, shakes and the shape of the screen. The
 * manager's tests share one rig from MakeManager, while the others make a single camera and step
 * it by hand. Cameras below the manager supply places and lenses, and its main camera is the eye
 * in which the result is read. Touches go into a shared input source, so a frame has to be read or
 * run before a camera can see them.
 */
#include "engine/time/loop.h"
#include "game/camera/battle/camera_manager.h"
#include "game/camera/battle/movable_camera.h"
#include "game/camera/battle/placement_camera.h"
#include "game/camera/battle/zoomed_placement_camera.h"
#include "game/camera/sequences/rig_camera.h"
#include "game/core/services/time_manager.h"
#include "game/match/players/player.h"
#include "tests/game/camera/camera_content.h"

using engine::TouchPhase;
using engine::Vec2;
using engine::Vec3;

namespace {

class CamerasTest : public CameraContentTest {
protected:
    // Only hands the event to the input source; the caller must read or run a frame before asking
    // a camera about it.
    static void Finger(int id, TouchPhase phase, Vec2 pixel) {
        engine::InputSource::SetTouchSupported(true);
        engine::InputSource::Finger({.fingerId = id, .phase = phase, .position = pixel});
    }
    // Builds a manager with two gameplay cameras, one for placement and two for sequences. They
    // stand at different places, 32 to the side or 50 up, so that the main camera's position tells
    // which of them is seen and by how much. The player is handed over in Init, before any frame
    // runs.
    static CameraManager& MakeManager() {
        Write("lens", R"({"components": [{"class": "Camera", "nearPlane": 0.5, "farPlane": 5000}]})");
        auto& manager = Make<CameraManager>(R"({
            "components": [{"class": "CameraManager", "m_mainCamera": "./Main"}, {"class": "CameraManager_PreRigUpdate"}],
            "children": [
                {"name": "Main", "active": false, "components": [{"class": "Camera"}]},
                {"extends": "lens", "components": [{"class": "CameraBase", "m_cameraId": "first"}]},
                {"extends": "lens", "position": [0, 50, 0], "components": [{"class": "PlacementCamera", "m_cameraId": "placement", "m_cameraUsage": "Special"}]},
                {"extends": "lens", "components": [{"class": "RigCamera", "m_cameraId": "rig", "m_cameraUsage": "Cinematic"}]},
                {"extends": "lens", "components": [{"class": "RigCamera", "m_cameraId": "ability", "m_cameraUsage": "Ability"}]},
                {"extends": "lens", "position": [32, 0, 0], "components": [{"class": "CameraBase", "m_cameraId": "second"}]}]})");
        manager.Init(engine::SceneObject::New("player").AddComponent<Player>());
        return manager;
    }
};

TEST_F(CamerasTest, ScreensShapeAdjustsLensAndPlace) {
    auto& camera = Make<CameraBase>(R"({"components": [{"class": "Camera", "fieldOfView": 40}, {"class": "CameraBase",
        "m_fovAdjustFor4_3": 10, "m_fovAdjustForBigRatio": -4,
        "m_posAdjustFor4_3": [0, 5, 0], "m_posAdjustFor16_9": [0, 1, 0], "m_posAdjustForBigRatio": [0, -2, 0]}]})");
    // Adjustments are mixed by aspect ratio. 1400 x 900 is 1.556, halfway between 4:3 and 16:9, so
    // the field is 40 + 10 / 2 = 45 and the height (5 + 1) / 2 = 3. Squarer screens are held at
    // the 4:3 values, and a screen without a size counts as 16:9.
    const struct {
        int width, height;
        float fov, raised;
    } cases[] = {{900, 900, 50, 5},   {1024, 768, 50, 5},   {1400, 900, 45, 3},
                 {1920, 1080, 40, 1}, {2400, 1080, 36, -2}, {0, 0, 40, 1}};
    for (const auto& [width, height, fov, raised] : cases) {
        SetScreen(width, height);
        camera.Init(0);
        EXPECT_NEAR(camera.GetCameraState().m_fov, fov, 1e-3f) << width;
        EXPECT_NEAR(camera.GetCameraState().m_pos.y, raised, 1e-3f) << width;
    }
    // The camera only lends its values, so its own component must not draw.
    EXPECT_FALSE(camera.CameraComponent()->Enabled());
}

TEST_F(CamerasTest, CameraThatFadesOutPullsThePictureByItsEasedShare) {
    CameraManager& manager = MakeManager();
    const engine::Camera& eye = *manager.GetMainCamera();
    EXPECT_TRUE(manager.HasIntroCameraFinished()) << "there is nothing to play";
    manager.CycleGameplayCameras();
    for (int i = 0; i < 3; ++i) engine::Loop::RunFrame(0.25);
    // After 0.75 of a one-second blend the old camera has 0.25 left, eased to 3 * 0.0625 - 2 *
    // 0.015625 = 0.15625. It stands at 0 and the new one at 32, which puts the eye at 27.
    EXPECT_NEAR(eye.transform().Position().x, 32 * (1 - 0.15625f), 1e-3f);
    // The lens content asks for 0.5 and 5000, but the main camera ends up with planes of 2 and
    // 2000.
    EXPECT_EQ(eye.nearPlane, 2);
    EXPECT_EQ(eye.farPlane, 2000);

    manager.InitPlacementCamera(true);
    for (int i = 0; i < 3; ++i) engine::Loop::RunFrame(0.25);
    EXPECT_NEAR(eye.transform().Position().y, 50, 1e-3f);
    // Leaving placement returns to the gameplay camera that was in use before it. The next cycle
    // wraps round to the first and passes over the placement and sequence cameras.
    manager.InitPlacementCamera(false);
    EXPECT_EQ(manager.GetActiveCamera()->CameraId(), "second");
    manager.CycleGameplayCameras();
    EXPECT_EQ(manager.GetActiveCamera()->CameraId(), "first");
}

TEST_F(CamerasTest, ShakeOfTheGameplayCameraIsNotSeenThroughAnother) {
    CameraManager& manager = MakeManager();
    manager.InitPlacementCamera(true);
    // Activating it again with 0 completes the blend at once, so the eye has to be at exactly 50
    // in the next frame.
    manager.ActivateCamera(manager.GetActiveCamera(), 0);
    const engine::Transform& eye = manager.GetMainCamera()->transform();
    // This shakes the gameplay camera, which isn't looked through now; ShakeActiveCamera below
    // shakes the one that is.
    manager.ShakeCamera(CameraShake::Big);
    engine::Loop::RunFrame(0.1);
    EXPECT_EQ(eye.Position(), (Vec3{0, 50, 0}));
    manager.ShakeActiveCamera(CameraShake::Big);
    engine::Loop::RunFrame(0.1);
    EXPECT_NE(eye.Position(), (Vec3{0, 50, 0}));
}

TEST_F(CamerasTest, ATouchMovesTheCameraOnceItHasGoneFivePixels) {
    const CameraManager& manager = MakeManager();
    Finger(0, TouchPhase::Began, {100, 100});
    engine::InputSource::ReadFrame();
    // The first point is about 4.2 pixels from the start; the second is exactly 5 away, which
    // already counts.
    EXPECT_FALSE(manager.IsCameraMoving({103, 103}));
    EXPECT_TRUE(manager.IsCameraMoving({97, 104}));
}

TEST_F(CamerasTest, SequenceThatCannotPlayOrIsCancelledGivesThePictureBack) {
    // The set holds an ability sequence that hides the units and a victory sequence that is meant
    // for the opponent and may not be mirrored. The first can play here and the second can't.
    Write("film", R"({"asset": "Timeline", "duration": 9})");
    Write(
        "set",
        R"({"asset": "RigCameraSet", "m_cameras": [{"m_sequenceType": "GeneralAbility", "m_timeline": "film", "m_hideUnitsLayer": true},
        {"m_sequenceType": "GeneralVictory", "m_timeline": "film", "m_sequenceTarget": "Opponent", "m_allowMirroredReuse": false}]})");
    Write(
        "rig",
        R"({"components": [{"class": "TimelinePlayer", "playsWhenEnabled": false}, {"class": "RigCameraPlayer", "m_cameraSet": "set"}]})");
    CameraManager& manager = MakeManager();
    auto& rig = *engine::Instantiate(dynamic_cast<engine::SceneObject&>(*engine::Content::Load("rig")))
                     .GetComponent<RigCameraPlayer>();
    EXPECT_FALSE(rig.sceneObject().IsActive());
    manager.TriggerRigCamera(&rig, RigCameraSet::SequenceType::GeneralVictory, HUDIntroPhase::None);
    engine::Loop::RunFrame(0.1);
    EXPECT_EQ(manager.GetActiveCamera()->CameraId(), "first") << "its victory is for the other side only";

    // The last rig camera below the manager is the one for abilities, so this relies on the order
    // of the children in MakeManager.
    RigCamera& ability = *manager.sceneObject().GetComponentsBelow<RigCamera>().back();
    manager.ActivateCamera(&ability, ability.Play(&rig, RigCameraSet::SequenceType::GeneralAbility));
    engine::Loop::RunFrame(0.1);
    EXPECT_TRUE(manager.IsAbilityCameraActive());
    // A mask of -1 has every layer set; any other value means that something is hidden.
    EXPECT_NE(manager.GetMainCamera()->layers, -1);
    manager.CancelAbilityCamera();
    engine::Loop::RunFrame(0.1);
    EXPECT_FALSE(manager.IsAbilityCameraActive());
    EXPECT_EQ(manager.GetMainCamera()->layers, -1) << "the units are back";
}

TEST_F(CamerasTest, PanStaysInTheArenaAndDoesNotOvershootInASlowFrame) {
    auto& camera = Make<ZoomedPlacementCamera>(R"({
        "components": [{"class": "ZoomedPlacementCamera", "m_moveCamTransform": "./Pan", "m_fovAtMaxZoom": 10}],
        "children": [{"name": "Pan", "children": [{"position": [0, 100, 0], "rotation": [90, 0, 0], "components": [{"class": "Camera", "fieldOfView": 90}]}]}]})");
    camera.Init(0);
    Finger(0, TouchPhase::Began, {1500, 800});
    engine::InputSource::ReadFrame();
    // The second pass goes on from where the first one ended: the field narrows from 90 to 50 and
    // then to 10. A whole second in one step would carry the pan far, yet it stops at exactly 20
    // and 34, and the constrained pass brings z back to 0.
    for (const bool constrained : {false, true}) {
        camera.SetZoomParams(true, constrained, 0);
        camera.ProcessCameraMovement(1, false);
        EXPECT_EQ(camera.sceneObject().FindChild("Pan")->transform().Position(),
                  (Vec3{20, 0, constrained ? 0.0f : 34.0f}));
        EXPECT_FLOAT_EQ(camera.CameraComponent()->fieldOfView, constrained ? 10 : 50);
    }
}

TEST_F(CamerasTest, PlacementCameraBacksAwayUntilTheRectangleFits) {
    auto& camera = Make<PlacementCamera>(
        R"({"rotation": [90, 0, 0], "components": [{"class": "PlacementCamera", "m_minXZ": [-20, -20], "m_maxXZ": [20, 20]}],
        "children": [{"components": [{"class": "Camera", "fieldOfView": 90}]}]})");
    camera.Init(0);
    // The rectangle runs from 25 to 35 in x and from 0 to 16 in z, so its middle is (30, 8). The
    // limit of 20 in m_maxXZ holds x back, which is why the camera is expected at 20 and 8.
    camera.SetEnclosedPoints({25, 0, 10, 16});
    camera.ProcessCameraMovement(0.1f, false);
    EXPECT_LT(Length(camera.GetCameraState().m_pos - Vec3{20, 10, 8}), 1e-3f);

    // Once the camera is active and has some weight, a much smaller rectangle must not move it, or
    // the picture would jump.
    camera.SetActive(true, 0);
    camera.UpdateBlendWeight(0.1f);
    camera.SetEnclosedPoints({0, 0, 2, 2});
    EXPECT_NEAR(camera.GetCameraState().m_pos.y, 10, 1e-3f) << "not while it is looked through";
}

TEST_F(CamerasTest, MovableCameraIsDraggedSpringsBackAndIsPinched) {
    // From 45 above, 10 pixels are one unit.
    auto& camera =
        Make<MovableCamera>(R"({"components": [{"class": "MovableCamera", "m_cameraBoundingRect": [-5, -5, 10, 10],
        "m_allowZoom": true, "m_minFov": 70, "m_maxFov": 90}],
        "children": [{"position": [0, 45, 0], "rotation": [90, 0, 0], "components": [{"class": "Camera", "fieldOfView": 90}]}]})");
    camera.Init(0);
    camera.SetActive(true, 0);
    const auto step = [&](bool withInput = true) {
        engine::Loop::RunFrame(0.02);
        return camera.ProcessCameraMovement(0.02f, withInput);
    };
    Finger(0, TouchPhase::Began, {800, 450});
    step();
    Finger(0, TouchPhase::Moved, {700, 370});
    // Without input the drag is left alone but not lost: the next step with input still makes the
    // whole move. 80 pixels down are 8 units in z, while the 100 pixels to the side are ignored.
    EXPECT_FALSE(step(false));
    EXPECT_EQ(camera.transform().Position(), Vec3{});
    EXPECT_TRUE(step());
    EXPECT_LT(Length(camera.transform().Position() - Vec3{0, 0, 8}), 1e-3f) << "zoomed out, it doesn't go sideways";

    step();
    Finger(0, TouchPhase::Ended, {700, 370});
    // The drag went to 8, beyond the bounding rectangle that ends at 5. Four seconds of steps give
    // the spring time to bring it back.
    for (int i = 0; i < 200; ++i) step();
    EXPECT_LT(std::abs(camera.transform().Position().z), 5.1f);

    Finger(0, TouchPhase::Began, {700, 450});
    Finger(1, TouchPhase::Began, {900, 450});
    step();
    // The fingers start 200 pixels apart. A gap of 240 narrows the field from 90 to 80, and a gap
    // of 500 would go further but is held at m_minFov.
    for (const auto& [x, fov] : {std::pair{940.0f, 80.0f}, {1200, 70}}) {
        Finger(1, TouchPhase::Moved, {x, 450});
        step();
        EXPECT_FLOAT_EQ(camera.CameraComponent()->fieldOfView, fov);
    }
    camera.SetActive(false, 0);
    step();
    EXPECT_FALSE(camera.sceneObject().IsActive());
}

TEST_F(CamerasTest, SmallShakeReplacesABigOneAndDiesAwayInHalfASecond) {
    QM::CameraShake shake;
    shake.TriggerBigShake();
    shake.TriggerSmallShake();
    // The bound drops by 0.0625 with each step of 0.125 seconds, so 0.25 is used up after four
    // steps and the fifth must give exactly zero. These numbers are exact in binary, so no
    // rounding is left over.
    for (const float most : {0.25f, 0.1875f, 0.125f, 0.0625f, 0.0f}) {
        shake.Process(0.125f);
        EXPECT_LE(Length(shake.GetPositionOffset()), most);
        EXPECT_EQ(Length(shake.GetPositionOffset()) > 0, most > 0);
    }
    shake.TriggerWobble();
    shake.Process(0.125f);
    EXPECT_NE(shake.GetPositionOffset(), Vec3{});
}

TEST_F(CamerasTest, DamageShakesItsCameraOnlyWhenItShould) {
    CameraShake_New::Shake(100);  // nobody is there yet
    auto& shake = Make<CameraShake_New>(R"({"components": [{"class": "CameraShake_New", "m_maxDuration": 1}]})");
    // Runs one frame and tells whether the shake moved the camera in it. The position is cleared
    // first, so that an offset from an earlier call can't be taken for a new one.
    const auto moves = [&](double seconds = 0.1) {
        engine::Loop::RunFrame(seconds);
        shake.transform().SetPosition({});
        shake.PostProcess();
        return shake.transform().Position() != Vec3{};
    };
    // A strength of 4 is too weak to be felt, while 5 below is enough.
    CameraShake_New::Shake(4);
    EXPECT_FALSE(moves());

    // Ten shakes fill the list, so the strong one after them finds no room. If it had been kept,
    // the camera would still be moving after 0.25 seconds.
    for (int i = 0; i < 10; ++i) CameraShake_New::Shake(5);
    CameraShake_New::Shake(1000);
    EXPECT_TRUE(moves());
    EXPECT_FALSE(moves(0.15)) << "the eleventh, long one was dropped";

    CameraShake_New::Shake(1000);
    // The flag holds for one frame and is cleared by the component; the test never resets it, yet
    // the shake is seen again below. A pause also hides the shake without ending it.
    shake.ShakeDisabledThisFrame = true;
    EXPECT_FALSE(moves());
    QM::TimeManager::Instance()->Pause(true);
    EXPECT_FALSE(moves());
    QM::TimeManager::Instance()->Pause(false);
    EXPECT_TRUE(moves());
    // Another second outlasts m_maxDuration, so that any movement below comes from the constant
    // shake alone.
    for (int i = 0; i < 10; ++i) moves();

    CameraShake_New::SetConstantShake(0.1f);
    // The stronger of two requests wins, so the weaker one that follows leaves 0.1 in place.
    CameraShake_New::SetConstantShake(0.05f);
    EXPECT_EQ(CameraShake_New::ConstantShake(), 0.1f);
    EXPECT_TRUE(moves());
    EXPECT_FALSE(moves()) << "a rumble is asked for in every frame";
}

}  // namespace
