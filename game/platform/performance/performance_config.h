/*
 * Holds the settings of one graphics level as an asset, with setters that note whether anything
 * changed since the last Apply. Apply hands the render settings and frame rate to the engine,
 * while the detail and post-processing levels are read by others through the getters and the
 * AllowPostFX methods. Those methods choose between separate qualities for play and for the front
 * end. After using a setter, call Apply for the change to reach the engine.
 */
#pragma once

#include <string>

#include "engine/content/content.h"
#include "engine/device/device.h"
#include "game/core/services/memory_monitor.h"

// The values run on from -1, so Low is 0 and Max is 8. A new member in the middle shifts those
// after it, and the table in EnumTableOf has to follow.
enum class PerformanceConfigType {
    None = -1,
    Low,
    Medium,
    High,
    Higher,
    Ultra,
    ARUnitViewer,
    ARGameplay,
    Custom,
    Max,
};
const engine::EnumTable& EnumTableOf(PerformanceConfigType);

// One graphics level: what it asks of the engine, and how much detail effects and scenery may have.
class PerformanceConfig : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<PerformanceConfig>& type);
    static std::unique_ptr<PerformanceConfig> Make(PerformanceConfigType type, std::string segmentName);

    // The order carries meaning: levels are compared with > and >=, so None must stay the lowest
    // and High the highest.
    enum class QualityLevel { None, Low, Medium, High };
    static constexpr int c_batterySaverFrameRate = 30;

    PerformanceConfigType ConfigType() const { return m_configType; }
    const std::string& SegmentName() const { return m_segmentName; }
    const std::string& NameStringId() const { return m_nameStringId; }
    // These three name the config and change nothing in the engine, so they do not mark it as
    // unapplied.
    void SetConfigType(PerformanceConfigType type) { m_configType = type; }
    void SetSegmentName(std::string name) { m_segmentName = std::move(name); }
    void SetNameStringId(std::string id) { m_nameStringId = std::move(id); }

    int ResolutionCapX() const { return m_resolutionCapX; }  // either below 1: no cap
    int ResolutionCapY() const { return m_resolutionCapY; }
    int TargetFrameRate() const { return m_targetFrameRate; }  // below 1: no limit
    int MultiSampleCount() const { return m_multiSampleCount; }
    int MasterTextureLimit() const { return m_masterTextureLimit; }
    QualityLevel ShaderQuality() const { return m_shaderQuality; }
    QualityLevel ShadowQuality() const { return m_shadowQuality; }
    QualityLevel VfxDetailLevel() const { return m_vfxDetailLevel; }
    QualityLevel EnvDetailLevel() const { return m_envDetailLevel; }
    QualityLevel InGamePostProcQuality() const { return m_inGamePostProcQuality; }
    QualityLevel FrontEndPostProcQuality() const { return m_frontEndPostProcQuality; }
    bool SupportsBatterySaver() const { return m_supportsBatterySaver; }
    bool BatterySaverDefault() const { return m_batterySaverDefault; }
    float MemoryLimit() const { return m_memoryLimit; }  // megabytes
    QM::MemoryLimitMarkers* ExpectedMemoryFlow() const { return m_expectedMemoryFlow.Get(); }

    // What these change waits for the next Apply.
    void SetResolutionCapX(int pixels) { Change(m_resolutionCapX, pixels); }
    void SetResolutionCapY(int pixels) { Change(m_resolutionCapY, pixels); }
    void SetTargetFrameRate(int rate) { Change(m_targetFrameRate, rate); }
    void SetMultiSampleCount(int samples) { Change(m_multiSampleCount, samples); }
    void SetMasterTextureLimit(int limit) { Change(m_masterTextureLimit, limit); }
    void SetShaderQuality(QualityLevel level) { Change(m_shaderQuality, level); }
    void SetShadowQuality(QualityLevel level) { Change(m_shadowQuality, level); }
    void SetVfxDetailLevel(QualityLevel level) { Change(m_vfxDetailLevel, level); }
    void SetEnvDetailLevel(QualityLevel level) { Change(m_envDetailLevel, level); }
    void SetInGamePostProcQuality(QualityLevel level) { Change(m_inGamePostProcQuality, level); }
    void SetFrontEndPostProcQuality(QualityLevel level) { Change(m_frontEndPostProcQuality, level); }
    void CopySettingsFrom(const PerformanceConfig& source);
    // Tells that a setter has changed a value since the last Apply, not that the values now differ
    // from the applied ones.
    bool HasUnappliedSettings() const { return m_hasUnappliedSettings; }

    void Apply();
    // Sets the render size alone and leaves the mark for unapplied settings as it is.
    void ApplyResolutionCap() const;
    engine::PixelSize CappedSize(engine::PixelSize physical) const;

    // The front end is always allowed, even at quality None; in play the quality must be at least
    // Low.
    bool AllowPostFX(bool inGame) const { return !inGame || m_inGamePostProcQuality > QualityLevel::None; }
    bool AllowPostFXVignette(bool inGame) const { return AllowPostFX(inGame); }
    // Unlike AllowPostFX, this looks at the quality in the front end too, so None there turns
    // bloom and blur off.
    bool AllowPostFXBloom(bool inGame) const { return PostProcQuality(inGame) > QualityLevel::None; }
    bool AllowPostFXBlur(bool inGame) const { return AllowPostFXBloom(inGame); }
    // Needs High exactly; Low and Medium are not enough.
    bool AllowPostFXLUT(bool inGame) const { return PostProcQuality(inGame) == QualityLevel::High; }

