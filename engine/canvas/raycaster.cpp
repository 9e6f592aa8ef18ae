/*
 * Finds what takes input at a point of the screen by going through the canvases against their
 * drawing order, and through the graphics of each likewise, so that the hits come out with the
 * uppermost first. A graphic has to pass its own state, its rectangle, the raycaster of its canvas
 * and the filters up its parents before it is added.
 */
#include "engine/canvas/raycaster.h"

#include <ranges>

#include "engine/base/guard.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/interface_of.h"
#include "engine/canvas/raycast_filter.h"

namespace engine {
namespace {

// Without a camera there is no picture for the point to miss.
bool Shows(const Camera* camera, Vec2 screenPoint) {
    return !camera || (camera->IsActiveAndEnabled() && camera->PixelRect().Contains(screenPoint));
}

// A canvas with an order of its own is drawn outside the masks above it.
bool LeavesMasks(const SceneObject& object) {
    const Canvas* const canvas = object.GetComponent<Canvas>();
    return canvas && canvas->Enabled() && canvas->OverridesSorting();
}

bool PassesFilters(const SceneObject& object, Vec2 screenPoint, const Camera* camera) {
    if (!CanvasGroup::Over(object).blocksRaycasts) return false;
    // An object that leaves the masks still has its own filters asked. The walk ends after it, so
    // those on its parents have no say.
    for (const SceneObject* at = &object; at; at = LeavesMasks(*at) ? nullptr : at->Parent()) {
        for (const Component* component : at->Components()) {
            const auto* const filter = component->Enabled() ? InterfaceOf<RaycastFilter>(*component) : nullptr;
            if (filter && !filter->IsRaycastLocationValid(screenPoint, camera)) return false;
        }
    }
    return true;
}

// The raycaster has to sit beside the graphic's own canvas: one further up doesn't count.
CanvasRaycaster* RaycasterOf(const Graphic& graphic) {
    const Canvas* const canvas = graphic.GetCanvas();
    CanvasRaycaster* const raycaster = canvas ? canvas->GetComponent<CanvasRaycaster>() : nullptr;
    return raycaster && raycaster->IsActiveAndEnabled() ? raycaster : nullptr;
}

// A faulty element or filter takes no input, but leaves the rest of the canvas its own.
void AddIfHit(const Graphic& graphic, Vec2 screenPoint, const Camera* camera, std::vector<RaycastHit>& hits) {
    if (!graphic.IsRaycastTarget() || !graphic.IsActiveAndEnabled()) return;
    // The hit is added as the last step, so a filter that throws leaves none behind.
    Guarded(&graphic, "a ray cast", [&] {
        if (!graphic.rectTransform().ContainsScreenPoint(screenPoint, camera)) return;
        CanvasRaycaster* const raycaster = RaycasterOf(graphic);
        if (!raycaster || !PassesFilters(graphic.sceneObject(), screenPoint, camera)) return;
        hits.push_back({graphic.sceneObject(), raycaster, camera, screenPoint});
    });
}

}  // namespace

void CanvasRaycaster::Describe(TypeBuilder<CanvasRaycaster>& type) {
    type.Class<CanvasComponent>("CanvasRaycaster");
}

std::vector<RaycastHit> RaycastAll(Vec2 screenPoint) {
    std::vector<RaycastHit> hits;
    const std::vector<Ref<Canvas>> canvases = Canvas::InDrawingOrder();
    for (const Ref<Canvas>& canvas : std::views::reverse(canvases)) {
        const Camera* const camera = canvas->EventCamera();
        if (!Shows(camera, screenPoint)) continue;
        for (const Ref<Graphic>& graphic : std::views::reverse(canvas->Graphics())) {
            if (graphic) AddIfHit(*graphic, screenPoint, camera, hits);
        }
    }
    return hits;
}

}  // namespace engine
