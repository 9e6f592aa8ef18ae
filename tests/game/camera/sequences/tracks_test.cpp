#include <gmock/gmock.h>

#include "engine/shown/motion/animator.h"
#include "engine/shown/views/virtual_camera.h"
#include "engine/time/loop.h"
#include "game/camera/camera_checks.h"
#include "game/camera/sequences/rig_camera_player.h"
#include "game/core/messages/messaging.h"
#include "tests/game/camera/camera_content.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class SequenceTest : public CameraContentTest, public QM::MessageTarget {
protected:
    SequenceTest() {
        QM::Messaging::AddListener(QM::Message<>{"Open"}, this, &SequenceTest::OnOpen);
        QM::Messaging::AddListener(QM::Message<>{"Close"}, this, &SequenceTest::OnClose);
    }
    std::string heard;

private:
    void OnOpen() { heard += "("; }
    void OnClose() { heard += ")"; }
};

TEST_F(SequenceTest, EventsAreSentOnceAsTheirTimesArePassed) {
    Write("film", R"({"asset": "Timeline", "duration": 2, "tracks": [{"class": "EventTriggerTrack",
        "clips": [{"start": 0.2, "duration": 0.8, "EventStart": "Open", "EventEnd": "Close"}]}]})");
    auto& player = Make<engine::TimelinePlayer>(R"({"components": [{"class": "TimelinePlayer", "timeline": "film"}]})");
    for (const auto& [time, messages] :
         {std::pair{0.0, ""}, {0.5, "("}, {0.6, ""}, {1.5, ")"}, {0.1, ""}, {1.5, "()"}}) {
        player.SetTime(time);
        player.Evaluate();
        EXPECT_EQ(std::exchange(heard, {}), messages) << time;
    }
}

TEST_F(SequenceTest, TracksForTheEditorAreMutedAndEachPlayBeginsAnew) {
    Write("film", R"({"asset": "Timeline", "tracks": [
        {"class": "EventTriggerTrack", "name": "Guide EditorOnly 2", "clips": [{"EventStart": "Close"}]},
        {"class": "EventTriggerTrack", "name": "editoronly", "clips": [{"EventStart": "Open"}]}]})");
    Write("set", R"({"asset": "RigCameraSet", "m_cameras": [{"m_sequenceType": "ArenaIntro", "m_timeline": "film"}]})");
    auto& rig = Make<RigCameraPlayer>(
        R"({"components": [{"class": "TimelinePlayer"}, {"class": "RigCameraPlayer", "m_cameraSet": "set"}]})");
    rig.Play(RigCameraSet::SequenceType::ArenaIntro, true)->Advance(0.5f);
    EXPECT_EQ(rig.Play(RigCameraSet::SequenceType::ArenaIntro, true)->Time(), 0);
    EXPECT_EQ(heard, "((");

    rig.Deactivate();
    for (int i = 0; i < 9; ++i) {
        EXPECT_EQ(rig.sceneObject().IsActive(), i < 8) << i;
        engine::Loop::RunFrame(0.25);
    }
}

TEST_F(SequenceTest, ParametersAreHeldDuringTheirClipAndATriggerIsSetOnce) {
    Write(
        "actor",
        R"({"asset": "AnimatorStates", "parameters": [{"name": "Roar", "kind": "Trigger"}, {"name": "Angry", "kind": "Bool"}]})");
    Write(
        "film",
        R"({"asset": "Timeline", "duration": 3, "tracks": [{"class": "AnimatorParamTrack", "name": "Acting", "clips": [
        {"start": 1, "animatorParams": [{"name": "Roar", "type": "Trigger"}, {"name": "Angry", "type": "Bool", "boolValue": true}]}]}]})");
    auto& player = Make<engine::TimelinePlayer>(R"({"components": [{"class": "Animator", "controller": "actor"},
        {"class": "TimelinePlayer", "timeline": "film", "bindings": [{"track": "Acting", "target": "./"}]}]})");
    engine::Animator& animator = *player.GetComponent<engine::Animator>();
    const struct {
        double time;
        bool roars, isAngry;
    } steps[] = {{0.5, false, false}, {1.2, true, true}, {1.8, false, true}, {2.5, false, false}, {1.5, true, true}};
    for (const auto& [time, roars, isAngry] : steps) {
        animator.ResetTrigger("Roar");
        animator.SetBool("Angry", false);
        player.SetTime(time);
        player.Evaluate();
        EXPECT_EQ(animator.GetBool("Roar"), roars) << time;
        EXPECT_EQ(animator.GetBool("Angry"), isAngry) << time;
    }
}

TEST_F(SequenceTest, ShotFitsTheScreenFromItsFirstPictureOn) {
    SetScreen(1024, 768);
    auto& camera = Make<engine::VirtualCamera>(
        R"({"position": [0, 1, 0], "components": [{"class": "VirtualCamera", "fieldOfView": 40},
        {"class": "VirtualCameraFOVModifierAspectRatio", "m_fovScaleNarrow": 1.5, "m_fovScaleSuperWide": 0.5, "m_heightAdjustNarrow": 2}]})");
    EXPECT_NEAR(camera.fieldOfView, 60, 1e-3f);
    EXPECT_NEAR(camera.transform().Position().y, 3, 1e-3f);
    SetScreen(2400, 1080);
    engine::Loop::RunFrame(0.1);
    EXPECT_NEAR(camera.fieldOfView, 20, 1e-3f);
    EXPECT_NEAR(camera.transform().Position().y, 1, 1e-3f);
}

TEST_F(SequenceTest, ContentCheckNamesWhatWouldFailWithoutAWord) {
    Write(
        "film",
        R"({"asset": "Timeline", "tracks": [{"class": "ShotTrack", "clips": [{"camera": "Near"}, {"camera": "Far"}]}]})");
    Write("set", R"({"asset": "RigCameraSet", "m_cameras": [{"m_timeline": "film"}]})");
    Write("a", R"({"components": [{"class": "CameraManager"}, {"class": "RigCamera", "m_cameraUsage": "Cinematic"}]})");
    Write("b", R"({"components": [{"class": "TimelinePlayer"}, {"class": "RigCameraPlayer", "m_cameraSet": "set"}],
        "children": [{"name": "Near", "components": [{"class": "VirtualCamera"}]}, {"name": "Far"}]})");
    Write("c", R"({"components": [{"class": "Scenery"}, {"class": "SceneryGround", "m_paint": "Gras"}]})");
    engine::Content::Open(engine::DataFolder::Path());
    EXPECT_THAT(CheckCameraContent(),
                ElementsAre(HasSubstr("a.json: no camera has the usage Gameplay"),
                            HasSubstr("b.json: no virtual camera \"Far\""), HasSubstr("c.json: no paint \"Gras\"")));
}

}  // namespace
