#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "engine/base/math.h"

namespace engine {

struct CanvasVertex {
    Vec3 position;  // in the graphic's rectangle, seen from its pivot
    Color32 color;
    Vec2 uv0;
    Vec2 uv1;
    Vec3 normal{0, 0, -1};
    Vec4 tangent{1, 0, 0, -1};
    bool operator==(const CanvasVertex&) const = default;
};

// The mesh of a graphic while it is built: vertices, and triangles that name three of them each.
class VertexStream {
public:
    static constexpr int MaxVertices = 65000;

    void Clear();
    int VertexCount() const { return static_cast<int>(m_vertices.size()); }
    const CanvasVertex& Vertex(int index) const { return m_vertices.at(index); }
    void SetVertex(int index, const CanvasVertex& vertex) { m_vertices.at(index) = vertex; }
    const std::vector<CanvasVertex>& Vertices() const { return m_vertices; }
    const std::vector<std::uint16_t>& Indices() const { return m_indices; }

    void AddVertex(const CanvasVertex& vertex);  // raises an error beyond the most that a mesh can have
    void AddTriangle(int a, int b, int c);
    // Corners in the order (min, min), (min, max), (max, max), (max, min).
    void AddQuad(const std::array<CanvasVertex, 4>& corners);
    void AddQuad(Vec2 min, Vec2 max, Color32 color, Vec2 uvMin, Vec2 uvMax);

    // The same as a list without indices, three vertices a triangle (a quad gives its corners 0, 1, 2, 2, 3, 0), and
    // built again from one.
    void ExportTriangles(std::vector<CanvasVertex>& vertices) const;
    void SetTriangles(std::span<const CanvasVertex> vertices);

private:
    std::vector<CanvasVertex> m_vertices;
    std::vector<std::uint16_t> m_indices;
};

}  // namespace engine
