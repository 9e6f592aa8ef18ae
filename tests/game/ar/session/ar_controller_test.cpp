/*
 * Drives the AR controller with a fake ARKit whose session state the tests write by hand. The
 * controller sits on an inactive camera object below a rig; switching the object on and running
 * frames lets it ask for a session, and the test then supplies the answer and runs more frames.
 * The effects are read from the fake's counters, the clock's target frame rate, the flag that
 * keeps the screen awake, and the rig's transform.
 */
#include "game/ar/session/ar_controller.h"

#include <gtest/gtest.h>

#include "engine/base/reset.h"
#include "engine/objects/scene_object.h"
#include "engine/time/clock.h"
#include "engine/time/loop.h"
#include "game/ar/session/ar_view.h"

namespace {

using engine::Quat;
using engine::Vec3;
using Session = services::ARKit::SessionState;

// Answers each request in the next frame, unless it is told to keep silent.
struct Kit : services::ARKit {
    Session State() const override { return state; }
    void CheckAvailability() override { state = Session::CheckingAvailability; }
    void SetBackgroundRendering(bool shown) override { showsRoom = shown; }
    void StartSession(engine::Camera& /*arCamera*/) override { ++starts; }
    // A stopped session reports Ready, so a later start needs no new answer from the test.
    void StopSession() override { state = Session::Ready, ++stops; }

    Session state = Session::None;
    int starts = 0, stops = 0;
    bool showsRoom = false;
};

// As a base class it is built before the fixture's members, so the scene objects made by their
// initializers already belong to a reset process.
struct NewProcess {
    NewProcess() { engine::ResetProcess(); }
    ~NewProcess() { engine::ResetProcess(); }
};

// The controller lies beside the camera, as it then needs no other.
class ARSession : NewProcess, public testing::Test {
protected:
    ARSession() {
        services::ARKit::Set(&kit);
        // It differs from the 60 expected during a session, so both the change and the return to
        // 30 can be seen.
        engine::Clock::SetTargetFrameRate(30);
    }

    static void Frames(int count) {
        for (; count > 0; --count) engine::Loop::RunFrame(0.02);
    }
    // The answer comes after two frames because CheckAvailability overwrites the state, and an
    // earlier answer would be lost.
    void SwitchOn(Session answer) {
        object.SetActive(true);
        Frames(2);
        kit.state = answer;
        Frames(2);
    }
    static void ExpectNear(Vec3 found, Vec3 expected) {
        EXPECT_LT(engine::Length(found - expected), 1e-3f) << found.x << ", " << found.y << ", " << found.z;
    }

    Kit kit;
    engine::SceneObject& rig = engine::SceneObject::New("Rig");
    // The object is inactive before the controller is added, since the constructor's body installs
    // the kit after these initializers have run. The order of the members matters too: the camera
    // needs the rig, and the controller needs the camera's object.
    engine::SceneObject& object = [this]() -> engine::SceneObject& {
        engine::SceneObject& made = engine::SceneObject::New("Camera", &rig);
        made.SetActive(false);
        made.AddComponent<engine::Camera>();
        return made;
    }();
    ARController& controller = object.AddComponent<ARController>();
};

TEST_F(ARSession, RunsAsLongAsItsObjectIsActive) {
    SwitchOn(Session::Ready);
    EXPECT_EQ(kit.starts, 1);
    EXPECT_TRUE(kit.showsRoom);
    EXPECT_EQ(engine::Clock::TargetFrameRate(), 60);
    // The kit still says Ready here, so the stop must also reach a session that was asked for and
    // never tracked.
    controller.StartService();
    object.SetActive(false);
    EXPECT_EQ(kit.stops, 1) << "it could begin to track later, and nobody would look";
    EXPECT_EQ(engine::Clock::TargetFrameRate(), 30);
}

TEST_F(ARSession, KeepsTheScreenAwakeBesideOthersWhoDo) {
    const bool& isAwake = engine::Device::Current().screenNeverSleeps;
    SwitchOn(Session::Ready);
    engine::AwakeScreen::Held download = engine::AwakeScreen::Hold();
    download.reset();
    EXPECT_TRUE(isAwake);
    // The choice is made before the restart, which must keep it and not show the room again.
    controller.SetBackgroundRendering(false);
    controller.RestartService();
    Frames(2);
    EXPECT_EQ(kit.starts, 2);
    EXPECT_FALSE(kit.showsRoom);
    // Now the roles are swapped: the other holder outlasts the session, and the screen may sleep
    // once both have let go.
    download = engine::AwakeScreen::Hold();
    object.SetActive(false);
    EXPECT_TRUE(isAwake);
    download.reset();
    EXPECT_FALSE(isAwake);
}

TEST_F(ARSession, DoesNotBeginWhereTheDeviceHasNone) {
    SwitchOn(Session::Unsupported);
    EXPECT_EQ(kit.starts, 0);
}

TEST_F(ARSession, IsWarmedUpOnceAndLeftAloneWhenSomebodyUsesItMeanwhile) {
    const auto warmUp = [&] {
        controller.WarmUpArSystems();
        // 260 frames of 0.02 seconds are 5.2 seconds, long enough for a warm-up to switch the
        // object off again by itself.
        Frames(260);
        return object.IsActive();
    };
    EXPECT_FALSE(warmUp());
    ARView::Instance().isOn = true;
    EXPECT_TRUE(warmUp());
    kit.state = Session::Tracking;
    Frames(2);
    object.SetActive(false);
    controller.WarmUpArSystems();
    EXPECT_FALSE(object.IsActive()) << "it has tracked before";
}

// Somebody looks at a spot of the table, and turns and scales what stands there: its middle stays on the spot.
TEST_F(ARSession, ThePointOfInterestStaysWhereItWasPut) {
    SwitchOn(Session::Tracking);
    const Vec3 middle{6, 0, -2}, spotInTheRoom{0.3f, -0.75f, 1.5f};
    // The middle is fixed in the world, and the rig moves around it. Seen from the rig it must
    // stay on the spot, whatever the rotation and scale.
    const auto middleInTheRoom = [&] { return rig.transform().InverseTransformPoint(middle); };
    controller.SetScale(10);
    controller.SetPointOfIntrest(middle);
    controller.AlignWithPointOfInterest(rig.transform().TransformPoint(spotInTheRoom));
    ExpectNear(middleInTheRoom(), spotInTheRoom);
    controller.SetRotation(Quat::Euler({0, 50, 0}));
    controller.SetScale(55);
    ExpectNear(middleInTheRoom(), spotInTheRoom);
    // The reset keeps the chosen scale of 55, and the rig has it again after one frame.
    controller.ResetTrackingTransforms();
    EXPECT_EQ(controller.Scale(), 55);
    Frames(1);
    EXPECT_EQ(rig.transform().LocalScale(), (Vec3{55, 55, 55}));
}

}  // namespace
