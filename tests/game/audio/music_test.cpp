#include "engine/time/clock.h"
#include "game/audio/audio_types.h"
#include "game/audio/mix/audio_mixer_manager.h"
#include "game/audio/music/music_controller.h"
#include "game/audio/music/music_mixer_volume_decayer.h"
#include "tests/engine/sound/hearing.h"

namespace {

using testing::ElementsAre;
using Behaviour = MusicController::LayerStageBehaviour;

struct Pace {
    double frame;
    float timeScale;
};

// All music is a click and then silence: loops A (1), B (2) and Slow (16; 60 beats a minute) of one bar, a Sting (4),
// and a Lead (8) of two beats.
class Music : public testing::TestWithParam<Pace>, public Hearing {
protected:
    Music() {
        RegisterAudioTypes();
        WriteMusic("A", 1, 2, "");
        WriteMusic("B", 2, 2, "");
        WriteMusic("Sting", 4, 1, R"(, "m_musicType": "OneShot")");
        WriteMusic("Lead", 8, 1, R"(, "m_musicType": "Transition", "m_beatsLeadIn": 2)");
        WriteMusic("Slow", 16, 4, R"(, "m_bpm": 60)");
        Write("Empty.json", R"({"asset": "MusicData", "m_musicID": "Empty"})");
        Write("Story.json", R"({"asset": "MusicSequence", "m_musicSequenceID": "Story", "m_musicSequenceEntries": [
            {"Data": "Sting", "LayerID": "Base"}, {"LayerID": "Action", "Stop": true},
            {"Data": "A", "LayerID": "Base", "BeatsFromStart": 2}, {"Data": "Slow", "LayerID": "Base", "BeatsFromStart": 4}]})");
        Write("audio/all_musicStore.json",
              R"({"asset": "MusicStore", "MusicData": ["A", "B", "Sting", "Lead", "Slow", "Empty"],
            "MusicSequences": ["Story"]})");
        Write("audio/wrong_musicStore.json", "{}");
        Write("Music.json", R"({"asset": "AudioMixer", "groups": [{"name": "Action", "exposedVolume": "Vol"}]})");
        Write("resources/Prefabs/AudioMixerManager.json",
              R"({"components": [{"class": "AudioMixerManager", "m_mixers": ["Music"]}]})");
        Write("decayer.json", R"({"components": [{"class": "MusicMixerVolumeDecayer", "m_musicLayerID": "Action",
            "m_volumeMixerParameter": "Vol", "m_volumeDecayRate": 10}]})");
        Write("scene_layer.json", LayerObject("Scene", "Loop"));
        Write(
            "resources/Prefabs/MusicController.json",
            R"({"components": [{"class": "MusicController"}], "children": [{"name": "Broken", "components": [{"class": "MusicLayer"}]}, )" +
                LayerObject("Base", "Loop") + "," + LayerObject("Action", "Loop") + "," +
                LayerObject("Motif", "OneShot") + "," + LayerObject("Between", "Transition") + "]}");
        engine::Content::Open(folder);
        Listen();
        music = MusicController::Instance();
        SetUpLayers();
        music->LoadBundledMusicStore("all");
        for (int i = 0; i < 30; ++i) engine::Loop::RunFrame(0);
        frame = GetParam().frame;
        engine::Clock::SetTimeScale(GetParam().timeScale);
    }

    void WriteMusic(const std::string& id, int level, double seconds, const std::string& more) {
        WriteClick(id + "_clip", level, seconds);
        Write(id + ".json", R"({"asset": "MusicData", "m_musicID": ")" + id + R"(", "m_musicClips": [")" + id +
                                "_clip\"]" + more + "}");
    }
    std::string LayerObject(const std::string& id, const std::string& type) {
        Write(id + "_layer.json", R"({"asset": "MusicLayerData", "CrossFadeTime": 0, "MusicLayerID": ")" + id +
                                      R"(", "MusicType": ")" + type + "\"}");
        return R"({"name": ")" + id + R"(", "components": [{"class": "MusicLayer", "m_musicLayerData": "file:)" + id +
               "_layer\"}]}";
    }
    void SetUpLayers() {
        music->StartRoutine(music->SetupLayers([this] { ++setUps; }));
    }
    template <class T>
    T& Make(const char* path) {
        return *engine::Instantiate(dynamic_cast<engine::SceneObject&>(*engine::Content::Load(path))).GetComponent<T>();
    }
    double Loop(const char* layer, const char* id, float barSync, Behaviour behaviour = Behaviour::None,
                const char* lead = "") {
        return music->StageLoop(layer, id, barSync, true, behaviour, lead,
                                [this] { told.push_back(engine::AudioClock::Now()); });
    }

    engine::Ref<MusicController> music;
    std::vector<double> told;
    int setUps = 0;
};

