/*
 * Picks a graphics level from the device's figures or the player's stored override, finds its
 * config and applies it. Choosing and applying are two steps: Choose records a type and raises
 * m_needToApplyConfig, and ApplyConfigChanges later turns the type into a config, applies it and
 * lowers the flag. BeginPerformOperation runs that whole chain at the start, after reading the
 * stored settings. The battery saver uses a second flag, m_hasUnappliedSettings, which has the
 * current config applied again without a new search.
 */
#include "game/platform/performance/performance_manager.h"

#include "engine/device/render_settings.h"
#include "engine/device/stored_settings.h"
#include "engine/objects/scene.h"
#include "game/core/settings/settings.h"
#include "game/core/text/text.h"

namespace {

constexpr const char* c_batterySaverKey = "Graphics.BatterySaver";
constexpr const char* c_qualityKey = "Graphics.Quality";

}  // namespace

void PerformanceManager::Describe(engine::TypeBuilder<PerformanceManager>& type) {
    type.Class<PerformanceManager_QM>("PerformanceManager");
    ENGINE_FIELDS(m_debugSettingsPopup, m_androidConfigs, m_ipadConfigs, m_iphoneConfigs, m_batterySaverDefault);
}

PerformanceManager* PerformanceManager::Instance() {
    // Null both when there is no provider and when the provider is of another class, so callers
    // test the result.
    return dynamic_cast<PerformanceManager*>(PerformanceManager_QM::Instance().Get());
}

PerformanceManager& PerformanceManager::StartForDrawing(std::optional<PerformanceConfigType> level) {
    if (!Instance()) {
        const auto* const original = engine::Resources::Load<PerformanceManager>("Prefabs/PerformanceManager");
        if (!original) throw engine::Error("the content has no graphics levels");
        engine::Instantiate(*original);
    }
    PerformanceManager& manager = *Instance();
    // ShouldRun reads this flag, so it has to be set before OnUpdate; otherwise the start would
    // still wait for consent.
    manager.m_startedForDrawing = true;
    manager.OnUpdate();
    // Comes after the start, because ChooseByOverride would replace it there. Choose leaves the
    // override alone, so a later save does not store this level.
    if (level) manager.Choose(*level);
    manager.ApplyConfigChanges();
    return manager;
}

PerformanceConfig* PerformanceManager::CurrentConfig() {
    return Instance() ? Instance()->m_currentConfig.Get() : nullptr;
}

void PerformanceManager::SetCurrentConfig(PerformanceConfig* config) {
    if (Instance()) Instance()->m_currentConfig = config;
}

PerformanceConfig* PerformanceManager::CustomConfig() {
    return Instance() ? Instance()->m_customConfig.get() : nullptr;
}

bool PerformanceManager::Allows(bool (PerformanceConfig::*test)(bool) const, bool inGame) {
    const PerformanceConfig* const config = CurrentConfig();
    return !config || (config->*test)(inGame);
}

void PerformanceManager::BeginPerformOperation() {
    PerformanceManager_QM::BeginPerformOperation();
    // Stored as a number: above 0 is on. The default is a bool and arrives as 0 or 1.
    m_batterySaverEnabled = engine::StoredSettings::GetInt(c_batterySaverKey, m_batterySaverDefault) > 0;
    m_graphicsQualityOverride = engine::StoredSettings::GetInt(c_qualityKey, c_automatic);
    // Made before the level is applied, since FindSelectedConfig can return it only once it
    // exists.
    m_customConfig = PerformanceConfig::Make(PerformanceConfigType::Custom, "");
    ChooseByOverride();
    ApplyConfigChanges();
    // Read after the level is applied, so the distance that SetShadowDistanceOverride goes back to
    // includes what that level set.
    m_shadowDistance = engine::RenderSettings::Current().shadowDistance;
    ShowBuildInfo();
}

