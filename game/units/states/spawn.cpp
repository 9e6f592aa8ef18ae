/*
 * Plays a spawn animation for the unit's spawn duration, snaps the unit to the ground at each step
 * and calls OnFinishSpawn when the time is up. Units of the riftdoor type fail at their first
 * update, after OnStarted has already run.
 */
#include "game/units/states/spawn.h"

#include "engine/fixed/lock_step_entity_hash.h"
#include "game/sim/entities/entity_manager.h"
#include "game/units/kinds/unit_base.h"

using engine::BehaviourStatus;

void BT_Corvane_Spawn::Describe(engine::TypeBuilder<BT_Corvane_Spawn>& type) {
    type.Class<BT_AnimatedState>("BT_Corvane_Spawn");
}

BT_Corvane_Spawn::BT_Corvane_Spawn() : BT_AnimatedState({.reveals = true, .turnsEffects = true}) {}

void BT_Corvane_Spawn::Init() {
    BT_AnimatedState::Init();
    // The hash reads this timer even when the state isn't running, so no value from an earlier
    // life may remain.
    m_stateTimer = Fixed::Zero;
}

void BT_Corvane_Spawn::OnStarted() {
    m_stateTimer = m_unit->GetSpawnDuration();
    PlayRandomTimeline("Spawn");
}

BehaviourStatus BT_Corvane_Spawn::OnUpdated() {
    if (m_unit->SpawnType() == EntitySpawnType::RiftdoorSpawner) return BehaviourStatus::Failure;
    m_stateTimer -= TimeStep();
    // A unit killed while it appears leaves without OnFinishSpawn.
    if (HasBeenKilled()) return BehaviourStatus::Success;
    // A timer at exactly 0 still takes one more update.
    if (m_stateTimer < Fixed::Zero) {
        m_unit->OnFinishSpawn();
        return BehaviourStatus::Success;
    }
    AdvanceTimeline();
    m_unit->SnapToGround();
    return BehaviourStatus::Running;
}

bool BT_Corvane_Spawn::ShowsEffects() const {
    const EntitySpawnType type = m_unit->SpawnType();
    return type != EntitySpawnType::GeneralTroopSpawner && type != EntitySpawnType::DefaultSkipVFX;
}

void BT_Corvane_Spawn::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    hash.Add(UnitId() ^ m_stateTimer.RawValue ^ TimelineHash(), EntitySyncHashID::BehaviorTreeSpawnState);
}
