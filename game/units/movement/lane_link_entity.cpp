/*
 * Adds the way out in use to the sync hash, after the base entity's share.
 */
#include "game/units/movement/lane_link_entity.h"

#include "engine/fixed/lock_step_entity_hash.h"

void LaneLinkEntity::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    LockstepEntity::CalcHashForSyncCheck(hash);
    hash.Add(EntityId() ^ m_activeOutSplineIdx, EntitySyncHashID::LaneLink);
}
