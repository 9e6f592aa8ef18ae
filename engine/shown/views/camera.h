#pragma once

#include "engine/objects/component.h"
#include "engine/shown/pictures/texture.h"

namespace engine {

enum class ClearMode { Skybox, Color, Depth, Nothing };
const EnumTable& EnumTableOf(ClearMode);

// Looks along its object's forward direction, onto its part of the screen. Screen points are pixels from the bottom
// left, viewport points go from 0 to 1 over the camera's part of it; the z of either is the depth before the camera,
// negative behind it.
class Camera : public Component {
public:
    static void Describe(TypeBuilder<Camera>& type);

    static Camera* Main();  // the enabled one that is tagged "MainCamera", or none

    bool orthographic = false;
    float fieldOfView = 60;      // degrees from bottom to top
    float orthographicSize = 5;  // half the height
    float nearPlane = 0.3f;
    float farPlane = 1000;
    float depth = 0;  // higher is drawn later
    ClearMode clearMode = ClearMode::Skybox;
    Color background{0, 0, 0, 1};
    Rect viewport{0, 0, 1, 1};  // the part of the screen, in fractions of it
    float zoom = 1;             // 2 shows half the width and height,
    Vec2 shift;                 // with the middle moved by this part of them
    Ref<Texture> target;        // drawn on, in place of the screen
    Ref<Texture> effectTarget;  // drawn on in place of either, for a hook that then passes it on
    int layers = -1;            // the layers that it sees, one bit each

    Rect PixelRect() const;
    float Aspect() const;  // width divided by height

    Vec3 WorldToViewport(Vec3 world) const;
    Vec3 ViewportToWorld(Vec3 point) const;
    Vec3 WorldToScreen(Vec3 world) const;
    Vec3 ScreenToWorld(Vec3 point) const;
    Ray ScreenRay(Vec2 point) const;  // from the near plane into the scene
    Matrix4 WorldToClip() const;      // -1 to 1 over what it sees, the depth too, once divided by w

    void OnEnabled() override;
    void OnDisabled() override;

private:
    Vec2 HalfSizeAt(float distance) const;
};

}  // namespace engine
