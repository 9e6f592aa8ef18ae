/*
 * Keeps the window's physical size current and times the stages of loading. OnCreated measures the
 * window and hooks the resize callback, which measures again and then tells the derived class
 * through OnPhysicalScreenChanged. The timers are stamped through static functions that do nothing
 * without a provider, so callers need not test for one.
 */
#include "game/platform/performance/performance_manager_qm.h"

#include <cmath>

#include "engine/device/device.h"
#include "engine/device/render_settings.h"
#include "engine/time/clock.h"
#include "game/core/services/module_log.h"
#include "game/core/services/persist_across_scenes_manager.h"
#include "game/platform/privacy/compliance.h"

PhysicalScreenResolution PhysicalScreenResolution::OfDevice() {
    const engine::Device& device = engine::Device::Current();
    const auto [width, height] = device.PhysicalSize();
    // A device that reports no dpi counts as 96, which also avoids dividing by zero: a height of
    // 1080 is then 11.25 inches.
    const float dpi = device.dpi > 0 ? device.dpi : 96;
    return {width, height, dpi, static_cast<float>(height) / dpi};
}

float PhysicalScreenResolution::DiagonalSizeInches() const {
    // For example, 1200 x 1600 has a diagonal of 2000 pixels, which at 400 dpi is 5 inches.
    return std::hypot(static_cast<float>(width), static_cast<float>(height)) / dpi;
}

void PerformanceManager_QM::Describe(engine::TypeBuilder<PerformanceManager_QM>& type) {
    type.Class<QM::Provider<PerformanceManager_QM>>("PerformanceManager_QM");
    ENGINE_FIELDS(m_performanceOverlay);
}

void PerformanceManager_QM::OnCreated() {
    Provider::OnCreated();
    QM::PersistAcrossScenesManager::PersistAcrossScenes(sceneObject());
    m_physicalScreen = PhysicalScreenResolution::OfDevice();
    // The callback is kept by the render settings and may outlast this object, so it holds a Ref
    // and tests it.
    engine::RenderSettings::Current().onWindowResized = [self = engine::Ref(this)] {
        if (!self) return;
        // Measured before the hook is called, so that an override sees the new size.
        self->m_physicalScreen = PhysicalScreenResolution::OfDevice();
        self->OnPhysicalScreenChanged();
    };
}

bool PerformanceManager_QM::ShouldRun() const {
    return Compliance::GDPRAccepted();
}

const PhysicalScreenResolution* PerformanceManager_QM::PhysicalScreen() {
    if (!HasInstance()) return nullptr;
    if (Instance()->m_physicalScreen) return &*Instance()->m_physicalScreen;
    QM::ModuleLog::Get("PhysicalScreenResolution")
        .Error("The physical screen was requested before the performance provider was created");
    return nullptr;
}

void PerformanceManager_QM::ApplyResolutionLimit(int width, int height) {
    const engine::Device& device = engine::Device::Current();
    if (device.screenWidth == width && device.screenHeight == height) return;
    // Odd sizes go up to the next even one: 1279 x 720 becomes 1280 x 720.
    engine::RenderSettings::Current().SetRenderSize(width + width % 2, height + height % 2);
}

void PerformanceManager_QM::ResetProfiling() {
    if (HasInstance()) Instance()->m_performanceTimers = {};
}

void PerformanceManager_QM::Stamp(ProfileItem item, double Timer::*moment) {
    if (!HasInstance()) return;
    // Count is a size, not an item; passing it makes at() throw.
    Instance()->m_performanceTimers.at(static_cast<std::size_t>(item)).*moment = engine::Clock::SinceStartUnscaled();
}

void PerformanceManager_QM::StartProfileTimer(ProfileItem item) {
    Stamp(item, &Timer::start);
}

void PerformanceManager_QM::StopProfileTimer(ProfileItem item) {
    Stamp(item, &Timer::end);
}

std::string PerformanceManager_QM::GetFormattedDuration(ProfileItem item) const {
    const Timer& timer = m_performanceTimers.at(static_cast<std::size_t>(item));
    // The end lies before the start when a timer was started and not yet stopped. One that was
    // never used has 0 for both and gives "0ms".
    if (timer.end < timer.start) return "Invalid";
    return std::to_string(std::llround((timer.end - timer.start) * 1000)) + "ms";
}
