/*
 * Keeps the vertices and indices of graphic meshes in one vertex buffer and one index buffer that
 * they share, so that many go out in a single multi-draw call. Send looks a mesh up, builds and
 * uploads it only if something it depends on has changed, and returns where it lies; Draw takes a
 * list of such places. Room is handed out from the front of both buffers and comes back only by
 * starting over, which first lets the constructor's callback draw what still refers to the old
 * places. EndFrame advances the frame number that tells which entries are still in use.
 */
#include "engine/window/gl_graphics.h"

#include <algorithm>
#include <cstddef>
#include <utility>

#include "engine/window/draw_calls.h"

namespace engine {
namespace {

using Vertex = GraphicMesh::Vertex;

constexpr int c_partsOfOwner = 1 << 16;

// As a mask it is another mesh: one that is not cut.
std::uint64_t MeshKeyOf(const DrawnMesh& mesh) {
    const bool isMask = mesh.maskStep != DrawnMesh::MaskStep::None;
    // The lowest bit is the mask role, the part lies above it and the owner above that: owner 3,
    // part 2 as a mask gives (3 * 65536 + 2) * 2 + 1 = 393221. A part of 65536 or more would run
    // into the next owner's keys.
    return (mesh.owner * c_partsOfOwner + static_cast<std::uint64_t>(mesh.part)) * 2 + isMask;
}

void Reserve(GLenum target, std::size_t size) {
    glBufferData(target, static_cast<GLsizeiptr>(size), nullptr, GL_DYNAMIC_DRAW);
}

template <class Item>
void WriteItems(GLenum target, int first, const std::vector<Item>& items) {
    constexpr auto size = static_cast<GLsizeiptr>(sizeof(Item));
    glBufferSubData(target, first * size, static_cast<GLsizeiptr>(items.size()) * size, items.data());
}

}  // namespace

GlGraphics::GlGraphics(std::function<void()> drawGathered) : m_drawGathered(std::move(drawGathered)) {
    // Has to come first: it binds the layout and the vertex buffer that the attribute pointers
    // below are recorded with.
    StartOver(1 << 14, 1 << 15);
    const auto set = [](GLuint attribute, GLint parts, GLenum kind, std::size_t offset) {
        glEnableVertexAttribArray(attribute);
        glVertexAttribPointer(attribute, parts, kind, kind == GL_UNSIGNED_BYTE, sizeof(Vertex),
                              reinterpret_cast<const void*>(offset));
    };
    set(GlAttribute::Position, 3, GL_FLOAT, offsetof(Vertex, position));
    set(GlAttribute::Uv, 2, GL_FLOAT, offsetof(Vertex, uv));
    set(GlAttribute::Uv2, 2, GL_FLOAT, offsetof(Vertex, uv2));
    set(GlAttribute::VertexColor, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, color));
}

// Everything is sent again as it comes.
void GlGraphics::StartOver(int vertices, int indices) {
    m_entries.clear();
    m_vertexRoom = {vertices, 0};
    m_indexRoom = {indices, 0};
    glBindVertexArray(m_layout);
    glBindBuffer(GL_ARRAY_BUFFER, m_vertices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_indices);
    Reserve(GL_ARRAY_BUFFER, static_cast<std::size_t>(vertices) * sizeof(Vertex));
    Reserve(GL_ELEMENT_ARRAY_BUFFER, static_cast<std::size_t>(indices) * sizeof(std::uint16_t));
}

// Old places are not used again. What is drawn now tells how much room there has to be.
void GlGraphics::StartOverFor(int vertices, int indices) {
    for (const auto& [key, entry] : m_entries) {
        // Counts what was drawn in this frame or the one before: in frame 10 an entry last drawn
        // in 8 is left out.
        if (entry.lastFrame + 1 < m_frame) continue;
        vertices += entry.vertexRoom;
        indices += entry.indexRoom;
    }
    // Before the buffers are emptied, since gathered draws still point into them.
    m_drawGathered();
    StartOver(std::max(m_vertexRoom.size, vertices * 2), std::max(m_indexRoom.size, indices * 2));
}

void GlGraphics::MakeRoom(Entry& entry, int vertices, int indices) {
    // Some more than it needs: texts and particles grow.
    entry.vertexRoom = vertices + vertices / 2;
    // 100 indices get room for 150, and the check for twice the count in Send covers that.
    entry.indexRoom = indices + indices / 2;
    entry.firstVertex = m_vertexRoom.used;
    entry.firstIndex = m_indexRoom.used;
    m_vertexRoom.used += entry.vertexRoom;
    m_indexRoom.used += entry.indexRoom;
}

