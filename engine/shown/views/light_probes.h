#pragma once

#include <vector>

#include "engine/objects/component.h"

namespace engine {

// The light that comes to a point from all around: for red, green and blue the nine spherical harmonics of order two.
struct LightProbe {
    static void Describe(TypeBuilder<LightProbe>& type);

    Vec3 position;                   // in the world
    std::vector<Vec3> coefficients;  // missing ones are 0
};

// A scene's probes, while it is enabled.
class LightProbes : public Component {
public:
    static void Describe(TypeBuilder<LightProbes>& type);
    static const LightProbe* Nearest(Vec3 point);  // none without any
    static LightProbes* InForce();                 // those that were enabled last, or put into force; none without any
    void PutIntoForce();

    void OnEnabled() override { PutIntoForce(); }

    std::vector<LightProbe> probes;
};

}  // namespace engine
