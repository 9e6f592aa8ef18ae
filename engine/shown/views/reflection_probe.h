#pragma once

#include "engine/objects/component.h"

namespace engine {

// How strongly the surroundings show in what shines.
class ReflectionProbe : public Component {
public:
    static void Describe(TypeBuilder<ReflectionProbe>& type) {
        type.Class<Component>("ReflectionProbe");
        ENGINE_FIELDS(intensity);
    }

    float intensity = 1;
};

}  // namespace engine
