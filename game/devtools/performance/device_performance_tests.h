#pragma once

#include <vector>

#include "engine/objects/component.h"
#include "engine/shown/views/camera_hooks.h"

// Judges by two short tasks whether the device is a fast one. It lies beside a camera, and works once that has drawn a
// frame: being created asks for a first run.
class DevicePerformanceTests : public engine::Component, public engine::CameraHooks {
public:
    static void Describe(engine::TypeBuilder<DevicePerformanceTests>& type);

    static engine::Ref<DevicePerformanceTests> Instance();  // added to the interface's camera when first asked for
    void RunPerformanceTests() { m_requestedPerformanceTest = true; }
    bool IsRunPending() const { return m_requestedPerformanceTest; }
    bool IsCurrentDeviceHighSpec() const { return m_isDeviceHighSpec; }  // by the last run; false before any
    static bool IsHighSpec(double milliseconds) { return milliseconds <= c_testTimeHighSpecThreshold; }

    void OnCreated() override;
    void OnUpdate() override;

private:
    static constexpr double c_testTimeHighSpecThreshold = 200;

    void OnAfterRender() override { m_hasDrawn = true; }
    double TimeRecursion();
    int Recurse(int depth);

    std::vector<bool> m_uselessList;  // what the work writes, so that it can't be left out
    bool m_requestedPerformanceTest = false;
    bool m_isDeviceHighSpec = false;
    bool m_hasDrawn = false;
};
