/*
 * Cuts graphics to rectangles or to drawn shapes. Masks are found by walking up the parents, and
 * graphics are reached by walking down the children; both walks stop at a canvas that sorts on its
 * own, so they agree on what a mask covers. Turning a mask on or off marks the graphics below it.
 * Enabled rectangle masks also stand in a process-wide list, which UpdateClipping goes through to
 * hand out clip rectangles that have changed.
 */
#include "engine/canvas/mask.h"

#include <algorithm>

#include "engine/base/guard.h"
#include "engine/base/process_state.h"
#include "engine/canvas/graphic.h"

namespace engine {
namespace {

struct EnabledMasks {
    std::vector<Ref<RectMask>> list;
};

bool HasOwnOrder(const SceneObject& object) {
    const Canvas* const canvas = object.GetComponent<Canvas>();
    return canvas && canvas->IsActiveAndEnabled() && canvas->OverridesSorting();
}

// The mask is tested before the sorting order, so a mask beside an own-order canvas still covers
// its own object and what is below. A null object gives null.
template <class Mask>
Mask* MaskOver(const SceneObject* object) {
    for (; object; object = object->Parent()) {
        Mask* const mask = object->GetComponent<Mask>();
        if (mask && mask->IsActiveAndEnabled()) return mask;
        if (HasOwnOrder(*object)) return nullptr;
    }
    return nullptr;
}

// The order of the first object isn't tested, to match MaskOver. An inactive child is skipped with
// its whole subtree.
template <class Visit>
void ForEachGraphic(const SceneObject& object, const Visit& visit) {
    for (Graphic* graphic : object.GetComponents<Graphic>()) visit(*graphic);
    for (const Ref<SceneObject>& child : object.Children()) {
        if (child && child->IsActive() && !HasOwnOrder(*child)) ForEachGraphic(*child, visit);
    }
}

void MarkMasksBelow(const SceneObject& object) {
    ForEachGraphic(object, [](Graphic& graphic) { graphic.MarkMasks(); });
}

}  // namespace

Rect BoundsIn(const Matrix4& matrix, const Rect& rect) {
    const Vec3 first = matrix.Point({rect.x, rect.y, 0});
    Vec2 low{first.x, first.y}, high = low;
    // All four corners count, since a turn can make any of them the outermost: (0, 0) to (2, 2)
    // turned left by 90 degrees gives {-2, 0, 2, 2}.
    for (const Vec3 corner : {Vec3{rect.x, rect.YMax(), 0}, {rect.XMax(), rect.YMax(), 0}, {rect.XMax(), rect.y, 0}}) {
        const Vec3 point = matrix.Point(corner);
        low = {std::min(low.x, point.x), std::min(low.y, point.y)};
        high = {std::max(high.x, point.x), std::max(high.y, point.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// --- Rectangles

void RectMask::Describe(TypeBuilder<RectMask>& type) {
    type.Class<CanvasComponent>("RectMask");
}

RectMask* RectMask::Over(const SceneObject& object) {
    return MaskOver<RectMask>(&object);
}

Rect RectMask::CanvasRect() const {
    const Canvas* const canvas = Canvas::Above(sceneObject());
    const Matrix4 worldToCanvas = canvas ? canvas->RootCanvas().LocalToWorld().Inverse() : Matrix4{};
    const Rect own = BoundsIn(worldToCanvas * transform().LocalToWorld(), rectTransform().GetRect());
    // MaskOver starts at the parent here and would miss an own-order canvas on this object.
    const SceneObject* const parent = HasOwnOrder(sceneObject()) ? nullptr : sceneObject().Parent();
    const RectMask* const above = MaskOver<RectMask>(parent);
    if (!above) return own;
    const Rect outer = above->CanvasRect();
    const float x = std::max(own.x, outer.x), y = std::max(own.y, outer.y);
    // Rectangles that lie apart give size 0, not a negative one: 0 to 100 under 150 to 250 has x
    // 150 and width max(0, 100 - 150) = 0.
    return {x, y, std::max(0.0f, std::min(own.XMax(), outer.XMax()) - x),
            std::max(0.0f, std::min(own.YMax(), outer.YMax()) - y)};
}

bool RectMask::IsRaycastLocationValid(Vec2 screenPoint, const Camera* camera) const {
    return rectTransform().ContainsScreenPoint(screenPoint, camera);
}

void RectMask::OnEnabled() {
    ProcessState<EnabledMasks>().list.emplace_back(this);
    // An empty optional equals no rectangle, so the next ClipIfMoved tells the graphics even if
    // nothing has moved.
    m_toldRect.reset();
    MarkMasksBelow(sceneObject());
}

void RectMask::OnDisabled() {
    std::erase(ProcessState<EnabledMasks>().list, this);
    MarkMasksBelow(sceneObject());
}

void RectMask::ClipIfMoved() {
    const Rect rect = CanvasRect();
    if (rect == m_toldRect) return;
    m_toldRect = rect;
    ForEachGraphic(sceneObject(), [&](Graphic& graphic) {
        // Graphics under a nearer rectangle mask are left to that one, whose CanvasRect already
        // contains this cut.
        if (graphic.IsMaskable() && Over(graphic.sceneObject()) == this) graphic.SetClipRect(rect, true);
    });
}

void UpdateClipping() {
    // Walks a copy, since a mask enabled or disabled meanwhile changes the list.
    for (const Ref<RectMask>& mask : std::vector(ProcessState<EnabledMasks>().list)) {
        if (mask) Guarded(mask.Get(), "clipping", [&] { mask->ClipIfMoved(); });
    }
}

// --- Shapes

void ShapeMask::Describe(TypeBuilder<ShapeMask>& type) {
    type.Class<CanvasComponent>("ShapeMask");
    type.Field("showGraphic", &ShapeMask::m_showGraphic);
}

ShapeMask* ShapeMask::Around(const Graphic& graphic) {
    const SceneObject* at = &graphic.sceneObject();
    for (ShapeMask* mask = MaskOver<ShapeMask>(at); mask; mask = MaskOver<ShapeMask>(at)) {
        const SceneObject& object = mask->sceneObject();
        const Graphic* const shape = object.GetComponent<Graphic>();
        // A graphic isn't cut by the mask that it gives the shape to, and a mask without a graphic
        // cuts nothing; in both cases the search goes on above.
        if (shape && shape != &graphic) return mask;
        if (HasOwnOrder(object)) return nullptr;
        at = object.Parent();
    }
    return nullptr;
}

bool ShapeMask::IsRaycastLocationValid(Vec2 screenPoint, const Camera* camera) const {
    return rectTransform().ContainsScreenPoint(screenPoint, camera);
}

void ShapeMask::OnEnabled() {
    MarkMasksBelow(sceneObject());
}

void ShapeMask::OnDisabled() {
    MarkMasksBelow(sceneObject());
}

}  // namespace engine
