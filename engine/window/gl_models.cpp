/*
 * Keeps the vertices and triangles of model meshes in buffers of their own, one entry for each
 * mesh and part, and draws them instanced. BeginView uploads the placements of a whole view at
 * once; Draw and DrawSeen then find a mesh's placements by its position in that span, so they
 * accept only elements of it, and the span has to outlive them. Bind points the one shared layout
 * at an entry and uploads its data if it is new or has changed. Where processors draw, DrawSeen
 * sends only the triangles the camera sees.
 */
#include "engine/window/gl_models.h"

#include <array>
#include <cstddef>
#include <vector>

#include "engine/device/device.h"
#include "engine/window/draw_calls.h"

namespace engine {
namespace {

constexpr int c_framesKept = 600;

struct ModelVertex {
    Vec3 position;
    Vec3 normal;
    Vec2 uv;
    Vec2 uv2;
    Color32 color;
};

using PlacementRows = std::array<std::array<float, 4>, 3>;  // the fourth row is always the same

template <class Item>
Item At(const std::vector<Item>& items, std::size_t index, Item otherwise) {
    return index < items.size() ? items[index] : otherwise;
}

// The vertex count decides. A shorter array of normals, uvs or colours is filled up, normals with
// one that points up.
std::vector<ModelVertex> VerticesOf(const Mesh& mesh) {
    std::vector<ModelVertex> vertices;
    vertices.reserve(mesh.vertices.size());
    for (std::size_t i = 0; i < mesh.vertices.size(); ++i) {
        vertices.push_back({mesh.vertices[i], At(mesh.normals, i, {0, 1, 0}), At(mesh.uv, i, {}), At(mesh.uv2, i, {}),
                            At(mesh.colors, i, {})});
    }
    return vertices;
}

template <class Item>
void Send(GLenum target, const std::vector<Item>& items, GLenum use) {
    glBufferData(target, static_cast<GLsizeiptr>(items.size() * sizeof(Item)), items.data(), use);
}

}  // namespace

GlModels::GlModels() {
    glBindVertexArray(m_layout);
    for (GLuint attribute = 0; attribute < GlAttribute::Placement + 3; ++attribute) {
        glEnableVertexAttribArray(attribute);
        // A divisor of 1 moves the placement on once per instance, 0 moves the others on per
        // vertex.
        glVertexAttribDivisor(attribute, attribute >= GlAttribute::Placement);
    }
}

GlModels::Entry& GlModels::Bind(const DrawnMesh& mesh) {
    const auto [found, isNew] = m_entries.try_emplace({mesh.model->InstanceId(), mesh.part});
    Entry& entry = found->second;
    entry.lastFrame = m_frame;
    // The position comes from the mesh's address, so a copy of a mesh would read a wrong place.
    const std::size_t firstPlacement = m_firstPlacements[static_cast<std::size_t>(&mesh - m_meshes.data())];
    const auto set = [](GLuint attribute, GLint parts, GLenum kind, std::size_t size, std::size_t offset) {
        glVertexAttribPointer(attribute, parts, kind, kind == GL_UNSIGNED_BYTE, static_cast<GLsizei>(size),
                              reinterpret_cast<const void*>(offset));
    };
    glBindVertexArray(m_layout);
    // An attribute remembers the buffer bound when it is set, so the placements are bound first
    // and the vertices only after them.
    glBindBuffer(GL_ARRAY_BUFFER, m_placements);
    for (GLuint row = 0; row < 3; ++row) {
        // A placement takes 48 bytes and a row 16: row 2 of placement 5 starts at 5 * 48 + 2 * 16
        // = 272.
        const std::size_t offset = firstPlacement * sizeof(PlacementRows) + row * sizeof(PlacementRows::value_type);
        set(GlAttribute::Placement + row, 4, GL_FLOAT, sizeof(PlacementRows), offset);
    }
    glBindBuffer(GL_ARRAY_BUFFER, entry.vertices);
    set(GlAttribute::Position, 3, GL_FLOAT, sizeof(ModelVertex), offsetof(ModelVertex, position));
    set(GlAttribute::Normal, 3, GL_FLOAT, sizeof(ModelVertex), offsetof(ModelVertex, normal));
    set(GlAttribute::Uv, 2, GL_FLOAT, sizeof(ModelVertex), offsetof(ModelVertex, uv));
    set(GlAttribute::Uv2, 2, GL_FLOAT, sizeof(ModelVertex), offsetof(ModelVertex, uv2));
    set(GlAttribute::VertexColor, 4, GL_UNSIGNED_BYTE, sizeof(ModelVertex), offsetof(ModelVertex, color));
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, entry.indices);
    if (!isNew && entry.version == mesh.version) return entry;
    const std::vector<int>& triangles = mesh.model->Triangles(mesh.part);
    Send(GL_ARRAY_BUFFER, VerticesOf(*mesh.model), GL_STATIC_DRAW);
    Send(GL_ELEMENT_ARRAY_BUFFER, triangles, GL_STATIC_DRAW);
    entry.indexCount = static_cast<GLsizei>(triangles.size());
    entry.version = mesh.version;
    // The seen triangles were worked out from the old shape; an empty sight makes DrawSeen work
    // them out again.
    entry.sight = {};
    return entry;
}

