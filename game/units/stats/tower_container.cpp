#include "game/units/stats/tower_container.h"

void TowerContainer::TowerData::Describe(engine::TypeBuilder<TowerData>& type) {
    type.Record("TowerContainer.TowerData");
    type.Field("TowerTemplate", &TowerData::TowerTemplate);
    type.Field("TowerDestructionTemplate", &TowerData::TowerDestructionTemplate);
}

void TowerContainer::Describe(engine::TypeBuilder<TowerContainer>& type) {
    type.Class<engine::Asset>("TowerContainer");
    type.Field("m_towerStandardInfo", &TowerContainer::m_towerStandardInfo);
    type.Field("m_towerARInfo", &TowerContainer::m_towerARInfo);
}