// The clicks of a loop that is replaced as it would begin again fade in 4 ms and would blur the level of the new one,
// so changes fall between them.
TEST_P(Music, LoopsAndStingersBeginOnTheGrid) {
    PassUntil(0.3);
    EXPECT_EQ(Loop("Base", "A", 0.25f), 0.5);
    PassUntil(0.8);
    EXPECT_NEAR(Loop("Base", "A", 1), 0.8, 1e-6);  // it is there already
    music->StageOneShot("Motif", "Sting", 0.5f);
    PassUntil(2.8);
    EXPECT_EQ(Loop("Base", "B", 0.5f), 3.5);
    PassUntil(5.6);
    music->StageStop("Base", 0.25f, "");
    PassUntil(9);
    EXPECT_THAT(Clicks(), ElementsAre(Click{0.5, 1}, Click{1.5, 4}, Click{2.5, 1}, Click{3.5, 2}, Click{5.5, 2}));
    EXPECT_THAT(told, ElementsAre(testing::DoubleNear(0.5, frame), testing::DoubleNear(3.5, frame)));
}

TEST_P(Music, TheGridIsOfWholeBeatsOrPartsOfOne) {
    PassUntil(12.3);
    for (const auto& [barSync, time] :
         {std::pair{0.5f, 13.0}, {0.25f, 12.5}, {0.3f, 12.5}, {0.125f, 12.5}, {1.0f, 14.0}, {0.0f, 12.4}}) {
        EXPECT_NEAR(MusicController::GetQuantisedTime(barSync, 4, 120, 10), time, 1e-5) << barSync;
    }
    EXPECT_EQ(music->GetBarSyncFromTimeRemaining(1.9f), 0.75f);
    EXPECT_NEAR(Loop("Base", "Empty", 1), 12.3, 1e-6);
    EXPECT_NEAR(Loop("Broken", "A", 1), 12.3, 1e-6);
}

TEST_P(Music, ASequenceStopsOneLayerAndChangesTheTempoOnAnother) {
    PassUntil(0.3);
    Loop("Action", "B", 0.25f);
    PassUntil(0.8);
    EXPECT_EQ(music->StageSequence("Story", 0.5f, true, Behaviour::None, [&] { told.push_back(0); }), 1.5);
    PassUntil(5.7);
    music->StageOneShot("Motif", "Sting", 0.25f);  // a beat is a second now
    PassUntil(7);
    EXPECT_THAT(Clicks(),
                ElementsAre(Click{0.5, 2}, Click{1.5, 4}, Click{2.5, 1}, Click{4.5, 1}, Click{5.5, 16}, Click{6.5, 4}));
    EXPECT_EQ(told.size(), 2u);
    EXPECT_EQ(music->CurrentState(), MusicController::State::Playing);
}

TEST_P(Music, ATransitionEndsOnTheChangeAndHoldsBackTheNext) {
    PassUntil(0.3);
    EXPECT_EQ(Loop("Base", "A", 1, Behaviour::None, "Lead"), 2);
    PassUntil(1.2);
    EXPECT_EQ(Loop("Action", "B", 1.25f, Behaviour::None, "Lead"), 2.5);
    PassUntil(3);
    EXPECT_THAT(Clicks(), ElementsAre(Click{1, 8}, Click{2, 1}, Click{2.5, 2}));
    EXPECT_THAT(told, ElementsAre(testing::DoubleNear(2, frame)));  // the first was cleared, the second has its timer
}

TEST_P(Music, ALoopThatWaitsBehindALaterOnePlaysLate) {
    PassUntil(0.3);
    Loop("Base", "A", 1);
    PassUntil(0.6);
    music->StageLoop("Base", "B", 0.25f, false, Behaviour::None);
    PassUntil(2.0 - 1e-3);
    EXPECT_EQ(music->GetMusicLayer("Base")->QueueLength(), 1);
    Pass(frame);
    const double late = engine::AudioClock::Now();
    PassUntil(4.5);
    EXPECT_THAT(Clicks(), ElementsAre(Click{2, 1}, Click{late, 2}, Click{late + 2, 2}));
}

TEST_P(Music, OtherLayersAreStoppedOrResetUnlessTheyWereStagedThatWay) {
    PassUntil(0.3);
    Loop("Base", "A", 0.25f);
    PassUntil(0.8);
    Loop("Action", "B", 0.5f, Behaviour::Reset);
    PassUntil(1.8);
    Loop("Motif", "Sting", 0.5f, Behaviour::Stop);
    PassUntil(3.7);
    music->StageStopAll(0.25f, "");
    PassUntil(6);
    EXPECT_EQ(music->CurrentState(), MusicController::State::InActive);
    EXPECT_NEAR(Loop("Base", "A", 1), 6.1, 1e-6);
    EXPECT_THAT(Clicks(), ElementsAre(Click{0.5, 1}, Click{1.5, 1 + 2}, Click{2.5, 4}, Click{3.5, 2}));
}

