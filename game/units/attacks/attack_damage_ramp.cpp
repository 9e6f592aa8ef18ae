/*
 * Raises the damage of another attack component step by step while that component is attacking.
 * Init works out the growth per step and places a neutral boost of 1 on the attack;
 * LockstepSimulate then changes that boost through the handle it kept. An empty handle means that
 * there is no ramp.
 */
#include "game/units/attacks/attack_damage_ramp.h"

#include "engine/fixed/lock_step_entity_hash.h"

void AttackDamageRamp::Describe(engine::TypeBuilder<AttackDamageRamp>& type) {
    type.Class<ComponentBase>("AttackDamageRamp");
    ENGINE_FIELDS(m_attackComponent);
}

void AttackDamageRamp::Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
                            LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) {
    ComponentBase::Init(entity, parentEntityRef, target, entityMgr, player, speedModifier);
    m_adjustedDamageMultiplier = entity->GetStatValueAsFixed(UnitStatType::DamageRampEndMultiplier, Fixed());
    m_warmUpDuration = entity->GetStatValueAsFixed(UnitStatType::DamageRampChangeDuration, Fixed());
    m_refreshRate = entity->GetStatValueAsFixed(UnitStatType::DamageRampRefreshRate, Fixed());
    m_refreshTimer = Fixed();
    m_currentModifierValue = Fixed::One;
    m_damageModifierData.reset();

    // Without its times there is no ramp.
    if (!m_attackComponent || m_refreshRate <= 0 || m_warmUpDuration <= 0) return;
    const Fixed steps = m_warmUpDuration / m_refreshRate;
    // In fixed point the quotient can round to zero when the refresh time is far longer than the
    // warm-up, and it is the divisor below.
    if (steps <= 0) return;
    // An end multiplier of 3 over 10 seconds with a step every 2 seconds gives 5 steps of 0.4:
    // 1.4, 1.8 and so on up to 3.
    m_changePerRefresh = (m_adjustedDamageMultiplier - Fixed::One) / steps;
    const Fixed longerThanAnyMatch = Fixed::CreateFromInt(600);
    m_damageModifierData = m_attackComponent->ApplyStatBoost(Fixed::One, longerThanAnyMatch);
}

void AttackDamageRamp::LockstepSimulate(Fixed timeStep) {
    ComponentBase::LockstepSimulate(timeStep);
    if (!m_damageModifierData) return;
    if (!m_attackComponent->IsAttacking()) {
        m_refreshTimer = Fixed();
        m_currentModifierValue = Fixed::One;  // the damage itself keeps its height until the next step of the ramp
        return;
    }
    m_refreshTimer += timeStep;
    if (m_refreshTimer < m_refreshRate) return;
    // Keeps the time beyond the step, so that steps do not drift: at a rate of 0.5, a timer of
    // 0.55 goes on from 0.05. However long the time step, the ramp rises once per call.
    m_refreshTimer = m_refreshTimer % m_refreshRate;
    m_currentModifierValue =
        Fixed::Clamp(m_currentModifierValue + m_changePerRefresh, Fixed::One, m_adjustedDamageMultiplier);
    m_damageModifierData->Modifier = m_currentModifierValue;
}

void AttackDamageRamp::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    hash.Add(m_warmUpDuration.RawValue ^ m_refreshTimer.RawValue ^ m_currentModifierValue.RawValue,
             EntitySyncHashID::ComponentAttackDamageRamp);
}
