#include <gtest/gtest.h>

#include "engine/time/loop.h"
#include "game/ar/model/ar_model_types.h"
#include "game/ar/model/bodies/ar_human_body_tracker.h"
#include "tests/game/ar/model/new_process.h"
#include "tests/game/camera/camera_content.h"

namespace {

using Status = ARMocapStatus;

TEST(MocapClip, ComesBackFromItsFileAsItWas) {
    MocapClipData clip;
    clip.StartCapture();
    EXPECT_FALSE(clip.DoesCurrentFrameHaveData());
    clip.AddBoneDataToCurrentFrame({.m_boneIndex = 100,
                                    .m_localPos = {0.1f, -2, 3},
                                    .m_localRot = {0, 0.6f, 0, 0.8f},
                                    .m_anchorPos = {4, 5, 1e-7f},
                                    .m_anchorRot = {1, 0, 0, 0},
                                    .m_tracked = true});
    EXPECT_TRUE(clip.DoesCurrentFrameHaveData());
    clip.CreateNewFrame();
    const std::string text = clip.ToText();
    EXPECT_NE(text.find("\"m_boneName\": null"), std::string::npos);
    MocapClipData read;
    read.LoadData(text);
    EXPECT_EQ(read.Frames(), clip.Frames());
    for (const char* const damaged : {"", "{}", "[{}]", "[{\"m_boneUpdateData\": [{\"m_boneIndex\": 1}]}]"})
        read.LoadData(damaged);
    EXPECT_EQ(read.Frames(), clip.Frames()) << "a damaged file leaves it alone";
}

TEST(BoneController, KnowsJointsByTheirNames) {
    for (const auto& [name, joint] : {std::pair{"Hips", 1}, {"hips", -1}, {"", -1}, {"7", 7}, {"Tail", -1}})
        EXPECT_EQ(BoneController::GetJointIndex(name), joint) << name;
}

class CopyingSomebody : public CameraContentTest {
protected:
    CopyingSomebody() { RegisterARModelTypes(); }
};

TEST_F(CopyingSomebody, OnlyTheJointsOfItsMaskMoveAModel) {
    auto& bones = Make<BoneController>(R"({ "components": [
        { "class": "ARBoneMapper", "m_boneMapList": [{ "JointIndex": "LeftArm", "Bone": "*/Arm" }, { "JointIndex": "LeftUpLeg", "Bone": "*/Leg" }] },
        { "class": "BoneController", "m_loadedMocapClip": { "m_useBoneMask": true, "m_allowedBoneMask": ["LeftArm"] } }],
        "children": [{ "name": "Arm" }, { "name": "Leg" }] })");
    services::ARKit::Joint lifted;
    lifted.anchorRotation = engine::Quat::AngleAxis(90, {0, 0, 1});
    bones.RecordBodyPose({.id = "", .position = {}, .rotation = {}, .joints = {c_trackedJoints, lifted}}, true);
    bones.OnLateUpdate();
    const auto isAtRest = [&](const char* part) {
        return bones.sceneObject().FindChild(part)->transform().LocalRotation() == engine::Quat();
    };
    EXPECT_FALSE(isAtRest("Arm"));
    EXPECT_TRUE(isAtRest("Leg"));
}

TEST_F(CopyingSomebody, BonesOfAModelWithoutAMapAreCalledLikeTheirJoints) {
    auto& bones = Make<BoneController>(R"({ "components": [{ "class": "BoneController", "m_skeletonRoot": "*/Hips" }],
        "children": [{ "name": "Hips", "children": [{ "name": "LeftArm" }, { "name": "Sword" }] }] })");
    bones.CapturePoseData();
    MocapClipData pose;
    pose.LoadData(engine::ReadFile(engine::DataFolder::Path() / "cache" / (bones.sceneObject().Name() + "_TPose.json"))
                      .value_or(""));
    ASSERT_EQ(pose.Frames().size(), 1u);
    std::vector<int> joints;
    for (const MocapBoneEntry& bone : pose.Frames().front().m_boneUpdateData) joints.push_back(bone.m_boneIndex);
    EXPECT_EQ(joints, (std::vector{static_cast<int>(JointIndices::Hips), static_cast<int>(JointIndices::LeftArm)}));
}

class Following : NewProcess, public testing::Test {
protected:
    Following() {
        services::ARKit::Set(&kit);
        engine::SceneObject::New("Tracker").AddComponent<ARHumanBodyTracker>();
        kit.OnBodiesChanged.Raise({.added = {body}, .updated = {}, .removed = {}});
    }
    void Report(double reportsPerSecond, double seconds) {
        for (double time = 0; time < seconds; time += 1 / reportsPerSecond) {
            engine::Loop::RunFrame(1 / reportsPerSecond);
            kit.OnBodiesChanged.Raise({.added = {}, .updated = {body}, .removed = {}});
        }
    }
    static Status Now() { return ARHumanBodyTracker::CurrentStatus(); }

    services::ARKit kit;
    services::ARKit::Body body{.id = "Somebody", .position = {}, .rotation = {}, .joints = {}};
};

TEST_F(Following, NeedsASecondOfReports) {
    Report(40, 0.9);
    EXPECT_EQ(Now(), Status::HumanNeverDetected);
    Report(40, 0.3);
    EXPECT_EQ(Now(), Status::HumanTracked);
}

TEST_F(Following, NeverBeginsWithFewerThanThirtyReportsASecond) {
    Report(25, 10);
    EXPECT_EQ(Now(), Status::HumanNeverDetected);
}

TEST_F(Following, EndsInSilenceAndGoesOnWithTheNextReport) {
    Report(40, 1.2);
    engine::Loop::RunFrame(1.1);
    EXPECT_EQ(Now(), Status::LostTracking);
    engine::Loop::RunFrame(4);
    EXPECT_EQ(Now(), Status::LostTrackingExtended);
    Report(40, 0.05);
    EXPECT_EQ(Now(), Status::HumanTracked);
    body.id = "Another";
    kit.OnBodiesChanged.Raise({.added = {body}, .updated = {}, .removed = {}});
    engine::Loop::RunFrame(1.1);
    Report(40, 0.5);
    EXPECT_EQ(Now(), Status::LostTracking) << "somebody else must be there for a second, too";
}

}  // namespace
