#pragma once

#include "engine/content/loading.h"
#include "engine/objects/scene_object.h"

namespace engine {

// The member "place" of an object in content: gives it its rectangle, and what it asks of a row or column around it.
//     "fill"    { "fill": 48 }    { "at": "TopLeft", "size": [320, "fill"], "margin": 48, "offset": [0, -8] }
// With a size alone, the group around it says where it lies.
void PlaceOnCanvas(SceneObject& object, const ContentNode& node, Loading& loading);

}  // namespace engine
