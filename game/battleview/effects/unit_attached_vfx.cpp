/*
 * Gives an effect on a unit its delay and its sound. Play activates the object and goes to
 * Internal_Play, at once or through a routine that waits; Hide cancels that wait before it calls
 * Internal_Hide. Derived effects such as ParticlesVFX override these two and call the base for the
 * sound.
 */
#include "game/battleview/effects/unit_attached_vfx.h"

#include "engine/objects/scene_object.h"
#include "game/sim/entities/entity.h"

void UnitAttachedVFX::Describe(engine::TypeBuilder<UnitAttachedVFX>& type) {
    type.Class<engine::Component>("UnitAttachedVFX");
    ENGINE_FIELDS(m_delay, m_fxAudio, m_attachAudioToTransform, m_audioFadeOnHide);
    type.Operation("Play", &UnitAttachedVFX::Play);
    type.Operation("Hide", &UnitAttachedVFX::Hide);
}

void UnitAttachedVFX::Init() {
    m_audioReference.FadeOutLength = m_audioFadeOnHide;
}

void UnitAttachedVFX::Play() {
    sceneObject().SetActive(true);
    if (m_delay <= 0) return Internal_Play();
    StopRoutine(m_delayedPlay);  // an earlier one would begin although it is hidden meanwhile
    m_delayedPlay = StartRoutine(PlayAfterDelay());
}

engine::Routine UnitAttachedVFX::PlayAfterDelay() {
    co_await engine::Seconds{m_delay};
    Internal_Play();
}

void UnitAttachedVFX::Hide() {
    StopRoutine(m_delayedPlay);  // or it would begin after its end, with nobody left to hide it
    Internal_Hide();
}

bool UnitAttachedVFX::IsPlaying() const {
    // An effect still waiting out its delay counts as playing, since Play activates the object
    // first.
    return sceneObject().IsActive();
}

void UnitAttachedVFX::Internal_Play() {
    // Sets the fade length again, so an effect played without Init has it too.
    UnitAttachedVFX::Init();
    if (m_audioReference.IsPlaying()) return;
    if (m_attachAudioToTransform) {
        m_audioReference.Play(m_fxAudio, transform());
    } else {
        // Given only a position, the sound stays where it began.
        m_audioReference.Play(m_fxAudio, transform().Position());
    }
}

LockstepEntity* UnitAttachedVFX::GetParentEntity() {
    // Searched for until one is found, then remembered.
    if (!m_entity) m_entity = sceneObject().GetComponentAbove<LockstepEntity>(engine::Inactive::Include);
    return m_entity.Get();
}
