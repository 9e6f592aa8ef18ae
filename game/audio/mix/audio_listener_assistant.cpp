/*
 * Signs its object up with the audio director while it is enabled, and hands out the object's
 * listener when the director asks for it.
 */
#include "game/audio/mix/audio_listener_assistant.h"

#include "game/audio/mix/audio_director_qm.h"

void AudioListenerAssistant::Describe(engine::TypeBuilder<AudioListenerAssistant>& type) {
    type.Class<engine::Component>("AudioListenerAssistant");
    ENGINE_FIELDS(m_priority);
}

engine::AudioListener* AudioListenerAssistant::AudioListener() const {
    return GetComponent<engine::AudioListener>();
}

engine::AudioListener& AudioListenerAssistant::AddAudioListener() {
    // An existing listener is reused, so repeated handovers don't pile up components.
    return AudioListener() ? *AudioListener() : sceneObject().AddComponent<engine::AudioListener>();
}

void AudioListenerAssistant::OnEnabled() {
    m_waitingOnAudioDirector = !AudioDirector_QM::IsInstanceValid();
    if (!m_waitingOnAudioDirector) AudioDirector_QM::Instance()->AddAudioListenerAssistant(*this);
}

void AudioListenerAssistant::OnUpdate() {
    if (!m_waitingOnAudioDirector || !AudioDirector_QM::IsInstanceValid()) return;
    // Tries again each frame until the director accepts it, as the priority may still be taken
    // when the director appears.
    m_waitingOnAudioDirector = !AudioDirector_QM::Instance()->AddAudioListenerAssistant(*this);
}

void AudioListenerAssistant::OnDisabled() {
    if (AudioDirector_QM::IsInstanceValid()) AudioDirector_QM::Instance()->RemoveAudioListenerAssistant(*this);
}
