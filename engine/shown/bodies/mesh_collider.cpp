/*
 * Moves the corners of each triangle into the world and tests the ray against them there, keeping
 * the nearest meeting. The ray itself is never changed, so distances need no conversion and no
 * matrix is inverted.
 */
#include "engine/shown/bodies/mesh_collider.h"

#include "engine/objects/transform.h"

namespace engine {
namespace {

std::optional<float> MeetsTriangle(const Ray& ray, Vec3 a, Vec3 b, Vec3 c) {
    constexpr float c_seam = 1e-5f;  // no ray slips through between two triangles
    const Vec3 toB = b - a, toC = c - a, across = Cross(ray.direction, toC), fromA = ray.origin - a;
    const float size = Dot(toB, across);
    // The ray runs parallel to the triangle, or the triangle has no area. The sign of `size` is
    // not looked at, which is why both sides count.
    if (size == 0) return std::nullopt;
    const Vec3 up = Cross(fromA, toB);
    const float alongB = Dot(fromA, across) / size, alongC = Dot(ray.direction, up) / size;
    const float distance = Dot(toC, up) / size;
    const bool inside = alongB >= -c_seam && alongC >= -c_seam && alongB + alongC <= 1 + c_seam;
    return inside && distance >= 0 ? std::optional(distance) : std::nullopt;
}

}  // namespace

void MeshCollider::Describe(TypeBuilder<MeshCollider>& type) {
    type.Class<Collider>("MeshCollider");
    ENGINE_FIELDS(mesh);
}

std::optional<float> MeshCollider::Meets(const Ray& ray) const {
    std::optional<float> nearest;
    const Matrix4 toWorld = transform().LocalToWorld();
    // Without a mesh the loop doesn't run and the answer is none.
    for (int part = 0; mesh && part < mesh->PartCount(); ++part) {
        const std::vector<int>& triangles = mesh->Triangles(part);
        const auto corner = [&](std::size_t i) { return toWorld.Point(mesh->vertices.at(triangles[i]) + center); };
        // Written as a sum because `size() - 2` would wrap round for an empty list.
        for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
            const std::optional<float> met = MeetsTriangle(ray, corner(i), corner(i + 1), corner(i + 2));
            if (met && (!nearest || *met < *nearest)) nearest = met;
        }
    }
    return nearest;
}

}  // namespace engine
