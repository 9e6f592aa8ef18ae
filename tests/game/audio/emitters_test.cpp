/*
 * Checks the components that start sounds from animations, particles, zones, controls and
 * timelines. A test writes content where it needs some, builds an object from JSON, lets time pass
 * and compares the list of sounds in the order in which they began. In that list a tilde marks a
 * sound that has been stopped, and Newest is the last one begun. Some tests also look at volume,
 * pitch, position or the mixed output.
 */
#include "engine/canvas/pointer_event.h"
#include "engine/shown/bodies/collider.h"
#include "game/audio/emitters/anim_audio.h"
#include "game/audio/emitters/anim_audio_array_resolver.h"
#include "game/audio/emitters/animator_state_audio.h"
#include "game/audio/emitters/control_audio.h"
#include "game/audio/emitters/footstep_audio.h"
#include "game/audio/emitters/particle_audio.h"
#include "game/audio/emitters/sound_tracks.h"
#include "tests/game/audio/test_sounds.h"

namespace {

using Emitters = TestSounds;
using engine::SceneObject;

TEST_F(Emitters, AnAnimationsEventsPlayAndStopSoundsByName) {
    SceneObject& model = BeginWith(R"({"components": [{"class": "AnimAudio", "m_audioClipID": "shot"},
        {"class": "AnimAudioArray", "Array": [{"ParentTransform": "./", "Entries": [
            {"EntryID": "Keeps", "AudioID": "hum"}, {"EntryID": "Ends", "AudioID": "drone", "StopAudioObjectOnPlay": true}]}]}]})");
    // An empty name falls back to the component's own m_audioClipID, here "shot", while a given
    // name replaces it.
    model.GetComponent<AnimAudio>()->PlayAnimAudio("");
    model.GetComponent<AnimAudio>()->PlayAnimAudio("other");
    EXPECT_FALSE(Newest().Parent());
    auto& array = *model.GetComponent<AnimAudioArray>();
    array.PlayAnimAudio("Keeps");
    // The stop leaves the hum playing, as the entry Keeps does not set StopAudioObjectOnPlay. It
    // ends when Ends is played, whose flag stops what the same parent played before.
    array.StopAnimAudio("Keeps");
    EXPECT_EQ(Playing(), "shot other hum");
    array.PlayAnimAudio("Ends");
    EXPECT_EQ(Playing(), "shot other hum~ drone");
}

// A model with an animator, a resolver and two feet. The content files are written before the
// object is built, because its components refer to them by name. The resolver binds Body but not
// Tail, which leaves entry C without a place to play.
class Models : public TestSounds {
protected:
    Models() {
        Write("data.json", R"({"asset": "AnimAudioArrayData", "Entries": [
            {"ParentTransform": "Body", "EntryID": "A", "AudioID": "hum"},
            {"ParentTransform": "Body", "EntryID": "B", "AudioID": "drone", "StopAudioObjectOnPlay": "OnNewAudioID"},
            {"ParentTransform": "Tail", "EntryID": "C", "AudioID": "shot"}]})");
        Write("engine.json", R"({"asset": "AudioObjectVolumeOverTimeData", "m_audioID": "drone"})");
        // The parameter B_pitch is the name of entry B with "_pitch" added, and footstep0 and
        // footstep1 carry the index of a foot. These names link the animator to the audio
        // components.
        Write("states.json", R"({"asset": "AnimatorStates",
            "parameters": [{"name": "B_pitch", "value": 2}, {"name": "Speed"}, {"name": "footstep0"}, {"name": "footstep1"}],
            "layers": [{"name": "Base", "states": [{"name": "Idle"},
                {"name": "Roar", "tag": "Loud", "behaviours": [
                    {"class": "AnimAudioArrayStateBehaviour", "m_entries": [{"Type": "PlayOnEnter", "EntryID": "A"},
                        {"Type": "All", "EntryID": "B"}, {"Type": "StopOnExit", "EntryID": "A"}]},
                    {"class": "AnimatorStateOnEnterAudio", "m_audioOnEnter": "shot"},
                    {"class": "AnimatorStateBlendAudio", "m_blendParameter": "Speed", "m_blendStateAudioData": ["engine"]}]}]}]})");
        SceneObject& model = BeginWith(R"({"components": [{"class": "Animator", "controller": "states"},
            {"class": "AnimAudioArrayResolver", "dataSource": "data", "bindings": [{"id": "Body", "value": "./"}]},
            {"class": "ChargeFootstepAudio", "m_feet": ["./", "./"], "m_footstepAudio": "shot", "m_chargeFootstepAudio": "other"}]})");
        animator = model.GetComponent<engine::Animator>();
        resolver = model.GetComponent<AnimAudioArrayResolver>();
    }

    engine::Animator* animator;
    AnimAudioArrayResolver* resolver;
};

