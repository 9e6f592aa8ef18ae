/*
 * Tries the simulated room without the game's client: a camera looks into it from a rig, and the
 * tests check what its rays hit and which bodies are reported. The fixture resets the engine,
 * registers the types, then builds the room and the camera and starts the session. The tests move
 * the eye or the person and run frames of a twentieth of a second for this to take effect.
 */
#include "game/devtools/stand_ins/simulated_room.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/base/reset.h"
#include "engine/content/content.h"
#include "engine/objects/layers.h"
#include "engine/shown/bodies/collider.h"
#include "engine/window/window.h"
#include "game/ar/model/bodies/joint_indices.h"
#include "game/client/game_types.h"
#include "game/devtools/dev_tools.h"

namespace {

class InTheRoom : public testing::Test {
protected:
    InTheRoom() {
        engine::ResetProcess();
        RegisterGameTypes();
        DevTools::Register();
        engine::Content::Open();
        room = std::make_unique<SimulatedRoom>();
        // A person moving alone would make the results depend on the moment at which they are
        // read.
        room->person.movesAlone = false;
        engine::SceneObject& rig = engine::SceneObject::New("Rig");
        rig.transform().SetLocalScale({10, 10, 10});
        camera = &engine::SceneObject::New("Camera", &rig).AddComponent<engine::Camera>();
        camera->clearMode = engine::ClearMode::Depth;
        camera->layers = 0;
        room->CheckAvailability();
        room->StartSession(*camera);
        Frames(3);
    }
    ~InTheRoom() override {
        // The room goes first, while the engine and the camera it was given still exist.
        room.reset();
        engine::ResetProcess();
    }
    static void Frames(int count) {
        for (; count > 0; --count) engine::Loop::RunFrame(0.05);
    }
    // -1 means that the ray hits nothing. The floor lies at 0, so the two cannot be confused.
    float HeightInTheMiddle() const {
        const auto hit = engine::FirstHit(camera->ScreenRay(camera->PixelRect().Center()), 1000,
                                          engine::LayerMask(engine::LayerByName("ARSceneObject")));
        return hit ? hit->point.y : -1;
    }

    std::unique_ptr<SimulatedRoom> room;
    engine::Camera* camera = nullptr;
};

TEST_F(InTheRoom, OneLooksAtTheTableAndOnTheFloorBesideIt) {
    ASSERT_EQ(room->State(), services::ARKit::SessionState::Tracking);
    // The rig enlarges tenfold, so 7.5 in the world is a table 0.75 high in the room.
    EXPECT_NEAR(HeightInTheMiddle(), 7.5f, 0.01f);
    room->eye.yaw = -50;
    Frames(1);
    EXPECT_NEAR(HeightInTheMiddle(), 0, 0.01f);
    room->StopSession();
    Frames(1);
    EXPECT_EQ(HeightInTheMiddle(), -1);
    // A picture is made only on request. The session was stopped above, so it has to start again,
    // with the eye back at its first position.
    if (const char* const folder = std::getenv("CORVANE_PICTURES")) {
        room->eye = {};
        room->StartSession(*camera);
        engine::Window::Open({.width = 1280, .height = 720, .offscreen = true});
        room->person.armLift = 90;
        Frames(3);
        engine::Window::TakePicture().SavePng(std::string(folder) + "/room.png");
        engine::Window::Close();
    }
}

TEST_F(InTheRoom, ThePersonIsReportedSixtyTimesASecondWhileTheCameraSeesIt) {
    int added = 0, updated = 0, removed = 0;
    services::ARKit::Body last;
    room->OnBodiesChanged.Add([&](const services::ARKit::BodyChanges& changes) {
        added += static_cast<int>(changes.added.size());
        updated += static_cast<int>(changes.updated.size());
        removed += static_cast<int>(changes.removed.size());
        if (!changes.updated.empty()) last = changes.updated.front();
    });
    room->SetBodyTracking(true);
    room->eye.yaw = 30;
    room->eye.pitch = 10;
    room->person.armLift = 90;
    Frames(20);
    EXPECT_EQ(added, 1);
    // 20 frames of 0.05 make one second, thus about 60 reports; one more or less may fall on the
    // edges.
    EXPECT_NEAR(updated, 60, 1);
    ASSERT_EQ(last.joints.size(), 91u);
    const auto& arm = last.joints[static_cast<std::size_t>(JointIndices::LeftArm)];
    EXPECT_TRUE(arm.tracked);
    // The rotation takes the direction down, (0, -1, 0), to x = 1, as befits an arm lifted by 90
    // degrees.
    EXPECT_NEAR((arm.anchorRotation * engine::Vec3{0, -1, 0}).x, 1, 0.01f) << "out from the side";
    room->eye.yaw = 180;
    Frames(2);
    EXPECT_EQ(removed, 1);
}

}  // namespace
