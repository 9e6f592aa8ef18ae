#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/objects/scene_object.h"
#include "game/platform/performance/performance_config.h"
#include "game/platform/performance/performance_manager_qm.h"

// Chooses the graphics level: by what the device is, or as the player says.
class PerformanceManager : public PerformanceManager_QM {
public:
    static void Describe(engine::TypeBuilder<PerformanceManager>& type);
    static PerformanceManager* Instance();

    // For programs that only draw: makes it from its template and starts it, without consent. A level that is given
    // holds for this run, and is not stored.
    static PerformanceManager& StartForDrawing(std::optional<PerformanceConfigType> level = {});

    static PerformanceConfig* CurrentConfig();  // none without a manager, and before it has started
    static void SetCurrentConfig(PerformanceConfig* config);
    static PerformanceConfig* CustomConfig();
    static PerformanceConfigType DetectedLevel(const engine::Device& device);

    // Choices that wait for ApplyConfigChanges.
    PerformanceConfigType SelectedConfigType() const { return m_selectedConfigType; }
    void SetSelectedConfigType(PerformanceConfigType type) { m_selectedConfigType = type; }
    void SetPerformanceConfig(PerformanceConfigType type);  // ends the player's override
    void DetectDefaultConfig();
    void EnableBatterySaver(bool enable);
    void ApplyConfigChanges();
    // Takes the place of the choice, and leaves it as it is; the player may even change it meanwhile. None: as chosen.
    void SetLevelForNow(std::optional<PerformanceConfigType> type);

    // The options screen. Its arrows go round: automatic, Low to Ultra, automatic.
    void IncGraphicsQualityOverride(int amount);
    std::string GraphicsQualityOverrideName() const;
    bool SupportsGraphicsQualityOverride() const { return true; }
    bool SupportsBatterySaver() const { return m_currentConfig && m_currentConfig->SupportsBatterySaver(); }
    bool BatterySaverEnabled() const { return m_batterySaverEnabled && SupportsBatterySaver(); }
    void SaveGraphicsSettings() const;

    void SetShadowDistanceOverride(float distance) const;  // 0 or less: as it was at the start
    void EnableBestQualitySkinning(bool enable) const;

    // All is allowed while there is no level.
    static bool AllowPostFX(bool inGame) { return Allows(&PerformanceConfig::AllowPostFX, inGame); }
    static bool AllowPostFXVignette(bool inGame) { return Allows(&PerformanceConfig::AllowPostFXVignette, inGame); }
    static bool AllowPostFXBloom(bool inGame) { return Allows(&PerformanceConfig::AllowPostFXBloom, inGame); }
    static bool AllowPostFXBlur(bool inGame) { return Allows(&PerformanceConfig::AllowPostFXBlur, inGame); }
    static bool AllowPostFXLUT(bool inGame) { return Allows(&PerformanceConfig::AllowPostFXLUT, inGame); }

    std::string GetQualityLevelString() const;
    void ShowDebugText(std::string_view text) const;
    void ShowQualityLevelString() const { ShowDebugText(GetQualityLevelString()); }
    void ShowBuildInfo() const;
    void ToggleDebugPopup();  // a developer's

    bool ShouldRun() const override { return m_startedForDrawing || PerformanceManager_QM::ShouldRun(); }
    void BeginPerformOperation() override;
    QM::DataMap GetAnalyticsData() const override;

private:
    friend class PerformanceConfig;
    static constexpr int c_automatic = -1;

    static bool Allows(bool (PerformanceConfig::*test)(bool) const, bool inGame);
    void Choose(PerformanceConfigType type);
    void ChooseByOverride();
    PerformanceConfig* FindSelectedConfig() const;
    void ReloadBatterySaver(bool byDefault);
    void OnPhysicalScreenChanged() override;

    engine::Ref<engine::SceneObject> m_debugSettingsPopup;
    std::vector<engine::Ref<PerformanceConfig>> m_androidConfigs;  // the only ones in use; the first is the fallback
    std::vector<engine::Ref<PerformanceConfig>> m_ipadConfigs;
    std::vector<engine::Ref<PerformanceConfig>> m_iphoneConfigs;
    bool m_batterySaverDefault = false;

    std::unique_ptr<PerformanceConfig> m_customConfig;
    PerformanceConfigType m_selectedConfigType = PerformanceConfigType::Low;
    std::optional<PerformanceConfigType> m_levelForNow;
    bool m_needToApplyConfig = true;
    engine::Ref<PerformanceConfig> m_currentConfig;
    float m_shadowDistance = 100;
    bool m_hasUnappliedSettings = false;
    bool m_batterySaverEnabled = false;
    int m_graphicsQualityOverride = c_automatic;
    bool m_startedForDrawing = false;
};
