#include "game/match/territory/territory_manager.h"

#include "game/core/services/tutorial_sets.h"
#include "game/match/surroundings/match_services.h"

void TerritoryManager::TerritoryMeshData::Describe(engine::TypeBuilder<TerritoryMeshData>& type) {
    type.Record("TerritoryMeshData");
    ENGINE_FIELDS(m_territoryPoly, m_territoryMesh);
}

void TerritoryManager::Describe(engine::TypeBuilder<TerritoryManager>& type) {
    type.Class<engine::Component>("TerritoryManager");
    ENGINE_FIELDS(m_TerritoryP0, m_TerritoryP1, m_territoryMeshDataArray);
}

void TerritoryManager::OnCreated() {
    m_TerritoryP0->Init(*this);
    m_TerritoryP1->Init(*this);
}

void PlayerTerritory::Describe(engine::TypeBuilder<PlayerTerritory>& type) {
    type.Class<engine::Component>("PlayerTerritory");
    ENGINE_FIELDS(m_territoryGridLayerIdxOfsIfNoTower);
}

void PlayerTerritory::Init(TerritoryManager& territoryManager) {
    m_towerDestroyed = false;
    m_territoryMgr = territoryManager;
}

bool PlayerTerritory::AdvanceToNextTerritoryRegion() {
    if (!TutorialProgress::Get().IsSetComplete(TutorialSets::c_secondBattle)) return false;
    if (m_currentTerritoryIndex + 1 >= m_territoryMgr->TerritoryRegionCount()) return false;
    ++m_currentTerritoryIndex;
    return true;
}

void PlayerTerritory::TrySetToTerritoryRegion(int index) {
    if (index >= 0 && index < m_territoryMgr->TerritoryRegionCount()) m_currentTerritoryIndex = index;
}

engine::Mesh* PlayerTerritory::GetMesh() const {
    return m_territoryMgr->GetMesh(m_currentTerritoryIndex);
}
