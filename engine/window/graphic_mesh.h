#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/canvas/frame_renderer.h"
#include "engine/window/patches.h"

namespace engine {

// A graphic as it is sent to the graphics device. Its place in the world and the alpha of its groups are worked in
// already, so that many are drawn in one call.
class GraphicMesh {
public:
    struct Vertex {
        Vec3 position;
        Vec2 uv;
        Vec2 uv2;
        Color32 color;
    };
    // What its triangles need. Those of different kinds never overlap.
    enum Kind { Opaque, Plain, Textured, KindCount };

    // With a texture, large rectangles are cut into patches of it.
    struct Cutting {
        const Texture* texture = nullptr;
        float pixelsPerUnit = 0;  // of the world
    };
    void Build(const DrawnMesh& mesh, const Cutting& cutting);

    std::vector<Vertex> vertices;
    std::array<std::vector<std::uint16_t>, KindCount> indices;
    bool repeats = false;  // texture coordinates go beyond the texture's edges
    Bounds bounds;         // in the world

private:
    void Place(const DrawnMesh& mesh);
    bool IsSeparateRectangles(const std::vector<std::uint16_t>& triangles) const;
    void CutRectangle(std::uint16_t first, const Cutting& cutting);
    void AddRectangle(std::size_t first, Kind kind);

    Patches m_patches;
};

}  // namespace engine