private:
    template <class Value>
    void Change(Value& setting, Value value) {
        // The |= keeps an earlier mark when a later call changes nothing. Going from 60 to 30 and
        // back to 60 leaves the mark set. The comparison must come before the assignment, or it
        // would find no difference.
        m_hasUnappliedSettings |= setting != value;
        setting = value;
    }
    QualityLevel PostProcQuality(bool inGame) const {
        return inGame ? m_inGamePostProcQuality : m_frontEndPostProcQuality;
    }
    // Both sides must be set: 1280 by 0 counts as no cap, which also keeps CappedSize from
    // shrinking to nothing.
    bool HasCap() const { return m_resolutionCapX >= 1 && m_resolutionCapY >= 1; }

    PerformanceConfigType m_configType = PerformanceConfigType::Custom;
    std::string m_segmentName = "Invalid";
    std::string m_nameStringId;
    int m_resolutionCapX = 0;
    int m_resolutionCapY = 0;
    int m_targetFrameRate = 0;
    // One sample is the least that Apply lets through.
    int m_multiSampleCount = 1;
    int m_masterTextureLimit = 0;
    // At None, Apply sets a shadow map size of 0 and lighting by vertex, so a config with
    // untouched defaults asks for the least.
    QualityLevel m_shaderQuality = QualityLevel::None;
    QualityLevel m_shadowQuality = QualityLevel::None;
    QualityLevel m_vfxDetailLevel = QualityLevel::None;
    QualityLevel m_envDetailLevel = QualityLevel::None;
    QualityLevel m_inGamePostProcQuality = QualityLevel::None;
    QualityLevel m_frontEndPostProcQuality = QualityLevel::None;
    bool m_supportsBatterySaver = false;
    // Handed to the manager at the end of each Apply that finds one; it does not decide the frame
    // rate set in that same call.
    bool m_batterySaverDefault = true;
    float m_memoryLimit = 300;
    engine::Ref<QM::MemoryLimitMarkers> m_expectedMemoryFlow;
    // Starts false, so a new config counts as unchanged until a setter brings a different value.
    bool m_hasUnappliedSettings = false;
};

const engine::EnumTable& EnumTableOf(PerformanceConfig::QualityLevel);
