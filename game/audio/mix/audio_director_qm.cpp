/*
 * Turns the stored switches, focus, sign-ins and other programs' sound into mixer parameters, and
 * scenes into controllers and snapshots. The messages taken up in Listen lead to the handlers. The
 * switches act at once through UpdateMixers, while ducking just sets a target for the master
 * volume, which OnUpdate approaches frame by frame. The listener is handed over in OnUpdate too:
 * assistants sign up by priority, and the last one in the map is next in line.
 */
#include "game/audio/mix/audio_director_qm.h"

#include <algorithm>
#include <cmath>

#include "engine/device/stored_settings.h"
#include "engine/time/clock.h"
#include "game/audio/mix/audio_controller_assistant.h"
#include "game/audio/mix/audio_listener_assistant.h"
#include "game/audio/mix/audio_mixer_manager.h"
#include "game/audio/music/music_controller.h"
#include "game/audio/music/native_audio.h"
#include "game/audio/playback/audio_controller.h"

namespace {

// The first three are parameters of the master mixer, the last two keys of the stored settings.
// Under a renamed key the player's choice would be lost and the switch would read as on.
constexpr std::string_view c_sfxVolumeParameter = "SFXVol";
constexpr std::string_view c_musicVolumeParameter = "MusicVol";
constexpr std::string_view c_masterVolumeParameter = "MasterVol";
constexpr std::string_view c_musicEnabledKey = "MusicEnabled";
constexpr std::string_view c_sfxEnabledKey = "SFXEnabled";

}  // namespace

void AudioDirectorSceneData::Describe(engine::TypeBuilder<AudioDirectorSceneData>& type) {
    type.Class<engine::Asset>("AudioDirectorSceneData");
    ENGINE_FIELDS(SceneName, SnapshotName, SnapshotTransitionTime, AudioController, AudioControllerGroup);
}

void AudioCategoryPauseConfig::Describe(engine::TypeBuilder<AudioCategoryPauseConfig>& type) {
    type.Class<engine::Asset>("AudioCategoryPauseConfig");
    ENGINE_FIELDS(FadeOnPause, FadeOnUnpause, CategoryNames);
}

void AudioCategoryPauseConfig::Pause(bool pause) const {
    for (const std::string& name : CategoryNames) {
        pause ? AudioController::PauseCategory(name, FadeOnPause)
              : AudioController::UnpauseCategory(name, FadeOnUnpause);
    }
}

void AudioDirector_QM::Describe(engine::TypeBuilder<AudioDirector_QM>& type) {
    type.Class<QM::Singleton<AudioDirector_QM>>("AudioDirector_QM");
    ENGINE_FIELDS(m_masterMixer, m_audioDirectorSceneData, m_volumeFactorOnDuck, m_masterVolumeLerpSmoothness,
                  m_volumeScaleFactor);
}

void AudioDirector_QM::Listen() {
    m_listening.To(Messages::OnBootStart, this, &AudioDirector_QM::OnBootStart);
    m_listening.To(Messages::OnHSMSceneLoading, this, &AudioDirector_QM::OnHSMSceneLoading);
    m_listening.To(Messages::OnHSMSceneUnloading, this, &AudioDirector_QM::OnHSMSceneUnloading);
    m_listening.To(Messages::OnScrnShowStart, this, &AudioDirector_QM::OnScreenShowStarted);
    m_listening.To(Messages::OnScrnHideCompl, this, &AudioDirector_QM::OnScreenHideCompleted);
    m_listening.To(Messages::OnDialogOpened, this, &AudioDirector_QM::OnDialogOpened);
    m_listening.To(Messages::OnDialogClosed, this, &AudioDirector_QM::OnDialogClosed);
    m_listening.To(Messages::OnPlatformStartedLogin, this, &AudioDirector_QM::OnPlatformStartedLogin);
    m_listening.To(Messages::OnPlatformLoginResult, this, &AudioDirector_QM::OnPlatformLoginResult);
    m_listening.To(Messages::OnPlatformStartedLogout, this, &AudioDirector_QM::OnPlatformStartedLogout);
    m_listening.To(Messages::OnPlatformLoggedOutResult, this, &AudioDirector_QM::OnPlatformLoggedOutResult);
}

