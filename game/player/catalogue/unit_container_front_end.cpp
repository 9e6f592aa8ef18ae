#include "game/player/catalogue/unit_container_front_end.h"

void UnitContainerFrontEnd::Describe(engine::TypeBuilder<UnitContainerFrontEnd>& type) {
    type.Class<engine::Asset>("UnitContainerFrontEnd");
    type.Field("m_displayedStatData", &UnitContainerFrontEnd::m_displayedStatData);
    type.Field("m_animationMetaData", &UnitContainerFrontEnd::m_animationMetaData);
    type.Field("m_targetingData", &UnitContainerFrontEnd::m_targetingData);
    type.Field("m_audioController", &UnitContainerFrontEnd::m_audioController);
}

UnitContainerFrontEnd* UnitContainerFrontEnd::Find(const std::string& unitId) {
    return engine::Resources::Load<UnitContainerFrontEnd>("front_end/" + unitId + "_FrontEnd");
}

std::span<const UnitStatsHolder> UnitContainerFrontEnd::GetDisplayStatTypes() const {
    if (!m_displayedStatData) return {};
    return m_displayedStatData->UnitStatsList;
}

TargetingPriorities UnitContainerFrontEnd::TargetingData() const {
    TargetingPriorities priorities;
    for (const engine::Ref<TargetingPriority>& priority : m_targetingData) priorities.push_back(priority.Get());
    return priorities;
}