TEST_F(Models, EntriesOnOneParentShareAHandle) {
    // Both A entries start a hum, and the shared handle knows the second one. C is silent as Tail
    // is unbound. The first B stops the hum in the handle and starts the drone; the second B has
    // the same audio ID, so nothing new begins. The first hum is no longer in the handle and plays
    // on.
    for (const char* entry : {"A", "A", "C", "B", "B"}) resolver->PlayAnimAudio(entry);
    EXPECT_EQ(Playing(), "hum hum~ drone");
    resolver->AddPitchCurveListener("B");
    Pass(frame);
    EXPECT_EQ(Newest().Pitch(), 2);
    // After the listener is gone the sound keeps its pitch of 2, although the parameter rises to
    // 3.
    resolver->RemovePitchCurveListener("B");
    animator->SetFloat("B_pitch", 3);
    Pass(frame);
    EXPECT_EQ(Newest().Pitch(), 2);
    // A is stopped by name, but what ends is the drone, the sound now in the handle that A and B
    // share.
    resolver->StopAnimAudio("A");
    EXPECT_EQ(Playing(), "hum hum~ drone~");
}

TEST_F(Models, BindingsCountAsTheResolverIsCreated) {
    SceneObject& model = SceneObject::New();
    // The object stays inactive while bindings are set, as the resolver takes them over when it is
    // first activated.
    model.SetActive(false);
    auto& built = model.AddComponent<AnimAudioArrayResolver>();
    built.SetSource(dynamic_cast<AnimAudioArrayData*>(engine::Content::Load("data")));
    built.SetReferenceValue("Body", &model);
    built.SetReferenceValue("Tail", nullptr);
    built.SetReferenceValue("Tail", &model);
    // Body is cleared before the activation and set again after it, which is too late, so A stays
    // silent. Tail was set to null and then to the model, and the later value counts, so C plays.
    built.ClearReferenceValue("Body");
    model.SetActive(true);
    built.SetReferenceValue("Body", &model);
    for (const char* entry : {"A", "C"}) built.PlayAnimAudio(entry);
    EXPECT_EQ(Playing(), "shot");
}

TEST_F(Models, AStatesSoundsLastAsLongAsIt) {
    animator->Play("Roar");
    // The parameter is set before the frames run, so the drone begins with the volume that belongs
    // to 0.5.
    animator->SetFloat("Speed", 0.5f);
    Pass(0.1);
    EXPECT_EQ(Playing(), "hum shot drone");
    EXPECT_FLOAT_EQ(Newest().Volume(), 0.5f);
    // "Loud" is the tag of the state Roar and not its name.
    EXPECT_TRUE(AnimatorExtensionMethods::IsCurrentAnimation(*animator, "Loud"));
    EXPECT_FALSE(AnimatorExtensionMethods::AnimationComplete(*animator, "Loud"));
    animator->SetFloat("Speed", 0.25f);
    Pass(0.1);
    EXPECT_LT(Newest().Volume(), 0.25f);
    // Idle has no behaviours of its own, so the stops come from leaving Roar. The shot that was
    // begun on entering ends too.
    animator->Play("Idle");
    Pass(0.1);
    EXPECT_EQ(Playing(), "hum~ shot~ drone~");
}

