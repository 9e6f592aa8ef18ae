/*
 * Judges how the device is held from the camera's axes. The last answer lives in process state and
 * is returned when there is no camera.
 */
#include "game/ar/session/ar_orientation.h"

#include <cmath>

#include "engine/base/process_state.h"
#include "engine/objects/transform.h"
#include "game/ar/session/ar_view.h"

AROrientation::Holding AROrientation::GetArDeviceOrientation() {
    constexpr float c_upright = 0.7f;
    Holding& last = engine::ProcessState<Holding>();
    const engine::Camera* const camera = ARView::CurrentCamera();
    // A vertical part of 0.7 means a tilt of about 44 degrees.
    if (!camera || std::abs(camera->transform().Forward().y) >= c_upright) return last;
    last.isHorizontal = !ARView::IsOn() || camera->transform().Up().y > c_upright;
    last.clockwise = camera->transform().Right().y <= 0;
    return last;
}
