/*
 * Makes a walking unit faster by swapping m_movementSpeed, which the inherited movement reads
 * through GetMovementSpeed. Each step first moves the unit and then advances or resets the
 * wind-up, so a new speed counts from the next step. StartCharge and ResetCharge are the pair that
 * swap the speed, and both report to ShowCharge for animation, effects and sound.
 */
#include "game/units/movement/charge.h"

#include "game/sim/host/battle_presentation.h"
#include "game/units/animation/unit_effects_manager.h"
#include "game/units/kinds/unit_base.h"

void MoveComponentCharge::Describe(engine::TypeBuilder<MoveComponentCharge>& type) {
    type.Class<MoveComponentGround>("MoveComponentCharge");
    ENGINE_FIELDS(m_audioId_chargeMovementId);
    type.Member("BT_IsCharging", &MoveComponentCharge::BT_IsCharging);
}

void MoveComponentCharge::Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
                               LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) {
    MoveComponentGround::Init(entity, parentEntityRef, target, entityMgr, player, speedModifier);
    if (m_unitDef && m_unitDef->MovementDef()) {
        const Fixed none = Fixed::CreateFromInt(-1);
        m_chargeMovementSpeed = m_unitDef->MovementDef()->GetFixed("chargeSpeed", none);
        m_chargeWindupTime = m_unitDef->MovementDef()->GetFixed("chargeWindUp", Fixed::CreateFromInt(2));
        // The fallback of -1 marks data without a charge speed, as -1 > -1 is false.
        m_canCharge = m_chargeMovementSpeed > none;
    }
    // Must come before ResetCharge, which copies this value back into m_movementSpeed.
    m_nonChargeMovementSpeed = m_movementSpeed;
    ResetCharge();
}

void MoveComponentCharge::LockstepSimulate(Fixed timeStep) {
    MoveComponentGround::LockstepSimulate(timeStep);
    // Neither the timer nor the charge changes while in range.
    if (IsInRange()) return;  // it strikes with its charge
    if (AllowedToMove()) {
        CheckCharge(timeStep);
    } else {
        ResetCharge();
    }
}

void MoveComponentCharge::CheckCharge(Fixed timeStep) {
    if (!m_canCharge) return;
    // Tested before the timer grows: with a wind-up of 2 and steps of 0.5 the charge starts in the
    // fifth step.
    if (m_chargeTimer >= m_chargeWindupTime && !m_isCharging) StartCharge();
    m_chargeTimer = m_chargeTimer + timeStep;
}

void MoveComponentCharge::StartCharge() {
    m_isCharging = true;
    // Saved again, in case the walking speed has changed since Init.
    m_nonChargeMovementSpeed = m_movementSpeed;
    m_movementSpeed = m_chargeMovementSpeed;
    ShowCharge(true);
}

void MoveComponentCharge::ResetCharge() {
    if (!m_canCharge) return;
    m_chargeTimer = Fixed::Zero;
    m_movementSpeed = m_nonChargeMovementSpeed;
    if (m_isCharging) ShowCharge(false);
    m_isCharging = false;
}

void MoveComponentCharge::ShowCharge(bool charging) {
    if (!m_unit) return;
    if (engine::Animator* animator = m_unit->GetAnimator()) {
        if (charging) animator->SetBool("ChargeAttack", false);
        animator->SetBool("Charging", charging);
    }
    Present([&](BattleSound& sound) { sound.SetChargeFootsteps(*m_unit, charging); });
    // The old group is stopped before its pointer is replaced, as nothing else here could stop it
    // afterwards.
    if (m_activeChargeEffectGroup) m_activeChargeEffectGroup->Stop(false);
    m_activeChargeEffectGroup = nullptr;
    if (!charging) return;
    if (UnitEffectsManager* effects = m_unit->UnitFX())
        m_activeChargeEffectGroup = effects->PlayEffectGroup("Charge", m_unit->Position.Interpolated());
    Present([&](BattleSound& sound) { sound.PlaySound(m_audioId_chargeMovementId, m_unit->Position.Interpolated()); });
}
