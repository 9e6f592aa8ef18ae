/*
 * Keeps sounds in step with the particle system on the same object, once a frame in late update.
 * One kind pairs the first particles with sound references by list index; the other holds a single
 * attached sound for as long as the system plays. Both do nothing until OnStarted has found the
 * system.
 */
#include "game/audio/emitters/particle_audio.h"

#include "engine/objects/scene_object.h"
#include "game/audio/playback/audio_object.h"

void ParticleAudioBase::Describe(engine::TypeBuilder<ParticleAudioBase>& type) {
    type.Class<engine::Component>("ParticleAudioBase");
    ENGINE_FIELDS(m_audioID, m_volumeCurve, m_audioFadeOut, m_positionOffset);
}

void ParticleAudioBase::OnStarted() {
    m_system = GetComponent<engine::ParticleSystem>();
}

float ParticleAudioBase::VolumeNow() const {
    // Callers check m_system first. Time 2 of a duration of 5 reads the curve at 0.4, and a
    // duration of 0 reads its start instead of dividing by zero.
    return m_volumeCurve.Evaluate(m_system->duration > 0 ? m_system->Time() / m_system->duration : 0);
}

void ParticleSystemAudio::Describe(engine::TypeBuilder<ParticleSystemAudio>& type) {
    type.Class<ParticleAudioBase>("ParticleSystemAudio");
    ENGINE_FIELDS(m_maxInstanceCount);
}

void ParticleSystemAudio::OnLateUpdate() {
    if (!m_system) return;
    const std::vector<engine::Particle>& particles = m_system->Particles();
    for (int i = 0; i < std::ssize(particles) && i < m_maxInstanceCount; ++i) {
        const engine::Vec3 own = particles[i].position;
        // The offset is added after the transform, so it is along world axes and doesn't turn with
        // the object.
        const engine::Vec3 position =
            (m_system->inWorldSpace ? own : transform().TransformPoint(own)) + m_positionOffset;
        // Each pass fills its own slot, so i can reach the list's size but never exceed it.
        if (i == std::ssize(m_audioObjectRefs)) {
            m_audioObjectRefs.emplace_back(m_audioFadeOut).Play(m_audioID, position, nullptr, VolumeNow());
        } else if (AudioObject* const sound = m_audioObjectRefs[i].AudioObject()) {
            sound->SetPosition(position);
        } else {
            m_audioObjectRefs[i].Play(m_audioID, position);
        }
    }
    // With 4 references and 2 particles left, the last two sounds stop.
    KeepAtMost(particles.size());
}

void ParticleSystemAudio::KeepAtMost(std::size_t count) {
    // Taken from the back, so that the remaining sounds keep the indices of their particles.
    for (; m_audioObjectRefs.size() > count; m_audioObjectRefs.pop_back()) m_audioObjectRefs.back().StopAudio();
}

void ParticleSystemLoopingAudio::Describe(engine::TypeBuilder<ParticleSystemLoopingAudio>& type) {
    type.Class<ParticleAudioBase>("ParticleSystemLoopingAudio");
}

void ParticleSystemLoopingAudio::OnStarted() {
    ParticleAudioBase::OnStarted();
    m_sound.FadeOutLength = m_audioFadeOut;
}

void ParticleSystemLoopingAudio::OnLateUpdate() {
    if (!m_system || !m_system->IsPlaying()) return StopAudio();
    if (AudioObject* const sound = m_sound.AudioObject()) return sound->SetVolume(VolumeNow());
    // Reached whenever no sound is held, so one that ends by itself starts again while the system
    // still plays.
    m_sound.Play(m_audioID, transform().Position() + m_positionOffset, &transform(), VolumeNow());
}
