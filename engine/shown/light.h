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
};

}  // namespace engine
