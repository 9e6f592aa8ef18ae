#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/sound/audio_source.h"
#include "game/audio/mix/audio_asset_names.h"
#include "game/audio/playback/ui_audio_type.h"
#include "game/core/messages/application_messages.h"
#include "game/core/messages/listening.h"
#include "game/core/messages/screen_messages.h"
#include "game/core/services/asset_resource.h"
#include "game/core/services/singleton.h"

class AudioListenerAssistant;

// The controller and the snapshot that come with a scene.
class AudioDirectorSceneData : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<AudioDirectorSceneData>& type);

    std::string SceneName;
    std::string SnapshotName = "Default";
    float SnapshotTransitionTime = 1;
    QM::AssetResource AudioController;
    std::string AudioControllerGroup;
};

// Categories of sounds that are paused together.
class AudioCategoryPauseConfig : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<AudioCategoryPauseConfig>& type);
    void Pause(bool pause) const;

    float FadeOnPause = 0.2f;
    float FadeOnUnpause = 0.2f;
    std::vector<std::string> CategoryNames;
};

// Owns the player's two sound switches, the master volume and the choice of the listener. What the game sounds like is
// the business of its subclass, AudioDirector.
class AudioDirector_QM : public QM::Singleton<AudioDirector_QM> {
public:
    static constexpr int c_defaultAudioListenerPriority = 0;
    static constexpr std::string_view AudioControllerSuffix = c_audioControllerSuffix;
    static constexpr std::string_view MusicStoreSuffix = c_musicStoreAssetSuffix;
    static constexpr float c_lowerVolumeLimit = -80;  // decibels

    static void Describe(engine::TypeBuilder<AudioDirector_QM>& type);

    static void PlayUIAudio(UIAudioType audioType);
    void PauseAllAudio();
    void UnpauseAllAudio();

    bool MusicEnabled() const;
    void SetMusicEnabled(bool enabled);
    bool SFXEnabled() const;
    void SetSFXEnabled(bool enabled);
    bool IsOtherAudioPlaying() const { return m_isNativeAudioPlaying; }  // another program's, when last asked
    void DuckMasterVolume(bool duck);
    bool IsMasterVolumeLowered() const;
    bool AreMusicLayersSetUp() const { return m_musicLayersSetupComplete; }  // since the last boot

    // The assistant with the highest priority gets the listener in the next frame. False: the priority is taken.
    bool AddAudioListenerAssistant(AudioListenerAssistant& assistant);
    void RemoveAudioListenerAssistant(AudioListenerAssistant& assistant);
    engine::AudioListener* AudioListener() const { return m_audioListener.Get(); }

    // Overrides call these first.
    void OnDestroyed() override;
    void OnCreated() override;
    void OnUpdate() override;
    void OnApplicationPaused(bool paused) override;
    void OnApplicationFocused(bool focused) override;

protected:
    static constexpr std::string_view c_musicLoopPrefix = "Loop_";

    virtual void OnBootStart();
    virtual void OnMusicLayersSetupComplete() { m_musicLayersSetupComplete = true; }
    virtual void OnHSMSceneLoading(const std::string& sceneName);
    virtual void OnHSMSceneUnloading(const std::string& sceneName);
    virtual void OnScreenShowStarted(BaseScreen* /*screen*/) {}
    virtual void OnScreenHideCompleted(BaseScreen* /*screen*/) {}
    virtual void OnDialogOpened(const DialogInstancePtr& /*dialog*/) {}
    virtual void OnDialogClosed(const DialogInstancePtr& /*dialog*/) {}

    // One frame's way from the value to the target; none once it is there.
    static std::optional<float> Approach(float value, float target, float smoothness);

    bool m_musicLayersSetupComplete = false;

private:
    void Listen();
    void OnPlatformStartedLogin(SocialPlatform, bool) { SetSocialPlatformActionActive(true); }
    void OnPlatformLoginResult(SocialPlatform, LoginResult, LoginContext) { SetSocialPlatformActionActive(false); }
    void OnPlatformStartedLogout(SocialPlatform) { SetSocialPlatformActionActive(true); }
    void OnPlatformLoggedOutResult(SocialPlatform, bool) { SetSocialPlatformActionActive(false); }
    void SetSocialPlatformActionActive(bool active);

    float VolumeFromLinearScale(float linear) const;
    float LinearScaleFromVolume(float decibels) const;
    void AskForOtherAudio();
    void UpdateMixers();
    void GiveListenerTo(AudioListenerAssistant& assistant);

    engine::Ref<engine::AudioMixer> m_masterMixer;
    std::vector<engine::Ref<AudioDirectorSceneData>> m_audioDirectorSceneData;
    float m_volumeFactorOnDuck = 0.2f;
    float m_masterVolumeLerpSmoothness = 3;
    float m_volumeScaleFactor = 40;  // decibels a decade

    bool m_isNativeAudioPlaying = false;
    std::map<int, engine::Ref<AudioListenerAssistant>> m_audioListenerAssistants;  // by priority
    engine::Ref<engine::AudioListener> m_audioListener;
    engine::Ref<AudioListenerAssistant> m_directorAudioListenerAssistant;
    engine::Ref<AudioListenerAssistant> m_incomingAudioListenerAssistant;
    bool m_isSocialPlatformActionActive = false;
    float m_defaultMasterVolumeLinear = 1;
    float m_targetMasterVolume = 0;  // decibels
    QM::Listening m_listening;
};
