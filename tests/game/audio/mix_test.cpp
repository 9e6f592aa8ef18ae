/*
 * Checks the loading of audio controllers, the mixer's volumes and snapshots, the report of what
 * silences the game, and the choice of the listener. The fixture writes mixers, prefabs and scene
 * data as content and then creates the director, which reacts to the messages that the tests
 * dispatch. Loads and fades need frames to finish, so most tests act, let time pass and then read
 * the mixer or the list of valid sounds.
 */
#include "engine/device/stored_settings.h"
#include "game/audio/mix/audio_controller_assistant.h"
#include "game/audio/mix/audio_director_qm.h"
#include "game/audio/mix/audio_listener_assistant.h"
#include "game/audio/mix/audio_mixer_manager.h"
#include "game/audio/mix/silence.h"
#include "game/audio/music/music_controller.h"
#include "game/audio/music/native_audio.h"
#include "tests/game/audio/test_sounds.h"

namespace {

using State = AudioControllerLoader::State;

// The content is complete before Begin and before the director is first asked for, because the
// prefabs and the data they name are read from these files. Creating the director here also makes
// it listen before a test sends a message.
class Mixing : public TestSounds {
protected:
    Mixing() {
        Write("Master.json", R"({"asset": "AudioMixer", "snapshots": ["Default", "Cave"], "groups": [
            {"name": "All", "exposedVolume": "MasterVol"}, {"name": "Music", "exposedVolume": "MusicVol"},
            {"name": "SFX", "exposedVolume": "SFXVol"}]})");
        // This mixer has the same name as the game's but lies in the bundle. The controller for
        // the cave refers to it, which makes it visible whether a loaded category is moved over to
        // the game's own mixer.
        Write("bundle/Master.json", R"({"asset": "AudioMixer", "groups": [{"name": "SFX"}]})");
        Write("resources/Prefabs/AudioMixerManager.json",
              R"({"components": [{"class": "AudioMixerManager", "m_mixers": ["Master"]}]})");
        Write("resources/Prefabs/AudioDirector_QM.json", R"({"components": [
            {"class": "AudioDirector_QM", "m_masterMixer": "Master", "m_audioDirectorSceneData": ["cave"]}]})");
        Write("cave.json", R"({"asset": "AudioDirectorSceneData", "SceneName": "Cave", "SnapshotName": "Cave",
            "AudioController": "file:audio/cave_audioController", "AudioControllerGroup": "Scenes"})");
        WriteWav("drip", 1, 1);
        Write("audio/cave_audioController.json", R"({"components": [{"class": "AudioController", "categories": [
            {"group": "bundle/Master#SFX", "items": [{"id": "drip", "clips": "drip"}]}]}]})");
        // A prefab without an AudioController, so that a load can find the file and still fail.
        Write("audio/hollow_audioController.json", "{}");
        Begin();
        AudioDirector_QM::Instance();
    }

    static AudioControllerAssistant& Assistant() { return *AudioControllerAssistant::Instance(); }
    static float Exposed(const char* name) {
        return *AudioMixerManager::Instance()->GetAudioMixer("Master")->GetFloat(name);
    }
    static engine::SceneObject& Ears(int priority) {
        engine::SceneObject& object = engine::SceneObject::New(std::to_string(priority));
        // The priority is set while the object is inactive, so the assistant already has it when
        // it comes forward. The object is named after its priority, and Listener returns that
        // name.
        object.SetActive(false);
        object.AddComponent<AudioListenerAssistant>().SetPriority(priority);
        object.SetActive(true);
        return object;
    }
    static std::string Listener() { return engine::AudioListener::Current()->Name(); }
};

TEST_F(Mixing, AControllerIsLoadedOnceAndPlaysThroughTheGamesMixer) {
    int first = 0, second = 0, raised = 0;
    AudioControllerLoaderPtr loader = Assistant().LoadBundledAudioController("cave", "Units", [&](auto&) { ++first; });
    loader->OnLoaded.Add([&] { ++raised; });
    // A second request during the load gets the same loader. Its callback is not called, and its
    // group is not taken over: the loader stays in Units.
    EXPECT_EQ(Assistant().LoadBundledAudioController("cave", "EntranceVO", [&](auto&) { ++second; }), loader);
    EXPECT_FALSE(Assistant().LoadBundledAudioController("unlisted", "Units"));
    Pass(0.5);
    EXPECT_EQ(std::tuple(first, second, raised), std::tuple(1, 0, 1));
    EXPECT_EQ(loader->Group->GroupID, "Units");
    EXPECT_EQ(Assistant().GetAudioControllerFromName("cave_audioController (copy)"), loader);
    EXPECT_EQ(Assistant().GetAudioControllerFromAudioItem("drip"), loader);
    EXPECT_EQ(AudioController::Find("drip")->category->group.mixer.Get(), engine::Content::Load("Master"));

    // The reference keeps the clip alive after its controller is gone, so its state can still be
    // read.
    const engine::Ref<engine::AudioClip> clip = loader->Controller()->Clips()[0];
    EXPECT_EQ(clip->State(), engine::AudioClip::LoadState::Loaded);
    // The call also empties the caller's pointer. The sound is unknown at once, and the clip's
    // data is released.
    Assistant().UnloadAudioController(loader);
    EXPECT_FALSE(loader);
    EXPECT_FALSE(AudioController::IsValidAudioID("drip"));
    EXPECT_EQ(clip->State(), engine::AudioClip::LoadState::Unloaded);

    // An unloaded controller can be loaded again, and this time it is unloaded by its name.
    Assistant().LoadBundledAudioController("cave", "Units");
    Pass(0.5);
    EXPECT_TRUE(AudioController::IsValidAudioID("drip"));
    Assistant().UnloadBundledAudioController("cave");
    EXPECT_FALSE(AudioController::IsValidAudioID("drip"));
}

