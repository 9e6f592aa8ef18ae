/*
 * Times a branching recursion and the reading back of a picture, and judges the device by their
 * sum. Instance adds the component to the interface's camera, and OnCreated records it as the
 * shared first one and asks for a run. OnUpdate carries that run out once a frame was drawn, then
 * clears the request.
 */
#include "game/devtools/performance/device_performance_tests.h"

#include <chrono>

#include "engine/base/math.h"
#include "engine/base/process_state.h"
#include "engine/window/window.h"
#include "game/core/utilities/presentation_random.h"
#include "game/ui/cameras/ui_camera.h"

namespace {

struct FirstTests {
    engine::Ref<DevicePerformanceTests> first;
};

template <class Work>
double MillisecondsFor(Work work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

float Between(float least, float most) {
    return QM::PresentationRandom().Range(least, most);
}
engine::Vec3 RandomVector(float reach) {
    return {Between(-reach, reach), Between(-reach, reach), Between(-reach, reach)};
}

}  // namespace

void DevicePerformanceTests::Describe(engine::TypeBuilder<DevicePerformanceTests>& type) {
    type.Class<Component>("DevicePerformanceTests");
}

engine::Ref<DevicePerformanceTests> DevicePerformanceTests::Instance() {
    engine::Ref<DevicePerformanceTests>& first = engine::ProcessState<FirstTests>().first;
    engine::Camera* const camera = UICamera::GetMainUICamera();
    // The new component enters itself into `first` in OnCreated, so the result of AddComponent
    // isn't needed. Without a camera the reference stays empty, and a later call tries again.
    if (!first && camera) camera->sceneObject().AddComponent<DevicePerformanceTests>();
    return first;
}

void DevicePerformanceTests::OnCreated() {
    engine::Ref<DevicePerformanceTests>& first = engine::ProcessState<FirstTests>().first;
    if (!first) first = this;
    RunPerformanceTests();
}

void DevicePerformanceTests::OnUpdate() {
    if (!m_requestedPerformanceTest || !m_hasDrawn) return;
    const double readBack = MillisecondsFor([] { static_cast<void>(engine::Window::TakePicture()); });
    // The limit counts as fast: 120 ms of recursion and 80 ms of reading back make exactly 200.
    m_isDeviceHighSpec = IsHighSpec(TimeRecursion() + readBack);
    m_requestedPerformanceTest = false;
}

double DevicePerformanceTests::TimeRecursion() {
    m_uselessList.clear();
    return MillisecondsFor([this] { Recurse(0); });
}

int DevicePerformanceTests::Recurse(int depth) {
    constexpr int c_deepest = 19;
    const engine::Quat turn = engine::Quat::AngleAxis(Between(0, 15), RandomVector(1));
    m_uselessList.push_back((turn * RandomVector(10)).x > Between(0, 10));
    // Depths 20 and 21 end a branch. From depth 0 that makes 35421 calls, each adding one element
    // to the list.
    return depth > c_deepest ? 1 : Recurse(depth + 1) + Recurse(depth + 2);
}