TEST_F(Models, EvenFeetStepUpwardsAndOddFeetDownwards) {
    // A frame runs after every value, as a step is a change between frames and two changes in one
    // frame would hide the first.
    const auto set = [&](const char* foot, float value) {
        animator->SetFloat(foot, value);
        Pass(frame);
    };
    set("footstep0", -1);
    set("footstep1", -1);
    set("footstep1", 1);
    // Foot 0 has gone down and foot 1 has gone from 0 to -1 and up to 1. None of these is a step:
    // an even foot sounds on its way up, an odd one on its way down from above.
    EXPECT_EQ(Playing(), "");
    set("footstep0", 1);
    // The shot of foot 0 came before the charge. Foot 1 now falls from 1 to -1 and plays the
    // charge sound, and the last fall of foot 0 is silent again.
    animator->GetComponent<ChargeFootstepAudio>()->SetCharge(true);
    set("footstep1", -1);
    set("footstep0", -1);
    EXPECT_EQ(Playing(), "shot other");
}

TEST_F(Emitters, EnablingPlaysInTheNextFrameAndOnlySoOften) {
    SceneObject& thing = BeginWith(R"({"components": [
        {"class": "AudioPlayOnEnable", "audioID": "shot", "playCount": 2, "volume": 0.5, "playType": "AtPosition"}]})");
    EXPECT_EQ(Playing(), "");
    // The object is enabled at the start and again after each pass. The first two passes play one
    // shot each, and the third finds the playCount of 2 used up.
    for (int i = 0; i < 3; ++i) {
        Pass(0.1);
        thing.SetActive(false);
        thing.SetActive(true);
    }
    EXPECT_EQ(Playing(), "shot shot");
    EXPECT_EQ(Newest().Volume(), 0.5f);
}

TEST_F(Emitters, SoundsLieOnACircleAndGroupsWaitForEachOther) {
    SceneObject& circle = BeginWith(
        R"({"components": [{"class": "AudioOnCircle", "m_audioID": "hum", "m_audioObjectCount": 4, "m_radius": 2}]})");
    Pass(1);
    ASSERT_EQ(Playing(), "hum hum hum hum");
    EXPECT_LT(Length(Newest().transform().Position() - engine::Vec3{0, 0, -2}), 1e-4);
    // The circle goes at once, so its four hums are not counted among the sounds of the groups
    // below.
    engine::DestroyNow(&circle);

    BeginWith(R"({"components": [{"class": "SimultaneousAudioManager", "m_data": [
        {"SimultaneousAudioObject": "./A", "DelayBefore": 0.5}, {"SimultaneousAudioObject": "./B", "DelayBefore": 1}]}],
        "children": [{"name": "A", "components": [{"class": "SimultaneousAudioObject", "m_audioIds": ["hum", "drone"]}]},
                     {"name": "B", "components": [{"class": "SimultaneousAudioObject", "m_audioIds": ["shot"]}]}]})");
    // The first group starts after 0.5 seconds, and the delay of the second counts from there: 0.5
    // + 1 = 1.5. At 1.4 seconds the shot is still missing, and at 1.6 it has begun.
    Pass(1.4);
    EXPECT_EQ(Playing(), "hum drone");
    Pass(0.2);
    EXPECT_EQ(Playing(), "hum drone shot");
}

