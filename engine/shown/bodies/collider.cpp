/*
 * Measures where rays meet boxes, balls and capsules, and which point of a shape lies closest to a
 * given one. Boxes are handled in their own space, balls and capsules in the world with their
 * scaled sizes. FirstHit and AllHits share ForEachHit, which picks the colliders that count and
 * asks each for its distance through Meets. Distances count in lengths of the ray's direction, so
 * they are world distances only if that length is 1.
 */
#include "engine/shown/bodies/collider.h"

#include <algorithm>

#include "engine/objects/layers.h"
#include "engine/objects/scene.h"

namespace engine {

namespace {

// Where the ray first meets a ball, seen from outside.
std::optional<float> MeetsBall(const Ray& ray, Vec3 center, float radius) {
    const Vec3 toRay = ray.origin - center;
    const float outside = Dot(toRay, toRay) - radius * radius;
    const float along = Dot(toRay, ray.direction);
    // The discriminant of the quadratic equation for the distance; below 0 the line misses the
    // ball. From (0, 0, -5) towards +z at a ball of radius 1 around the origin, `outside` is 24,
    // `along` -5 and `inside` 1, so the distance is 5 - 1 = 4.
    const float inside = along * along - Dot(ray.direction, ray.direction) * outside;
    // None if the ray starts in or on the ball or doesn't approach it. A direction of zero has
    // `along` 0 and ends here too, before the division.
    if (outside <= 0 || along >= 0 || inside < 0) return std::nullopt;
    return (-along - std::sqrt(inside)) / Dot(ray.direction, ray.direction);
}

// The same for a tube around the line from `start` to `end`, without its ends.
std::optional<float> MeetsTube(const Ray& ray, Vec3 start, Vec3 end, float radius) {
    const Vec3 axis = end - start;
    // The squared length, which is what the projections below divide by.
    const float length = Dot(axis, axis);
    if (length <= 0) return std::nullopt;
    const auto acrossAxis = [&](Vec3 v) { return v - axis * (Dot(v, axis) / length); };
    // Flattened along the axis, the tube is a ball around the origin. The flattened direction is
    // not made one long again, so the distance also holds for the real ray. A ray exactly along
    // the axis has no direction left and meets nothing here.
    const std::optional<float> met = MeetsBall({acrossAxis(ray.origin - start), acrossAxis(ray.direction)}, {}, radius);
    if (!met) return std::nullopt;
    // The height as a part of the axis, 0 at `start` and 1 at `end`; a meeting beyond either
    // belongs to no part of the tube.
    const float height = Dot(ray.At(*met) - start, axis) / length;
    return height >= 0 && height <= 1 ? met : std::nullopt;
}

Vec3 ClosestInBall(Vec3 point, Vec3 center, float radius) {
    return Length(point - center) <= radius ? point : center + Normalized(point - center) * radius;
}

std::optional<float> Nearest(std::initializer_list<std::optional<float>> meetings) {
    std::optional<float> nearest;
    for (const std::optional<float>& met : meetings) {
        if (met && (!nearest || *met < *nearest)) nearest = met;
    }
    return nearest;
}

}  // namespace

const EnumTable& EnumTableOf(CapsuleAxis) {
    // Placed uses the same numbers to pick the scale of an axis, so X, Y and Z must stay 0, 1 and
    // 2.
    static constexpr EnumMember members[] = {{"X", 0}, {"Y", 1}, {"Z", 2}};
    static constexpr EnumTable table{"CapsuleAxis", members};
    return table;
}

void Collider::Describe(TypeBuilder<Collider>& type) {
    type.Class<Component>("Collider");
    ENGINE_FIELDS(center, isTrigger);
}

void BoxCollider::Describe(TypeBuilder<BoxCollider>& type) {
    type.Class<Collider>("BoxCollider");
    ENGINE_FIELDS(size);
}

void SphereCollider::Describe(TypeBuilder<SphereCollider>& type) {
    type.Class<Collider>("SphereCollider");
    ENGINE_FIELDS(radius);
}

void CapsuleCollider::Describe(TypeBuilder<CapsuleCollider>& type) {
    type.Class<Collider>("CapsuleCollider");
    ENGINE_FIELDS(radius, height, axis);
}

std::optional<float> BoxCollider::Meets(const Ray& ray) const {
    const Vec3 scale = transform().LossyScale();
    // A box flattened to nothing on one axis has a matrix without an inverse.
    if (scale.x == 0 || scale.y == 0 || scale.z == 0) return std::nullopt;
    // Seen from the box, which keeps distances along the ray: the direction is not made one long again.
    const Matrix4 toBox = transform().LocalToWorld().Inverse();
    const Vec3 origin = toBox.Point(ray.origin) - center;
    const Vec3 direction = toBox.Direction(ray.direction);
    const float origins[] = {origin.x, origin.y, origin.z};
    const float directions[] = {direction.x, direction.y, direction.z};
    const float halves[] = {std::abs(size.x) / 2, std::abs(size.y) / 2, std::abs(size.z) / 2};

    // Each axis bounds the ray between two planes. The ray is in the box from the last entry to
    // the first exit: with halves of 0.5, from z = -3 towards +z, the z axis gives 2.5 and 3.5.
    float enter = -std::numeric_limits<float>::infinity(), leave = std::numeric_limits<float>::infinity();
    for (int i = 0; i < 3; ++i) {
        // Parallel to these two planes: either outside them for good, or not bounded by them.
        // Dividing by 0 could give NaN.
        if (directions[i] == 0) {
            if (std::abs(origins[i]) > halves[i]) return std::nullopt;
            continue;
        }
        const float one = (-halves[i] - origins[i]) / directions[i], other = (halves[i] - origins[i]) / directions[i];
        enter = std::max(enter, std::min(one, other));
        leave = std::min(leave, std::max(one, other));
    }
    // A negative entry means that the ray starts inside or that the box is behind it.
    if (enter < 0 || enter > leave) return std::nullopt;
    return enter;
}

Vec3 Collider::ClosestPoint(Vec3) const {
    // MeshCollider keeps this answer, so Overlap treats a mesh as the single point at its center.
    return transform().TransformPoint(center);
}

Vec3 BoxCollider::ClosestPoint(Vec3 point) const {
    const Vec3 local = transform().InverseTransformPoint(point) - center;
    // The absolute side keeps the lower bound of clamp below the upper one when a size is
    // negative.
    const auto within = [](float at, float side) { return std::clamp(at, -std::abs(side) / 2, std::abs(side) / 2); };
    return transform().TransformPoint(center +
                                      Vec3{within(local.x, size.x), within(local.y, size.y), within(local.z, size.z)});
}

float SphereCollider::RadiusInWorld() const {
    const Vec3 scale = transform().LossyScale();
    // Scale (1, -3, 2) makes a radius of 0.5 into 1.5.
    return radius * std::max({std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)});
}

