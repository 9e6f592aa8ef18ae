/*
 * Reads screen and pointer for the cameras and projects screen points onto the plane y = 0.
 */
#include "game/camera/battle/camera_math.h"

#include "engine/device/device.h"
#include "engine/shown/views/camera.h"
#include "game/core/components/input_qm.h"

namespace CameraMath {

engine::Vec2 ScreenSize() {
    const engine::Device& device = engine::Device::Current();
    return {static_cast<float>(device.screenWidth), static_cast<float>(device.screenHeight)};
}

float ScreenAspect() {
    const engine::Vec2 size = ScreenSize();
    return size.x > 0 && size.y > 0 ? size.x / size.y : c_sixteenByNine;
}

engine::Vec2 PointerPosition() {
    const engine::Vec3 position = QM::Input_QM::PrimaryTouchPosition();
    return {position.x, position.y};
}

engine::Vec3 GroundUnder(const engine::Camera& camera, engine::Vec2 screenPoint) {
    const engine::Ray ray = camera.ScreenRay(screenPoint);
    // From a height of 10 with a direction y of -0.5 the distance is 20. A level ray gets -1,
    // which avoids a division by zero and counts as a miss.
    const float distance = ray.direction.y == 0 ? -1 : -ray.origin.y / ray.direction.y;
    if (distance <= 0) return {};
    const engine::Vec3 hit = ray.At(distance);
    return {hit.x, 0, hit.z};
}

}  // namespace CameraMath
