/*
 * Converts points between world, viewport and screen, builds the matrix for drawing, and keeps the
 * list of enabled cameras that Main searches. The screen conversions go through the viewport ones,
 * and those rest on HalfSizeAt, which gets its aspect from PixelRect. Zoom and shift enter the
 * point conversions and WorldToClip alike, so a change to one must be made in the other, or points
 * no longer match what is drawn.
 */
#include "engine/shown/views/camera.h"

#include <numbers>
#include <vector>

#include "engine/base/process_state.h"
#include "engine/device/device.h"
#include "engine/objects/layers.h"
#include "engine/objects/scene_object.h"

namespace engine {

namespace {

struct EnabledCameras {
    std::vector<Ref<Camera>> all;
};

}  // namespace

const EnumTable& EnumTableOf(ClearMode) {
    static constexpr EnumMember members[] = {{"Skybox", 0}, {"Color", 1}, {"Depth", 2}, {"Nothing", 3}};
    static constexpr EnumTable table{"ClearMode", members};
    return table;
}

void Camera::Describe(TypeBuilder<Camera>& type) {
    type.Class<Component>("Camera");
    ENGINE_FIELDS(orthographic, fieldOfView, orthographicSize, nearPlane, farPlane, depth, clearMode, background,
                  viewport);
    type.Field<LoadLayerMask>("layers", &Camera::layers);
    ENGINE_FIELDS(zoom, shift, target);
}

// The list keeps the order of enabling, so of several tagged cameras the one enabled first wins.
Camera* Camera::Main() {
    for (const Ref<Camera>& camera : ProcessState<EnabledCameras>().all) {
        if (camera && camera->sceneObject().Tag() == "MainCamera") return camera.Get();
    }
    return nullptr;
}

void Camera::OnEnabled() {
    ProcessState<EnabledCameras>().all.emplace_back(this);
}

void Camera::OnDisabled() {
    std::erase(ProcessState<EnabledCameras>().all, this);
}

// A viewport of {0.5, 0, 0.5, 1} on a 1920 by 1080 screen gives {960, 0, 960, 1080}.
Rect Camera::PixelRect() const {
    const Device& device = Device::Current();
    const auto width = static_cast<float>(target ? target->Width() : device.screenWidth);
    const auto height = static_cast<float>(target ? target->Height() : device.screenHeight);
    return {viewport.x * width, viewport.y * height, viewport.width * width, viewport.height * height};
}

float Camera::Aspect() const {
    const Rect pixels = PixelRect();
    return pixels.height > 0 ? pixels.width / pixels.height : 1.0f;
}

// In perspective the size grows with the distance: 60 degrees at distance 10 give a half height of
// 10 * tan(30 degrees), about 5.77, and zoom 2 halves that.
Vec2 Camera::HalfSizeAt(float distance) const {
    const float radians = fieldOfView * std::numbers::pi_v<float> / 180;
    const float halfHeight = (orthographic ? orthographicSize : distance * std::tan(radians / 2)) / zoom;
    return {halfHeight * Aspect(), halfHeight};
}

Vec3 Camera::WorldToViewport(Vec3 world) const {
    const Vec3 seen = transform().Rotation().Inverse() * (world - transform().Position());
    const Vec2 half = HalfSizeAt(seen.z);
    if (half.x == 0 || half.y == 0) return {0.5f, 0.5f, seen.z};  // in the plane of the camera itself
    return {(seen.x / half.x + 1) / 2 - shift.x, (seen.y / half.y + 1) / 2 - shift.y, seen.z};
}

// Undoes WorldToViewport in reverse order, so the shift is added before the point is scaled.
Vec3 Camera::ViewportToWorld(Vec3 point) const {
    const Vec2 half = HalfSizeAt(point.z);
    const Vec3 seen{((point.x + shift.x) * 2 - 1) * half.x, ((point.y + shift.y) * 2 - 1) * half.y, point.z};
    return transform().Position() + transform().Rotation() * seen;
}

Vec3 Camera::WorldToScreen(Vec3 world) const {
    const Rect pixels = PixelRect();
    const Vec3 point = WorldToViewport(world);
    return {pixels.x + point.x * pixels.width, pixels.y + point.y * pixels.height, point.z};
}

Vec3 Camera::ScreenToWorld(Vec3 point) const {
    const Rect pixels = PixelRect();
    if (pixels.width <= 0 || pixels.height <= 0) return transform().Position();
    return ViewportToWorld({(point.x - pixels.x) / pixels.width, (point.y - pixels.y) / pixels.height, point.z});
}

Ray Camera::ScreenRay(Vec2 point) const {
    // Two points under the same pixel, one unit of depth apart, give the direction in either
    // projection.
    const Vec3 start = ScreenToWorld({point.x, point.y, nearPlane});
    return {start, Normalized(ScreenToWorld({point.x, point.y, nearPlane + 1}) - start)};
}

Matrix4 Camera::WorldToClip() const {
    const Vec2 half = HalfSizeAt(1);
    const float range = farPlane - nearPlane, sum = farPlane + nearPlane;
    Matrix4 seenToClip;
    auto& m = seenToClip.m;
    m[0] = {1 / half.x, 0, 0, 0};
    m[1] = {0, 1 / half.y, 0, 0};
    const int middle = orthographic ? 3 : 2;  // what the shift grows with: nothing, or the depth
    // Twice the shift, as clip space is 2 wide where the viewport is 1. In perspective it is
    // multiplied by the depth because the division by w takes that out again.
    m[0][middle] = -2 * shift.x;
    m[1][middle] = -2 * shift.y;
    if (orthographic) {
        m[2] = {0, 0, 2 / range, -sum / range};
    } else {
        // With near 1 and far 3 the row is {0, 0, 2, -3}: depth 1 gives -1 / 1 = -1, depth 3 gives
        // 3 / 3 = 1.
        m[2] = {0, 0, sum / range, -2 * farPlane * nearPlane / range};
        m[3] = {0, 0, 1, 0};
    }
    const Quat turnedBack = transform().Rotation().Inverse();
    // TRS turns before it moves, so the negated position must be turned back as well.
    return seenToClip * Matrix4::TRS(turnedBack * -transform().Position(), turnedBack, {1, 1, 1});
}

}  // namespace engine