TEST_F(Mixing, AFlushStopsALoadAtAnyOfItsSteps) {
    // The flush comes after 0, 1, 2 and 3 frames, and at each of these points the load is still
    // under way. The half second afterwards would let a load that was not stopped finish, and its
    // callback would then fail the test.
    for (int frames = 0; frames < 4; ++frames) {
        const auto loader = Assistant().LoadBundledAudioController("cave", "Units", [](auto&) { ADD_FAILURE(); });
        for (int i = 0; i < frames; ++i) engine::Loop::RunFrame(frame);
        ASSERT_EQ(loader->CurrentState, State::Loading);
        Assistant().FlushAllGroups();
        Pass(0.5);
        EXPECT_EQ(loader->CurrentState, State::Unloaded);
        EXPECT_FALSE(AudioController::IsValidAudioID("drip"));
    }
}

TEST_F(Mixing, WhatCannotBeHadFailsAndIsTriedAfresh) {
    const auto failed = Assistant().LoadBundledAudioController("hollow", "Units", [](auto&) { ADD_FAILURE(); });
    Pass(0.5);
    EXPECT_EQ(failed->CurrentState, State::Failed);
    EXPECT_THAT(Assistant().KnownControllers(), testing::IsEmpty());
    // A failed loader is not kept among the known controllers, so the same name gets a new attempt
    // and not the old failure.
    EXPECT_EQ(Assistant().LoadBundledAudioController("hollow", "Units")->CurrentState, State::Loading);
}

TEST_F(Mixing, AScenesControllerAndSnapshotComeAndGoWithIt) {
    // The scene data written above ties the scene Cave to a snapshot and a controller, so the
    // message alone brings both.
    Messaging::Dispatch(Messages::OnHSMSceneLoading, "Cave");
    Pass(0.5);
    EXPECT_TRUE(AudioController::IsValidAudioID("drip"));
    AudioMixerManager& mixers = *AudioMixerManager::Instance();
    // Both calls return false, for different reasons: Cave is already the current snapshot, and
    // the mixer has no snapshot called Sky. Neither changes the current one.
    EXPECT_FALSE(mixers.TransitionToSnapshot("Cave"));
    EXPECT_FALSE(mixers.TransitionToSnapshot("Sky"));
    EXPECT_EQ(mixers.CurrentSnapshot(), "Cave");
    Messaging::Dispatch(Messages::OnHSMSceneUnloading, "Cave");
    EXPECT_FALSE(AudioController::IsValidAudioID("drip"));
}

TEST_F(Mixing, EachSwitchSilencesItsOwnHalf) {
    // The stored 2 leaves the music off when the boot message arrives. Nothing is stored for the
    // sounds, and they stay at 0 dB. Silence is -80 dB.
    engine::StoredSettings::SetInt("MusicEnabled", 2);
    Messaging::Dispatch(Messages::OnBootStart);
    EXPECT_EQ(std::pair(Exposed("MusicVol"), Exposed("SFXVol")), std::pair(-80.0f, 0.0f));
    AudioDirector_QM::Instance()->SetMusicEnabled(true);
    AudioDirector_QM::Instance()->SetSFXEnabled(false);
    EXPECT_EQ(std::pair(Exposed("MusicVol"), Exposed("SFXVol")), std::pair(0.0f, -80.0f));
}

TEST_F(Mixing, TheMasterIsDuckedWithoutFocusAndDuringASignIn) {
    const auto settled = [] {
        // One frame of 0.4 seconds outlasts the fade. The result is in hundredths of a decibel, so
        // -2796 means -27.96 dB, about 0.04 of the full amplitude.
        engine::Loop::RunFrame(0.4);
        return std::lround(Exposed("MasterVol") * 100);
    };
    engine::Loop::ApplicationFocused(false);
    engine::Loop::RunFrame(1.0 / 60);
    // -1.398 is a twentieth of -27.96, and a sixtieth of a second is a twentieth of a third: the
    // fade takes about a third of a second.
    EXPECT_NEAR(Exposed("MasterVol"), -1.398, 1e-3);
    EXPECT_EQ(settled(), -2796);
    Messaging::Dispatch(Messages::OnPlatformStartedLogin, SocialPlatform{}, true);
    // The focus is back, but the sign-in still runs and keeps the master down.
    engine::Loop::ApplicationFocused(true);
    EXPECT_EQ(settled(), -2796);
    engine::Loop::ApplicationFocused(false);
    // The result of the sign-in brings the master back to 0, although the focus was lost again
    // just before.
    Messaging::Dispatch(Messages::OnPlatformLoginResult, SocialPlatform{}, LoginResult{}, LoginContext{});
    EXPECT_EQ(settled(), 0);
    AudioDirector_QM::Instance()->DuckMasterVolume(true);
    EXPECT_EQ(settled(), -2796);
}

