/*
 * Turns sign changes of animator floats into footstep sounds. Creation makes one record for each
 * foot, and each update compares the new value with the last one. The sound comes from
 * m_activeAudioId, which a derived class can swap while it runs.
 */
#include "game/audio/emitters/footstep_audio.h"

#include "engine/objects/scene_object.h"
#include "game/audio/playback/audio_controller.h"

void FootstepAudio::Describe(engine::TypeBuilder<FootstepAudio>& type) {
    type.Class<engine::Component>("FootstepAudio");
    ENGINE_FIELDS(m_footstepAudio, m_feet);
}

void FootstepAudio::OnCreated() {
    m_animator = GetComponent<engine::Animator>();
    m_activeAudioId = m_footstepAudio;
    // Records and feet share an index, so m_feet must not grow after this.
    for (std::size_t i = 0; i < m_feet.size(); ++i) m_footsteps.push_back({"footstep" + std::to_string(i)});
}

void FootstepAudio::OnUpdate() {
    if (!m_animator) return;
    for (std::size_t i = 0; i < m_feet.size(); ++i) {
        const float value = m_animator->GetFloat(m_footsteps[i].parameter);
        const float before = std::exchange(m_footsteps[i].lastValue, value);
        // Foot 0 sounds going from -0.2 to 0.3, foot 1 from 0.3 to -0.2. As lastValue starts at 0,
        // the first update is silent.
        const bool steps = i % 2 == 0 ? before < 0 && value > 0 : before > 0 && value < 0;
        if (steps && m_feet[i]) AudioController::Play(m_activeAudioId, m_feet[i]->Position());
    }
}

void ChargeFootstepAudio::Describe(engine::TypeBuilder<ChargeFootstepAudio>& type) {
    type.Class<FootstepAudio>("ChargeFootstepAudio");
    ENGINE_FIELDS(m_chargeFootstepAudio);
}
