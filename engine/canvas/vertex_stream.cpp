/*
 * Collects the vertices and 16-bit indices of a mesh, and converts between that form and a plain
 * list of three vertices a triangle. Quads and lists both go through AddVertex, which keeps the
 * limit on vertices.
 */
#include "engine/canvas/vertex_stream.h"

#include "engine/base/error.h"

namespace engine {

void VertexStream::Clear() {
    m_vertices.clear();
    m_indices.clear();
}

void VertexStream::AddVertex(const CanvasVertex& vertex) {
    if (VertexCount() == MaxVertices) throw Error("a mesh on the canvas has room for 65000 vertices");
    m_vertices.push_back(vertex);
}

void VertexStream::AddTriangle(int a, int b, int c) {
    // The numbers aren't checked; MaxVertices lies below 65536, so the number of any vertex in the
    // stream fits.
    for (const int vertex : {a, b, c}) m_indices.push_back(static_cast<std::uint16_t>(vertex));
}

void VertexStream::AddQuad(const std::array<CanvasVertex, 4>& corners) {
    // Taken before the corners are added: with 4 vertices present, the triangles are 4, 5, 6 and
    // 6, 7, 4.
    const int first = VertexCount();
    for (const CanvasVertex& corner : corners) AddVertex(corner);
    AddTriangle(first, first + 1, first + 2);
    AddTriangle(first + 2, first + 3, first);
}

void VertexStream::AddQuad(Vec2 min, Vec2 max, Color32 color, Vec2 uvMin, Vec2 uvMax) {
    const auto corner = [&](float x, float y, float u, float v) {
        CanvasVertex vertex;
        vertex.position = {x, y, 0};
        vertex.color = color;
        vertex.uv0 = {u, v};
        return vertex;
    };
    AddQuad({corner(min.x, min.y, uvMin.x, uvMin.y), corner(min.x, max.y, uvMin.x, uvMax.y),
             corner(max.x, max.y, uvMax.x, uvMax.y), corner(max.x, min.y, uvMax.x, uvMin.y)});
}

void VertexStream::ExportTriangles(std::vector<CanvasVertex>& vertices) const {
    vertices.clear();
    for (const std::uint16_t index : m_indices) vertices.push_back(m_vertices[index]);
}

void VertexStream::SetTriangles(std::span<const CanvasVertex> vertices) {
    Clear();
    // An incomplete triangle at the end is dropped: 7 vertices give two triangles. The span must
    // not view this stream's own vertices, which Clear has just removed.
    for (std::size_t i = 0; i + 2 < vertices.size(); i += 3) {
        const int first = VertexCount();
        for (std::size_t corner = 0; corner < 3; ++corner) AddVertex(vertices[i + corner]);
        AddTriangle(first, first + 1, first + 2);
    }
}

}  // namespace engine
