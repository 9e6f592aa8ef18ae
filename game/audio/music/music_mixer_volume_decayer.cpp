/*
 * Turns events into the volume of a music layer. AddToVolumeFactor raises the level and restarts
 * the delay; OnUpdate waits that out, lowers the level frame by frame and stages a stop when it
 * reaches zero.
 */
#include "game/audio/music/music_mixer_volume_decayer.h"

#include <algorithm>
#include <cmath>

#include "engine/time/clock.h"
#include "game/audio/mix/audio_mixer_manager.h"
#include "game/audio/music/music_controller.h"

void MusicMixerVolumeDecayer::Describe(engine::TypeBuilder<MusicMixerVolumeDecayer>& type) {
    type.Class<engine::Component>("MusicMixerVolumeDecayer");
    ENGINE_FIELDS(m_musicAudioMixerName, m_maxVolumeFactor, m_volumeDecayRate, m_volumeDecayDelay,
                  m_volumeMixerParameter, m_musicLayerID, m_barSync);
}

void MusicMixerVolumeDecayer::OnCreated() {
    m_mixer = AudioMixerManager::Instance()->GetAudioMixer(m_musicAudioMixerName);
}

void MusicMixerVolumeDecayer::AddToVolumeFactor(float volumeFactor, std::string_view musicClipID) {
    // The exchange sets the flag and answers its old value, so later events raise the level
    // without staging, and their clip is ignored.
    if (!std::exchange(m_musicPlaying, true)) {
        MusicController::Instance()->StageLoop(m_musicLayerID, musicClipID, m_barSync, false,
                                               MusicController::LayerStageBehaviour::Stop);
    }
    m_decayDelayTimer = m_volumeDecayDelay;
    // The sum isn't capped: with a maximum of 100 and a decay of 1, a level of 150 stays at full
    // volume for 50 seconds of decay.
    m_volumeFactor += volumeFactor;
}

void MusicMixerVolumeDecayer::StartAfresh() {
    m_volumeFactor = 0;
    m_musicPlaying = false;
    WriteLevel();
}

void MusicMixerVolumeDecayer::OnUpdate() {
    if (m_decayDelayTimer > 0) {
        m_decayDelayTimer -= engine::Clock::DeltaTime();
        return;
    }
    if (m_volumeFactor <= 0) return;
    m_volumeFactor -= engine::Clock::DeltaTime() * m_volumeDecayRate;
    WriteLevel();
    if (m_volumeFactor <= 0 && std::exchange(m_musicPlaying, false)) {
        MusicController::Instance()->StageStop(m_musicLayerID, 0.5f, "");
    }
}

void MusicMixerVolumeDecayer::WriteLevel() {
    // The mixer gets decibels: half the maximum gives about -6. The floor of 0.0001 gives -80 and
    // keeps the logarithm away from zero.
    const float share = std::clamp(m_volumeFactor / m_maxVolumeFactor, 0.0001f, 1.0f);
    if (m_mixer) m_mixer->SetFloat(m_volumeMixerParameter, 20 * std::log10(share));
}
