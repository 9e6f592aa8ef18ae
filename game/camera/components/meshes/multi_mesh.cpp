/*
 * Switches between one combined renderer and the children's own renderers, and tells the combined
 * mesh's shader where the children are. EnableMultiMesh chooses the side, and OnLateUpdate sends
 * one matrix per slot while the combined side is on. Both do nothing until the component is marked
 * as baked.
 */
#include "game/camera/components/meshes/multi_mesh.h"

#include <algorithm>

#include "engine/objects/scene_object.h"

namespace QM {

void MultiMeshAsset::Describe(engine::TypeBuilder<MultiMeshAsset>& type) {
    type.Class<engine::Asset>("QM.MultiMeshAsset");
    ENGINE_FIELDS(m_multiMesh, m_multiMeshMaterial);
}

void MultiMesh::MultiMeshChild::Describe(engine::TypeBuilder<MultiMeshChild>& type) {
    type.Record("MultiMeshChild");
    ENGINE_FIELDS(m_transform, m_renderer);
}

void MultiMesh::Describe(engine::TypeBuilder<MultiMesh>& type) {
    type.Class<engine::Component>("QM.MultiMesh");
    ENGINE_FIELDS(m_isBaked, m_multiMeshEnabled, m_manuallyAssignMeshes, m_manuallyAssignedChildMeshes, m_numMeshes,
                  m_asset, m_childMeshes, m_cullingBoundsRadius, m_meshRenderer, m_meshFilter);
}

// Without a bake it returns before the flag changes, so IsMultiMeshActive keeps its old answer.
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
    // A scale of zero shrinks a mesh to a point, so a slot left at this value shows nothing.
    const engine::Matrix4 hidden = engine::Matrix4::TRS({}, {}, {});
    const engine::Matrix4 worldToLocal = transform().LocalToWorld().Inverse();
    // Five meshes with three children give five matrices, the last two hidden; a count of 20 is
    // cut to 12.
    std::vector<engine::Matrix4> matrices(std::clamp(m_numMeshes, 0, k_maxChildMeshes), hidden);
    for (std::size_t i = 0; i < std::min(matrices.size(), m_childMeshes.size()); ++i) {
        const engine::Transform* const child = m_childMeshes[i].m_transform.Get();
        // Relative to this object, not to the world. A lost or inactive child leaves its slot
        // hidden.
        if (child && child->sceneObject().IsActive()) matrices[i] = worldToLocal * child->LocalToWorld();
    }
    m_meshRenderer->Values().SetMatrices("_MultiMeshTransform", std::move(matrices));
}

}  // namespace QM
