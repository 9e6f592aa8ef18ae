/*
 * Turns one graphics level into engine settings. Setters and CopySettingsFrom only change the
 * stored values; Apply writes them to the engine's render settings and clock, then lets the
 * PerformanceManager update its display and battery saver. The two helpers translate quality
 * levels into shadow map sizes and shader detail, and CappedSize computes the render size that a
 * resolution cap allows.
 */
#include "game/platform/performance/performance_config.h"

#include <algorithm>

#include "engine/device/render_settings.h"
#include "engine/shown/new_asset.h"
#include "engine/time/clock.h"
#include "game/platform/performance/performance_manager.h"

namespace {

// Low has no case of its own and takes the last value, 1024; None gives 0.
int ShadowMapSizeFor(PerformanceConfig::QualityLevel quality) {
    using enum PerformanceConfig::QualityLevel;
    return quality == None ? 0 : quality == Medium ? 2048 : quality == High ? 4096 : 1024;
}

// None and Low both end at lighting by vertex, the least detail there is here.
int ShaderDetailFor(PerformanceConfig::QualityLevel quality) {
    using enum PerformanceConfig::QualityLevel;
    using engine::RenderSettings;
    if (quality == High) return RenderSettings::c_withHighlights;
    return quality == Medium ? RenderSettings::c_lightByPixel : RenderSettings::c_lightByVertex;
}

}  // namespace

// Must give the same numbers as the enum in the header, which starts at -1 and not at 0.
const engine::EnumTable& EnumTableOf(PerformanceConfigType) {
    static constexpr engine::EnumMember members[] = {
        {"None", -1}, {"Low", 0},          {"Medium", 1},     {"High", 2},   {"Higher", 3},
        {"Ultra", 4}, {"ARUnitViewer", 5}, {"ARGameplay", 6}, {"Custom", 7}, {"Max", 8}};
    static constexpr engine::EnumTable table{"PerformanceConfigType", members};
    return table;
}

const engine::EnumTable& EnumTableOf(PerformanceConfig::QualityLevel) {
    static constexpr engine::EnumMember members[] = {{"None", 0}, {"Low", 1}, {"Medium", 2}, {"High", 3}};
    static constexpr engine::EnumTable table{"QualityLevel", members};
    return table;
}

void PerformanceConfig::Describe(engine::TypeBuilder<PerformanceConfig>& type) {
    type.Class<engine::Asset>("PerformanceConfig");
    ENGINE_FIELDS(m_configType, m_segmentName, m_nameStringId, m_resolutionCapX, m_resolutionCapY, m_targetFrameRate,
                  m_multiSampleCount, m_masterTextureLimit, m_shaderQuality, m_shadowQuality, m_vfxDetailLevel,
                  m_envDetailLevel, m_inGamePostProcQuality, m_frontEndPostProcQuality, m_supportsBatterySaver,
                  m_batterySaverDefault, m_memoryLimit, m_expectedMemoryFlow);
}

// The caller owns the result. All other settings keep their defaults, and nothing is marked as
// unapplied.
std::unique_ptr<PerformanceConfig> PerformanceConfig::Make(PerformanceConfigType type, std::string segmentName) {
    std::unique_ptr<PerformanceConfig> config = engine::MakeAsset<PerformanceConfig>();
    config->m_configType = type;
    config->m_segmentName = std::move(segmentName);
    return config;
}

// Goes through the setters, so that only real differences mark the config as unapplied. Type,
// segment name, name id, battery saver default, memory limit and memory flow stay this config's
// own. Battery saver support is copied directly and by itself does not mark anything.
void PerformanceConfig::CopySettingsFrom(const PerformanceConfig& source) {
    SetResolutionCapX(source.m_resolutionCapX);
    SetResolutionCapY(source.m_resolutionCapY);
    SetTargetFrameRate(source.m_targetFrameRate);
    SetMultiSampleCount(source.m_multiSampleCount);
    SetMasterTextureLimit(source.m_masterTextureLimit);
    SetShaderQuality(source.m_shaderQuality);
    SetShadowQuality(source.m_shadowQuality);
    SetVfxDetailLevel(source.m_vfxDetailLevel);
    SetEnvDetailLevel(source.m_envDetailLevel);
    SetInGamePostProcQuality(source.m_inGamePostProcQuality);
    SetFrontEndPostProcQuality(source.m_frontEndPostProcQuality);
    m_supportsBatterySaver = source.m_supportsBatterySaver;
}

void PerformanceConfig::Apply() {
    m_hasUnappliedSettings = false;
    PerformanceManager* const manager = PerformanceManager::Instance();
    ApplyResolutionCap();
    engine::RenderSettings& settings = engine::RenderSettings::Current();
    // Keeps the count between 1 and 4: 0 becomes 1, and 8 becomes 4.
    settings.samples = std::clamp(m_multiSampleCount, 1, 4);
    settings.shadowMapSize = ShadowMapSizeFor(m_shadowQuality);
    const bool savesBattery = manager && manager->BatterySaverEnabled();
    // With the battery saver on, its fixed 30 replaces the config's own rate, whatever that is.
    engine::Clock::SetTargetFrameRate(savesBattery ? c_batterySaverFrameRate : m_targetFrameRate);
    settings.shaderDetail = ShaderDetailFor(m_shaderQuality);
    settings.textureLimit = m_masterTextureLimit;
    // The engine has all its settings by now; without a manager only the level's label and the
    // battery saver are left out.
    if (!manager) return;
    manager->ShowQualityLevelString();
    manager->ReloadBatterySaver(m_batterySaverDefault);
}

// Shrinks to fit both caps and keeps the proportions, apart from rounding; it never enlarges. With
// a cap of 1280 by 720, a screen of 1920 by 1200 first becomes 1280 by 800, then 1152 by 720.
// Without a cap, or for a size below 1, the input comes back unchanged.
engine::PixelSize PerformanceConfig::CappedSize(engine::PixelSize physical) const {
    auto [width, height] = physical;
    if (!HasCap() || width < 1 || height < 1) return physical;
    if (width > m_resolutionCapX) {
        // The height must be computed before the width is overwritten, since it needs the old one.
        // The product is made in 64 bits so that it cannot overflow an int.
        height = static_cast<int>(std::int64_t{m_resolutionCapX} * height / width);
        width = m_resolutionCapX;
    }
    if (height > m_resolutionCapY) {
        width = static_cast<int>(std::int64_t{m_resolutionCapY} * width / height);
        height = m_resolutionCapY;
    }
    // Rounding down can reach 0 on a very flat shape: 5000 by 2 under a cap of 1000 by 1000 gives
    // a height of 0, which is raised to 1.
    return {std::max(width, 1), std::max(height, 1)};
}

void PerformanceConfig::ApplyResolutionCap() const {
    const PhysicalScreenResolution* const screen = PerformanceManager::PhysicalScreen();
    // The manager's record of the physical screen comes first; the device is asked only where
    // there is none.
    const engine::PixelSize physical =
        screen ? engine::PixelSize{screen->width, screen->height} : engine::Device::Current().PhysicalSize();
    if (!HasCap()) return engine::RenderSettings::Current().SetRenderSize(physical.width, physical.height);
    const auto [width, height] = CappedSize(physical);
    PerformanceManager::ApplyResolutionLimit(width, height);
}
