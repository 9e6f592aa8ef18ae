/*
 * Looks mixers up by name and moves them to a named snapshot, remembering the last one that was
 * accepted.
 */
#include "game/audio/mix/audio_mixer_manager.h"

void AudioMixerManager::Describe(engine::TypeBuilder<AudioMixerManager>& type) {
    type.Class<QM::Singleton<AudioMixerManager>>("AudioMixerManager");
    ENGINE_FIELDS(m_mixers);
}

bool AudioMixerManager::TransitionToSnapshot(std::string_view snapshot, float timeToReach) {
    if (snapshot == m_currentSnapshot) return false;
    bool known = false;
    // The |= doesn't short-circuit, so the mixers after the first match are asked too. One that
    // accepts the snapshot is enough.
    for (const auto& mixer : m_mixers) known |= mixer && mixer->TransitionToSnapshot(snapshot, timeToReach);
    if (known) m_currentSnapshot = snapshot;
    return known;
}

engine::AudioMixer* AudioMixerManager::GetAudioMixer(std::string_view mixerName) const {
    for (const auto& mixer : m_mixers) {
        if (mixer && mixer->Name() == mixerName) return mixer.Get();
    }
    return nullptr;
}
