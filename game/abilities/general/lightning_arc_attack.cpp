/*
 * Runs one arc of the hammer's lightning, from its growth through its hit to its fading out.
 * LockstepSimulate handles one state in each step, and the states only move forward; the search
 * for further units is left out when the target is gone or the jump limit is reached. The search
 * goes through the hammer with a jump count one higher. Update draws the arc for each frame from
 * the simulated progress and changes only values that are for show.
 */
#include "engine/shown/models/frame_draws.h"
#include "engine/time/clock.h"
#include "game/abilities/general/lightning_hammer.h"
#include "game/abilities/zones/ability_hits.h"
#include "game/core/utilities/presentation_random.h"
#include "game/units/animation/unit_effects_manager.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/spawning/gameplay_space.h"

using LightningArcAttack = LordArgentorLightningHammer::LightningArcAttack;

LightningArcAttack::LightningArcAttack(LordArgentorLightningHammer& hammer, FixedVec3 origin, LockstepEntity& target,
                                       int jumpCount)
    : m_hammer(hammer),
      m_targetEntity(target),
      m_originArcAttack(origin),
      m_arcJumpCount(jumpCount),
      m_shownTarget(target.Position.Interpolated()) {
    // Each arc needs a material of its own, because it writes its own progress and fade into it.
    if (hammer.m_lightningArcMaterial) m_material = hammer.m_lightningArcMaterial->Copy();
    m_randomVariantModifier = QM::PresentationRandom().Range(0.9f, 1.1f);
}

void LightningArcAttack::LockstepSimulate(Fixed timeStep) {
    m_arcProgress.BeforeSimulate();
    switch (m_arcState) {
        case State::VisuallyExpandArc:
            return LockstepSimulate_ExpandArc(timeStep);
        case State::DealDamage:
            return LockstepSimulate_DealDamage();
        case State::FindUnitsInRange:
            return LockstepSimulate_FindUnitsInRange();
        case State::Cooldown:
            return LockstepSimulate_Cooldown(timeStep);
        case State::Done:
            return;
    }
}

void LightningArcAttack::LockstepSimulate_ExpandArc(Fixed timeStep) {
    // The cap makes the progress land on exactly 1, which the comparison below relies on. At a
    // speed of 3 and steps of 0.125 it goes 0.375, 0.75, 1, and the damage follows in the next
    // step.
    m_arcProgress.Current = Fixed::Min(m_arcProgress.Current + m_hammer.m_arcExpandSpeed * timeStep, Fixed::One);
    if (m_arcProgress.Current == Fixed::One) m_arcState = State::DealDamage;
}

void LightningArcAttack::LockstepSimulate_DealDamage() {
    // This is settled before the hit, so that the hit cannot change the answer. It asks only that
    // the target still exists: a dead one takes no damage but can still pass the arc on. With a
    // limit of 3, arcs with counts 0 to 2 search on and the one with count 3 does not.
    const bool canJump = m_targetEntity && m_arcJumpCount < m_hammer.m_maxJumpCount;
    if (m_targetEntity && m_targetEntity->IsAlive()) {
        LockstepEntity* const target = m_targetEntity.Get();
        ShowImpact(*target);
        // With a reduction of 0.25 for each jump, count 0 deals full damage, count 2 half, and
        // count 4 or more none; the clamp keeps it from going below zero.
        const Fixed weakened = Fixed::Clamp01(Fixed::One - m_hammer.m_damageReductionPerJump * m_arcJumpCount);
        HitFor(m_hammer.m_general, m_hammer, {&target, 1}, m_hammer.m_arcLightningDamage * weakened,
               {.damageOriginPos = m_originArcAttack});
    }
    m_arcState = canJump ? State::FindUnitsInRange : State::Cooldown;
}

void LightningArcAttack::LockstepSimulate_FindUnitsInRange() {
    // The target is tested again because the search runs a step after the damage, and it may be
    // gone by then. In that case the arc looks for nobody.
    if (m_targetEntity) {
        m_hammer.FindUnitsInRange(m_targetEntity->Position.Current(), m_hammer.m_chainArcFindUnitRadius,
                                  m_arcJumpCount + 1, false);
    }
    m_arcState = State::Cooldown;
}

void LightningArcAttack::LockstepSimulate_Cooldown(Fixed timeStep) {
    m_cooldownTimer += timeStep;
    if (m_cooldownTimer >= m_hammer.m_arcCooldownTime) m_arcState = State::Done;
}

