#pragma once

#include <array>
#include <optional>
#include <string>

#include "game/core/data/data_value.h"
#include "game/core/services/provider.h"
#include "game/platform/performance/performance_overlay.h"

// The window, whatever size frames are drawn at.
struct PhysicalScreenResolution {
    static PhysicalScreenResolution OfDevice();

    int width = 0;
    int height = 0;
    float dpi = 96;
    float heightInInches = 0;

    float DiagonalSizeInches() const;
};

// What lies below the graphics levels: the physical screen, and timers for how long loading takes.
class PerformanceManager_QM : public QM::Provider<PerformanceManager_QM> {
public:
    static void Describe(engine::TypeBuilder<PerformanceManager_QM>& type);

    static const PhysicalScreenResolution* PhysicalScreen();  // none without the provider
    static void ApplyResolutionLimit(int width, int height);  // odd values are raised by one

    enum class ProfileItem { Load, Init, Bake, Batch, Count };
    static void ResetProfiling();
    static void StartProfileTimer(ProfileItem item);
    static void StopProfileTimer(ProfileItem item);
    std::string GetFormattedDuration(ProfileItem item) const;

    bool AutoInstantiate() const override { return false; }  // its template has the levels
    bool ShouldRun() const override;
    void BeginPerformOperation() override {}
    void PerformOperation() override {}
    void EndPerformOperation() override {}
    void OnCreated() override;
    virtual QM::DataMap GetAnalyticsData() const { return {}; }

protected:
    virtual void OnPhysicalScreenChanged() {}

    engine::Ref<PerformanceOverlay> m_performanceOverlay;

private:
    struct Timer {
        double start = 0;  // seconds of real time
        double end = 0;
    };
    static void Stamp(ProfileItem item, double Timer::*moment);

    std::array<Timer, static_cast<std::size_t>(ProfileItem::Count)> m_performanceTimers;
    std::optional<PhysicalScreenResolution> m_physicalScreen;
};
