#pragma once

#include <vector>

#include "engine/content/content.h"

namespace engine {

// Triangles and the vertices that they join. A mesh may have several parts, each drawn with a material of its own.
class Mesh : public Asset {
public:
    static void Describe(TypeBuilder<Mesh>& type);
    static Mesh& New(std::string name = {});  // empty

    // Each list has one entry a vertex, or none.
    std::vector<Vec3> vertices;
    std::vector<Vec3> normals;
    std::vector<Vec2> uv;
    std::vector<Vec2> uv2;
    std::vector<Color32> colors;

    int PartCount() const { return static_cast<int>(m_triangles.size()); }
    const std::vector<int>& Triangles(int part = 0) const;        // three vertices each
    void SetTriangles(std::vector<int> triangles, int part = 0);  // raises an error for vertices that don't exist
    void Clear();
    void RecalculateNormals();  // each the mean of the triangles that meet in its vertex
    Bounds GetBounds() const;

private:
    std::vector<std::vector<int>> m_triangles;
};

}  // namespace engine