const GlGraphics::Sent& GlGraphics::Send(const DrawnMesh& mesh, const GraphicMesh::Cutting& cutting) {
    const Matrix4& placement = mesh.placements.front();
    const Texture* const texture = cutting.texture;
    const std::pair cutTexture(texture ? texture->InstanceId() : 0, texture ? texture->Version() : 0);
    auto found = m_entries.find(MeshKeyOf(mesh));
    const bool same = found != m_entries.end() && found->second.version == mesh.version &&
                      found->second.alpha == mesh.alpha && found->second.placement == placement &&
                      found->second.cutTexture == cutTexture;
    if (same) {
        // Unchanged meshes need the stamp too, or StartOverFor would take them for unused and
        // reserve too little.
        found->second.lastFrame = m_frame;
        return found->second.sent;
    }

    m_mesh.Build(mesh, cutting);
    const int vertexCount = static_cast<int>(m_mesh.vertices.size());
    int indexCount = 0;
    for (const std::vector<std::uint16_t>& indices : m_mesh.indices) indexCount += static_cast<int>(indices.size());
    // A changed mesh that still fits its old room is written over in place.
    const bool fits =
        found != m_entries.end() && found->second.vertexRoom >= vertexCount && found->second.indexRoom >= indexCount;
    if (!fits) {
        const bool full = m_vertexRoom.used + vertexCount * 2 > m_vertexRoom.size ||
                          m_indexRoom.used + indexCount * 2 > m_indexRoom.size;
        if (full) StartOverFor(vertexCount * 2, indexCount * 2);
        // Looked up again because starting over clears the map and leaves the iterator dangling.
        // Otherwise this finds the entry that had become too small, or makes a new one.
        found = m_entries.try_emplace(MeshKeyOf(mesh)).first;
        MakeRoom(found->second, vertexCount, indexCount);
    }

    Entry& entry = found->second;
    entry.lastFrame = m_frame;
    entry.version = mesh.version;
    entry.alpha = mesh.alpha;
    entry.placement = placement;
    entry.cutTexture = cutTexture;
    entry.sent.repeats = m_mesh.repeats;
    entry.sent.bounds = m_mesh.bounds;
    glBindVertexArray(m_layout);
    glBindBuffer(GL_ARRAY_BUFFER, m_vertices);
    WriteItems(GL_ARRAY_BUFFER, entry.firstVertex, m_mesh.vertices);
    int first = entry.firstIndex;
    for (std::size_t kind = 0; kind < GraphicMesh::KindCount; ++kind) {
        const auto count = static_cast<GLsizei>(m_mesh.indices[kind].size());
        // The kinds lie one behind the other: if the first starts at 600 and has 6 indices, the
        // second starts at 606. Indices count from the mesh's own first vertex, which the draw
        // call adds, so 16 bits do even in a large buffer.
        entry.sent.places[kind] = {count, static_cast<std::size_t>(first), entry.firstVertex};
        if (count > 0) WriteItems(GL_ELEMENT_ARRAY_BUFFER, first, m_mesh.indices[kind]);
        first += count;
    }
    return entry.sent;
}

void GlGraphics::Draw(std::span<const Place> places) {
    m_counts.clear();
    m_firstIndices.clear();
    m_firstVertices.clear();
    for (const Place& place : places) {
        m_counts.push_back(place.indexCount);
        // With a bound index buffer the pointer is an offset in bytes: index 600 lies at 1200.
        m_firstIndices.push_back(reinterpret_cast<const void*>(place.firstIndex * sizeof(std::uint16_t)));
        m_firstVertices.push_back(place.firstVertex);
    }
    glBindVertexArray(m_layout);
    // This layout has no arrays enabled for the normal and the placement, so the constant values
    // set here hold for all vertices.
    glVertexAttrib3f(GlAttribute::Normal, 0, 1, 0);
    // No placement for each mesh: the world's own.
    glVertexAttrib4f(GlAttribute::Placement, 1, 0, 0, 0);
    glVertexAttrib4f(GlAttribute::Placement + 1, 0, 1, 0, 0);
    glVertexAttrib4f(GlAttribute::Placement + 2, 0, 0, 1, 0);
    DrawCalls::Count();
    glMultiDrawElementsBaseVertex(GL_TRIANGLES, m_counts.data(), GL_UNSIGNED_SHORT, m_firstIndices.data(),
                                  static_cast<GLsizei>(m_counts.size()), m_firstVertices.data());
}

}  // namespace engine
