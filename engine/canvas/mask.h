#pragma once

#include <optional>

#include "engine/canvas/canvas_component.h"
#include "engine/canvas/raycast_filter.h"

namespace engine {

class Graphic;

// Masks reach down to the next canvas with a sorting order of its own: what it draws is not cut.

// Shows only what lies inside its rectangle. What is outside can't be hit either.
class RectMask : public CanvasComponent, public RaycastFilter {
public:
    static void Describe(TypeBuilder<RectMask>& type);
    static RectMask* Over(const SceneObject& object);  // the nearest enabled one on the object or above it, or none

    Rect CanvasRect() const;  // in units of the root canvas, cut by the rectangle masks above; may be empty

    bool IsRaycastLocationValid(Vec2 screenPoint, const Camera* camera) const override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend void UpdateClipping();
    void ClipIfMoved();

    std::optional<Rect> m_toldRect;  // the last that the graphics below heard of
};

// Shows what is below it only where the graphic on its own object draws something. Without one it does nothing.
class ShapeMask : public CanvasComponent, public RaycastFilter {
public:
    static void Describe(TypeBuilder<ShapeMask>& type);
    static ShapeMask* Around(const Graphic& graphic);  // the nearest that cuts the graphic, or none

    bool ShowsGraphic() const { return m_showGraphic; }
    void SetShowGraphic(bool shows) { m_showGraphic = shows; }

    bool IsRaycastLocationValid(Vec2 screenPoint, const Camera* camera) const override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    bool m_showGraphic = true;
};

// Rectangle masks that have moved tell what is below them. Once a frame, before meshes are built.
void UpdateClipping();

// The smallest upright rectangle around another one, seen through a matrix.
Rect BoundsIn(const Matrix4& matrix, const Rect& rect);

}  // namespace engine
