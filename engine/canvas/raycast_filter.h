#pragma once

#include "engine/base/math.h"

namespace engine {

class Camera;

// Has a say in whether a point of the screen hits what lies on its object or below it.
class RaycastFilter {
public:
    virtual bool IsRaycastLocationValid(Vec2 screenPoint, const Camera* camera) const = 0;

protected:
    ~RaycastFilter() = default;
};

}  // namespace engine
