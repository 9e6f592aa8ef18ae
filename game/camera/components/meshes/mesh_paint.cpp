#include "game/camera/components/meshes/mesh_paint.h"

#include <algorithm>

namespace QM {

const engine::EnumTable& EnumTableOf(MeshPaint::BakedLighting) {
    static constexpr engine::EnumMember members[] = {
        {"None", 0}, {"Probes_Directional", 1}, {"Probes_Uniform", 2}, {"Lightmapped", 3}};
    static constexpr engine::EnumTable table{"BakedLighting", members};
    return table;
}

void MeshPaintMesh::Describe(engine::TypeBuilder<MeshPaintMesh>& type) {
    type.Class<engine::Asset>("QM.MeshPaintMesh");
    type.Field("m_mesh", &MeshPaintMesh::m_mesh);
    type.Field("m_material", &MeshPaintMesh::m_material);
    type.Field("m_bakedShadowCastingMesh", &MeshPaintMesh::m_bakedShadowCastingMesh);
    type.Field("m_bakedShadowCastingMaterial", &MeshPaintMesh::m_bakedShadowCastingMaterial);
    type.Field("m_randomSelectionWeight", &MeshPaintMesh::m_randomSelectionWeight);
    type.Field("m_scaleMin", &MeshPaintMesh::m_scaleMin);
    type.Field("m_scaleMax", &MeshPaintMesh::m_scaleMax);
    type.Field("m_alignWithGround", &MeshPaintMesh::m_alignWithGround);
    type.Field("m_randomTiltMax", &MeshPaintMesh::m_randomTiltMax);
    type.Field("m_placementRadius", &MeshPaintMesh::m_placementRadius);
}

void MeshPaintInstance::Describe(engine::TypeBuilder<MeshPaintInstance>& type) {
    type.Record("QM.MeshPaintInstance");
    type.Field("m_meshDef", &MeshPaintInstance::m_meshDef);
    type.Field("m_pos", &MeshPaintInstance::m_pos);
    type.Field("m_rotation", &MeshPaintInstance::m_rotation);
    type.Field("m_scale", &MeshPaintInstance::m_scale);
}

void MeshPaintAsset::Describe(engine::TypeBuilder<MeshPaintAsset>& type) {
    type.Class<engine::Asset>("QM.MeshPaintAsset");
    type.Field("m_bakedMesh", &MeshPaintAsset::m_bakedMesh);
}

void MeshPaintEditableInstance::Describe(engine::TypeBuilder<MeshPaintEditableInstance>& type) {
    type.Class<engine::Component>("QM.MeshPaintEditableInstance");
    type.Field("m_meshDef", &MeshPaintEditableInstance::m_meshDef);
}

void MeshPaint::Describe(engine::TypeBuilder<MeshPaint>& type) {
    type.Class<engine::Component>("QM.MeshPaint");
    type.Field("m_brushRadius", &MeshPaint::m_brushRadius);
    type.Field("m_instancePerClick", &MeshPaint::m_instancePerClick);
    type.Field("m_restrictToTag", &MeshPaint::m_restrictToTag);
    type.Field("m_meshPaintMeshes", &MeshPaint::m_meshPaintMeshes);
    type.Field("m_bakedLighting", &MeshPaint::m_bakedLighting);
    type.Field("m_tintMin", &MeshPaint::m_tintMin);
    type.Field("m_tintMax", &MeshPaint::m_tintMax);
    type.Field("m_extraAmbient", &MeshPaint::m_extraAmbient);
    type.Field("m_blendTowardsUpNormal", &MeshPaint::m_blendTowardsUpNormal);
    type.Field("m_sortingDirection", &MeshPaint::m_sortingDirection);
    type.Field("m_grassWaveShader", &MeshPaint::m_grassWaveShader);
    type.Field("m_maxGrassHeight", &MeshPaint::m_maxGrassHeight);
    type.Field("m_tintOverHeight", &MeshPaint::m_tintOverHeight);
    type.Field("m_asset", &MeshPaint::m_asset);
    type.Field("m_instances", &MeshPaint::m_instances);
    type.Field("m_statsString", &MeshPaint::m_statsString);
}

void MeshPaintBatch::AddInstance(const MeshPaintInstance& instance, const engine::Mesh& mesh) {
    m_instances.push_back(instance);
    m_numVertices += static_cast<int>(mesh.vertices.size());
    for (int part = 0; part < mesh.PartCount(); ++part) m_numIndices += static_cast<int>(mesh.Triangles(part).size());
}

void MeshPaintBatch::SortInstances(const engine::Transform& parent, engine::Vec3 planeNormal) {
    std::ranges::stable_sort(m_instances, {}, [&](const MeshPaintInstance& instance) {
        return Dot(parent.TransformPoint(instance.m_pos), planeNormal);
    });
}

}  // namespace QM