std::optional<float> SphereCollider::Meets(const Ray& ray) const {
    return MeetsBall(ray, transform().TransformPoint(center), RadiusInWorld());
}

Vec3 SphereCollider::ClosestPoint(Vec3 point) const {
    return ClosestInBall(point, transform().TransformPoint(center), RadiusInWorld());
}

CapsuleCollider::InWorld CapsuleCollider::Placed() const {
    const Vec3 scale = transform().LossyScale();
    const float scales[] = {std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)};
    const int along = static_cast<int>(axis);
    // The thickness follows the larger scale of the two axes across the capsule; for Y these are Z
    // and X.
    const float thickness = radius * std::max(scales[(along + 1) % 3], scales[(along + 2) % 3]);

    const Vec3 half =
        Vec3{axis == CapsuleAxis::X ? 1.0f : 0, axis == CapsuleAxis::Y ? 1.0f : 0, axis == CapsuleAxis::Z ? 1.0f : 0} *
        (height / 2);
    const Vec3 middle = transform().TransformPoint(center);
    const Vec3 tip = transform().TransformPoint(center + half) - middle;
    // The height includes the round ends, so they are taken off. Height 2 and radius 0.5 unscaled
    // leave 0.5 each way from the middle. If the capsule is thicker than long, 0 is left and it
    // becomes a ball.
    const float straight = std::max(Length(tip) - thickness, 0.0f);
    return {middle, Normalized(tip) * straight, thickness};
}

Vec3 CapsuleCollider::ClosestPoint(Vec3 point) const {
    const auto [middle, end, thickness] = Placed();
    // -1 and 1 are the two ends of the straight piece. Without such a piece, the middle is used
    // and nothing is divided by 0.
    const float along = Dot(end, end) > 0 ? std::clamp(Dot(point - middle, end) / Dot(end, end), -1.0f, 1.0f) : 0;
    return ClosestInBall(point, middle + end * along, thickness);
}

std::optional<float> CapsuleCollider::Meets(const Ray& ray) const {
    const auto [middle, end, thickness] = Placed();
    return Nearest({MeetsTube(ray, middle - end, middle + end, thickness), MeetsBall(ray, middle - end, thickness),
                    MeetsBall(ray, middle + end, thickness)});
}

namespace {

template <class Visit>
void ForEachHit(const Ray& ray, float maximumDistance, int layers, const Visit& visit) {
    // Taken out here so that even the default of all layers leaves it out.
    layers &= ~LayerMask(LayerByName("Ignore Raycast"));
    for (Collider* const collider : Scenes::FindAll<Collider>()) {
        if (!collider->Enabled() || !((layers >> collider->sceneObject().Layer()) & 1)) continue;
        const std::optional<float> distance = collider->Meets(ray);
        // A hit exactly at the maximum distance counts. Triggers are reported like other
        // colliders.
        if (distance && *distance <= maximumDistance) visit(RayHit{collider, *distance, ray.At(*distance)});
    }
}

}  // namespace

std::optional<RayHit> FirstHit(const Ray& ray, float maximumDistance, int layers) {
    std::optional<RayHit> first;
    ForEachHit(ray, maximumDistance, layers, [&](const RayHit& hit) {
        // Of two hits at the same distance, the one found first stays.
        if (!first || hit.distance < first->distance) first = hit;
    });
    return first;
}

std::vector<RayHit> AllHits(const Ray& ray, float maximumDistance, int layers) {
    std::vector<RayHit> hits;
    ForEachHit(ray, maximumDistance, layers, [&](const RayHit& hit) { hits.push_back(hit); });
    return hits;
}

}  // namespace engine
