#pragma once

#include "game/camera/battle/camera_base.h"

// Frames a rectangle of the ground, by moving its engine camera back along that one's own axis.
class PlacementCamera : public CameraClamped {
public:
    static void Describe(engine::TypeBuilder<PlacementCamera>& type);

    void SetEnclosedPoints(engine::Rect worldEnclosedRect);  // x and z; ignored while the camera is active

private:
    float m_borderMargin = 2;
    engine::Rect m_worldEnclosedRect;
};