TEST_F(Emitters, AZoneSoundsWhileTheCameraIsInIt) {
    BeginWith(R"({"components": [{"class": "BoxCollider", "size": [4, 4, 4]},
        {"class": "AudioColliderTrigger", "m_audioID": "hum", "m_repeat": false},
        {"class": "AudioColliderTrigger", "m_audioID": "shot", "m_repeatInterval": {"rangeStart": 0.4, "rangeEnd": 0.4}}]})");
    // This collider stands at the origin inside the zone all the time. It lacks the camera's tag,
    // so it must not set off a sound.
    SceneObject::New("not the camera").AddComponent<engine::SphereCollider>();
    SceneObject& camera = SceneObject::New();
    camera.SetTag("MainCamera");
    camera.AddComponent<engine::CapsuleCollider>();
    const auto stay = [&](float height, double seconds) {
        camera.transform().SetPosition({0, height, 0});
        Pass(seconds);
        return Playing();
    };
    // The box reaches up to 2, and the camera's capsule touches it at a height of 2.9 but not at
    // 3.1.
    EXPECT_EQ(stay(3.1f, 0.5), "");
    // In 0.5 seconds the repeating sound plays on entering and once more after 0.4, while the hum,
    // which does not repeat, begins once. Leaving then stops the hum, and no further shot follows.
    EXPECT_EQ(stay(2.9f, 0.5), "hum shot shot");
    EXPECT_EQ(stay(3.1f, 0.1), "hum~ shot shot");
    // At x = 1.5 the ray lies within the box's half width of 2, and still it hits nothing: a zone
    // does not block rays.
    EXPECT_FALSE(engine::FirstHit({{1.5f, 0, -9}}));
}

TEST_F(Emitters, SoundsFollowTheFirstParticles) {
    SceneObject& sparks =
        BeginWith(R"({"components": [{"class": "ParticleSystem", "rateOverTime": 0, "bursts": [{"count": 8}]},
        {"class": "ParticleSystemAudio", "m_audioID": "hum"}, {"class": "ParticleSystemLoopingAudio", "m_audioID": "drone"}]})");
    auto& system = *sparks.GetComponent<engine::ParticleSystem>();
    Pass(0.2);
    // Eight particles exist but only the first five get a hum. The drone belongs to the system as
    // a whole and plays once.
    EXPECT_EQ(Playing(), "hum hum hum hum hum drone");
    EXPECT_EQ(AudioObjectPool::InUse()[1]->transform().Position(), system.Particles()[1].position);
    // Three particles remain, so the fourth and fifth hum end. The system is paused as well, and
    // the drone stops.
    system.Particles().resize(3);
    system.Pause();
    Pass(0.2);
    EXPECT_EQ(Playing(), "hum hum hum hum~ hum~ drone~");
    // Disabling stops the remaining sounds at once, without waiting for a frame.
    sparks.SetActive(false);
    EXPECT_EQ(Playing(), "hum~ hum~ hum~ hum~ hum~ drone~");
}

TEST_F(Emitters, ControlsClick) {
    Write("clicks.json", R"({"asset": "UIButtonAudioType", "AudioID_Enabled": "shot", "AudioID_Disabled": "other"})");
    SceneObject& button = BeginWith(
        R"({"components": [{"class": "Button"}, {"class": "UIButtonAudioPlayer", "m_buttonAudioType": "clicks"},
        {"class": "UIAudioPlay", "m_audioToPlay": "UI_Back"}, {"class": "UIToggleAudio", "m_toggleOffAudio": "hum"}]})");
    engine::PointerEvent click;
    // The first round plays the enabled click and the toggle's on sound, UI_Click, which the JSON
    // leaves at its default. The second plays the disabled click and the hum given for off. A
    // button that cannot be used still makes a sound.
    for (const bool on : {true, false}) {
        button.GetComponent<engine::Button>()->SetInteractable(on);
        engine::Execute<engine::PointerClickHandler>(button, click);
        button.GetComponent<UIToggleAudio>()->OnToggleValueChanged(on);
    }
    button.GetComponent<UIAudioPlay>()->PlayAudio();
    EXPECT_EQ(Playing(), "shot UI_Click other hum UI_Back");
}

