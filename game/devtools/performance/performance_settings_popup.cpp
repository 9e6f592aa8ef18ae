/*
 * Steps through the graphics settings by arrow presses and lists what the device reports. A press
 * reaches Adjust, which either picks another level or makes the custom one current, lets ChangeTo
 * write the new value and applies it. Nothing tells the selectors about a change: OnUpdate reads
 * the current config anew each time and rewrites the text. One table of getters and setters serves
 * both reading and writing of the quality settings, so the two can't drift apart.
 */
#include "game/devtools/performance/performance_settings_popup.h"

#include <algorithm>
#include <array>
#include <iterator>

#include "engine/device/device.h"
#include "game/platform/performance/performance_manager.h"

namespace {

using Setting = PerformanceSettingsSelector::PerformanceSetting;
using Quality = PerformanceConfig::QualityLevel;

// 0 stands for no limit, as Value shows it.
constexpr std::array c_frameRates = {0, 15, 20, 30, 60};
constexpr std::array c_sampleCounts = {1, 2, 4};
constexpr std::array<std::pair<int, int>, 5> c_resolutionCaps = {
    {{0, 0}, {320, 240}, {640, 480}, {1280, 720}, {1920, 1200}}};

// Passing one end lands on the other, however far the value went: between 0 and 4, both 5 and 7
// give 0, and -1 gives 4. It is no modulo, which is enough for steps of one.
constexpr int GoRound(int value, int least, int most) {
    return value < least ? most : value > most ? least : value;
}

// The next one in the table; what isn't in it counts as the first.
template <class Table, class Value>
Value Next(const Table& table, const Value& value, int step) {
    // A frame rate of 45 isn't in its table and counts as place 0, so a step right gives 15 and a
    // step left gives 60.
    const auto found = std::ranges::find(table, value);
    const int place = found == table.end() ? 0 : static_cast<int>(found - table.begin());
    return table[static_cast<std::size_t>(GoRound(place + step, 0, static_cast<int>(table.size()) - 1))];
}

// Ties a setting to its accessors in the config, so that Value and ChangeTo need no case for each
// quality.
struct QualitySetting {
    Setting setting;
    Quality (PerformanceConfig::*get)() const;
    void (PerformanceConfig::*set)(Quality);
    // The lowest level on offer; a step below it goes round to High.
    Quality least;
};
constexpr QualitySetting c_qualities[] = {
    {Setting::VFXDetailLevel, &PerformanceConfig::VfxDetailLevel, &PerformanceConfig::SetVfxDetailLevel, Quality::Low},
    {Setting::EnvDetailLevel, &PerformanceConfig::EnvDetailLevel, &PerformanceConfig::SetEnvDetailLevel, Quality::Low},
    {Setting::InGamePostProcQuality, &PerformanceConfig::InGamePostProcQuality,
     &PerformanceConfig::SetInGamePostProcQuality, Quality::None},
    {Setting::FrontEndPostProcQuality, &PerformanceConfig::FrontEndPostProcQuality,
     &PerformanceConfig::SetFrontEndPostProcQuality, Quality::None},
    {Setting::ShaderQuality, &PerformanceConfig::ShaderQuality, &PerformanceConfig::SetShaderQuality, Quality::Low},
    {Setting::ShadowQuality, &PerformanceConfig::ShadowQuality, &PerformanceConfig::SetShadowQuality, Quality::None},
};

// Null means that the setting isn't a quality level and the caller has to handle it by itself.
const QualitySetting* FindQuality(Setting setting) {
    const auto* const found = std::ranges::find(c_qualities, setting, &QualitySetting::setting);
    return found == std::end(c_qualities) ? nullptr : found;
}

std::string Size(int width, int height) {
    return std::to_string(width) + " x " + std::to_string(height);
}

// For a change of level, which takes effect at once. Single values are written by ChangeTo and
// applied by Adjust.
void Choose(PerformanceConfigType type) {
    PerformanceManager::Instance()->SetPerformanceConfig(type);
    PerformanceManager::Instance()->ApplyConfigChanges();
}

void ChangeTo(PerformanceConfig& config, Setting setting, int step) {
    if (const QualitySetting* const quality = FindQuality(setting)) {
        // Steps through the levels as integers. For shadows a step down from None gives High;
        // shaders begin at Low, so there a step down from Low does.
        const int level = static_cast<int>((config.*quality->get)()) + step;
        return (config.*quality->set)(
            static_cast<Quality>(GoRound(level, static_cast<int>(quality->least), static_cast<int>(Quality::High))));
    }
    if (setting == Setting::TargetFrameRate)
        return config.SetTargetFrameRate(Next(c_frameRates, config.TargetFrameRate(), step));
    if (setting == Setting::MSAA)
        return config.SetMultiSampleCount(Next(c_sampleCounts, config.MultiSampleCount(), step));
    if (setting == Setting::TextureLimit) {
        constexpr int c_most = 3;
        // Stops at the ends instead of going round: at 3 a step right stays at 3, at 0 a step left
        // stays at 0.
        return config.SetMasterTextureLimit(std::clamp(config.MasterTextureLimit() + step, 0, c_most));
    }
    // Left for ResolutionCap, since Adjust deals with Config itself; a new setting without a
    // branch above would end up here too. Width and height are looked up as a pair, so 640 by 360
    // isn't found and counts as the first entry.
    const auto [width, height] =
        Next(c_resolutionCaps, std::pair(config.ResolutionCapX(), config.ResolutionCapY()), step);
    config.SetResolutionCapX(width);
    config.SetResolutionCapY(height);
}

}  // namespace

