/*
 * Ties the bar settings to the engine's type descriptions: enum tables pair names with numbers,
 * the Describe methods list the fields, and GetCurrentScenario looks up the settings for one
 * phase. The tables have to stay in step with the enums in the header.
 */
#include "game/battleview/bars/bar_config.h"

#include <algorithm>

// The unnamed parameter only selects the overload by its type. The table is static, so the
// returned reference stays valid.
const engine::EnumTable& EnumTableOf(UnitInfoBarConfig::BarConfigType) {
    static constexpr engine::EnumMember members[] = {{"Unit", 0}, {"GeneralOrTower", 1}, {"Summon", 2}};
    static constexpr engine::EnumTable table{"BarConfigType", members};
    return table;
}

const engine::EnumTable& EnumTableOf(UnitInfoBar_VisualScenarios::ShrinkGrowElements) {
    // The values are bits rather than positions, so they can be combined: 6 is LevelQuality with
    // Crown.
    static constexpr engine::EnumMember members[] = {{"None", 0}, {"Bar", 1}, {"LevelQuality", 2}, {"Crown", 4}};
    static constexpr engine::EnumTable table{"ShrinkGrowElements", members, true};
    return table;
}

const engine::EnumTable& EnumTableOf(UnitInfoBar_VisualScenarios::FadeType) {
    static constexpr engine::EnumMember members[] = {{"FadeIn", 0}, {"FadeOut", 1}};
    static constexpr engine::EnumTable table{"FadeType", members};
    return table;
}

const engine::EnumTable& EnumTableOf(UnitInfoBar_VisualScenarios::Scenarios) {
    static constexpr engine::EnumMember members[] = {
        {"Spawn", 0}, {"Active", 1}, {"DamagedActive", 2}, {"Death", 3}, {"Count", 4}};
    static constexpr engine::EnumTable table{"Scenarios", members};
    return table;
}

void UnitInfoBar_VisualScenarios::Describe(engine::TypeBuilder<UnitInfoBar_VisualScenarios>& type) {
    type.Record("UnitInfoBar_VisualScenarios");
    ENGINE_FIELDS(Scenario, ShrinkGrowOptions, ShowFriendly, ShowEnemy, VisualFadeType, UseDelay, FadeDuration,
                  FadeCurve);
}

void UnitInfoBar_VisualScenarios::ShrinkGrowOptionsClass::Describe(engine::TypeBuilder<ShrinkGrowOptionsClass>& type) {
    type.Record("ShrinkGrowOptionsClass");
    ENGINE_FIELDS(TargetElement, Duration, Curve);
}

void UnitInfoBarConfig::Describe(engine::TypeBuilder<UnitInfoBarConfig>& type) {
    type.Class<engine::Asset>("UnitInfoBarConfig");
    ENGINE_FIELDS(m_configType, m_delay, m_spawnDuration, m_disableAfterSpawn, m_removeCrownAfterRiftdoor,
                  m_removeCrownDuration, m_visualScenarios);
}

const UnitInfoBar_VisualScenarios* UnitInfoBarConfig::GetCurrentScenario(
    UnitInfoBar_VisualScenarios::Scenarios scenario) const {
    // The first match wins, so a second entry for the same scenario is never used. The pointer
    // leads into the vector and may dangle once that is changed.
    const auto found = std::ranges::find(m_visualScenarios, scenario, &UnitInfoBar_VisualScenarios::Scenario);
    return found != m_visualScenarios.end() ? &*found : nullptr;
}
