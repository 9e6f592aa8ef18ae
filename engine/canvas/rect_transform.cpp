#include "engine/canvas/rect_transform.h"

#include "engine/shown/camera.h"
#include "engine/types/type_info.h"

namespace engine {

void RectTransform::Describe(TypeBuilder<RectTransform>& type) {
    type.Class<Transform>("RectTransform");
    type.Field("anchorMin", &RectTransform::m_anchorMin);
    type.Field("anchorMax", &RectTransform::m_anchorMax);
    type.Field("pivot", &RectTransform::m_pivot);
    type.Field("anchoredPosition", &RectTransform::m_anchoredPosition);
    type.Field("sizeDelta", &RectTransform::m_sizeDelta);
}

Rect RectTransform::GetRect() const {
    const auto* above = dynamic_cast<const RectTransform*>(Parent());
    const Rect parent = above ? above->GetRect() : Rect{};
    const Vec2 anchored = m_anchorMax - m_anchorMin;
    const Vec2 size = Vec2{parent.width * anchored.x, parent.height * anchored.y} + m_sizeDelta;
    return {-m_pivot.x * size.x, -m_pivot.y * size.y, size.x, size.y};
}

bool RectTransform::ContainsScreenPoint(Vec2 point, const Camera* camera) const {
    const Ray ray = camera ? camera->ScreenRay(point) : Ray{{point.x, point.y, 0}};
    const Vec3 origin = InverseTransformPoint(ray.origin);
    const Vec3 direction = InverseTransformPoint(ray.At(1)) - origin;
    if (direction.z == 0) return false;  // seen from its edge
    const float distance = -origin.z / direction.z;
    if (camera && distance < 0) return false;  // behind it
    const Vec3 hit = origin + direction * distance;
    return GetRect().Contains({hit.x, hit.y});
}

}  // namespace engine
