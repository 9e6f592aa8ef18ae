/*
 * Places a camera so that a given rectangle of the ground fits its view. It centres its own
 * transform on the rectangle, measures how large that looks along the engine camera's axes, and
 * derives the distance from the lens. The same rectangle again is ignored, so a change of lens
 * alone doesn't reframe.
 */
#include "game/camera/battle/placement_camera.h"

#include <algorithm>
#include <cmath>
#include <numbers>

void PlacementCamera::Describe(engine::TypeBuilder<PlacementCamera>& type) {
    type.Class<CameraClamped>("PlacementCamera");
    ENGINE_FIELDS(m_borderMargin);
}

void PlacementCamera::SetEnclosedPoints(engine::Rect worldEnclosedRect) {
    if (WasActive() || worldEnclosedRect == m_worldEnclosedRect || !CameraComponent()) return;
    const engine::Rect& rect = m_worldEnclosedRect = worldEnclosedRect;
    transform().SetPosition({rect.Center().x, 0, rect.Center().y});

    // The extent of a rectangle along an axis is that of its two sides together.
    const engine::Matrix4 toCamera = CameraTransform().LocalToWorld().Inverse();
    const engine::Vec3 across = toCamera.Direction({rect.width, 0, 0}), along = toCamera.Direction({0, 0, rect.height});
    const float extent = std::max(std::abs(across.x) + std::abs(along.x), std::abs(across.y) + std::abs(along.y));
    const float slope = std::tan(CameraComponent()->fieldOfView / 2 * std::numbers::pi_v<float> / 180);
    if (slope <= 0) return;
    const engine::Vec3 place = CameraTransform().LocalPosition();
    // Half the extent plus the margin, divided by the slope, is the distance: an extent of 30 with
    // a margin of 2 and a 60 degree lens gives 17 / 0.577, about 29.4 units back.
    CameraTransform().SetLocalPosition({place.x, place.y, -(extent / 2 + m_borderMargin) / slope});
}
