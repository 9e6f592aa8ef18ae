/*
 * Registers the unit asset with its base type and its fields in the engine's type descriptions.
 */
#include "game/units/stats/unit_container.h"

void UnitContainer::Describe(engine::TypeBuilder<UnitContainer>& type) {
    type.Class<engine::Asset>("UnitContainer");
    ENGINE_FIELDS(m_inGameTemplate, m_cardSprite, m_abilityCardSprite, m_audioController, m_aiData, m_numToPreAlloc,
                  UnitStatsDataContainer);
}
