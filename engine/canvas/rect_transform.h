#pragma once

#include <array>
#include <optional>

#include "engine/objects/transform.h"

namespace engine {

class Camera;

enum class Axis { Horizontal, Vertical };

inline float& Along(Axis axis, Vec2& v) {
    return axis == Axis::Horizontal ? v.x : v.y;
}
inline float Along(Axis axis, const Vec2& v) {
    return axis == Axis::Horizontal ? v.x : v.y;
}

// The place of an object on the canvas: a rectangle that hangs on its parent's by two anchors. Its local x and y follow
// from them; writing a position moves the anchored position. Anchors and pivot leave position and size delta as they
// are, so the rectangle moves.
class RectTransform : public Transform {
public:
    static void Describe(TypeBuilder<RectTransform>& type);
    static RectTransform* Of(const SceneObject& object);  // none for another kind of transform

    Vec2 AnchorMin() const { return m_anchorMin; }  // fractions of the parent's rectangle
    Vec2 AnchorMax() const { return m_anchorMax; }
    Vec2 Pivot() const { return m_pivot; }  // a fraction of the own rectangle
    Vec2 AnchoredPosition() const { return m_anchoredPosition; }
    Vec2 SizeDelta() const { return m_sizeDelta; }  // the size, less that between the anchors
    void SetAnchorMin(Vec2 anchor) { Set(m_anchorMin, anchor); }
    void SetAnchorMax(Vec2 anchor) { Set(m_anchorMax, anchor); }
    void SetPivot(Vec2 pivot);
    void SetAnchoredPosition(Vec2 position) { Set(m_anchoredPosition, position); }
    void SetSizeDelta(Vec2 size) { Set(m_sizeDelta, size); }

    // From the lower left anchor to the lower left corner, and from the upper right ones.
    Vec2 OffsetMin() const;
    Vec2 OffsetMax() const;
    void SetOffsetMin(Vec2 offset);
    void SetOffsetMax(Vec2 offset);

    Rect GetRect() const;                 // seen from the pivot
    void SetSize(Axis axis, float size);  // whatever the anchors
    // Anchors at the parent's upper left, so that the size delta is the size. For whoever lays out children.
    void PlaceFromTopLeft(Axis axis, float distance, float size);

    std::array<Vec3, 4> WorldCorners() const;  // bottom left, top left, top right, bottom right
    Rect WorldRect() const;                    // by position and scale alone: rotation is ignored

    // Where a point of the screen falls on the rectangle's plane, seen from the pivot by the camera that draws it; no
    // camera for a canvas laid over the screen itself. None when the plane is seen from its edge or lies behind.
    std::optional<Vec2> ScreenToLocal(Vec2 point, const Camera* camera) const;
    bool ContainsScreenPoint(Vec2 point, const Camera* camera) const;

    Vec3 LocalPosition() const override;
    RectTransform* ParentRect() const;  // none under another kind of transform

    void OnEnabled() override;
    void OnDisabled() override;
    void OnParentChanged() override;
    void OnChildrenChanged() override;

private:
    void Set(Vec2& field, Vec2 value);
    void PutAt(Vec3 localPosition) override;
    void RefusePosition();
    Vec2 Size() const;
    Vec2 AnchorPoint() const;  // where the pivot lies in the parent at anchored position 0
    void Changed();
    void TellSize();

    Vec2 m_anchorMin{0.5f, 0.5f};
    Vec2 m_anchorMax{0.5f, 0.5f};
    Vec2 m_pivot{0.5f, 0.5f};
    Vec2 m_anchoredPosition;
    Vec2 m_sizeDelta{100, 100};
    Vec2 m_toldSize;  // the last that others heard of
};

}  // namespace engine
