/*
 * Gathers vertices and triangle indices in two lists, then copies them into a mesh in place of its
 * old content; the lists stay filled until Reset.
 */
#include "game/match/placement/mesh_builder.h"

void MeshBuilder::Reset() {
    m_verts.clear();
    m_indices.clear();
}

void MeshBuilder::AddQuad(int a, int b, int c, int d) {
    AddTri(a, b, c);
    AddTri(b, d, c);
}

void MeshBuilder::BuildMesh(engine::Mesh& mesh) const {
    mesh.Clear();
    for (const MeshBuilderVertex& vertex : m_verts) {
        mesh.vertices.push_back(vertex.pos);
        mesh.normals.push_back(vertex.normal);
        mesh.uv.push_back(vertex.uv);
        mesh.colors.push_back(vertex.col);
    }
    mesh.SetTriangles(m_indices);
}
