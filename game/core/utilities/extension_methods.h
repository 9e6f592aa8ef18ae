#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>

#include "engine/base/math.h"

namespace engine {
class AsyncOperation;
class Camera;
class Graphic;
class RectTransform;
class SceneObject;
}  // namespace engine

namespace QM {

// Small operations on scene objects, rectangles of the canvas, colours and flags.
class ExtensionMethods {
public:
    // --- Searches below an object, inactive ones too; none when nothing matches
    // All direct children first (by name or "path/like/this"), then each child's whole subtree in turn.
    static engine::SceneObject* FindDeepChild(const engine::SceneObject& parent, std::string_view name);
    // Depth first. 0: direct children only; below 0: without limit.
    static engine::SceneObject* FindNestedChild(const engine::SceneObject& parent, std::string_view name,
                                                int maxNestedDepth);

    // --- Changes to a hierarchy. Nothing happens for null.
    static void DestroyChildren(engine::SceneObject* parent);
    static void DestroyActiveChildren(engine::SceneObject* parent);  // those that are switched on themselves
    static void DestroySiblings(engine::SceneObject* source);        // all but itself
    static void SetLayerRecursively(engine::SceneObject* object, int newLayer);

    // "grandparent > parent > name", with at most that many ancestors; -1 means 100.
    static std::string GetObjectPath_Dev(const engine::SceneObject* object, int depth = -1);

    // --- Rectangles and cameras
    // Without a camera, the canvas lies on the screen itself.
    static bool Contains(const engine::RectTransform& rect, engine::Vec2 screenPos, const engine::Camera* uiCamera);
    static engine::Rect GetWorldRect(const engine::RectTransform& rect);
    // What moves `rect` into `container`; centres it where it is too large.
    static engine::Vec2 BestOffsetToAvoidOverlap(const engine::Rect& rect, const engine::Rect& container);
    static engine::Rect ScreenToWorldRect(const engine::Camera& screenCamera, const engine::Rect& screenRect);
    static constexpr engine::Vec3 ToVector3XZ(engine::Vec2 source) { return {source.x, 0, source.y}; }

    static void SetAlpha(engine::Graphic& graphic, float alpha);
    static std::string ToHex(engine::Color color, bool includeAlpha);  // "#FF0000"

    template <class E>
    requires std::is_enum_v<E>
    static constexpr E SetFlag(E variable, E flag, bool value) {
        const auto all = static_cast<std::uint64_t>(variable);
        const auto one = static_cast<std::uint64_t>(flag);
        return static_cast<E>(value ? all | one : all & ~one);
    }

    // Done, or only waiting for its activation.
    static bool IsDoneOrReady(const engine::AsyncOperation* operation);
};

}  // namespace QM
