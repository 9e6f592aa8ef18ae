/*
 * Runs a unit's movement one fixed step at a time. LockstepSimulate picks idling or approaching,
 * hands the step to that mode's virtual hook, and then updates boosts, animator, local avoidance
 * and ground height. Subclasses fill the hooks and move the entity through MoveWithSteering, which
 * writes straight to its position and heading. BT_SetTarget feeds the hooks, and Init has to come
 * before the first step because it sets up the path finder and the speed.
 */
#include "game/units/movement/base.h"

#include "engine/fixed/lock_step_entity_hash.h"
#include "game/units/attacks/attack_component_base.h"
#include "game/units/kinds/unit_base.h"
#include "game/units/movement/local_avoidance.h"
#include "game/units/spawning/unit_group_spawner.h"

void MoveComponentBase::Describe(engine::TypeBuilder<MoveComponentBase>& type) {
    type.Class<ComponentBase>("MoveComponentBase");
    ENGINE_FIELDS(m_turnRate, m_useLocalAvoidance);
    type.Member("BT_CanCharge", &MoveComponentBase::BT_CanCharge);
}

MoveComponentBase::MoveComponentBase() = default;
MoveComponentBase::~MoveComponentBase() = default;

void MoveComponentBase::Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
                             LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) {
    ComponentBase::Init(entity, parentEntityRef, target, entityMgr, player, speedModifier);
    // State of an earlier use is cleared here, except m_allowedToMove, which keeps its value.
    m_target.Clear();
    m_movementType = MovementType::Idle;
    m_isOnGround = true;
    m_dirToTarget = FixedVec2::Zero;
    m_movementSpeed = Fixed::Zero;

    LockstepEntity* parent = parentEntityRef ? parentEntityRef->Entity() : nullptr;
    if (parent) InitPositionAndOrientation(*entity, *parent, target, parent->Orientation.Current());
    // Without a parent the cast yields null, so the path finder is told false.
    m_pathFinder.Init(*entity, dynamic_cast<UnitGroupSpawner*>(parent) != nullptr);
    if (m_unitDef && m_unitDef->MovementDef())
        m_movementSpeed = m_unitDef->MovementDef()->GetFixed("movementSpeed", Fixed::CreateFromInt(3));

    // Dropped first, so that a reused component without a collider ends up with none.
    m_localAvoid = nullptr;
    if (m_useLocalAvoidance && entity->HasCollider()) {
        m_localAvoid = std::make_unique<LocalAvoidance>();
        m_localAvoid->Init(*entity, LocalAvoidanceMaxTurnAngle());
    }
    m_statModifier = {};
}

void MoveComponentBase::LockstepSimulate(Fixed timeStep) {
    // Chosen anew each step, so a unit halts on coming into range and sets off again when its
    // target gets away.
    if (!m_allowedToMove || IsInRange()) {
        m_movementType = MovementType::Idle;
        LockstepSimulate_Idle(timeStep);
    } else {
        m_movementType = MovementType::ApproachTarget;
        LockstepSimulate_ApproachTarget(timeStep);
    }

    m_statModifier.LockstepSimulate(timeStep);
    // Comes after the modifier's step, so a refresh requested there reaches the animator in the
    // same step.
    if (m_needsLocomotionAnimatorRefresh) RefreshLocomotionAnimator();
    if (m_localAvoid) m_localAvoid->LockstepSimulate(timeStep);

    if (m_allowedToMove && m_isOnGround && m_entity->HasCollider()) {
        FixedVec3 place = m_entity->Position.Current();
        // The hooks may have moved the unit to ground of another height, so this has to follow
        // them.
        place.y = m_entity->Collider()->GroundHeight();
        m_entity->Position.SetCurrent(place);
    }
}

void MoveComponentBase::RefreshLocomotionAnimator() {
    m_needsLocomotionAnimatorRefresh = false;
    engine::Animator* animator = m_unit ? m_unit->GetAnimator() : nullptr;
    if (!animator) return;
    const float playback = m_unit->GetAnimationPlaybackSpeedMultiplier(UnitBase::AnimationSpeedModifier::Locomotion);
    // A playback of 1.2 with a boost of 1.5 gives 1.8. Floats serve the animator here and do not
    // flow back into the simulation.
    animator->SetFloat("LocomotionMult", playback * m_statModifier.GetModifier().FloatValue());
}

