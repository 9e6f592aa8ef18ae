/*
 * Shows a bird that flies over a box-shaped zone while frost covers the ground. Rewind sets the
 * bird back to its run-up, Begin fits the ground effect to the zone and starts the wait, and
 * ShowSpell moves both on. The frost goes by the spell's phase and the bird by its own timer of
 * frame time; only the intro's duration, from which the wait is worked out, ties the two together.
 */
#include "game/battleview/views/spells/phoenix.h"

#include "engine/time/clock.h"
#include "game/abilities/zones/box.h"

void RimecrestPhoenix_View::Describe(engine::TypeBuilder<RimecrestPhoenix_View>& type) {
    type.Class<SpellPhaseView>("RimecrestPhoenix_View");
    ENGINE_FIELDS(m_groundEffectScaleTransform, m_groundEffectOrigin, m_groundEffectRenderer,
                  m_groundEffectRendererScaleModifier, m_phoenixAnimator, m_phoenixMoveTransform, m_frostParticles,
                  m_phoenixMoveSpeed, m_phoenixFlyInTime, m_flyOverTime, m_phoenixFlyOffTime, m_toggleObjForValidPos);
}

void RimecrestPhoenix_View::Rewind() {
    // Saved at the first Rewind only, as a later one would find the bird where its last flight
    // ended.
    if (!m_phoenixMoveTransformOriginalLocalPos)
        m_phoenixMoveTransformOriginalLocalPos = m_phoenixMoveTransform->LocalPosition();
    m_phoenixMoveTransform->SetLocalPosition(*m_phoenixMoveTransformOriginalLocalPos);
    m_phoenixMoveTransform->sceneObject().SetActive(false);
    // Moves the bird back by what it covers while flying in: 2 seconds at speed 10 are 20 units,
    // so it is at its authored place when FlyIn ends. The position must have been restored first,
    // since Fly adds to it.
    Fly(-m_phoenixFlyInTime * m_phoenixMoveSpeed);
    if (m_toggleObjForValidPos) m_toggleObjForValidPos->ForceObjectVisibility(false);
    SetShaderValue(m_groundEffectRenderer.Get(), "_RevealAmountFromTop", 0);
    SetShaderValue(m_groundEffectRenderer.Get(), "_RevealAmountFromBottom", 1);
}

void RimecrestPhoenix_View::Begin() {
    const float width = Zone<TargetZone_Box>().Width().FloatValue(),
                height = Zone<TargetZone_Box>().Height().FloatValue();
    // Half the zone back from the middle: a height of 8 puts the origin at -4.
    m_groundEffectOrigin->SetLocalPosition({0, 0, -height / 2});
    m_groundEffectScaleTransform->SetLocalScale(
        {width * m_groundEffectRendererScaleModifier.x, 1, height * m_groundEffectRendererScaleModifier.y});
    m_phoenixMoveMode = RimecrestPhoenixMoveMode::Spawn;
    // An intro of 3 seconds with 2 for flying in waits 1, so that both end together. If flying in
    // takes longer than the intro, the wait is negative and the first ShowSpell launches the bird.
    m_phoenixMoveModeTimer = Spell().IntroDuration().FloatValue() - m_phoenixFlyInTime;
}

void RimecrestPhoenix_View::ShowSpell() {
    // The frost follows the area: it grows from the near end, and thaws from there.
    const Phase phase = Spell().GetSpellState();
    SetShaderValue(m_groundEffectRenderer.Get(), "_RevealAmountFromTop", phase < Phase::Active ? Transition() : 1);
    SetShaderValue(m_groundEffectRenderer.Get(), "_RevealAmountFromBottom", phase < Phase::Active ? 1 : Transition());

    if (m_phoenixMoveMode == RimecrestPhoenixMoveMode::Stop) return;
    const float seconds = engine::Clock::DeltaTime();
    m_phoenixMoveModeTimer -= seconds;
    // The bird holds still in Spawn, or it would use up the run-up that Rewind gave it.
    if (m_phoenixMoveMode != RimecrestPhoenixMoveMode::Spawn) Fly(m_phoenixMoveSpeed * seconds);
    // At most one mode ends per call, and each new mode starts with its full time, whatever the
    // last one overran.
    if (m_phoenixMoveModeTimer <= 0) BeginNextMode();
}

void RimecrestPhoenix_View::Fly(float distance) const {
    engine::Transform& bird = *m_phoenixMoveTransform;
    // Along the bird's own forward axis, expressed in its parent's space; a negative distance goes
    // backwards.
    bird.SetLocalPosition(bird.LocalPosition() + bird.LocalRotation() * engine::Vec3{0, 0, distance});
}

void RimecrestPhoenix_View::BeginNextMode() {
    using enum RimecrestPhoenixMoveMode;
    switch (m_phoenixMoveMode) {
        case Spawn:
            m_phoenixMoveMode = FlyIn;
            m_phoenixMoveModeTimer = m_phoenixFlyInTime;
            m_phoenixMoveTransform->sceneObject().SetActive(true);
            Breathe(true);
            return m_phoenixAnimator->SetTrigger("FlyIn");
        case FlyIn:
            m_phoenixMoveMode = FlyOver;
            m_phoenixMoveModeTimer = m_flyOverTime;
            // Held back until the bird is over the zone; Rewind has forced the object out of sight
            // until then.
            if (m_toggleObjForValidPos) m_toggleObjForValidPos->Init();
            return m_phoenixAnimator->SetTrigger("FlyOver");
        case FlyOver:
            m_phoenixMoveMode = FlyOff;
            m_phoenixMoveModeTimer = m_phoenixFlyOffTime;
            Breathe(false);
            return m_phoenixAnimator->SetTrigger("FlyOff");
        case FlyOff:
        // ShowSpell returns early in Stop, so the bird is put away once, at the end of FlyOff.
        case Stop:
            m_phoenixMoveMode = Stop;
            m_phoenixMoveTransform->sceneObject().SetActive(false);
    }
}

void RimecrestPhoenix_View::Breathe(bool on) const {
    for (const auto& particles : m_frostParticles) {
        if (particles) particles->emissionEnabled = on;
    }
}