// The tests go from the weakest level up and the first that holds decides, so one low figure holds
// back a strong device: memory 12000 with 6 cores gives High. With 8 cores and memory 8000, a dpi
// of 725 still gives Higher; Ultra needs more than that.
PerformanceConfigType PerformanceManager::DetectedLevel(const engine::Device& device) {
    using enum PerformanceConfigType;
    const int memory = device.systemMemory, cores = device.processorCount;
    if (device.drawsInSoftware || memory < 2000 || cores < 4) return Low;
    if (memory < 3000 || cores < 6) return Medium;
    if (cores < 8) return High;
    return memory >= 8000 && device.dpi > 725 ? Ultra : Higher;
}

// Only records the choice. Several calls before ApplyConfigChanges cost one application, and the
// last one wins.
void PerformanceManager::Choose(PerformanceConfigType type) {
    m_selectedConfigType = type;
    m_needToApplyConfig = true;
}

void PerformanceManager::ChooseByOverride() {
    if (m_graphicsQualityOverride == c_automatic) return DetectDefaultConfig();
    // The stored number is not checked here. One that matches no config ends at the fallback in
    // FindSelectedConfig.
    Choose(static_cast<PerformanceConfigType>(m_graphicsQualityOverride));
}

void PerformanceManager::SetPerformanceConfig(PerformanceConfigType type) {
    Choose(type);
    // Resets the field alone; the stored number stays until the next SaveGraphicsSettings.
    m_graphicsQualityOverride = c_automatic;
}

void PerformanceManager::DetectDefaultConfig() {
    Choose(DetectedLevel(engine::Device::Current()));
}

PerformanceConfig* PerformanceManager::FindSelectedConfig() const {
    // The temporary level hides the choice without overwriting it, so clearing it brings the
    // choice back.
    const PerformanceConfigType wanted = m_levelForNow.value_or(m_selectedConfigType);
    if (wanted == PerformanceConfigType::Custom && m_customConfig) return m_customConfig.get();
    // The fallback when nothing matches. It is null if the list is empty or its first entry is.
    PerformanceConfig* found = m_androidConfigs.empty() ? nullptr : m_androidConfigs.front().Get();
    for (const engine::Ref<PerformanceConfig>& config : m_androidConfigs) {
        // The search runs to the end, so of two configs with the same type the later one is used.
        if (config && config->ConfigType() == wanted) found = config.Get();
    }
    return found;
}

void PerformanceManager::ApplyConfigChanges() {
    if (m_needToApplyConfig) {
        m_currentConfig = FindSelectedConfig();
        if (m_currentConfig) m_currentConfig->Apply();
        // Lowered even when no config was found, so the search is not repeated until something
        // raises the flag again.
        m_needToApplyConfig = false;
    } else if (m_currentConfig && (m_currentConfig->HasUnappliedSettings() || m_hasUnappliedSettings)) {
        m_currentConfig->Apply();
        m_hasUnappliedSettings = false;
    }
}

void PerformanceManager::SetLevelForNow(std::optional<PerformanceConfigType> type) {
    m_levelForNow = type;
    m_needToApplyConfig = true;
    ApplyConfigChanges();
}

void PerformanceManager::OnPhysicalScreenChanged() {
    if (m_currentConfig) m_currentConfig->ApplyResolutionCap();
}

void PerformanceManager::IncGraphicsQualityOverride(int amount) {
    constexpr int c_highest = static_cast<int>(PerformanceConfigType::Ultra);
    // Added in 64 bits because the int sum could overflow: 2147483647 plus 1 stays 2147483648,
    // which is above Ultra and becomes automatic.
    const std::int64_t next = std::int64_t{m_graphicsQualityOverride} + amount;  // what was stored may be any number
    // A step past one end lands on the other, however far it goes: automatic is -1, one less is
    // -2, and that becomes Ultra. The excess is not carried on.
    m_graphicsQualityOverride = next < c_automatic ? c_highest
                                : next > c_highest ? c_automatic
                                                   : static_cast<int>(next);
    ChooseByOverride();
    ApplyConfigChanges();
    SaveGraphicsSettings();
}

