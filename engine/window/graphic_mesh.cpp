#include "engine/window/graphic_mesh.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <limits>

#include "engine/window/bounds.h"

namespace engine {
namespace {

constexpr std::array<std::uint16_t, 6> c_cornersOfQuad{0, 1, 2, 2, 3, 0};
constexpr std::size_t c_mostRectanglesCut = 16;
constexpr float c_leastPatchSide = 16;  // pixels: smaller ones cost more as triangles than they save
constexpr int c_mostHalvings = 6;       // of each side, so that the patches of a rectangle can be numbered

Color32 Tinted(Color32 color, Color32 tint) {
    const auto times = [](int a, int b) { return static_cast<std::uint8_t>((a * b + 127) / 255); };
    return {times(color.r, tint.r), times(color.g, tint.g), times(color.b, tint.b), times(color.a, tint.a)};
}

// In one colour, and upright in the world as in its texture.
bool IsUprightRectangle(const GraphicMesh::Vertex* quad) {
    const GraphicMesh::Vertex &low = quad[0], &high = quad[2];
    const auto isAt = [&](const GraphicMesh::Vertex& corner, const auto& x, const auto& y) {
        return corner.position == Vec3{x.position.x, y.position.y, low.position.z} &&
               corner.uv == Vec2{x.uv.x, y.uv.y} && corner.color == low.color;
    };
    return isAt(quad[1], low, high) && isAt(high, high, high) && isAt(quad[3], high, low);
}

bool RectanglesOverlap(const GraphicMesh::Vertex* a, const GraphicMesh::Vertex* b) {
    const Vec3 low = Highest(Lowest(a[0].position, a[2].position), Lowest(b[0].position, b[2].position));
    const Vec3 high = Lowest(Highest(a[0].position, a[2].position), Highest(b[0].position, b[2].position));
    return low.x < high.x && low.y < high.y;
}

int HalvingsOf(float pixels) {
    const auto patches = static_cast<unsigned>(std::min(pixels / c_leastPatchSide, 1.0f * (1 << c_mostHalvings)));
    return std::max(static_cast<int>(std::bit_width(patches)) - 1, 0);
}

}  // namespace

void GraphicMesh::Build(const DrawnMesh& mesh, const Cutting& cutting) {
    Place(mesh);
    for (std::vector<std::uint16_t>& ofKind : indices) ofKind.clear();
    const std::vector<std::uint16_t>& triangles = mesh.graphic->Indices();
    if (!cutting.texture || !IsSeparateRectangles(triangles)) {
        indices[Textured] = triangles;
        return;
    }
    const std::size_t count = vertices.size();
    for (std::uint16_t first = 0; first < count; first += 4) CutRectangle(first, cutting);
}

void GraphicMesh::Place(const DrawnMesh& mesh) {
    const Matrix4& placement = mesh.placements.front();
    constexpr float c_far = std::numeric_limits<float>::max();
    Vec3 low{c_far, c_far, c_far}, high = -low;
    vertices.clear();
    repeats = false;
    for (const CanvasVertex& vertex : mesh.graphic->Vertices()) {
        Color32 color = vertex.color;
        color.a = static_cast<std::uint8_t>(std::clamp(static_cast<float>(color.a) * mesh.alpha + 0.5f, 0.0f, 255.0f));
        const Vec3 at = placement.Point(vertex.position);
        low = Lowest(low, at);
        high = Highest(high, at);
        vertices.push_back({at, vertex.uv0, vertex.uv1, color});
        const auto [u, v] = vertex.uv0;
        repeats |= std::min(u, v) < -0.001f || std::max(u, v) > 1.001f;
    }
    bounds = {(low + high) / 2, (high - low) / 2};
}

bool GraphicMesh::IsSeparateRectangles(const std::vector<std::uint16_t>& triangles) const {
    const std::size_t count = vertices.size() / 4;
    if (count > c_mostRectanglesCut || vertices.size() != count * 4 || triangles.size() != count * 6) return false;
    for (std::size_t i = 0; i < triangles.size(); ++i) {
        if (triangles[i] != i / 6 * 4 + c_cornersOfQuad[i % 6]) return false;
    }
    for (std::size_t one = 0; one < vertices.size(); one += 4) {
        if (!IsUprightRectangle(&vertices[one])) return false;
        for (std::size_t other = 0; other < one; other += 4) {
            if (RectanglesOverlap(&vertices[one], &vertices[other])) return false;
        }
    }
    return true;
}

void GraphicMesh::CutRectangle(std::uint16_t first, const Cutting& cutting) {
    const Vertex low = vertices[first], high = vertices[first + 2];
    if (low.color.a == 0) return;
    const float width = std::abs(high.position.x - low.position.x) * cutting.pixelsPerUnit;
    const float height = std::abs(high.position.y - low.position.y) * cutting.pixelsPerUnit;
    if (!(width * height >= 4 * c_leastPatchSide * c_leastPatchSide)) return AddRectangle(first, Textured);

    const Patches::Wish wish{low.uv.x, low.uv.y, high.uv.x, high.uv.y, repeats, HalvingsOf(width), HalvingsOf(height)};
    const std::vector<Patch>& patches = m_patches.Of(*cutting.texture, wish);
    if (vertices.size() + 4 * patches.size() > VertexStream::MaxVertices) return AddRectangle(first, Textured);
    for (const Patch& patch : patches) {
        const Vec2 places[]{patch.low, {patch.low.x, patch.high.y}, patch.high, {patch.high.x, patch.low.y}};
        bool hides = true;
        for (std::size_t corner = 0; corner < 4; ++corner) {
            const auto [x, y] = places[corner];
            Vertex& vertex = vertices.emplace_back(low);
            vertex.position.x = std::lerp(low.position.x, high.position.x, x);
            vertex.position.y = std::lerp(low.position.y, high.position.y, y);
            vertex.uv = {std::lerp(low.uv.x, high.uv.x, x), std::lerp(low.uv.y, high.uv.y, y)};
            if (patch.isPlain) vertex.color = Tinted(patch.corners[corner], low.color);
            hides &= vertex.color.a == 255;
        }
        AddRectangle(vertices.size() - 4, !patch.isPlain ? Textured : hides ? Opaque : Plain);
    }
}

void GraphicMesh::AddRectangle(std::size_t first, Kind kind) {
    for (const std::uint16_t corner : c_cornersOfQuad)
        indices[kind].push_back(static_cast<std::uint16_t>(first + corner));
}

}  // namespace engine
