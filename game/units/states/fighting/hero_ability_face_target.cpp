/*
 * Blends the hero's orientation from a start angle to the angle of its aim while a timer falls to
 * zero. OnStarted fixes both angles and, for wide turns, takes the speed and length from a turn
 * animation; OnUpdated then applies one step of the blend. Both ask FacesTarget, so a hero whose
 * ability needs no turn leaves at its first update. A freeze ends the state early and refunds the
 * cost.
 */
#include "game/units/states/fighting/hero_ability_face_target.h"

#include "engine/fixed/lock_step_entity_hash.h"
#include "game/sim/entities/resource_bar.h"
#include "game/sim/host/match_player.h"
#include "game/units/attacks/hero_ability_component_base.h"
#include "game/units/kinds/hero_unit.h"

using engine::BehaviourStatus;

void BT_Corvane_HeroAbilityFaceTarget::Describe(engine::TypeBuilder<BT_Corvane_HeroAbilityFaceTarget>& type) {
    type.Class<BT_UnitState>("BT_Corvane_HeroAbilityFaceTarget");
}

void BT_Corvane_HeroAbilityFaceTarget::Init() {
    BT_UnitState::Init();
    m_heroUnit = m_unit->AsHero();
    // Until a turn animation supplies its own rate, a timer of 1 runs out in half a second.
    m_turnRate = Fixed::CreateFromInt(2);
    m_timer = m_startingOrientation = m_targetOrientation = Fixed::Zero;
}

bool BT_Corvane_HeroAbilityFaceTarget::FacesTarget() const {
    const HeroAbilityComponentBase* ability = m_heroUnit->GetHeroAbilityComp();
    return ability && ability->FaceTarget();
}

void BT_Corvane_HeroAbilityFaceTarget::OnStarted() {
    m_timer = Fixed::One;
    m_usingTurnOnTheSpotAnim = false;
    if (!FacesTarget()) return;
    m_startingOrientation = m_heroUnit->Orientation.Current();
    m_targetOrientation = (m_heroUnit->GetAbilityParams().m_targetPos - m_heroUnit->Position.Current()).ToXZAngle();
    if (!m_heroUnit->CanTurnOnTheSpot()) return;
    // Angles are in turns, so a difference of 0.25 becomes 90 degrees. The sign is kept for the
    // animation, and only the threshold check drops it.
    const Fixed degrees = Fixed::CompareAngles(m_startingOrientation, m_targetOrientation) * 360;
    if (Fixed::Abs(degrees) <= m_heroUnit->GetTurnOnSpotAngle()) return;
    const UnitBase::TurnOnTheSpot turn = m_heroUnit->TriggerTurnOnTheSpot(degrees);
    m_turnRate = turn.turnRate;
    m_timer = turn.animLength;
    m_usingTurnOnTheSpotAnim = true;
}

BehaviourStatus BT_Corvane_HeroAbilityFaceTarget::OnUpdated() {
    if (m_heroUnit->BT_IsFrozen()) {
        RefundCost();
        return BehaviourStatus::Success;
    }
    if (!FacesTarget()) return BehaviourStatus::Success;
    m_timer = Fixed::Max(Fixed::Zero, m_timer - TimeStep() * m_turnRate);
    // The target comes first because the timer falls: 1 gives the starting angle, 0 the target.
    m_heroUnit->Orientation.SetCurrent(
        Fixed::LerpAngle(m_targetOrientation, m_startingOrientation, Fixed::SmoothStep(m_timer)));
    if (m_timer > Fixed::Zero) return BehaviourStatus::Running;
    if (m_usingTurnOnTheSpotAnim) m_heroUnit->TriggerEndTurnOnTheSpot();
    return BehaviourStatus::Success;
}

void BT_Corvane_HeroAbilityFaceTarget::RefundCost() const {
    const LockstepAction* action = m_heroUnit->GetHeroAbilityAction();
    const LockstepEntity* deck = m_heroUnit->Player() ? m_heroUnit->Player()->DeckEntity() : nullptr;
    // Without an action, a deck or a resource bar there is nothing to pay back to, and the call
    // does nothing.
    if (action && deck && deck->HasResourceBar()) deck->ResourceBar()->LocallyRefundResources(action->Cost());
}

void BT_Corvane_HeroAbilityFaceTarget::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    const std::int32_t orientation = m_unit ? m_unit->Orientation.Current().RawValue : 0;
    hash.Add(UnitId() ^ m_timer.RawValue ^ orientation, EntitySyncHashID::BehaviorTreeHeroAbilityFaceTargetState);
}
