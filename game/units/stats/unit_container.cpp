#include "game/units/stats/unit_container.h"

void UnitContainer::Describe(engine::TypeBuilder<UnitContainer>& type) {
    type.Class<engine::Asset>("UnitContainer");
    type.Field("m_inGameTemplate", &UnitContainer::m_inGameTemplate);
    type.Field("m_cardSprite", &UnitContainer::m_cardSprite);
    type.Field("m_abilityCardSprite", &UnitContainer::m_abilityCardSprite);
    type.Field("m_audioController", &UnitContainer::m_audioController);
    type.Field("m_aiData", &UnitContainer::m_aiData);
    type.Field("m_numToPreAlloc", &UnitContainer::m_numToPreAlloc);
    type.Field("UnitStatsDataContainer", &UnitContainer::UnitStatsDataContainer);
}
