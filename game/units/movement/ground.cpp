/*
 * Steers a walking unit along its path and turns it towards its target while it stands. Both modes
 * work out m_dirToTarget and pass it to MoveWithSteeringAndTurns, which steers normally or, for
 * units able to, turns on the spot. Such a turn spans several steps: StartTurnOnTheSpotIfNecessary
 * sets its timer and rate, ProcessTurnOnTheSpot uses them up, and the unit does not advance
 * meanwhile.
 */
#include "game/units/movement/ground.h"

#include "engine/fixed/lock_step_entity_hash.h"
#include "game/sim/grid/env_grid.h"
#include "game/sim/host/match_host.h"
#include "game/units/kinds/unit_base.h"
#include "game/units/movement/local_avoidance.h"

void MoveComponentGround::Describe(engine::TypeBuilder<MoveComponentGround>& type) {
    type.Class<MoveComponentBase>("MoveComponentGround");
}

void MoveComponentGround::Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
                               LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) {
    MoveComponentBase::Init(entity, parentEntityRef, target, entityMgr, player, speedModifier);
    // A turn cut short in an earlier use would otherwise carry on with its old timer.
    m_isTurningOnTheSpot = false;
}

void MoveComponentGround::InitPositionAndOrientation(LockstepEntity& entity, LockstepEntity& /*parentEntity*/,
                                                     FixedVec3 target, Fixed currentOrientation) {
    entity.Position.Init(target);
    entity.Orientation.Init(currentOrientation);
}

// The result is a share of a full circle: a smallest animated turn of 60 degrees gives 0.95 * 60 /
// 360, about 0.158 or 57 degrees.
Fixed MoveComponentGround::LocalAvoidanceMaxTurnAngle() const {
    // Read from the data: the unit looks at its animations only after its components were initialised.
    const UnitAnimationMetaData* animations = m_unit ? m_unit->GetAnimationMetaData() : nullptr;
    if (!animations || !animations->TurnOnSpotAnimationData || !animations->TurnOnSpotAnimationData->HasSmallTurn())
        return MoveComponentBase::LocalAvoidanceMaxTurnAngle();
    // Just short of a turn on the spot: avoiding a neighbour must not start one.
    return Fixed::CreateFromHundredths(95) * animations->TurnOnSpotAnimationData->m_minAngleToAnimate / 360;
}

void MoveComponentGround::LockstepSimulate_Idle(Fixed timeStep) {
    const LockstepEntity* target = MoveTarget();
    // A unit sent to a position has no target entity and keeps its heading while idle.
    if (!target) return;
    m_dirToTarget = (target->Position.Current() - m_entity->Position.Current()).xz();
    MoveWithSteeringAndTurns(m_dirToTarget, Fixed::Zero, timeStep);
}

void MoveComponentGround::LockstepSimulate_ApproachTarget(Fixed timeStep) {
    const FixedVec3 place = m_entity->Position.Current();
    m_dirToTarget = m_pathFinder.Sample(place);
    const EnvGrid* grid = MatchHost::Get().GetEnvGrid();
    // The first test also ensures that m_localAvoid is there. Outside the grid's valid area the
    // path's direction is used unchanged.
    if (ShouldAvoidNeighbours() && (!grid || grid->IsCoordInsideGridValidArea(place)))
        m_dirToTarget = m_localAvoid->ApplyLocalAvoidance(m_dirToTarget, UnitSubTypes::Ground);
    MoveWithSteeringAndTurns(m_dirToTarget, GetMovementSpeed(), timeStep);
}

void MoveComponentGround::MoveWithSteeringAndTurns(FixedVec2 targetDir, Fixed speed, Fixed timeStep) {
    if (m_unit && m_unit->CanTurnOnTheSpot()) {
        StartTurnOnTheSpotIfNecessary(targetDir);
        // Asked after the start, so a new turn makes its first share in this very step.
        if (m_isTurningOnTheSpot) {
            ProcessTurnOnTheSpot(targetDir, timeStep);
            return;
        }
    }
    MoveWithSteering(targetDir, speed, timeStep);
}

void MoveComponentGround::StartTurnOnTheSpotIfNecessary(FixedVec2 targetDir) {
    // A boosted unit steers in a curve instead of stopping to turn, but a turn already begun is
    // finished.
    const bool isSpedUp = m_statModifier.GetModifier() > Fixed::One;
    if (m_isTurningOnTheSpot || isSpedUp) return;
    // CompareAngles gives a signed share of a circle, so 0.25 becomes 90 degrees. The sign is
    // passed on to the unit, while the threshold looks at the size alone.
    const Fixed degrees = Fixed::CompareAngles(m_entity->Orientation.Current(), targetDir.ToXZAngle()) * 360;
    if (Fixed::Abs(degrees) <= m_unit->GetTurnOnSpotAngle()) return;

    const UnitBase::TurnOnTheSpot turn = m_unit->TriggerTurnOnTheSpot(degrees);
    m_turnTimer = turn.animLength;
    m_turnTimerRate = turn.turnRate;
    // An animation without length starts no turn, and the unit steers normally in the same step.
    m_isTurningOnTheSpot = m_turnTimer > Fixed::Zero;
}

void MoveComponentGround::ProcessTurnOnTheSpot(FixedVec2 targetDir, Fixed timeStep) {
    // Each step makes its share of what is left, the last one all of it. A turn without a rate is over at once.
    const Fixed secondsLeft = m_turnTimerRate > Fixed::Zero ? m_turnTimer / m_turnTimerRate : Fixed::Zero;
    // An animation of 1 second at rate 2 leaves 0.5 seconds. With steps of 0.1 the shares are 0.2,
    // then 0.25, so a turn of 90 degrees makes 18 in each step.
    const Fixed share = secondsLeft > timeStep ? timeStep / secondsLeft : Fixed::One;
    LockstepOrientation& heading = m_entity->Orientation;
    heading.SetCurrent(heading.Current() + Fixed::CompareAngles(heading.Current(), targetDir.ToXZAngle()) * share);

    m_turnTimer = m_turnTimer - timeStep * m_turnTimerRate;
    // Without a rate the timer would not run down, so secondsLeft is checked as well.
    if (secondsLeft > Fixed::Zero && m_turnTimer > Fixed::Zero) return;
    m_isTurningOnTheSpot = false;
    m_unit->TriggerEndTurnOnTheSpot();
}

void MoveComponentGround::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    MoveComponentBase::CalcHashForSyncCheck(hash);
    hash.Add(static_cast<std::int32_t>(m_movementType), EntitySyncHashID::ComponentMoveGroundMode);
    // Tells apart units that agree on mode and target but head different ways.
    hash.Add(m_dirToTarget.CalcHashForSyncCheck(), EntitySyncHashID::ComponentMoveGroundDirToTarget);
}
