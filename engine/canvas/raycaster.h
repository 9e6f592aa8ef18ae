#pragma once

#include <vector>

#include "engine/canvas/pointer_event.h"

namespace engine {

// Lets the canvas beside it take input.
class CanvasRaycaster : public CanvasComponent {
public:
    static void Describe(TypeBuilder<CanvasRaycaster>& type);
};

// Everything that takes input at a point of the screen, the uppermost first.
std::vector<RaycastHit> RaycastAll(Vec2 screenPoint);

}  // namespace engine
