#pragma once

#include <algorithm>

#include "engine/base/math.h"

namespace engine {
class Camera;
}

// What the cameras' glides have in common. Factors are held between 0 and 1: in a slow frame a glide arrives, and
// doesn't overshoot.
namespace CameraMath {

constexpr float c_fourByThree = 1.3333334f;
constexpr float c_sixteenByNine = 1.7777778f;

constexpr float Clamp01(float value) {
    return std::clamp(value, 0.0f, 1.0f);
}
template <class T>
constexpr T Mix(T from, T to, float factor) {
    return from + (to - from) * Clamp01(factor);
}
constexpr float InverseLerp(float from, float to, float value) {
    return from == to ? 0 : Clamp01((value - from) / (to - from));
}
constexpr float SmoothStep(float factor) {
    const float t = Clamp01(factor);
    return t * t * (3 - 2 * t);
}
// x and z; the y of the bounds stands for z.
constexpr engine::Vec3 ClampOnGround(engine::Vec3 point, engine::Vec2 min, engine::Vec2 max) {
    return {std::max(min.x, std::min(point.x, max.x)), point.y, std::max(min.y, std::min(point.z, max.y))};
}

engine::Vec2 ScreenSize();
float ScreenAspect();  // 16:9 for a screen without size
engine::Vec2 PointerPosition();
engine::Vec3 GroundUnder(const engine::Camera& camera, engine::Vec2 screenPoint);  // above the horizon: zero

}  // namespace CameraMath
