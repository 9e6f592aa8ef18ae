/*
 * Registers the types of a scenery painting tool and their fields with the engine's type builder,
 * and gathers painted instances into batches. Each AddInstance call stores one instance and raises
 * the batch's totals, and SortInstances then puts the stored ones in order along a direction.
 */
#include "game/camera/components/meshes/mesh_paint.h"

#include <algorithm>

namespace QM {

const engine::EnumTable& EnumTableOf(MeshPaint::BakedLighting) {
    static constexpr engine::EnumMember members[] = {
        {"None", 0}, {"Probes_Directional", 1}, {"Probes_Uniform", 2}, {"Lightmapped", 3}};
    // Static, because the function hands out a reference that has to outlive the call. The numbers
    // follow the order of the enumerators, so a change to that order has to be repeated here.
    static constexpr engine::EnumTable table{"BakedLighting", members};
    return table;
}

void MeshPaintMesh::Describe(engine::TypeBuilder<MeshPaintMesh>& type) {
    type.Class<engine::Asset>("QM.MeshPaintMesh");
    ENGINE_FIELDS(m_mesh, m_material, m_bakedShadowCastingMesh, m_bakedShadowCastingMaterial, m_randomSelectionWeight,
                  m_scaleMin, m_scaleMax, m_alignWithGround, m_randomTiltMax, m_placementRadius);
}

void MeshPaintInstance::Describe(engine::TypeBuilder<MeshPaintInstance>& type) {
    type.Record("QM.MeshPaintInstance");
    ENGINE_FIELDS(m_meshDef, m_pos, m_rotation, m_scale);
}

void MeshPaintAsset::Describe(engine::TypeBuilder<MeshPaintAsset>& type) {
    type.Class<engine::Asset>("QM.MeshPaintAsset");
    ENGINE_FIELDS(m_bakedMesh);
}

void MeshPaintEditableInstance::Describe(engine::TypeBuilder<MeshPaintEditableInstance>& type) {
    type.Class<engine::Component>("QM.MeshPaintEditableInstance");
    ENGINE_FIELDS(m_meshDef);
}

void MeshPaint::Describe(engine::TypeBuilder<MeshPaint>& type) {
    type.Class<engine::Component>("QM.MeshPaint");
    ENGINE_FIELDS(m_brushRadius, m_instancePerClick, m_restrictToTag, m_meshPaintMeshes, m_bakedLighting, m_tintMin,
                  m_tintMax, m_extraAmbient, m_blendTowardsUpNormal, m_sortingDirection, m_grassWaveShader,
                  m_maxGrassHeight, m_tintOverHeight, m_asset, m_instances, m_statsString);
}

// A mesh of 24 vertices with parts of 30 and 6 indices raises the totals by 24 and 36.
void MeshPaintBatch::AddInstance(const MeshPaintInstance& instance, const engine::Mesh& mesh) {
    m_instances.push_back(instance);
    m_numVertices += static_cast<int>(mesh.vertices.size());
    for (int part = 0; part < mesh.PartCount(); ++part) m_numIndices += static_cast<int>(mesh.Triangles(part).size());
}

// Smallest distance along the normal first: 5, -2 and 3 become -2, 3, 5. Equal ones keep the order
// in which they were added. Positions are stored relative to the painter, so each is taken to the
// world before it is measured.
void MeshPaintBatch::SortInstances(const engine::Transform& parent, engine::Vec3 planeNormal) {
    std::ranges::stable_sort(m_instances, {}, [&](const MeshPaintInstance& instance) {
        return Dot(parent.TransformPoint(instance.m_pos), planeNormal);
    });
}

}  // namespace QM
