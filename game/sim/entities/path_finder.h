#pragma once

#include "engine/fixed/fixed_vector.h"
#include "game/sim/entities/entity.h"
#include "game/sim/entities/entity_handle.h"

class EnvGrid;
class LockStepEntityHash;

// Gives a moving unit the direction to head in: straight for a place or entity, or along the arena's flow field.
// Members of a group read the field beside or ahead of themselves, and so keep formation.
class PathFinder {
public:
    using Mode = PathFinderMode;

    void Init(LockstepEntity& owner, bool keepsFormation);
    void DeInit() { m_currentMode = Mode::None; }

    void SetDestination(LockstepEntity* target);  // how to get there is up to the target
    void SetDestination(FixedVec3 target);
    void SetSampleOffset(FixedVec2 ofs);  // x to the right of the heading, y along it

    FixedVec2 Sample(FixedVec3 pos);
    FixedVec2 CalcStraightLineDirection(FixedVec3 pos) const;
    Fixed SquaredDirectXZDistanceToTarget() const;

    void CalcHashForSyncCheck(LockStepEntityHash& hash) const;  // not part of a frame's hash

private:
    FixedVec3 DestinationNow() const;

    LockstepEntity* m_ownerEntity = nullptr;
    const EnvGrid* m_envGrid = nullptr;
    FixedVec2 m_sampleOffset;
    bool m_hasSampleOffset = false;
    bool m_shouldApplySampleOffsets = false;
    Mode m_currentMode = Mode::None;
    EntityHandle m_destination;
    FixedVec3 m_destinationPos;
    FixedVec2 m_lastFlowFieldSample;
};