TEST_F(Emitters, OverlappingClipsOfATimelineFollowTheirWeights) {
    Write("timeline.json",
          R"({"asset": "Timeline", "tracks": [{"class": "SoundTimelineTrack", "name": "Voice", "clips": [
        {"start": 0, "duration": 2, "template": {"m_audioID": "hum"}},
        {"start": 1, "duration": 2, "template": {"m_audioID": "drone", "m_volumeModifier": 2}}]},
        {"class": "SoundTimelineTrack", "name": "Unbound", "clips": [{"template": {"m_audioID": "shot"}}]}]})");
    BeginWith(
        R"({"components": [{"class": "TimelinePlayer", "timeline": "timeline", "bindings": [{"track": "Voice", "target": "./"}]}]})");
    // At 2.6 seconds the hum's clip, which ends at 2, is over. The track named Unbound has no
    // binding, so its shot does not play at all.
    Pass(2.6);
    EXPECT_EQ(Playing(), "drone");
    const engine::Samples mix = Mix();
    EXPECT_NEAR(LevelAt(mix, 0.5), 10, 0.1);
    // Halfway through the overlap each clip has a weight of one half. The hum falls from 10 to 5,
    // and the drone reaches 40, half of the 80 it has alone with its modifier of 2. The tolerance
    // is wider here because the weights are moving.
    EXPECT_NEAR(LevelAt(mix, 1.5), 5 + 40, 2);
    EXPECT_NEAR(LevelAt(mix, 2.5), 80, 0.1);
}

TEST_F(Emitters, AStoppedTimelineLeavesItsSoundAndBeginsAnewWithTheFirst) {
    Write("timeline.json",
          R"({"asset": "Timeline", "tracks": [{"class": "SoundTimelineTrack", "name": "Voice", "clips": [
        {"start": 0, "duration": 1, "template": {"m_audioID": "hum"}},
        {"start": 1, "duration": 1, "template": {"m_audioID": "drone"}}]}]})");
    SceneObject& actor = BeginWith(
        R"({"components": [{"class": "TimelinePlayer", "timeline": "timeline", "bindings": [{"track": "Voice", "target": "./"}]}]})");
    Pass(1.5);
    // The player stops within the second clip, and the drone goes on. Playing again starts from
    // the beginning, so half a second later the hum has taken its place.
    actor.GetComponent<engine::TimelinePlayer>()->Stop();
    Pass(0.2);
    EXPECT_EQ(Playing(), "drone");
    actor.GetComponent<engine::TimelinePlayer>()->Play();
    Pass(0.5);
    EXPECT_EQ(Playing(), "hum");
}

// The second clip lasts a thousandth of a second and can begin and end between two frames, yet it
// must sound. Both clips are over at 0.106 seconds, so 0.2 seconds cover a whole run.
TEST_F(Emitters, EachRunOfATimelinePlaysItsSoundsOnce) {
    Write("timeline.json", R"({"asset": "Timeline", "tracks": [{"class": "SoundObjectTrack", "clips": [
        {"start": 0, "duration": 0.1, "template": {"m_audioID": "shot"}},
        {"start": 0.105, "duration": 0.001, "audioObjectParent": "Mouth", "template": {"m_audioID": "other", "m_attachToTransform": true}}]}]})");
    SceneObject& actor = BeginWith(
        R"({"components": [{"class": "TimelinePlayer", "timeline": "timeline"}], "children": [{"name": "Mouth"}]})");
    Pass(0.2);
    actor.GetComponent<engine::TimelinePlayer>()->Play();
    Pass(0.2);
    EXPECT_EQ(Playing(), "shot other shot other");
    // The track has no binding, so the clip finds its parent by the name Mouth among the actor's
    // children.
    EXPECT_EQ(Newest().Parent(), &actor.Child(0).transform());
}

}  // namespace
