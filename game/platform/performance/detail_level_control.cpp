/*
 * Fits a piece of the scene to the detail level of the current performance config. On enabling,
 * Level reads the environment or the effects level, and OnEnabled compares it with each item's
 * threshold, either to create extra objects or to switch between prepared ones. The rest describes
 * the types and their fields to the engine.
 */
#include "game/platform/performance/detail_level_control.h"

#include "game/platform/performance/performance_manager.h"

// The numbers must match the order of the enum's members. The table is static, so the returned
// reference stays valid.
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
    ENGINE_FIELDS(m_qualityThreshold, m_highDetailObject, m_lowDetailObject);
}

void DetailLevelControl::AddDetailItem::Describe(engine::TypeBuilder<AddDetailItem>& type) {
    type.Record("AddDetailItem");
    ENGINE_FIELDS(m_qualityThreshold, m_resource);
}

void DetailLevelControl::Describe(engine::TypeBuilder<DetailLevelControl>& type) {
    type.Class<engine::Component>("DetailLevelControl");
    ENGINE_FIELDS(m_settingToUse, m_typeOfDetailControl, m_swapItems, m_itemsToCreate);
}

// Without a current config the answer is High, the greatest level, so that every threshold is met
// and full detail appears.
PerformanceConfig::QualityLevel DetailLevelControl::Level() const {
    const PerformanceConfig* const config = PerformanceManager::CurrentConfig();
    if (!config) return PerformanceConfig::QualityLevel::High;
    return m_settingToUse == DetailLevelSetting::VFX ? config->VfxDetailLevel() : config->EnvDetailLevel();
}

void DetailLevelControl::OnEnabled() {
    const PerformanceConfig::QualityLevel level = Level();
    if (m_typeOfDetailControl == TypeOfDetailControl::Creating) {
        for (AddDetailItem& item : m_itemsToCreate) {
            // Relies on the levels being declared in rising order. At Medium, thresholds None, Low
            // and Medium create their object and High does not.
            if (level >= item.m_qualityThreshold) item.m_resource.Instantiate<engine::SceneObject>();
        }
        return;
    }
    for (const DetailSwapItem& item : m_swapItems) {
        // The two conditions are opposites, so one object of a pair is on and the other off: at
        // Medium with threshold High, the low one shows. Either reference may be empty, to show
        // something on one side of the threshold only.
        if (item.m_highDetailObject) item.m_highDetailObject->SetActive(level >= item.m_qualityThreshold);
        if (item.m_lowDetailObject) item.m_lowDetailObject->SetActive(level < item.m_qualityThreshold);
    }
}