// --- The popup

void PerformanceSettingsPopup::Describe(engine::TypeBuilder<PerformanceSettingsPopup>& type) {
    type.Class<Component>("PerformanceSettingsPopup");
    type.Operation("OKButtonPressed", &PerformanceSettingsPopup::OKButtonPressed);
}

void PerformanceSettingsPopup::OKButtonPressed() {
    // Adjust has applied each arrow press already, so closing the popup doesn't decide whether a
    // change is kept.
    PerformanceManager::Instance()->ApplyConfigChanges();
    sceneObject().SetActive(false);
}

// --- One setting

const engine::EnumTable& EnumTableOf(Setting) {
    // The numbers have to follow the order of PerformanceSetting, which counts from 0. The names
    // are also what OnUpdate prints before the value.
    static constexpr engine::EnumMember members[] = {
        {"Config", 0},         {"ResolutionCap", 1},  {"TargetFrameRate", 2},       {"MSAA", 3},
        {"VFXDetailLevel", 4}, {"EnvDetailLevel", 5}, {"InGamePostProcQuality", 6}, {"FrontEndPostProcQuality", 7},
        {"ShaderQuality", 8},  {"ShadowQuality", 9},  {"TextureLimit", 10}};
    static constexpr engine::EnumTable table{"PerformanceSettingsSelector.PerformanceSetting", members};
    return table;
}

void PerformanceSettingsSelector::Describe(engine::TypeBuilder<PerformanceSettingsSelector>& type) {
    type.Class<Component>("PerformanceSettingsSelector");
    ENGINE_FIELDS(m_setting, m_valueText);
    type.Operation("OnRightArrowPressed", &PerformanceSettingsSelector::OnRightArrowPressed);
    type.Operation("OnLeftArrowPressed", &PerformanceSettingsSelector::OnLeftArrowPressed);
}

void PerformanceSettingsSelector::OnUpdate() {
    // Value dereferences the current config without a check of its own, so this one must come
    // first.
    if (!PerformanceManager::CurrentConfig()) return;
    m_valueText->SetText(std::string(engine::EnumName(m_setting)) + ":<#FFFF40> " + Value());
}

std::string PerformanceSettingsSelector::Value() const {
    const PerformanceConfig& config = *PerformanceManager::CurrentConfig();
    // Answers the six quality settings, which leaves five for the switch.
    if (const QualitySetting* const quality = FindQuality(m_setting))
        return std::string(engine::EnumName((config.*quality->get)()));
    switch (m_setting) {
        case Setting::Config:
            return std::string(engine::EnumName(config.ConfigType()));
        case Setting::ResolutionCap:
            // Both sides must be 0 to read "Off"; a cap of 0 by 480 would show as "0 x 480".
            if (config.ResolutionCapX() == 0 && config.ResolutionCapY() == 0) return "Off";
            return Size(config.ResolutionCapX(), config.ResolutionCapY());
        case Setting::TargetFrameRate:
            return std::to_string(config.TargetFrameRate()) + (config.TargetFrameRate() < 1 ? " (Unlimited)" : "");
        case Setting::MSAA:
            // One sample means no multisampling, so 1 shows as "Off" and 4 as "4x".
            return config.MultiSampleCount() < 2 ? "Off" : std::to_string(config.MultiSampleCount()) + "x";
        case Setting::TextureLimit:
            return std::to_string(config.MasterTextureLimit());
        default:
            return "-";
    }
}