void MoveComponentBase::MoveWithSteering(FixedVec2 targetDir, Fixed speed, Fixed timeStep) {
    LockstepOrientation& heading = m_entity->Orientation;
    // With a turn rate of 5 and a step of 0.05 a quarter of the remaining angle is turned: of 80
    // degrees first 20, then 15.
    heading.SetCurrent(Fixed::LerpAngle(heading.Current(), targetDir.ToXZAngle(), GetTurnRate() * timeStep));
    // A unit that may not move still turns.
    if (!m_allowedToMove) return;
    ApplyDirectMovement(heading.Forwards2D() * speed * timeStep);
}

bool MoveComponentBase::ShouldAvoidNeighbours() const {
    constexpr Fixed c_localAvoidDistanceThreshold = Fixed::CreateFromInt(3);
    // Compares squares to save a root: 9 or more means at least 3 away. True also implies that
    // m_localAvoid exists, which callers rely on.
    return m_localAvoid && m_pathFinder.SquaredDirectXZDistanceToTarget() >=
                               c_localAvoidDistanceThreshold * c_localAvoidDistanceThreshold;
}

// --- Where to

void MoveComponentBase::BT_SetTarget(LockstepEntity* target) {
    m_target = target;
    m_pathFinder.SetDestination(target);
}

void MoveComponentBase::BT_SetTarget(FixedVec3 position) {
    // An old entity must not remain, or MoveTarget() would name something other than the
    // destination.
    m_target.Clear();
    m_pathFinder.SetDestination(position);
}

// --- Whether

void MoveComponentBase::SetAllowedToMove(bool allowed) {
    // The request is dropped, not stored, so it has to be made again once the override ends.
    if (m_unit && m_unit->MovementOverridden()) return;
    m_allowedToMove = allowed;
}

bool MoveComponentBase::IsInRange() const {
    return m_unit && m_unit->HasAttackComponent() && m_unit->AttackComponent()->IsTargetCloseEnoughToAttack();
}

bool MoveComponentBase::IsMoving() const {
    return m_allowedToMove && !IsInRange() && m_unit && !m_unit->IsCapturable();
}

// --- How fast

Fixed MoveComponentBase::GetMovementSpeed() const {
    if (m_unit && m_unit->IsCapturable()) return Fixed::Zero;
    // A speed of 3, a state factor of 0.5 and a boost of 2 give 3.
    return m_movementSpeed * m_stateSpeedModifier * m_statModifier.GetModifier();
}

Fixed MoveComponentBase::GetTurnRate() const {
    return m_turnRate * m_stateSpeedModifier * m_statModifier.GetModifier();
}

Fixed MoveComponentBase::GetTurningRadius() const {
    // Speed and turn rate are scaled by the same factors, which cancel out: 3 / 6 is 0.5, and so
    // is 6 / 12. A turn rate of zero gives zero instead of a division by zero.
    return m_turnRate > Fixed::Zero ? m_movementSpeed / m_turnRate : Fixed::Zero;
}

UnitStatModifier::Handle MoveComponentBase::ApplyStatBoost(Fixed boostMultiplier, Fixed time) {
    RefreshAnimator();
    return m_statModifier.AddModifier(boostMultiplier, time, [this] { RefreshAnimator(); });
}

void MoveComponentBase::RemoveStatBoost(const UnitStatModifier::Handle& boost) {
    m_statModifier.RemoveModifier(boost);
    RefreshAnimator();
}

void MoveComponentBase::ApplyDirectMovement(FixedVec3 offset) {
    m_entity->Position.SetCurrent(m_entity->Position.Current() + offset);
}

void MoveComponentBase::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    std::int32_t value = static_cast<std::int32_t>(m_movementType);
    // Approaching (1) entity 42 adds 43; without a target the mode stands alone.
    if (const LockstepEntity* target = MoveTarget()) value ^= target->EntityId();
    hash.Add(value, EntitySyncHashID::ComponentMove);
}
