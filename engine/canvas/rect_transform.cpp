/*
 * Works out the size and place of a rectangle from its parent's each time it is asked, and stores
 * of the results only the size last told. Size() climbs the parents as long as the anchors lie
 * apart. The setters end in Changed(), whose TellSize() carries a new size down to those children
 * whose own size follows from it.
 */
#include "engine/canvas/rect_transform.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_update.h"
#include "engine/shown/views/camera.h"

namespace engine {
namespace {

constexpr Vec2 Scaled(Vec2 a, Vec2 b) {
    return {a.x * b.x, a.y * b.y};
}

RectTransform* AsRect(Transform* transform) {
    const bool isRect = transform && transform->Type().IsA(TypeInfo::Of<RectTransform>());
    return isRect ? static_cast<RectTransform*>(transform) : nullptr;
}

}  // namespace

void RectTransform::Describe(TypeBuilder<RectTransform>& type) {
    type.Class<Transform>("RectTransform");
    type.Field("anchorMin", &RectTransform::m_anchorMin);
    type.Field("anchorMax", &RectTransform::m_anchorMax);
    type.Field("pivot", &RectTransform::m_pivot);
    type.Field("anchoredPosition", &RectTransform::m_anchoredPosition);
    type.Field("sizeDelta", &RectTransform::m_sizeDelta);
    type.Member("anchorMin", &RectTransform::AnchorMin, &RectTransform::SetAnchorMin);
    type.Member("anchorMax", &RectTransform::AnchorMax, &RectTransform::SetAnchorMax);
    type.Member("pivot", &RectTransform::Pivot, &RectTransform::SetPivot);
    type.Member("anchoredPosition", &RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition);
    type.Member("sizeDelta", &RectTransform::SizeDelta, &RectTransform::SetSizeDelta);
    type.AfterLoad(&RectTransform::RefusePosition);
}

RectTransform* RectTransform::Of(const SceneObject& object) {
    return AsRect(&object.transform());
}

RectTransform* RectTransform::ParentRect() const {
    return AsRect(Parent());
}

// --- Where it is

Vec2 RectTransform::Size() const {
    // A parent 400 wide with anchors at 0 and 1 and a size delta of -20 gives 380. Anchors that
    // coincide need no parent, which ends the climb.
    const Vec2 share = m_anchorMax - m_anchorMin;
    const RectTransform* const parent = share == Vec2{} ? nullptr : ParentRect();
    return parent ? Scaled(parent->Size(), share) + m_sizeDelta : m_sizeDelta;
}

Rect RectTransform::GetRect() const {
    const Vec2 size = Size();
    // The pivot is the origin: 200 wide with a pivot of 0.25 reaches from -50 to 150.
    return {-m_pivot.x * size.x, -m_pivot.y * size.y, size.x, size.y};
}

Vec2 RectTransform::AnchorPoint() const {
    const RectTransform* const parent = ParentRect();
    if (!parent) return {};
    // The pivot's fraction also picks the point between the anchors. With anchors at 0 and 1 and a
    // pivot of 0.25, in a parent 400 wide whose pivot is 0.5, that is (0.25 - 0.5) * 400 = -100.
    const Vec2 anchor{Lerp(m_anchorMin.x, m_anchorMax.x, m_pivot.x), Lerp(m_anchorMin.y, m_anchorMax.y, m_pivot.y)};
    return Scaled(parent->Size(), anchor - parent->m_pivot);
}

Vec3 RectTransform::LocalPosition() const {
    const Vec2 pivot = AnchorPoint() + m_anchoredPosition;
    return {pivot.x, pivot.y, Transform::LocalPosition().z};
}

Vec2 RectTransform::OffsetMin() const {
    // Position 10, size delta 100 and pivot 0.5 give -40 here and 60 for OffsetMax().
    return m_anchoredPosition - Scaled(m_sizeDelta, m_pivot);
}

Vec2 RectTransform::OffsetMax() const {
    return m_anchoredPosition + Scaled(m_sizeDelta, Vec2{1, 1} - m_pivot);
}

std::array<Vec3, 4> RectTransform::WorldCorners() const {
    const Rect rect = GetRect();
    const Matrix4 toWorld = LocalToWorld();
    return {toWorld.Point({rect.x, rect.y, 0}), toWorld.Point({rect.x, rect.YMax(), 0}),
            toWorld.Point({rect.XMax(), rect.YMax(), 0}), toWorld.Point({rect.XMax(), rect.y, 0})};
}

Rect RectTransform::WorldRect() const {
    const Rect rect = GetRect();
    const Vec3 scale = LossyScale();
    const Vec3 pivot = Position();
    return {pivot.x + rect.x * scale.x, pivot.y + rect.y * scale.y, rect.width * scale.x, rect.height * scale.y};
}

std::optional<Vec2> RectTransform::ScreenToLocal(Vec2 point, const Camera* camera) const {
    const Ray ray = camera ? camera->ScreenRay(point) : Ray{{point.x, point.y, 0}};
    const Vec3 origin = InverseTransformPoint(ray.origin);
    // The difference of two transformed points is free of the translation that each of them
    // carries.
    const Vec3 direction = InverseTransformPoint(ray.At(1)) - origin;
    if (direction.z == 0) return std::nullopt;
    // The plane is at local z 0: an origin at z -10 with a direction of z 2 meets it at 5.
    const float distance = -origin.z / direction.z;
    // Without a camera the rectangle may lie on either side of the ray's start, so a negative
    // distance counts as well.
    if (camera && distance < 0) return std::nullopt;
    const Vec3 hit = origin + direction * distance;
    return Vec2{hit.x, hit.y};
}

bool RectTransform::ContainsScreenPoint(Vec2 point, const Camera* camera) const {
    const std::optional<Vec2> local = ScreenToLocal(point, camera);
    return local && GetRect().Contains(*local);
}

// --- Writing

void RectTransform::Set(Vec2& field, Vec2 value) {
    if (value == field) return;
    field = value;
    Changed();
}

// What is drawn lies around the pivot: it has to be built anew as if the size had changed.
void RectTransform::SetPivot(Vec2 pivot) {
    if (pivot == m_pivot) return;
    m_pivot = pivot;
    Changed();
    // Size() doesn't depend on the pivot, so Changed() sends no notice on its account.
    if (sceneObject().IsActiveInHierarchy()) TellCanvasNotice(sceneObject(), &CanvasNotices::OnRectSizeChanged);
}

void RectTransform::PutAt(Vec3 localPosition) {
    // The reverse of LocalPosition(). The stored x and y stay 0, as RefusePosition() demands.
    m_anchoredPosition = Vec2{localPosition.x, localPosition.y} - AnchorPoint();
    Transform::PutAt({0, 0, localPosition.z});
}

// The stored position has only a depth here: x and y would be a second answer to the same question.
void RectTransform::RefusePosition() {
    const Vec3 stored = Transform::LocalPosition();
    if (stored.x != 0 || stored.y != 0) {
        throw Error("a RectTransform takes its place from \"anchoredPosition\", not from x and y of \"position\"");
    }
}

void RectTransform::SetOffsetMin(Vec2 offset) {
    // The upper right corner has to stay. With position 10, size delta 100 and pivot 0.5, going
    // from -40 to -20 makes the size delta 80 and the position 20, and OffsetMax() is still 60.
    const Vec2 change = offset - OffsetMin();
    m_sizeDelta = m_sizeDelta - change;
    m_anchoredPosition += Scaled(change, Vec2{1, 1} - m_pivot);
    Changed();
}

void RectTransform::SetOffsetMax(Vec2 offset) {
    const Vec2 change = offset - OffsetMax();
    m_sizeDelta += change;
    // The lower left corner stays, because the position takes the pivot's share of the growth.
    m_anchoredPosition += Scaled(change, m_pivot);
    Changed();
}

void RectTransform::SetSize(Axis axis, float size) {
    Vec2 delta = m_sizeDelta;
    // The size grows one for one with the size delta, so adding the difference works for anchors
    // that lie apart, too: from 380 to 300, a delta of -20 becomes -100.
    Along(axis, delta) += size - Along(axis, Size());
    SetSizeDelta(delta);
}

void RectTransform::PlaceFromTopLeft(Axis axis, float distance, float size) {
    // The vertical axis runs upwards, so its distances count down from anchor 1. Distance 10, size
    // 40 and pivot 0.5 give position -30 and an upper edge at -10.
    const float anchor = axis == Axis::Horizontal ? 0.0f : 1.0f;
    const float pivot = Along(axis, m_pivot);
    const float position = axis == Axis::Horizontal ? distance + size * pivot : -distance - size * (1 - pivot);
    const auto isThere = [&](const Vec2& field, float value) { return Along(axis, field) == value; };
    if (isThere(m_anchorMin, anchor) && isThere(m_anchorMax, anchor) && isThere(m_anchoredPosition, position) &&
        isThere(m_sizeDelta, size)) {
        return;
    }
    // All four are written before anyone is told: one setter after the other could tell sizes that
    // hold only in between.
    Along(axis, m_anchorMin) = Along(axis, m_anchorMax) = anchor;
    Along(axis, m_anchoredPosition) = position;
    Along(axis, m_sizeDelta) = size;
    Changed();
}

// --- Telling others

void RectTransform::Changed() {
    // Comes first, so that whoever hears of the new size and asks for the place in the world
    // doesn't get the old one.
    ForgetWorld();
    TellSize();
}

void RectTransform::TellSize() {
    const Vec2 size = Size();
    if (size == m_toldSize) return;
    // Noted before the notices go out, so that a listener that changes the size again is compared
    // with this one.
    m_toldSize = size;
    if (!sceneObject().IsActiveInHierarchy()) return;  // it looks again when it is enabled
    CanvasUpdate::Resized(*this);
    TellCanvasNotice(sceneObject(), &CanvasNotices::OnRectSizeChanged);
    for (const Ref<SceneObject>& child : sceneObject().Children()) {
        // A child whose size stays the same returns early, and the descent ends there.
        if (RectTransform* const place = child ? Of(*child) : nullptr) place->TellSize();
    }
}

void RectTransform::OnEnabled() {
    // Taken over without a notice: sizes that changed while the object was inactive are left to
    // the layout marked here.
    m_toldSize = Size();
    CanvasUpdate::MarkLayout(sceneObject());
}

void RectTransform::OnDisabled() {
    CanvasUpdate::MarkLayout(sceneObject());
}

void RectTransform::OnParentChanged() {
    // Anchors that lie apart get another size under a parent of another size.
    TellSize();
    CanvasUpdate::MarkLayout(sceneObject());
}

void RectTransform::OnChildrenChanged() {
    CanvasUpdate::MarkLayout(sceneObject());
    if (Canvas* const canvas = Canvas::Above(sceneObject())) canvas->MarkOrder();
}

}  // namespace engine
