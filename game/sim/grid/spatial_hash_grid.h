#pragma once

#include <vector>

#include "engine/fixed/lock_step_entity_hash.h"
#include "game/sim/grid/abstract_grid.h"

class LockstepEntity;

// The entities on one tile, in the order in which they arrived.
struct SpatialHashTile {
    std::vector<LockstepEntity*> m_entsHere;
    SpatialHashTile Clone() const { return {}; }  // authored tiles carry nobody into a match
};

// Never stored with anybody on it.
template <>
struct engine::FieldKind<SpatialHashTile> {
    static void Load(const ContentNode&, SpatialHashTile&, Loading&) {}
    static void Copy(const SpatialHashTile&, SpatialHashTile&, const CopyMap&) {}
};

// Where the entities are, coarsely: every query for neighbours begins here and then tests exact distances. Entities
// keep their own tile up to date as they move.
class SpatialHashGrid : public AbstractGrid<SpatialHashTile> {
public:
    static void Describe(engine::TypeBuilder<SpatialHashGrid>& type);

    void InitMap() override;

    // How far any entity's body reaches beyond its centre; searches are widened by it.
    void SetLargestColliderRadius(Fixed radius) { m_largestColliderRadius = radius; }

    // Both answer the grid's own list, which the next query overwrites.
    const std::vector<SpatialHashTile*>& GetTilesInRadius(FixedVec2 searchPos, Fixed searchRadius);
    const std::vector<LockstepEntity*>& EstimateEntitiesInRadius(FixedVec2 searchPos, Fixed searchRadius);

    void CalcHashForSyncCheck(LockStepEntityHash& hash) const;  // not part of a frame's hash

protected:
    SpatialHashTile ConstructTileAtCoords(int, int) const override { return {}; }

private:
    Fixed m_largestColliderRadius;
    std::vector<LockstepEntity*> m_cachedEntsInRadiusList;
    std::vector<SpatialHashTile*> m_getTilesInRadiusResults;
};
