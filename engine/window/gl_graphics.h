#pragma once

#include <cstdint>
#include <unordered_map>
#include <vector>

#include "engine/canvas/frame_renderer.h"
#include "engine/window/gl.h"

namespace engine {

// The meshes of graphics on the graphics device, all in one buffer: only what changed is sent again, and neighbours
// that look alike are drawn at once.
class GlGraphics {
public:
    GlGraphics();

    struct Place {
        GLsizei indexCount;
        std::size_t firstIndex;
        GLint firstVertex;
        bool repeats;  // texture coordinates go beyond the texture's edges
    };
    Place Send(const DrawnMesh& mesh);  // if need be
    void Add(const Place& place);       // to what the next Draw draws
    void Draw();
    void EndFrame() { ++m_frame; }

private:
    struct Entry {
        Place place;
        int vertexRoom = 0;
        int indexRoom = 0;
        std::uint64_t version = 0;
        Matrix4 placement;
        float alpha = 1;
        int lastFrame = 0;
    };
    struct Room {
        int size = 0;
        int used = 0;
    };
    void MakeRoom(Entry& entry, int vertices, int indices);
    void StartOver(int vertices, int indices);
    void StartOverFor(int vertices, int indices);

    std::unordered_map<std::uint64_t, Entry> m_entries;  // by owner and part
    GlVertexArray m_layout;
    GlBuffer m_vertices;
    GlBuffer m_indices;
    Room m_vertexRoom;
    Room m_indexRoom;
    int m_frame = 0;

    std::vector<GLsizei> m_counts;
    std::vector<const void*> m_firstIndices;
    std::vector<GLint> m_firstVertices;
};

}  // namespace engine
