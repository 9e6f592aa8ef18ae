#pragma once

#include "engine/objects/component.h"
#include "engine/shown/models/mesh.h"

class TerritoryManager;

// How much of the arena one player holds: a region that grows when the other side's tower falls.
class PlayerTerritory : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<PlayerTerritory>& type);

    void Init(TerritoryManager& territoryManager);

    bool AdvanceToNextTerritoryRegion();  // false at the last region, and until the tutorial has shown how it works
    void TrySetToTerritoryRegion(int index);
    void OnTowerDestroyed() { m_towerDestroyed = true; }

    bool IsTowerStillAlive() const { return !m_towerDestroyed; }
    int CurrentTerritoryMeshIndex() const { return m_currentTerritoryIndex; }
    int CurrentTerritoryGridLayerIndex() const {
        return m_currentTerritoryIndex + (m_towerDestroyed ? m_territoryGridLayerIdxOfsIfNoTower : 0);
    }
    engine::Mesh* GetMesh() const;

private:
    int m_territoryGridLayerIdxOfsIfNoTower = 0;
    engine::Ref<TerritoryManager> m_territoryMgr;
    bool m_towerDestroyed = false;
    int m_currentTerritoryIndex = 0;
};