void AudioDirector_QM::OnCreated() {
    OnAwake(this);
    Listen();
    m_directorAudioListenerAssistant = sceneObject().AddComponent<AudioListenerAssistant>();
    // Read once at the start and kept as a linear factor, which ducking multiplies. Without a
    // mixer or the parameter it counts as 0 decibels, a factor of 1.
    const auto master = m_masterMixer ? m_masterMixer->GetFloat(c_masterVolumeParameter) : std::nullopt;
    m_defaultMasterVolumeLinear = LinearScaleFromVolume(master.value_or(0));
}

void AudioDirector_QM::OnDestroyed() {
    Singleton::OnDestroyed();
    m_listening.Stop();
}

void AudioDirector_QM::OnUpdate() {
    if (const auto incoming = std::exchange(m_incomingAudioListenerAssistant, nullptr)) GiveListenerTo(*incoming);
    if (!m_masterMixer) return;
    // A parameter that can't be read counts as being at the target, so nothing is written.
    const float volume = m_masterMixer->GetFloat(c_masterVolumeParameter).value_or(m_targetMasterVolume);
    if (const auto next = Approach(volume, m_targetMasterVolume, m_masterVolumeLerpSmoothness)) {
        m_masterMixer->SetFloat(c_masterVolumeParameter, *next);
    }
}

// The step is a share of what is left: at smoothness 3 and a frame of 1/60 s it is 0.05, so on the
// way from 0 to -28 the first frame gives -1.4. The cap at 1 keeps a long frame from overshooting,
// and unscaled time lets the fade go on while the game's time is slowed or stopped.
std::optional<float> AudioDirector_QM::Approach(float value, float target, float smoothness) {
    if (std::abs(target - value) <= 1e-6f * std::max(std::abs(value), std::abs(target))) return std::nullopt;
    return engine::Lerp(value, target, std::min(engine::Clock::UnscaledDeltaTime() * smoothness, 1.0f));
}

// --- Sounds and switches

void AudioDirector_QM::PlayUIAudio(UIAudioType audioType) {
    // The name of the enum value is the audio ID, so renaming a value asks for another sound.
    AudioController::Play(engine::EnumName(audioType));
}

void AudioDirector_QM::PauseAllAudio() {
    AudioController::PauseAll();
}

void AudioDirector_QM::UnpauseAllAudio() {
    AudioController::UnpauseAll();
}

bool AudioDirector_QM::MusicEnabled() const {
    return engine::StoredSettings::GetInt(c_musicEnabledKey, 1) == 1;
}

void AudioDirector_QM::SetMusicEnabled(bool enabled) {
    engine::StoredSettings::SetInt(c_musicEnabledKey, enabled);
    UpdateMixers();
}

bool AudioDirector_QM::SFXEnabled() const {
    return engine::StoredSettings::GetInt(c_sfxEnabledKey, 1) == 1;
}

void AudioDirector_QM::SetSFXEnabled(bool enabled) {
    engine::StoredSettings::SetInt(c_sfxEnabledKey, enabled);
    UpdateMixers();
}

void AudioDirector_QM::UpdateMixers() {
    if (!m_masterMixer) return;
    m_masterMixer->SetFloat(c_sfxVolumeParameter, SFXEnabled() ? 0 : c_lowerVolumeLimit);
    // Another program's sound silences the music but not the effects, and the stored switch stays
    // as it was.
    m_masterMixer->SetFloat(c_musicVolumeParameter, MusicEnabled() && !m_isNativeAudioPlaying ? 0 : c_lowerVolumeLimit);
}

void AudioDirector_QM::AskForOtherAudio() {
    m_isNativeAudioPlaying = NativeAudio::Instance().IsOtherAppAudioPlaying();
    UpdateMixers();
}

void AudioDirector_QM::OnApplicationPaused(bool paused) {
    if (!paused) AskForOtherAudio();
}

// --- The master volume

float AudioDirector_QM::VolumeFromLinearScale(float linear) const {
    // With a factor of 40, the floor of -80 decibels is a linear 0.01, and a linear 1 is 0
    // decibels. The clamp keeps zero away from the logarithm and the result between those two.
    return m_volumeScaleFactor * std::log10(std::clamp(linear, LinearScaleFromVolume(c_lowerVolumeLimit), 1.0f));
}

