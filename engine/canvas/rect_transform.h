#pragma once

#include "engine/objects/transform.h"

namespace engine {

class Camera;

// The place of an object on the canvas: a rectangle that hangs on its parent's by two anchors.
class RectTransform : public Transform {
public:
    static void Describe(TypeBuilder<RectTransform>& type);

    Vec2 AnchorMin() const { return m_anchorMin; }  // fractions of the parent's rectangle
    Vec2 AnchorMax() const { return m_anchorMax; }
    Vec2 Pivot() const { return m_pivot; }  // a fraction of the own rectangle
    Vec2 AnchoredPosition() const { return m_anchoredPosition; }
    Vec2 SizeDelta() const { return m_sizeDelta; }
    void SetAnchorMin(Vec2 anchor) { m_anchorMin = anchor; }
    void SetAnchorMax(Vec2 anchor) { m_anchorMax = anchor; }
    void SetPivot(Vec2 pivot) { m_pivot = pivot; }
    void SetAnchoredPosition(Vec2 position) { m_anchoredPosition = position; }
    void SetSizeDelta(Vec2 size) { m_sizeDelta = size; }

    Rect GetRect() const;  // seen from the pivot

    // Whether the rectangle lies under a point of the screen, seen by the camera that draws it; none for a canvas laid
    // over the screen itself.
    bool ContainsScreenPoint(Vec2 point, const Camera* camera) const;

private:
    Vec2 m_anchorMin{0.5f, 0.5f};
    Vec2 m_anchorMax{0.5f, 0.5f};
    Vec2 m_pivot{0.5f, 0.5f};
    Vec2 m_anchoredPosition;
    Vec2 m_sizeDelta{100, 100};
};

}  // namespace engine
