#include "engine/canvas/raycaster.h"

namespace engine {

void CanvasRaycaster::Describe(TypeBuilder<CanvasRaycaster>& type) {
    type.Class<CanvasComponent>("CanvasRaycaster");
}

std::vector<RaycastHit> RaycastAll(Vec2 /*screenPoint*/) {
    return {};
}

}  // namespace engine
