#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/content/content.h"
#include "engine/time/routine.h"
#include "game/core/services/persist_across_scenes_manager.h"
#include "game/core/services/singleton.h"

namespace QM {

// Named memory limits for the monitor's report.
class MemoryLimitMarkers : public engine::Asset {
public:
    struct MemoryMarker {
        std::string Marker;
        float Memory = 0;  // megabytes
        static void Describe(engine::TypeBuilder<MemoryMarker>& type);
    };
    static void Describe(engine::TypeBuilder<MemoryLimitMarkers>& type);

    std::optional<float> TryGetValue(std::string_view marker) const;  // the first of that name

    std::vector<MemoryMarker> memoryMarkers;
};

// What a memory monitor reads once a frame, in megabytes.
class MemoryWatch {
public:
    static constexpr double c_megabyteDevisor = 1048576.0;
    static constexpr float c_cleanupTimePeriod = 5;  // seconds

    void Sample(float warningLimit);

    float TotalReserved() const { return m_totalReserved; }
    float Peak() const { return m_peak; }
    float LastCleanupTime() const { return m_lastCleanupTime; }  // when the limit was last found passed
    bool HasShownWarning() const { return m_hasShownWarning; }

private:
    float m_totalReserved = 0;
    float m_peak = 0;
    float m_lastCleanupTime = -c_cleanupTimePeriod;
    bool m_hasShownWarning = false;
};

// Base of the one memory monitor T. Its marks tell where in the game a report would take a value; nothing records them.
template <class T>
class MemoryMonitor_QM : public Singleton<T> {
public:
    static void Describe(engine::TypeBuilder<MemoryMonitor_QM>& type) {
        type.template Class<Singleton<T>>("QM.MemoryMonitor_QM");
        ENGINE_FIELDS(m_toDestroyIfNotMonitoring);
    }

    virtual void StartMonitoring() {}
    virtual void StopMonitoring() {}
    virtual engine::Routine SendAnalytics(engine::Ref<MemoryLimitMarkers> /*memoryReportRaw*/) {
        co_await engine::NextFrame();
    }

    void LogPoint(std::string_view /*marker*/, float /*value*/) {}
    void AutoLogNextPoint(bool /*isSpike*/) {}
    void AutoLogNextPointDelayed(bool /*isSpike*/, float /*delay*/) {}

    const MemoryWatch& Memory() const { return m_memory; }

    void OnCreated() override {
        PersistAcrossScenesManager::PersistAcrossScenes(this->sceneObject(), true);
        for (const auto& object : m_toDestroyIfNotMonitoring) engine::Destroy(object.Get());
    }
    void OnLateUpdate() override { m_memory.Sample(m_ramUsageWarningLimit); }

protected:
    float m_ramUsageWarningLimit = 280;  // megabytes
    bool m_ramLimitSet = false;          // from the configuration, by a subclass

private:
    std::vector<engine::Ref<engine::SceneObject>> m_toDestroyIfNotMonitoring;
    MemoryWatch m_memory;
};

}  // namespace QM