TEST_F(Mixing, WhateverSilencesItIsNamed) {
    // It claims to play from the start, yet the first check finds nothing silenced, because the
    // question is put when the game resumes. Ending the case therefore needs another resume after
    // plays has become false.
    class OtherProgram : public NativeAudio {
        bool IsOtherAppAudioPlaying() const override { return plays; }

    public:
        bool plays = true;
    } other;
    NativeAudio::Set(&other);
    AudioDirector_QM& director = *AudioDirector_QM::Instance();
    const auto resume = [] {
        engine::Loop::ApplicationPaused(true);
        engine::Loop::ApplicationPaused(false);
    };
    const auto load = [](const char* snapshot) { AudioMixerManager::Instance()->TransitionToSnapshot(snapshot, 0); };
    const struct {
        const char* reason;
        std::function<void()> begin, end;
    } cases[] = {
        {"switched music off", [&] { director.SetMusicEnabled(false); }, [&] { director.SetMusicEnabled(true); }},
        {"switched sounds off", [&] { director.SetSFXEnabled(false); }, [&] { director.SetSFXEnabled(true); }},
        {"another program", resume, [&] { other.plays = false, resume(); }},
        {"master volume", [&] { director.DuckMasterVolume(true); }, [&] { director.DuckMasterVolume(false); }},
        {"snapshot Cave", [&] { load("Cave"); }, [&] { load("Default"); }},
        {"SetSoundOn", [] { AudioController::SetSoundOn(false); }, [] { AudioController::SetSoundOn(true); }},
        {"paused: hum", [] { AudioController::Play("hum"), AudioController::PauseAll(); },
         [] { AudioController::UnpauseAll(); }},
        {"no loaded controller: drip", [] { AudioController::Play("drip"); },
         [] { Assistant().LoadBundledAudioController("cave", "Units"); }},
        {"no loaded music store: Theme", [] { MusicController::Instance()->StageOneShot("Base", "Theme", 1); }, [] {}},
    };
    EXPECT_THAT(SilencedBy(), testing::IsEmpty());
    // Exactly one reason may be reported in each case, so a reason that outlives its own end fails
    // the next one. The three seconds give fades and loads time to settle before the report is
    // read.
    for (const auto& one : cases) {
        one.begin();
        Pass(3);
        EXPECT_THAT(SilencedBy(), testing::ElementsAre(testing::HasSubstr(one.reason)));
        one.end();
        Pass(3);
    }
    // The fake is a local variable, so it is taken out before the function ends.
    NativeAudio::Set(nullptr);
}

TEST_F(Mixing, TheHighestPriorityHasTheListener) {
    const std::string director = AudioDirector_QM::Instance()->Name();
    engine::SceneObject& ten = Ears(10);
    Ears(5);
    // An equal priority does not displace the holder that came first. The new name would show up
    // in Listener if it did.
    Ears(10).SetName("refused");
    Pass(frame);
    EXPECT_EQ(Listener(), "10");
    // The listener falls back to the director at once, and the next in rank, 5, gets it a frame
    // later.
    ten.SetActive(false);
    EXPECT_EQ(Listener(), director);
    Pass(frame);
    EXPECT_EQ(Listener(), "5");

    // Of two newcomers in one frame the 20 is already inactive when the hand-over comes, so the 7
    // takes over from the 5.
    Ears(7);
    Ears(20).SetActive(false);  // before its hand-over
    Pass(frame);
    EXPECT_EQ(Listener(), "7");
}

// The formatters cut off the ending that names the asset's kind, or the beginning in the case of
// button audio, and turn the remaining underscores into slashes. A name too short to hold the
// ending gives an empty string.
TEST(AudioAssetNames, AreListedAsATree) {
    EXPECT_EQ(AudioControllerNameFormatter::Format("arena_meadow_audioController"), "arena/meadow");
    EXPECT_EQ(MusicStoreNameFormatter::Format("Battle_1_MusicStore"), "Battle/1");
    EXPECT_EQ(MusicLayerNameFormatter::Format("Base_MusicLayer"), "Base");
    EXPECT_EQ(AnimAudioArrayDataNameFormatter::Format("hero_a_AnimAudioArrayData"), "hero/a");
    EXPECT_EQ(UIButtonAudioTypeNameFormatter::Format("ButtonAudioType_Big_Red"), "Big/Red");
    EXPECT_EQ(MusicStoreNameFormatter::Format("short"), "");
}

}  // namespace