std::string PerformanceManager::GraphicsQualityOverrideName() const {
    // The name comes from the config in force, so without one the default text is used and the
    // null config is not touched.
    const bool automatic = m_graphicsQualityOverride == c_automatic || !m_currentConfig;
    return QM::Text::Get(automatic ? "STR_GRAPHICS_QUALITY_DEFAULT" : m_currentConfig->NameStringId());
}

void PerformanceManager::EnableBatterySaver(bool enable) {
    // Only marks the change; the config is applied again at the next ApplyConfigChanges.
    m_hasUnappliedSettings = true;
    m_batterySaverEnabled = enable;
    SaveGraphicsSettings();
}

void PerformanceManager::ReloadBatterySaver(bool byDefault) {
    // The default counts only if nothing is stored, and the result is then saved, so from then on
    // it is a stored value.
    EnableBatterySaver(engine::StoredSettings::GetInt(c_batterySaverKey, byDefault) > 0);
}

void PerformanceManager::SaveGraphicsSettings() const {
    engine::StoredSettings::SetInt(c_batterySaverKey, m_batterySaverEnabled ? 1 : 0);
    engine::StoredSettings::SetInt(c_qualityKey, m_graphicsQualityOverride);
}

void PerformanceManager::SetShadowDistanceOverride(float distance) const {
    engine::RenderSettings::Current().shadowDistance = distance > 0 ? distance : m_shadowDistance;
}

void PerformanceManager::EnableBestQualitySkinning(bool enable) const {
    engine::RenderSettings::Current().skinWeights = enable ? 4 : 2;
}

QM::DataMap PerformanceManager::GetAnalyticsData() const {
    QM::DataMap data;
    // Goes through the method, not the field: a saver that is switched on but not supported by the
    // current config is reported as off.
    data["batterySaverEnabled"] = BatterySaverEnabled();
    data["selectedConfigType"] = m_selectedConfigType;
    return data;
}

std::string PerformanceManager::GetQualityLevelString() const {
    const engine::Device& device = engine::Device::Current();
    const engine::RenderSettings& settings = engine::RenderSettings::Current();
    const PerformanceConfigType type = m_currentConfig ? m_currentConfig->ConfigType() : m_selectedConfigType;
    // Told apart by address, not by type. The first test keeps a null config from equalling a
    // custom one that is not made yet.
    const bool custom = m_currentConfig && m_currentConfig == m_customConfig.get();
    // The second line reads, for example, "(1920 x 1080, 4x MSAA)"; with fewer than 2 samples it
    // is "(1920 x 1080)".
    return QM::Format("Qual: {0}\n({1} x {2}{3})\nShaderLOD {4}", custom ? "Custom" : QM::Format("Default '{0}'", type),
                      device.screenWidth, device.screenHeight,
                      settings.samples >= 2 ? QM::Format(", {0}x MSAA", settings.samples) : "", settings.shaderDetail);
}

void PerformanceManager::ShowDebugText(std::string_view text) const {
    if (m_performanceOverlay) m_performanceOverlay->ShowText(text, 5);
}

void PerformanceManager::ShowBuildInfo() const {
    const QM::Settings& settings = QM::Settings::Instance();
    const bool oneBigBuild = settings.BuildConfig && settings.BuildConfig->AssetBundleForceOneBigBuild;
    ShowDebugText("Branch: " + settings.BuildBranch + "\nBuilt: " + settings.BuildDate + "\nBundle Config: " +
                  (oneBigBuild ? "<#ff4444>OneBigBuild (Streaming Assets)" : "<#ff4444>Configured Sources") + "\n\n");
}

// Found by its name: only development builds have it.
void PerformanceManager::ToggleDebugPopup() {
    if (m_debugSettingsPopup) return m_debugSettingsPopup->SetActive(!m_debugSettingsPopup->IsActive());
    const auto* const popup = engine::Resources::Load<engine::SceneObject>("PerformanceSettingsPopup");
    if (!popup) return;
    m_debugSettingsPopup = &engine::Instantiate(*popup);
    // Keeps the popup through scene changes, so later calls can simply switch the same object on
    // and off.
    engine::Scenes::Persist(*m_debugSettingsPopup);
    m_debugSettingsPopup->SetActive(true);
}
