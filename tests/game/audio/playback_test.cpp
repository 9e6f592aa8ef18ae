#include "game/audio/audio_checks.h"
#include "game/audio/playback/audio_id.h"
#include "tests/game/audio/test_sounds.h"

namespace {

using Playback = TestSounds;

TEST_F(Playback, AnOldHandleLeavesTheNextOwnersSoundAlone) {
    Begin();
    AudioReference old, next;
    old.Play("shot");
    const AudioObject* const object = old.AudioObject();
    EXPECT_TRUE(old.IsPlayingAudioID("shot"));
    EXPECT_FALSE(old.IsPlayingAudioID("other"));
    Pass(1.1);
    next.Play("hum");
    ASSERT_EQ(next.AudioObject(), object);
    old.StopAudio();
    EXPECT_TRUE(next.IsLooping());

    next.Play("nothing");
    next.Play("");
    EXPECT_FALSE(next.AudioObject());
    EXPECT_EQ(Playing(), "hum");
    EXPECT_THAT(AudioController::UndefinedIDs(), testing::ElementsAre("nothing"));
    EXPECT_THAT(complaints, testing::IsEmpty());
}

TEST_F(Playback, OfTwoControllersTheLaterAnswersUntilItGoes) {
    engine::SceneObject& later = BeginWith(R"({"components": [{"class": "AudioController", "categories": [
        {"items": [{"id": "shot", "loop": true, "clips": "Marimba: c5"}]}]}]})");
    EXPECT_TRUE(AudioController::Play("shot")->IsLooping());
    engine::DestroyNow(&later);
    EXPECT_EQ(Playing(), "");
    EXPECT_FALSE(AudioController::Play("shot")->IsLooping());
}

TEST_F(Playback, ASoundFollowsItsParentAndEndsWithItUnlessItWasStopped) {
    Begin();
    engine::SceneObject& unit = engine::SceneObject::New();
    AudioReference stopped(0.5f), left;
    stopped.Play("hum", unit.transform());
    left.Play("hum", unit.transform());
    unit.transform().SetPosition({3, 0, 0});
    Pass(0.1);
    stopped.StopAudio();
    unit.SetActive(false);
    unit.transform().SetPosition({});
    unit.SetActive(true);  // a pool hands it out again at once
    Pass(0.25);
    ASSERT_EQ(Playing(), "hum~");
    EXPECT_EQ(Newest().transform().Position().x, 3);

    left.Play("drone", unit.transform());
    engine::Destroy(&unit);
    Pass(0.3);
    EXPECT_EQ(Playing(), "drone~");  // its item has a fade of its own
    Pass(0.3);
    EXPECT_EQ(Playing(), "");
}

TEST_F(Playback, AFullPoolMakesRoomOrAnswersNone) {
    Begin();
    AudioReference oldest;
    oldest.Play("blow");
    for (int i = 0; i < 3; ++i) AudioController::Play("blow");
    EXPECT_EQ(Playing(), "blow~ blow blow blow");
    EXPECT_TRUE(AudioController::Play("blow"));
    EXPECT_FALSE(oldest.IsPlaying());

    for (int i = 0; i < 32; ++i) EXPECT_TRUE(AudioController::Play("hum"));
    EXPECT_FALSE(AudioController::Play("hum"));
}

TEST_F(Playback, FadesPausesAndTheSwitchAreHeard) {
    Begin();
    AudioReference hum;
    hum.Play("hum", 2);
    const std::pair<std::function<void()>, double> steps[] = {
        {[&] { hum.FadeOut(0.2f, false); }, 0},
        {[&] { hum.FadeIn(0.2f); }, 20},
        {[] { AudioController::PauseCategory("Effects"); }, 20},
        {[] { AudioController::PauseAll(); }, 0},
        {[] { AudioController::PlayAmbienceSound("drone"); }, 40},
        {[] { AudioController::PlayAmbienceSound("hum"); }, 10},
        {[] { AudioController::UnpauseCategory("Loops", 0.2f); }, 30},
        {[] { AudioController::SetSoundOn(false); }, 0},
        {[] { EXPECT_TRUE(!AudioController::Play("shot") && AudioController::Play("drone")); }, 0},
        {[] { AudioController::SetSoundOn(true); }, 70},
    };
    for (const auto& [step, level] : steps) {
        step();
        Pass(1.5);
    }
    const engine::Samples mix = Mix();
    for (std::size_t i = 0; i < std::size(steps); ++i)
        EXPECT_NEAR(LevelAt(mix, 1.5 * i + 1.4), steps[i].second, 0.1) << i;
    EXPECT_NEAR(LevelAt(mix, 0.1), 10, 2);
}

TEST_F(Playback, TheNextSoundFollowsWithoutAGap) {
    Begin();
    AudioReference line;
    line.Play("shot");
    Pass(0.3);
    line.PlayAfter("other");
    Pass(1);
    const engine::Samples mix = Mix();
    EXPECT_EQ(LevelAt(mix, 0.9999), 10);
    EXPECT_EQ(LevelAt(mix, 1.0001), 40);
}

TEST_F(Playback, ARecycledObjectBeginsAtItsNewVolume) {
    Begin();
    AudioController::Play("other", 3.0f)->Stop(0);
    AudioController::Play("shot", 0.5f);
    Pass(0.1);
    EXPECT_EQ(LevelAt(Mix(), 0.001), 5);
}

struct Boots : engine::Asset {
    static void Describe(engine::TypeBuilder<Boots>& type) {
        type.Class<engine::Asset>("Boots");
        ENGINE_FIELDS(step);
    }
    AudioID step = AudioID::Filtered({"Step_"}, {});
};

TEST_F(Playback, AFieldCanAskForOneFamilyOfSounds) {
    engine::TypeRegistry::Add<Boots>();
    Write("right.json", R"({"asset": "Boots", "step": "Step_Mud"})");
    Write("wrong.json", R"({"asset": "Boots", "step": "shot"})");
    engine::Content::Open(folder);
    EXPECT_THAT(engine::Content::Check(), testing::ElementsAre(testing::HasSubstr("wrong.json: /step")));
}

TEST_F(Playback, TheCheckNamesWhatNothingDefines) {
    Write("theme.score", "tempo 100; loop; Piano: c4:4");
    Write("music.json", R"({"asset": "MusicData", "m_musicID": "Theme", "m_musicClips": ["theme"]})");
    Write("sequence.json", R"({"asset": "MusicSequence", "m_musicSequenceEntries": [{"LayerID": "Bass"}]})");
    Write("button.json", R"({"asset": "UIButtonAudioType", "AudioID_Enabled": "shot", "AudioID_Disabled": "shoot"})");
    Begin();
    using testing::EndsWith;
    EXPECT_THAT(CheckAudioContent(),
                testing::UnorderedElementsAre(EndsWith("music.json: its tempo differs from its score's"),
                                              EndsWith("no music layer \"Bass\""),
                                              EndsWith("button.json: /AudioID_Disabled: no sound \"shoot\"")));
}

}  // namespace