void GlModels::BeginView(std::span<const DrawnMesh> meshes) {
    m_meshes = meshes;
    m_firstPlacements.clear();
    std::vector<PlacementRows> rows;
    for (const DrawnMesh& mesh : meshes) {
        // Graphics get a number too, though they add no rows, so that positions in both lists stay
        // the same.
        m_firstPlacements.push_back(rows.size());
        if (!mesh.model) continue;
        for (const Matrix4& place : mesh.placements) rows.push_back({place.m[0], place.m[1], place.m[2]});
    }
    if (rows.empty()) return;
    glBindBuffer(GL_ARRAY_BUFFER, m_placements);
    Send(GL_ARRAY_BUFFER, rows, GL_STREAM_DRAW);
}

void GlModels::Draw(const DrawnMesh& mesh) {
    DrawTriangles(Bind(mesh).indexCount, mesh.placements.size());
}

void GlModels::DrawSeen(const DrawnMesh& mesh, const Sight& camera) {
    constexpr std::size_t c_worthIt = 240;  // where processors draw: each vertex costs, whether it is seen or not
    const std::size_t indexCount = mesh.model->Triangles(mesh.part).size();
    // With several placements each would see other triangles, so only a single one is worth
    // sorting out.
    if (!Device::Current().drawsInSoftware || mesh.placements.size() != 1 || indexCount < c_worthIt) return Draw(mesh);
    Entry& entry = Bind(mesh);
    Sight sight = camera;
    // Camera and placement in one matrix: if either moves, the sight differs and the list is made
    // anew.
    sight.toClip = camera.toClip * mesh.placements.front();
    // Replaces the full index list that Bind has just put into the layout.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, entry.seenIndices);
    if (entry.sight != sight) {
        const std::vector<int> seen = SeenTriangles(*mesh.model, mesh.part, sight, mesh.mirrored);
        Send(GL_ELEMENT_ARRAY_BUFFER, seen, GL_STREAM_DRAW);
        entry.seenCount = static_cast<GLsizei>(seen.size());
        entry.sight = sight;
    }
    if (entry.seenCount > 0) DrawTriangles(entry.seenCount, 1);
}

void GlModels::DrawTriangles(GLsizei indexCount, std::size_t times) {
    DrawCalls::Count();
    glDrawElementsInstanced(GL_TRIANGLES, indexCount, GL_UNSIGNED_INT, nullptr, static_cast<GLsizei>(times));
    // Where processors draw, the others fill in these triangles while this one works out the next.
    constexpr std::size_t c_trianglesAtOnce = 12000;
    // 3600 indices drawn 4 times are 4800 triangles, so the third such draw passes 12000 and
    // flushes.
    m_trianglesWaiting += static_cast<std::size_t>(indexCount / 3) * times;
    if (m_trianglesWaiting < c_trianglesAtOnce || !Device::Current().drawsInSoftware) return;
    m_trianglesWaiting = 0;
    glFlush();
}

void GlModels::EndFrame() {
    ++m_frame;
    m_trianglesWaiting = 0;
    // An entry last drawn in frame 100 goes when frame 701 begins.
    std::erase_if(m_entries, [this](const auto& entry) { return entry.second.lastFrame + c_framesKept < m_frame; });
}

}  // namespace engine
