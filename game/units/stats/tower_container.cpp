/*
 * Registers the tower asset and its nested record, with their fields, in the engine's type
 * descriptions.
 */
#include "game/units/stats/tower_container.h"

void TowerContainer::TowerData::Describe(engine::TypeBuilder<TowerData>& type) {
    // A record without a base type, unlike the asset that holds it.
    type.Record("TowerContainer.TowerData");
    ENGINE_FIELDS(TowerTemplate, TowerDestructionTemplate);
}

void TowerContainer::Describe(engine::TypeBuilder<TowerContainer>& type) {
    type.Class<engine::Asset>("TowerContainer");
    ENGINE_FIELDS(m_towerStandardInfo, m_towerARInfo);
}
