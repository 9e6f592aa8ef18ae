/*
 * Lets a unit walk in along x and measures how far it has come. OnStarted sets the walking target,
 * allows movement and turns off edge collisions and targeting; OnUpdated turns both on again once
 * the required distance is passed. The spawn is reported as finished at the start of the walk, not
 * at its end.
 */
#include "game/units/states/spawn_via_riftdoor.h"

#include "engine/fixed/lock_step_entity_hash.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/kinds/unit_base.h"
#include "game/units/movement/base.h"
#include "game/units/movement/lockstep_collider.h"
#include "game/units/targeting/unit_targeting_component.h"

using engine::BehaviourStatus;

void BT_Corvane_SpawnViaRiftdoor::Describe(engine::TypeBuilder<BT_Corvane_SpawnViaRiftdoor>& type) {
    type.Class<BT_UnitState>("BT_Corvane_SpawnViaRiftdoor");
}

void BT_Corvane_SpawnViaRiftdoor::Init() {
    BT_UnitState::Init();
    m_startingX = m_distanceMoved = Fixed::Zero;
}

// Without edge collisions the unit can cross the arena's border, and without targeting it picks no
// enemy on the way. A unit that lacks either component skips that part.
void BT_Corvane_SpawnViaRiftdoor::TakePart(bool takesPart) {
    if (LockstepCollider* collider = LockstepCollider::Of(*m_unit)) collider->SetEnableArenaEdgeCollisions(takesPart);
    if (UnitTargetingComponent* targeter = m_unit->Targeter()) targeter->SetAllowedToTarget(takesPart);
}

void BT_Corvane_SpawnViaRiftdoor::OnStarted() {
    QM::Messaging::Dispatch(Messages::OnUnitBeginSpawning, m_unit->Ref());
    const FixedVec3 place = m_unit->Position.Current();
    if (MoveComponentBase* movement = m_unit->MoveComponent()) {
        // Only x differs from the present place, so the unit walks straight in.
        movement->BT_SetTarget(FixedVec3(Fixed::Zero, place.y, place.z));
    }
    AllowMovement(true);
    TakePart(false);
    m_unit->OnFinishSpawn();
    // It plays no Spawn, whose event would show it.
    Present([&](BattleLooks& looks) { looks.StartReveal(*m_unit, 1); });
    m_startingX = place.x;
    m_distanceMoved = Fixed::Zero;
}

BehaviourStatus BT_Corvane_SpawnViaRiftdoor::OnUpdated() {
    if (HasBeenKilled()) return BehaviourStatus::Success;
    m_distanceMoved = m_unit->Position.Current().x - m_startingX;
    // The distance is signed, so only progress towards +x counts: a unit that starts at -20 has to
    // get beyond -13.
    if (m_distanceMoved > m_requiredDistanceMoved) {
        TakePart(true);
        return BehaviourStatus::Success;
    }
    m_unit->SnapToGround();
    return BehaviourStatus::Running;
}

void BT_Corvane_SpawnViaRiftdoor::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    hash.Add(UnitId() ^ m_distanceMoved.RawValue, EntitySyncHashID::BehaviorTreeSpawnState);
}