TEST_P(Music, AnotherSetUpReusesTheDecksAndSilencesThem) {
    MusicLayer& inScene = Make<MusicLayer>("scene_layer");
    inScene.StartRoutine(inScene.Setup());
    PassUntil(1.3);
    inScene.AddToSceneMusicLayers();
    Loop("Scene", "B", 0.25f);
    Loop("Base", "A", 1);
    PassUntil(2.1);
    SetUpLayers();
    SetUpLayers();
    for (int i = 0; i < 30; ++i) engine::Loop::RunFrame(0);
    PassUntil(5);
    EXPECT_EQ(setUps, 2);
    EXPECT_EQ(music->GetMusicLayer("Base")->sceneObject().ChildCount(), 2);
    EXPECT_FALSE(music->GetMusicLayer("Scene"));
    EXPECT_THAT(Clicks(), ElementsAre(Click{1.5, 2}, Click{2, 1}, Click{3.5, 2}));
}

INSTANTIATE_TEST_SUITE_P(AtAnyPace, Music, testing::Values(Pace{1.0 / 60, 1}, Pace{1.0 / 7, 1}, Pace{1.0 / 60, 0}));

class MusicInGameTime : public Music {};

TEST_P(MusicInGameTime, AStoreThatIsUnloadedWhileItLoadsRegistersNothing) {
    music->UnloadAllMusicStores();
    for (int frames = 0; frames < 6; ++frames) {
        MusicStoreLoaderPtr loader = music->LoadBundledMusicStore("all", [](auto&) { ADD_FAILURE(); });
        Pass(frames * frame);
        music->UnloadMusicStore(loader);
        Pass(0.3);
        Loop("Base", "A", 1);
        EXPECT_FALSE(music->GetMusicLayer("Base")->IsPlaying());
        EXPECT_EQ(dynamic_cast<MusicData&>(*engine::Content::Load("B")).CurrentLoadingState(),
                  MusicData::LoadingState::Unloaded);
    }
    const MusicStoreLoaderPtr wrong = music->LoadBundledMusicStore("wrong", [](auto&) { ADD_FAILURE(); });
    Pass(0.3);
    EXPECT_EQ(wrong->CurrentState, MusicStoreLoader::State::Failed);
    EXPECT_NE(music->LoadBundledMusicStore("wrong"), wrong);
}

TEST_P(MusicInGameTime, RecordingsTakeTurnsAndBeginAgainWithEachLoad) {
    Write("Takes.json", R"({"asset": "MusicData", "m_musicClips": ["A_clip", "B_clip", "Slow_clip"]})");
    engine::Content::Open(folder);
    auto& takes = dynamic_cast<MusicData&>(*engine::Content::Load("Takes"));
    std::string order;
    for (int i = 0; i < 6; ++i) {
        if (i == 4) takes.LoadAudioData();
        order += takes.MusicClip()->Name()[0];
    }
    EXPECT_EQ(order, "ABSAAB");
}

TEST_P(MusicInGameTime, TheActionLayerComesWithAnEventAndGoesWhenItHasDecayed) {
    const auto level = [] { return *AudioMixerManager::Instance()->GetAudioMixer("Music")->GetFloat("Vol"); };
    auto& decayer = Make<MusicMixerVolumeDecayer>("decayer");
    PassUntil(0.3);
    decayer.AddToVolumeFactor(20, "B");
    PassUntil(1.34);
    EXPECT_NEAR(level(), -14, 0.3);
    PassUntil(5.3);
    EXPECT_EQ(level(), -80);

    decayer.AddToVolumeFactor(150, "B");
    PassUntil(6.5);
    EXPECT_EQ(level(), 0);
    music->StageStop("Action", 7.0);  // as the end of a match does
    PassUntil(8.3);
    decayer.StartAfresh();
    EXPECT_EQ(level(), -80);
    decayer.AddToVolumeFactor(20, "B");
    PassUntil(9.5);
    EXPECT_THAT(Clicks(), ElementsAre(Click{1, 2}, Click{3, 2}, Click{6, 2}, Click{9, 2}));
}

INSTANTIATE_TEST_SUITE_P(AtTheUsualPace, MusicInGameTime, testing::Values(Pace{1.0 / 60, 1}));

}  // namespace
