#pragma once

#include <cstdint>
#include <map>
#include <span>
#include <utility>
#include <vector>

#include "engine/canvas/frame_renderer.h"
#include "engine/window/gl.h"
#include "engine/window/seen_triangles.h"

namespace engine {

// The meshes of models on the graphics device. Each is sent when it is first drawn and when it has changed.
class GlModels {
public:
    GlModels();
    void BeginView(std::span<const DrawnMesh> meshes);          // sends all their placements at once
    void Draw(const DrawnMesh& mesh);                           // one of those, once for each of its placements
    void DrawSeen(const DrawnMesh& mesh, const Sight& camera);  // the same, where backs are hidden
    void EndFrame();                                            // forgets what hasn't been drawn for long

private:
    struct Entry {
        GlBuffer vertices;
        GlBuffer indices;
        std::uint64_t version = 0;
        GLsizei indexCount = 0;
        GlBuffer seenIndices;  // of the triangles that are seen from
        Sight sight;           // here
        GLsizei seenCount = 0;
        int lastFrame = 0;
    };
    Entry& Bind(const DrawnMesh& mesh);
    void DrawTriangles(GLsizei indexCount, std::size_t times);

    // One for all: a driver treats a layout otherwise once it has often changed, and builds its programs again for
    // that.
    GlVertexArray m_layout;
    std::map<std::pair<std::uint64_t, int>, Entry> m_entries;  // by the mesh's id and the part
    GlBuffer m_placements;
    std::span<const DrawnMesh> m_meshes;
    std::vector<std::size_t> m_firstPlacements;  // of each of them
    std::size_t m_trianglesWaiting = 0;
    int m_frame = 0;
};

}  // namespace engine
