#include "engine/canvas/mask.h"

namespace engine {

void RectMask::Describe(TypeBuilder<RectMask>& type) {
    type.Class<CanvasComponent>("RectMask");
}

Rect RectMask::CanvasRect() const {
    return {};
}

bool RectMask::IsRaycastLocationValid(Vec2 screenPoint, const Camera* camera) const {
    return rectTransform().ContainsScreenPoint(screenPoint, camera);
}

void RectMask::OnEnabled() {}
void RectMask::OnDisabled() {}
void RectMask::OnRectSizeChanged() {}

void ShapeMask::Describe(TypeBuilder<ShapeMask>& type) {
    type.Class<CanvasComponent>("ShapeMask");
    type.Field("showGraphic", &ShapeMask::m_showGraphic);
}

void ShapeMask::SetShowGraphic(bool shows) {
    m_showGraphic = shows;
}

bool ShapeMask::IsRaycastLocationValid(Vec2 screenPoint, const Camera* camera) const {
    return rectTransform().ContainsScreenPoint(screenPoint, camera);
}

void ShapeMask::OnEnabled() {}
void ShapeMask::OnDisabled() {}

void UpdateClipping() {}

}  // namespace engine