// --- Shown

void LightningArcAttack::ShowImpact(LockstepEntity& target) const {
    auto* const effects = m_hammer.GetComponent<UnitEffectsManager>();
    if (!effects) return;
    // Half the collision height puts the effect at the middle of the body: 2 above the position
    // for a height of 4.
    const float halfHeight = LockstepAttackable::Of(target)->CollisionHeight.FloatValue() / 2;
    effects->PlayEffectGroup("LightningHammerArcImpact",
                             target.Position.Interpolated() + engine::Vec3{0, halfHeight, 0});
}

void LightningArcAttack::Update() {
    // An arc without a material is not drawn, but its simulation and damage go on.
    if (IsDone() || !m_material) return;
    // When the target is gone, its last shown position stays, so the arc still has an end to reach
    // for.
    if (m_targetEntity) m_shownTarget = m_targetEntity->Position.Interpolated();
    if (!m_targetEntity || !m_targetEntity->IsAlive()) {
        // From full strength the arc takes one second to vanish after its target dies or
        // disappears, whatever its state.
        m_targetEntityAliveOrDeadFadeMultiplier =
            std::max(0.0f, m_targetEntityAliveOrDeadFadeMultiplier - engine::Clock::DeltaTime());
    }
    SetMaterialValues();

    // The mesh trails back from the bolt's front to its start.
    const engine::Vec3 start = m_originArcAttack.ToVector3();
    const engine::Vec3 way = m_shownTarget - start;
    const float progress = m_arcProgress.Interpolated();
    const engine::Vec3 front = start + way * progress + engine::Vec3{0, 1, 0};
    // The negative length makes the mesh reach backwards. Over a way of 20 at half progress, the
    // front is 10 from the start and the mesh runs 10 back to it.
    const engine::Vec3 size{m_hammer.m_arcWidth, m_hammer.m_arcWidth, -engine::Length(way) * progress};
    engine::DrawThisFrame(m_hammer.m_lightningArcMesh, *m_material,
                          GameplayToWorldMatrix() * engine::Matrix4::TRS(front, engine::Quat::LookRotation(way), size));
}

void LightningArcAttack::SetMaterialValues() {
    using Hammer = LordArgentorLightningHammer;
    // Pointers to members pair each shader property with a curve of the hammer, so another
    // property needs only another row here.
    struct Property {
        const char* name;
        engine::Curve Hammer::*curve;
    };
    static constexpr Property c_properties[] = {
        {"_EffectSpeed", &Hammer::m_effectSpeedArcPropertyCurve},
        {"_DistortionStrengthX", &Hammer::m_distortionStrengthXArcPropertyCurve},
        {"_DistortionStrengthY", &Hammer::m_distortionStrengthYArcPropertyCurve},
        {"_ArcAmplitude", &Hammer::m_amplitudeArcPropertyCurve},
        {"_FrequencyMod", &Hammer::m_frequencyModifierArcPropertiesCurve},
        {"_ArcThicknessMod", &Hammer::m_thicknessModifierArcPropertiesCurve},
    };
    const bool fadesOut = m_arcState == State::Cooldown;
    const float cooldown = m_hammer.m_arcCooldownTime.FloatValue();
    // Time runs from 0 to 1 while the arc grows and back to 0 during the cooldown, so the property
    // curves are then read in reverse. After 0.5 of 2 seconds of cooldown it is 0.75. Without a
    // cooldown it is 0, which avoids a division by zero.
    const float time = !fadesOut      ? m_arcProgress.Interpolated()
                       : cooldown > 0 ? 1 - m_cooldownTimer.FloatValue() / cooldown
                                      : 0;
    const float variant = fadesOut ? 1 : m_randomVariantModifier;
    for (const Property& property : c_properties) {
        m_material->SetFloat(property.name, (m_hammer.*property.curve).Evaluate(time) * variant);
    }
    const engine::Curve& fade = fadesOut ? m_hammer.m_fadeOutArcPropertiesCurve : m_hammer.m_fadeInArcPropertiesCurve;
    // The loss of the target dims the arc on top of the fade curve, so both can act at once.
    m_material->SetFloat("_Fade", fade.Evaluate(time) * variant * m_targetEntityAliveOrDeadFadeMultiplier);
}
