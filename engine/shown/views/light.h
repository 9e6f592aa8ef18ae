#pragma once

#include "engine/objects/component.h"

namespace engine {

enum class LightKind { Directional, Point, Spot };
const EnumTable& EnumTableOf(LightKind);

// Lights the scene while it is active and enabled: along its object's forward direction, or from its place.
class Light : public Component {
public:
    static void Describe(TypeBuilder<Light>& type);

    LightKind kind = LightKind::Directional;
    Color color;
    float intensity = 1;
    float range = 10;      // of points and spots
    float spotAngle = 30;  // degrees, the whole cone
    bool castsShadows = false;
    // So that no surface lies in its own shadow: how far the shadow begins behind it, and beside it.
    float shadowBias = 0.05f;
    float shadowNormalBias = 0.4f;
    float shadowNearPlane = 0.2f;  // room before the nearest thing that casts one
    float shadowStrength = 1;      // 0: none is seen
    int shadowMapSize = 0;         // 0: as the render settings say
};

}  // namespace engine
