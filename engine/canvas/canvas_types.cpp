#include "engine/canvas/canvas_types.h"

#include "engine/canvas/graphic.h"
#include "engine/canvas/rect_transform.h"

namespace engine {

void RegisterCanvasTypes() {
    TypeRegistry::Add<RectTransform>();
    TypeRegistry::Add<Graphic>();
    TypeRegistry::Add<TextLabel>();
}

}  // namespace engine
