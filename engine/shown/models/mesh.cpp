/*
 * Holds the geometry of a mesh and works out its normals and bounds. The vertices are public and
 * come first: SetTriangles checks its indices against those present at that moment, and nothing
 * checks them again when the vertices change later.
 */
#include "engine/shown/models/mesh.h"

#include <algorithm>

#include "engine/shown/new_asset.h"

namespace engine {

void Mesh::Describe(TypeBuilder<Mesh>& type) {
    type.Class<Asset>("Mesh");
    ENGINE_FIELDS(vertices, normals, uv, uv2, colors);
    type.Field("triangles", &Mesh::m_triangles);
}

Mesh& Mesh::New(std::string name) {
    return NewAsset<Mesh>(std::move(name));
}

const std::vector<int>& Mesh::Triangles(int part) const {
    static const std::vector<int> none;
    // The shared empty list lets a caller ask for a part that isn't there.
    return part >= 0 && part < PartCount() ? m_triangles[static_cast<std::size_t>(part)] : none;
}

void Mesh::SetTriangles(std::vector<int> triangles, int part) {
    const int count = static_cast<int>(vertices.size());
    const bool valid = triangles.size() % 3 == 0 &&
                       std::all_of(triangles.begin(), triangles.end(), [&](int i) { return i >= 0 && i < count; });
    if (!valid || part < 0) throw Error("the triangles don't fit the vertices of the mesh \"" + Name() + "\"");
    // Parts that are skipped become empty ones: setting part 2 of a new mesh gives it three parts.
    if (part >= PartCount()) m_triangles.resize(static_cast<std::size_t>(part) + 1);
    m_triangles[static_cast<std::size_t>(part)] = std::move(triangles);
}

void Mesh::Clear() {
    vertices.clear();
    normals.clear();
    uv.clear();
    uv2.clear();
    colors.clear();
    m_triangles.clear();
}

void Mesh::RecalculateNormals() {
    normals.assign(vertices.size(), {});
    for (const std::vector<int>& triangles : m_triangles) {
        for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
            // The indices may come from content, past SetTriangles, so at() raises an error for a
            // bad one before the unchecked writes to the normals below.
            const Vec3 a = vertices.at(triangles[i]), b = vertices.at(triangles[i + 1]),
                       c = vertices.at(triangles[i + 2]);
            // A unit vector, so a large triangle counts no more than a small one.
            const Vec3 facing = Normalized(Cross(Normalized(b - a), Normalized(c - a)));
            for (std::size_t corner = 0; corner < 3; ++corner) normals[triangles[i + corner]] += facing;
        }
    }
    for (Vec3& normal : normals) normal = Normalized(normal);
}

Bounds Mesh::GetBounds() const {
    if (vertices.empty()) return {};
    Vec3 low = vertices.front(), high = low;
    for (const Vec3 v : vertices) {
        low = {std::min(low.x, v.x), std::min(low.y, v.y), std::min(low.z, v.z)};
        high = {std::max(high.x, v.x), std::max(high.y, v.y), std::max(high.z, v.z)};
    }
    // The centre and half the size: x from -1 to 3 gives 1 and 2.
    return {(low + high) / 2, (high - low) / 2};
}

}  // namespace engine
