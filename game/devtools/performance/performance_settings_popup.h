#pragma once

#include <string>

#include "engine/objects/scene_object.h"
#include "game/platform/performance/performance_config.h"
#include "game/ui/input/buttons/button.h"
#include "game/ui/text/ui_text.h"

// The graphics level in force, to be changed by hand while one sees what that does.
class PerformanceSettingsPopup : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<PerformanceSettingsPopup>& type);

    void Toggle() { sceneObject().SetActive(!sceneObject().IsActive()); }
    void OKButtonPressed();
};

// One setting between two arrows. A change of any but the level itself goes to the level "Custom", which begins as a
// copy of the one in force.
class PerformanceSettingsSelector : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<PerformanceSettingsSelector>& type);

    enum class PerformanceSetting {
        Config,
        ResolutionCap,
        TargetFrameRate,
        MSAA,
        VFXDetailLevel,
        EnvDetailLevel,
        InGamePostProcQuality,
        FrontEndPostProcQuality,
        ShaderQuality,
        ShadowQuality,
        TextureLimit,
    };
    friend const engine::EnumTable& EnumTableOf(PerformanceSetting);

    void OnRightArrowPressed() { Adjust(1); }
    void OnLeftArrowPressed() { Adjust(-1); }

    void OnUpdate() override;

private:
    void Adjust(int step) const;
    std::string Value() const;

    PerformanceSetting m_setting = PerformanceSetting::Config;
    engine::Ref<UIText> m_valueText;
};

// What the device says about itself, in two columns.
class PerformanceSettingsDeviceInfo : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<PerformanceSettingsDeviceInfo>& type);

    void OnEnabled() override;

private:
    void Add(const std::string& key, const std::string& value);

    engine::Ref<UIText> m_keysText, m_valuesText;
    std::string m_keys, m_values;
};

// Shows that in the place of the settings, and back.
class PerformanceSettingsDeviceInfoToggle : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<PerformanceSettingsDeviceInfoToggle>& type);

    void ToggleButtonPressed() { Show(!m_deviceInfoPanel->IsActive()); }

    void OnCreated() override { Show(false); }

private:
    void Show(bool device);

    engine::Ref<engine::SceneObject> m_deviceInfoPanel, m_perfSettingsPanel;
    engine::Ref<UIButton_Cor> m_buttonLabel;
};
