/*
 * Gives an entity its direction of travel on the ground plane, either straight to a destination or
 * from the environment grid's flow field. SetDestination picks the mode and stores an entity to
 * follow or a fixed point, and Sample then answers for a given position. Init must come first, as
 * it supplies the owner and the grid that flow-field sampling uses.
 */
#include "game/sim/entities/path_finder.h"

#include "engine/fixed/lock_step_entity_hash.h"
#include "game/sim/grid/env_grid.h"
#include "game/sim/host/match_host.h"

void PathFinder::Init(LockstepEntity& owner, bool keepsFormation) {
    m_hasSampleOffset = false;
    m_ownerEntity = &owner;
    m_shouldApplySampleOffsets = keepsFormation;
    m_destination.Clear();
    m_destinationPos = FixedVec3::Zero;
    m_currentMode = Mode::None;
    // The grid is fetched once here; if there is none yet, flow-field sampling returns zero.
    m_envGrid = MatchHost::Get().GetEnvGrid();
    m_lastFlowFieldSample = FixedVec2::Zero;
}

void PathFinder::SetDestination(LockstepEntity* target) {
    m_destination = target;
    const bool byFlowField = target && target->PathfindingDestMode() == Mode::FlowField;
    // The target decides the mode; whatever it reports other than FlowField means a straight line.
    // A null target also does, and leaves the stored point unchanged.
    m_currentMode = byFlowField ? Mode::FlowField : Mode::StraightLine;
    if (target) m_destinationPos = target->Position.Current();
}

void PathFinder::SetDestination(FixedVec3 target) {
    m_currentMode = Mode::StraightLine;
    m_destination.Clear();
    m_destinationPos = target;
}

void PathFinder::SetSampleOffset(FixedVec2 ofs) {
    if (!m_shouldApplySampleOffsets) return;
    m_hasSampleOffset = true;
    m_sampleOffset = ofs;
}

FixedVec2 PathFinder::Sample(FixedVec3 pos) {
    if (m_currentMode == Mode::StraightLine) return CalcStraightLineDirection(pos);
    if (m_currentMode == Mode::None || !m_envGrid) return FixedVec2::Zero;
    if (m_hasSampleOffset) {
        // The offset is relative to the owner's heading: with forward (1, 0), right is (0, -1),
        // and an offset of (2, 3) shifts the sample by 3 in x and -2 in z.
        const FixedVec2 forward = FixedVec2::FromXZAngle(m_ownerEntity->Orientation.Current());
        const FixedVec2 right(forward.y, -forward.x);
        const FixedVec2 offset = forward * m_sampleOffset.y + right * m_sampleOffset.x;
        pos.x += offset.x;
        pos.z += offset.y;
    }
    const MatchPlayer* player = m_ownerEntity->Player();
    // An owner without a player samples with play direction 1. The result is kept for the sync
    // hash.
    m_lastFlowFieldSample = m_envGrid->SampleFlowField(pos, player ? player->PlayDirection() : 1);
    return m_lastFlowFieldSample;
}

FixedVec3 PathFinder::DestinationNow() const {
    const LockstepEntity* followed = m_destination.Get();
    // Once the handle no longer yields the entity, the point stored by SetDestination takes over,
    // which is where the target stood then.
    return followed ? followed->Position.Current() : m_destinationPos;
}

FixedVec2 PathFinder::CalcStraightLineDirection(FixedVec3 pos) const {
    // Height is dropped before normalising, so a difference of (3, 5, 4) gives (0.6, 0.8).
    return (DestinationNow() - pos).xz().Normalized();
}

Fixed PathFinder::SquaredDirectXZDistanceToTarget() const {
    // Compare this with a squared range: 3 in x and 4 in z give 25. It is the direct distance even
    // in flow-field mode.
    return (m_ownerEntity->Position.Current() - DestinationNow()).MagnitudeSquaredXZ();
}

void PathFinder::CalcHashForSyncCheck(LockStepEntityHash& hash) const {
    const LockstepEntity* followed = m_destination.Get();
    hash.Add(m_sampleOffset.CalcHashForSyncCheck(), EntitySyncHashID::PathFinderSampleOfs);
    hash.Add(static_cast<std::int32_t>(m_currentMode), EntitySyncHashID::PathFinderMode);
    // Entity ids start at 1, so 0 clearly marks that no entity is followed.
    hash.Add(followed ? followed->EntityId() : 0, EntitySyncHashID::PathFinderDestEntity);
    hash.Add(DestinationNow().CalcHashForSyncCheck(), EntitySyncHashID::PathFinderDestPos);
    hash.Add(m_lastFlowFieldSample.CalcHashForSyncCheck(), EntitySyncHashID::PathFinderFFS);
}
