#include <gtest/gtest.h>

#include "engine/time/loop.h"
#include "game/ar/model/bodies/ar_human_body_tracker.h"
#include "tests/game/ar/model/new_process.h"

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
