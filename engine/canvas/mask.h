#pragma once

#include "engine/canvas/canvas_component.h"
#include "engine/canvas/raycast_filter.h"

namespace engine {

// Shows only what lies inside its rectangle. What is outside can't be hit either.
class RectMask : public CanvasComponent, public RaycastFilter {
public:
    static void Describe(TypeBuilder<RectMask>& type);

    Rect CanvasRect() const;  // in units of the root canvas, cut by the rectangle masks above; may be empty

    bool IsRaycastLocationValid(Vec2 screenPoint, const Camera* camera) const override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnRectSizeChanged() override;
};

// Shows what is below it only where the graphic on its own object draws something.
class ShapeMask : public CanvasComponent, public RaycastFilter {
public:
    static void Describe(TypeBuilder<ShapeMask>& type);

    bool ShowsGraphic() const { return m_showGraphic; }
    void SetShowGraphic(bool shows);

    bool IsRaycastLocationValid(Vec2 screenPoint, const Camera* camera) const override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    bool m_showGraphic = true;
};

// The enabled masks clip and cull what is below them. CanvasUpdate does it when clipping was marked.
void UpdateClipping();

}  // namespace engine
