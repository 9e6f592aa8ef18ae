#include "engine/window/gl_graphics.h"

#include <algorithm>
#include <cstddef>
#include <limits>
#include <utility>

namespace engine {
namespace {

// Its place in the world and the alpha of its groups are worked in already, so that many are drawn in one call.
struct Vertex {
    Vec3 position;
    Vec2 uv;
    Vec2 uv2;
    Color32 color;
};

constexpr int c_partsOfOwner = 1 << 16;

std::uint64_t KeyOf(const DrawnMesh& mesh) {
    return mesh.owner * c_partsOfOwner + static_cast<std::uint64_t>(mesh.part);
}

void Reserve(GLenum target, std::size_t size) {
    glBufferData(target, static_cast<GLsizeiptr>(size), nullptr, GL_DYNAMIC_DRAW);
}

template <class Item>
void Write(GLenum target, int first, const std::vector<Item>& items) {
    constexpr auto size = static_cast<GLsizeiptr>(sizeof(Item));
    glBufferSubData(target, first * size, static_cast<GLsizeiptr>(items.size()) * size, items.data());
}

}  // namespace

GlGraphics::GlGraphics(std::function<void()> drawGathered) : m_drawGathered(std::move(drawGathered)) {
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
        if (entry.lastFrame + 1 < m_frame) continue;
        vertices += entry.vertexRoom;
        indices += entry.indexRoom;
    }
    m_drawGathered();
    StartOver(std::max(m_vertexRoom.size, vertices * 2), std::max(m_indexRoom.size, indices * 2));
}

void GlGraphics::MakeRoom(Entry& entry, int vertices, int indices) {
    // Some more than it needs: texts and particles grow.
    entry.vertexRoom = vertices + vertices / 2;
    entry.indexRoom = indices + indices / 2;
    entry.place.firstVertex = m_vertexRoom.used;
    entry.place.firstIndex = static_cast<std::size_t>(m_indexRoom.used);
    m_vertexRoom.used += entry.vertexRoom;
    m_indexRoom.used += entry.indexRoom;
}

GlGraphics::Place GlGraphics::Send(const DrawnMesh& mesh) {
    const Matrix4& placement = mesh.placements.front();
    const std::vector<CanvasVertex>& from = mesh.graphic->Vertices();
    const std::vector<std::uint16_t>& indices = mesh.graphic->Indices();
    const int vertexCount = static_cast<int>(from.size()), indexCount = static_cast<int>(indices.size());

    auto found = m_entries.find(KeyOf(mesh));
    const bool same = found != m_entries.end() && found->second.version == mesh.version &&
                      found->second.alpha == mesh.alpha && found->second.placement == placement;
    if (same) {
        found->second.lastFrame = m_frame;
        return found->second.place;
    }

    const bool fits =
        found != m_entries.end() && found->second.vertexRoom >= vertexCount && found->second.indexRoom >= indexCount;
    if (!fits) {
        const bool full = m_vertexRoom.used + vertexCount * 2 > m_vertexRoom.size ||
                          m_indexRoom.used + indexCount * 2 > m_indexRoom.size;
        if (full) StartOverFor(vertexCount * 2, indexCount * 2);
        found = m_entries.try_emplace(KeyOf(mesh)).first;
        MakeRoom(found->second, vertexCount, indexCount);
    }

    Entry& entry = found->second;
    entry.lastFrame = m_frame;
    entry.version = mesh.version;
    entry.alpha = mesh.alpha;
    entry.placement = placement;
    entry.place.indexCount = indexCount;
    entry.place.repeats = false;
    std::vector<Vertex> vertices;
    vertices.reserve(from.size());
    constexpr float c_far = std::numeric_limits<float>::max();
    Vec3 low{c_far, c_far, c_far}, high = -low;
    for (const CanvasVertex& vertex : from) {
        Color32 color = vertex.color;
        color.a = static_cast<std::uint8_t>(std::clamp(static_cast<float>(color.a) * mesh.alpha + 0.5f, 0.0f, 255.0f));
        const Vec3 at = placement.Point(vertex.position);
        low = {std::min(low.x, at.x), std::min(low.y, at.y), std::min(low.z, at.z)};
        high = {std::max(high.x, at.x), std::max(high.y, at.y), std::max(high.z, at.z)};
        vertices.push_back({at, vertex.uv0, vertex.uv1, color});
        const auto [u, v] = vertex.uv0;
        entry.place.repeats |= std::min(u, v) < -0.001f || std::max(u, v) > 1.001f;
    }
    entry.place.bounds = {(low + high) / 2, (high - low) / 2};
    glBindVertexArray(m_layout);
    glBindBuffer(GL_ARRAY_BUFFER, m_vertices);
    Write(GL_ARRAY_BUFFER, entry.place.firstVertex, vertices);
    Write(GL_ELEMENT_ARRAY_BUFFER, static_cast<int>(entry.place.firstIndex), indices);
    return entry.place;
}

void GlGraphics::Draw(std::span<const Place> places) {
    m_counts.clear();
    m_firstIndices.clear();
    m_firstVertices.clear();
    for (const Place& place : places) {
        m_counts.push_back(place.indexCount);
        m_firstIndices.push_back(reinterpret_cast<const void*>(place.firstIndex * sizeof(std::uint16_t)));
        m_firstVertices.push_back(place.firstVertex);
    }
    glBindVertexArray(m_layout);
    glVertexAttrib3f(GlAttribute::Normal, 0, 1, 0);
    // No placement for each mesh: the world's own.
    glVertexAttrib4f(GlAttribute::Placement, 1, 0, 0, 0);
    glVertexAttrib4f(GlAttribute::Placement + 1, 0, 1, 0, 0);
    glVertexAttrib4f(GlAttribute::Placement + 2, 0, 0, 1, 0);
    glMultiDrawElementsBaseVertex(GL_TRIANGLES, m_counts.data(), GL_UNSIGNED_SHORT, m_firstIndices.data(),
                                  static_cast<GLsizei>(m_counts.size()), m_firstVertices.data());
}

}  // namespace engine
