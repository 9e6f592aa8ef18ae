/*
 * Helpers that search and change the scene hierarchy, convert rectangles between spaces, and
 * handle colours and loading state. They keep no state of their own. The searches and the layer
 * change recurse through the children, while the selective destroy methods share one loop that
 * takes a condition.
 */
#include "game/core/utilities/extension_methods.h"

#include <cstdio>

#include "engine/canvas/graphic.h"
#include "engine/canvas/rect_transform.h"
#include "engine/objects/scene_object.h"
#include "engine/shown/views/camera.h"
#include "engine/time/async_operation.h"

namespace QM {

namespace {

// From the last child to the first.
template <class Condition>
void DestroyChildrenIf(engine::SceneObject& parent, Condition condition) {
    // Counting down keeps the indexes still to come valid even if a destroyed child leaves the
    // list at once.
    for (int last = parent.ChildCount() - 1; last >= 0; --last) {
        if (condition(parent.Child(last))) engine::Destroy(&parent.Child(last));
    }
}

// Works on one axis. A span from 90 to 110 in a container from 0 to 100 gives -10. A span from 0
// to 120 is too large, so the centres are aligned: 50 - 60 = -10.
float OffsetInto(float min, float size, float containerMin, float containerSize) {
    const float max = min + size;
    const float containerMax = containerMin + containerSize;
    if (size > containerSize) return containerMin + containerSize / 2 - (min + size / 2);
    if (min < containerMin) return containerMin - min;
    if (max > containerMax) return containerMax - max;
    return 0;
}

}  // namespace

engine::SceneObject* ExtensionMethods::FindDeepChild(const engine::SceneObject& parent, std::string_view name) {
    if (engine::SceneObject* const child = parent.FindChild(name)) return child;
    for (int i = 0; i < parent.ChildCount(); ++i) {
        // The search finishes one child's subtree before the next child's, so a deep match under
        // the first child wins over a shallower one under the second.
        if (engine::SceneObject* const found = FindDeepChild(parent.Child(i), name)) return found;
    }
    return nullptr;
}

engine::SceneObject* ExtensionMethods::FindNestedChild(const engine::SceneObject& parent, std::string_view name,
                                                       int maxNestedDepth) {
    for (int i = 0; i < parent.ChildCount(); ++i) {
        engine::SceneObject& child = parent.Child(i);
        if (child.Name() == name) return &child;
        // A negative depth only moves further from 0 as it is passed down, so it never stops the
        // descent.
        if (maxNestedDepth == 0) continue;
        if (engine::SceneObject* const found = FindNestedChild(child, name, maxNestedDepth - 1)) return found;
    }
    return nullptr;
}

void ExtensionMethods::DestroyChildren(engine::SceneObject* parent) {
    if (!parent) return;
    for (const engine::Ref<engine::SceneObject>& child : parent->Children()) engine::Destroy(child.Get());
}

void ExtensionMethods::DestroyActiveChildren(engine::SceneObject* parent) {
    if (parent) DestroyChildrenIf(*parent, [](const engine::SceneObject& child) { return child.IsActive(); });
}

void ExtensionMethods::DestroySiblings(engine::SceneObject* source) {
    // An object without a parent is left alone, even if there are other objects without one.
    if (!source || !source->Parent()) return;
    DestroyChildrenIf(*source->Parent(), [&](const engine::SceneObject& child) { return &child != source; });
}

void ExtensionMethods::SetLayerRecursively(engine::SceneObject* object, int newLayer) {
    if (!object) return;
    object->SetLayer(newLayer);
    for (int i = 0; i < object->ChildCount(); ++i) SetLayerRecursively(&object->Child(i), newLayer);
}

std::string ExtensionMethods::GetObjectPath_Dev(const engine::SceneObject* object, int depth) {
    if (!object) return "(null)";
    std::string path = object->Name();
    if (depth == -1) depth = 100;
    // Each ancestor is put in front, so the path grows towards the root. A depth of 0 gives the
    // object's name alone.
    for (object = object->Parent(); object && depth > 0; object = object->Parent(), --depth) {
        path = object->Name() + " > " + path;
    }
    return path;
}

bool ExtensionMethods::Contains(const engine::RectTransform& rect, engine::Vec2 screenPos,
                                const engine::Camera* uiCamera) {
    return rect.ContainsScreenPoint(screenPos, uiCamera);
}

// The position is where the pivot lies, so the corner is found by stepping back from it. A width
// of 200 at scale 0.5 with pivot 0.5 and position 300 gives a left edge of 250 and a width of 100.
// Rotation plays no part.
engine::Rect ExtensionMethods::GetWorldRect(const engine::RectTransform& rect) {
    const engine::Vec3 scale = rect.LossyScale();
    const engine::Vec3 position = rect.Position();
    const float width = rect.GetRect().width * scale.x;
    const float height = rect.GetRect().height * scale.y;
    return {position.x - width * rect.Pivot().x, position.y - height * rect.Pivot().y, width, height};
}

engine::Vec2 ExtensionMethods::BestOffsetToAvoidOverlap(const engine::Rect& rect, const engine::Rect& container) {
    return {OffsetInto(rect.x, rect.width, container.x, container.width),
            OffsetInto(rect.y, rect.height, container.y, container.height)};
}

// Converts two opposite corners at depth 0 and keeps the x and y between them.
engine::Rect ExtensionMethods::ScreenToWorldRect(const engine::Camera& screenCamera, const engine::Rect& screenRect) {
    const engine::Vec3 min = screenCamera.ScreenToWorld({screenRect.x, screenRect.y, 0});
    const engine::Vec3 max = screenCamera.ScreenToWorld({screenRect.XMax(), screenRect.YMax(), 0});
    return {min.x, min.y, max.x - min.x, max.y - min.y};
}

void ExtensionMethods::SetAlpha(engine::Graphic& graphic, float alpha) {
    engine::Color color = graphic.GetColor();
    color.a = alpha;
    graphic.SetColor(color);
}

std::string ExtensionMethods::ToHex(engine::Color color, bool includeAlpha) {
    const engine::Color32 bytes = engine::ToColor32(color);
    // Room for "#", eight digits and the closing zero. The alpha digits come last, so taking 7
    // characters instead of 9 drops just them.
    char text[10];
    std::snprintf(text, sizeof(text), "#%02X%02X%02X%02X", bytes.r, bytes.g, bytes.b, bytes.a);
    return std::string(text, includeAlpha ? 9 : 7);
}

bool ExtensionMethods::IsDoneOrReady(const engine::AsyncOperation* operation) {
    if (!operation) return false;
    // While activation is held back, a progress of 0.9 is enough. Once activation is allowed, only
    // IsDone counts.
    return operation->IsDone() || (!operation->AllowsActivation() && operation->Progress() >= 0.9f);
}

}  // namespace QM
