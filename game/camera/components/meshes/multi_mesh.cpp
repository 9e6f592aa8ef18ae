#include "game/camera/components/meshes/multi_mesh.h"

#include <algorithm>

#include "engine/objects/scene_object.h"

namespace QM {

void MultiMeshAsset::Describe(engine::TypeBuilder<MultiMeshAsset>& type) {
    type.Class<engine::Asset>("QM.MultiMeshAsset");
    type.Field("m_multiMesh", &MultiMeshAsset::m_multiMesh);
    type.Field("m_multiMeshMaterial", &MultiMeshAsset::m_multiMeshMaterial);
}

void MultiMesh::MultiMeshChild::Describe(engine::TypeBuilder<MultiMeshChild>& type) {
    type.Record("MultiMeshChild");
    type.Field("m_transform", &MultiMeshChild::m_transform);
    type.Field("m_renderer", &MultiMeshChild::m_renderer);
}

void MultiMesh::Describe(engine::TypeBuilder<MultiMesh>& type) {
    type.Class<engine::Component>("QM.MultiMesh");
    type.Field("m_isBaked", &MultiMesh::m_isBaked);
    type.Field("m_multiMeshEnabled", &MultiMesh::m_multiMeshEnabled);
    type.Field("m_manuallyAssignMeshes", &MultiMesh::m_manuallyAssignMeshes);
    type.Field("m_manuallyAssignedChildMeshes", &MultiMesh::m_manuallyAssignedChildMeshes);
    type.Field("m_numMeshes", &MultiMesh::m_numMeshes);
    type.Field("m_asset", &MultiMesh::m_asset);
    type.Field("m_childMeshes", &MultiMesh::m_childMeshes);
    type.Field("m_cullingBoundsRadius", &MultiMesh::m_cullingBoundsRadius);
    type.Field("m_meshRenderer", &MultiMesh::m_meshRenderer);
    type.Field("m_meshFilter", &MultiMesh::m_meshFilter);
}

void MultiMesh::EnableMultiMesh(bool enabled) {
    if (!m_isBaked) return;
    m_multiMeshEnabled = enabled;
    for (const MultiMeshChild& child : m_childMeshes) {
        if (child.m_renderer) child.m_renderer->SetEnabled(!enabled);
    }
    if (m_meshRenderer) m_meshRenderer->SetEnabled(enabled);
}

engine::ShaderValues* MultiMesh::GetMaterialPropertyBlock() const {
    return m_meshRenderer ? &m_meshRenderer->Values() : nullptr;
}

void MultiMesh::OnLateUpdate() {
    if (!m_isBaked || !m_multiMeshEnabled || !m_meshRenderer) return;
    const engine::Matrix4 hidden = engine::Matrix4::TRS({}, {}, {});
    const engine::Matrix4 worldToLocal = transform().LocalToWorld().Inverse();
    std::vector<engine::Matrix4> matrices(std::clamp(m_numMeshes, 0, k_maxChildMeshes), hidden);
    for (std::size_t i = 0; i < std::min(matrices.size(), m_childMeshes.size()); ++i) {
        const engine::Transform* const child = m_childMeshes[i].m_transform.Get();
        if (child && child->sceneObject().IsActive()) matrices[i] = worldToLocal * child->LocalToWorld();
    }
    m_meshRenderer->Values().SetMatrices("_MultiMeshTransform", std::move(matrices));
}

}  // namespace QM
