/*
 * Runs a ray that counts down from a value set by its length, hits its target once and then
 * destroys itself. Init has to come before SetTarget, as it stores the shooter and clears the
 * target. LockstepSimulate decides the strike and the end, while OnUpdate only redraws the ray;
 * nothing that the simulation decides reads the drawn positions.
 */
#include "game/units/projectiles/beam_projectile_unit.h"

#include "engine/time/clock.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/spawning/gameplay_space.h"

void BeamProjectileUnit::Describe(engine::TypeBuilder<BeamProjectileUnit>& type) {
    type.Class<LockstepEntity>("BeamProjectileUnit");
    ENGINE_FIELDS(m_beamTransform, m_beamBaseLength, m_beamSpinRate, m_rate, m_impactDelay, m_knockbackStrength,
                  m_impactTemplate, m_sound, m_fadeOutLength);
}

void BeamProjectileUnit::Init(LockstepEntity* parent, FixedVec3 /*position*/) {
    m_sourceEntity = parent;
    m_targetEntity.Clear();
    SetTargetAnyFaction(parent && parent->TargetAnyFaction());
    m_damageApplied = false;
    // The entity needs such a component: each step and the strike use it without a check.
    m_attackComponent = GetComponent<AttackComponentBase>();
    LockstepEntity::Init(parent, FixedVec3());

    Present([&](BattleSound& sound) {
        m_beamRenderer = m_beamTransform ? m_beamTransform->GetComponent<engine::Renderer>() : nullptr;
        if (!m_sound.empty()) sound.PlaySoundOn(m_sound, *this);
    });
}

void BeamProjectileUnit::SetTarget(engine::Transform* srcTransform, LockstepEntity& target) {
    m_sourceTransform = srcTransform;
    m_targetEntity = target;
    const LockstepEntity* shooter = m_sourceEntity.Get();
    // Fixed from here on: the damage is dealt from where the shooter stood, even if it moves or is
    // gone by then.
    m_damageOriginPos = shooter ? shooter->Position.Current() : Position.Current();

    const FixedVec3 aim = LockstepAttackable::Of(target)->GetTargetPosition(m_damageOriginPos);
    m_startDuration = (aim - m_damageOriginPos).MagnitudeXZ() / Rate();
    m_duration.Init(m_startDuration);

    Present([&] {
        // Kept relative to the target's object, so that the ray's end follows the target as it
        // moves and turns.
        m_localTargetPos = target.transform().InverseTransformPoint(GameplaySpaceToWorldSpace(aim.ToVector3()));
        // Zero seconds: the ray is in place at once, without spinning on.
        UpdateBeam(0);
    });
}

void BeamProjectileUnit::LockstepSimulate(Fixed timeStep) {
    m_duration.BeforeSimulate();
    m_duration.Current = m_duration.Current - Rate() * timeStep;
    // The delay is held against what is left, so a larger one strikes earlier. At a rate of 1, a
    // distance of 6 and a delay of 1, the strike comes after 5 seconds.
    if (!m_damageApplied && m_duration.Current <= m_impactDelay) Strike();
    m_attackComponent->LockstepSimulate(timeStep);

    if (!m_damageApplied || m_duration.Current >= 0) return;
    m_duration.Current = Fixed::Zero;
    Present([&](BattleSound& sound) { sound.FadeOutSoundsOn(*this, m_fadeOutLength); });
    Destroy();
}

void BeamProjectileUnit::Strike() {
    // Set even if the target is gone, since the step does not end the ray before this is true.
    m_damageApplied = true;
    LockstepEntity* target = m_targetEntity.Get();
    if (!target) return;
    m_attackComponent->ApplyRangedDamage(target, m_knockbackStrength, m_damageOriginPos);
    if (!m_impactTemplate) return;
    Present([&](BattleLooks& looks) { looks.ShowEffect(*m_impactTemplate, m_beamTo); });
}

// --- What is seen of it

void BeamProjectileUnit::OnUpdate() {
    UpdateBeam(engine::Clock::DeltaTime());
}

// An end whose entity is gone stays where it was.
void BeamProjectileUnit::GetBeamPositions() {
    if (const LockstepEntity* shooter = m_sourceEntity.Get()) {
        const engine::Transform* source = m_sourceTransform.Get();
        m_beamFrom = WorldSpaceToGameplaySpace((source ? *source : shooter->transform()).Position());
    }
    if (const LockstepEntity* target = m_targetEntity.Get()) {
        m_beamTo = WorldSpaceToGameplaySpace(target->transform().TransformPoint(m_localTargetPos));
    }
}

void BeamProjectileUnit::UpdateBeam(float seconds) {
    GetBeamPositions();
    transform().SetLocalPosition(m_beamFrom);
    transform().SetLocalRotation({});

    if (engine::Transform* beam = m_beamTransform.Get()) {
        const engine::Vec3 way = m_beamTo - m_beamFrom;
        beam->SetLocalPosition({});
        // The model is stretched along z only: a ray of 5 with a base length of 10 gets a scale of
        // 0.5.
        beam->SetLocalScale({1, 1, engine::Length(way) / m_beamBaseLength});
        // The spin about the model's own length is applied first and the aim second; swapped, the
        // spin would swing the ray off its target.
        beam->SetLocalRotation(engine::Quat::LookRotation(way) * engine::Quat::AngleAxis(m_beamSpin, {0, 0, 1}));
    }
    m_beamSpin += seconds * m_beamSpinRate;

    if (engine::Renderer* renderer = m_beamRenderer.Get()) {
        // A ray without length would divide by zero, so it counts as run out and its mask is at 1
        // from the start.
        const float left = m_startDuration > 0 ? m_duration.Interpolated() / m_startDuration.FloatValue() : 0;
        renderer->Values().SetFloat("_MaskProgress", 1 - left);
    }
}
