#include "game/platform/performance/detail_level_control.h"

#include "game/platform/performance/performance_manager.h"

const engine::EnumTable& EnumTableOf(DetailLevelControl::DetailLevelSetting) {
    static constexpr engine::EnumMember members[] = {{"Environment", 0}, {"VFX", 1}};
    static constexpr engine::EnumTable table{"DetailLevelSetting", members};
    return table;
}

const engine::EnumTable& EnumTableOf(DetailLevelControl::TypeOfDetailControl) {
    static constexpr engine::EnumMember members[] = {{"Switching", 0}, {"Creating", 1}};
    static constexpr engine::EnumTable table{"TypeOfDetailControl", members};
    return table;
}

void DetailLevelControl::DetailSwapItem::Describe(engine::TypeBuilder<DetailSwapItem>& type) {
    type.Record("DetailSwapItem");
    type.Field("m_qualityThreshold", &DetailSwapItem::m_qualityThreshold);
    type.Field("m_highDetailObject", &DetailSwapItem::m_highDetailObject);
    type.Field("m_lowDetailObject", &DetailSwapItem::m_lowDetailObject);
}

void DetailLevelControl::AddDetailItem::Describe(engine::TypeBuilder<AddDetailItem>& type) {
    type.Record("AddDetailItem");
    type.Field("m_qualityThreshold", &AddDetailItem::m_qualityThreshold);
    type.Field("m_resource", &AddDetailItem::m_resource);
}

void DetailLevelControl::Describe(engine::TypeBuilder<DetailLevelControl>& type) {
    type.Class<engine::Component>("DetailLevelControl");
    type.Field("m_settingToUse", &DetailLevelControl::m_settingToUse);
    type.Field("m_typeOfDetailControl", &DetailLevelControl::m_typeOfDetailControl);
    type.Field("m_swapItems", &DetailLevelControl::m_swapItems);
    type.Field("m_itemsToCreate", &DetailLevelControl::m_itemsToCreate);
}

PerformanceConfig::QualityLevel DetailLevelControl::Level() const {
    const PerformanceConfig* const config = PerformanceManager::CurrentConfig();
    if (!config) return PerformanceConfig::QualityLevel::High;
    return m_settingToUse == DetailLevelSetting::VFX ? config->VfxDetailLevel() : config->EnvDetailLevel();
}

void DetailLevelControl::OnEnabled() {
    const PerformanceConfig::QualityLevel level = Level();
    if (m_typeOfDetailControl == TypeOfDetailControl::Creating) {
        for (AddDetailItem& item : m_itemsToCreate) {
            if (level >= item.m_qualityThreshold) item.m_resource.Instantiate<engine::SceneObject>();
        }
        return;
    }
    for (const DetailSwapItem& item : m_swapItems) {
        if (item.m_highDetailObject) item.m_highDetailObject->SetActive(level >= item.m_qualityThreshold);
        if (item.m_lowDetailObject) item.m_lowDetailObject->SetActive(level < item.m_qualityThreshold);
    }
}
