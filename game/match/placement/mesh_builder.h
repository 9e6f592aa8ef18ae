#pragma once

#include <vector>

#include "engine/shown/models/mesh.h"

struct MeshBuilderVertex {
    engine::Vec3 pos;
    engine::Vec3 normal{0, 1, 0};
    engine::Color32 col;
    engine::Vec2 uv;
};

// Collects vertices and triangles, then hands them to a mesh.
class MeshBuilder {
public:
    void Reset();
    void AddVert(const MeshBuilderVertex& vertex) { m_verts.push_back(vertex); }
    int GetNextVertIdx() const { return static_cast<int>(m_verts.size()); }
    const MeshBuilderVertex& GetVert(int index) const { return m_verts.at(static_cast<std::size_t>(index)); }
    void AddTri(int a, int b, int c) { m_indices.insert(m_indices.end(), {a, b, c}); }
    void AddQuad(int a, int b, int c, int d);  // the triangles a b c and b d c
    void BuildMesh(engine::Mesh& mesh) const;

private:
    std::vector<MeshBuilderVertex> m_verts;
    std::vector<int> m_indices;
};
