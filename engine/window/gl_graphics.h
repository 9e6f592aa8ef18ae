#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <span>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/canvas/frame_renderer.h"
#include "engine/window/gl.h"
#include "engine/window/graphic_mesh.h"

namespace engine {

// The meshes of graphics on the graphics device, all in one buffer: only what changed is sent again, and many are drawn
// at once.
class GlGraphics {
public:
    // Calls back before it overwrites what was sent: what is still to be drawn has to be drawn then.
    explicit GlGraphics(std::function<void()> drawGathered);

    struct Place {
        GLsizei indexCount;
        std::size_t firstIndex;
        GLint firstVertex;
    };
    struct Sent {
        std::array<Place, GraphicMesh::KindCount> places;
        bool repeats;  // see GraphicMesh
        Bounds bounds;
    };
    const Sent& Send(const DrawnMesh& mesh, const GraphicMesh::Cutting& cutting);  // if need be; until the next
    void Draw(std::span<const Place> places);
    void EndFrame() { ++m_frame; }

private:
    struct Entry {
        Sent sent;
        int firstVertex = 0;
        int firstIndex = 0;
        int vertexRoom = 0;
        int indexRoom = 0;
        std::uint64_t version = 0;
        Matrix4 placement;
        float alpha = 1;
        std::pair<std::uint64_t, std::uint64_t> cutTexture;  // its id and version
        int lastFrame = 0;
    };
    struct Room {
        int size = 0;
        int used = 0;
    };
    void MakeRoom(Entry& entry, int vertices, int indices);
    void StartOver(int vertices, int indices);
    void StartOverFor(int vertices, int indices);

    std::function<void()> m_drawGathered;
    std::unordered_map<std::uint64_t, Entry> m_entries;  // by owner and part
    GlVertexArray m_layout;
    GlBuffer m_vertices;
    GlBuffer m_indices;
    Room m_vertexRoom;
    Room m_indexRoom;
    int m_frame = 0;

    GraphicMesh m_mesh;
    std::vector<GLsizei> m_counts;
    std::vector<const void*> m_firstIndices;
    std::vector<GLint> m_firstVertices;
};

}  // namespace engine