float AudioDirector_QM::LinearScaleFromVolume(float decibels) const {
    return std::pow(10.0f, decibels / m_volumeScaleFactor);
}

// Sets the target only. With the default factors, a master at 0 decibels is ducked to 40 *
// log10(0.2), about -28.
void AudioDirector_QM::DuckMasterVolume(bool duck) {
    m_targetMasterVolume = VolumeFromLinearScale(m_defaultMasterVolumeLinear * (duck ? m_volumeFactorOnDuck : 1));
}

bool AudioDirector_QM::IsMasterVolumeLowered() const {
    // Some slack, so that the last bit of a fade back up doesn't count as lowered.
    constexpr float c_audible = 0.5f;  // decibels
    const auto volume = m_masterMixer ? m_masterMixer->GetFloat(c_masterVolumeParameter) : std::nullopt;
    return volume && *volume < VolumeFromLinearScale(m_defaultMasterVolumeLinear) - c_audible;
}

void AudioDirector_QM::OnApplicationFocused(bool focused) {
    // While a sign-in or sign-out runs, it alone decides about ducking, and focus changes are
    // passed over.
    if (!m_isSocialPlatformActionActive) DuckMasterVolume(!focused);
}

void AudioDirector_QM::SetSocialPlatformActionActive(bool active) {
    m_isSocialPlatformActionActive = active;
    DuckMasterVolume(active);
}

// --- Boot and scenes

void AudioDirector_QM::OnBootStart() {
    m_musicLayersSetupComplete = false;
    AskForOtherAudio();
    StartRoutine(MusicController::Instance()->SetupLayers([this] { OnMusicLayersSetupComplete(); }));
}

void AudioDirector_QM::OnHSMSceneLoading(const std::string& sceneName) {
    for (const auto& scene : m_audioDirectorSceneData) {
        // Goes through the whole list, so a scene may have several entries, each with its own
        // controller.
        if (!scene || scene->SceneName != sceneName) continue;
        AudioControllerAssistant::Instance()->LoadAudioController(scene->AudioController, scene->AudioControllerGroup);
        AudioMixerManager::Instance()->TransitionToSnapshot(scene->SnapshotName, scene->SnapshotTransitionTime);
    }
}

void AudioDirector_QM::OnHSMSceneUnloading(const std::string& sceneName) {
    for (const auto& scene : m_audioDirectorSceneData) {
        if (!scene || scene->SceneName != sceneName) continue;
        AudioControllerAssistant::Instance()->UnloadAudioController(scene->AudioController.AssetName());
    }
}

// --- The listener

bool AudioDirector_QM::AddAudioListenerAssistant(AudioListenerAssistant& assistant) {
    // The map is sorted by priority, so its last entry is the highest. A lower one is kept in
    // reserve until those above it are removed.
    if (!m_audioListenerAssistants.emplace(assistant.Priority(), assistant).second) return false;
    if (m_audioListenerAssistants.rbegin()->second == &assistant) m_incomingAudioListenerAssistant = assistant;
    return true;
}

void AudioDirector_QM::RemoveAudioListenerAssistant(AudioListenerAssistant& assistant) {
    const bool hasListener = m_audioListener && &m_audioListener->sceneObject() == &assistant.sceneObject();
    const auto& own = m_directorAudioListenerAssistant;
    // When the object that leaves holds the current listener, the director's own steps in at once.
    // The next in line takes over in OnUpdate.
    if (hasListener && own && own != &assistant && own->IsActiveAndEnabled()) GiveListenerTo(*own);

    auto& assistants = m_audioListenerAssistants;
    // Searched by assistant and not by key, since SetPriority may have changed the priority after
    // it was added under the old one.
    std::erase_if(assistants, [&](const auto& entry) { return entry.second == &assistant; });
    m_incomingAudioListenerAssistant = assistants.empty() ? nullptr : assistants.rbegin()->second;
}

void AudioDirector_QM::GiveListenerTo(AudioListenerAssistant& assistant) {
    // Without the null check, having no current listener and an assistant that has none either
    // would pass for a match.
    if (m_audioListener && m_audioListener == assistant.AudioListener()) return;
    engine::Destroy(m_audioListener.Get());
    m_audioListener = assistant.AddAudioListener();
    m_audioListener->MakeCurrent();
}
