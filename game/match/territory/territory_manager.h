#pragma once

#include <vector>

#include "engine/fixed/fixed.h"
#include "engine/shown/models/mesh.h"
#include "game/match/territory/player_territory.h"
#include "game/units/movement/collision_poly.h"

// The territories of both players, and how their regions are drawn.
class TerritoryManager : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<TerritoryManager>& type);

    struct TerritoryMeshData {
        static void Describe(engine::TypeBuilder<TerritoryMeshData>& type);
        engine::Ref<CollisionPoly> m_territoryPoly;
        engine::Ref<engine::Mesh> m_territoryMesh;
    };

    void OnCreated() override;

    PlayerTerritory* GetPlayerTerritory(int playerIdx) const {
        return (playerIdx == 0 ? m_TerritoryP0 : m_TerritoryP1).Get();
    }
    int TerritoryRegionCount() const { return static_cast<int>(m_territoryMeshDataArray.size()); }
    engine::Mesh* GetMesh(int region) const {
        return m_territoryMeshDataArray.at(static_cast<std::size_t>(region)).m_territoryMesh.Get();
    }
    void LockstepSimulate(Fixed /*timeStep*/) {}  // regions change by what happens to towers only

private:
    engine::Ref<PlayerTerritory> m_TerritoryP0;
    engine::Ref<PlayerTerritory> m_TerritoryP1;
    std::vector<TerritoryMeshData> m_territoryMeshDataArray;  // one a region
};