void PerformanceSettingsSelector::Adjust(int step) const {
    const PerformanceConfig* const current = PerformanceManager::CurrentConfig();
    if (!current) return;
    if (m_setting == Setting::Config) {
        const int type = static_cast<int>(current->ConfigType()) + step;
        // Custom is the upper end of the round: a step right from it leads to type 0, and a step
        // left from type 0 leads back to it.
        return Choose(static_cast<PerformanceConfigType>(GoRound(type, 0, int(PerformanceConfigType::Custom))));
    }
    if (current->ConfigType() != PerformanceConfigType::Custom) {
        // The copy comes before the choice, because Choose applies the custom config at once and
        // would otherwise put its old values in force.
        PerformanceManager::CustomConfig()->CopySettingsFrom(*current);
        Choose(PerformanceConfigType::Custom);
    }
    // Asked for again, because `current` still points at the level that was in force before
    // Choose.
    ChangeTo(*PerformanceManager::CurrentConfig(), m_setting, step);
    PerformanceManager::Instance()->ApplyConfigChanges();
}

// --- The device

void PerformanceSettingsDeviceInfo::Describe(engine::TypeBuilder<PerformanceSettingsDeviceInfo>& type) {
    type.Class<Component>("PerformanceSettingsDeviceInfo");
    ENGINE_FIELDS(m_keysText, m_valuesText);
}

// Each call adds one line to both columns, which keeps a key beside its value as long as neither
// contains a newline.
void PerformanceSettingsDeviceInfo::Add(const std::string& key, const std::string& value) {
    m_keys += key + "\n";
    m_values += value + "\n";
}

void PerformanceSettingsDeviceInfo::OnEnabled() {
    const engine::Device& device = engine::Device::Current();
    const PhysicalScreenResolution* const screen = PerformanceManager::PhysicalScreen();
    // The object can be enabled more than once; without clearing, the rows would be listed again
    // below the old ones.
    m_keys.clear();
    m_values.clear();
    Add("Platform", device.platform);
    Add("Device Name", device.name);
    Add("Device Model", device.model);
    Add("Device Type", device.type);
    Add("Device RAM", std::to_string(device.systemMemory) + " MB");
    Add("CPU Type", device.processor);
    Add("CPU Count", std::to_string(device.processorCount));
    Add("Graphics API", device.graphicsApi);
    Add("GPU Name", device.graphicsName);
    Add("GPU Vendor", device.graphicsVendor);
    Add("OS Version", device.operatingSystem);
    Add("Screen DPI", std::to_string(static_cast<int>(device.dpi)));
    Add("Physical Resolution", screen ? Size(screen->width, screen->height) : "-");
    Add("Current Render Resolution", Size(device.screenWidth, device.screenHeight));
    m_keysText->SetText(m_keys);
    m_valuesText->SetText(m_values);
}

void PerformanceSettingsDeviceInfoToggle::Describe(engine::TypeBuilder<PerformanceSettingsDeviceInfoToggle>& type) {
    type.Class<Component>("PerformanceSettingsDeviceInfoToggle");
    ENGINE_FIELDS(m_deviceInfoPanel, m_perfSettingsPanel, m_buttonLabel);
    type.Operation("ToggleButtonPressed", &PerformanceSettingsDeviceInfoToggle::ToggleButtonPressed);
}

// Exactly one of the two panels is switched on. The label names the panel that the next press
// leads to, not the one on view.
void PerformanceSettingsDeviceInfoToggle::Show(bool device) {
    m_deviceInfoPanel->SetActive(device);
    m_perfSettingsPanel->SetActive(!device);
    m_buttonLabel->SetManualText(device ? "Settings" : "Device Info");
}
