#pragma once

#include <vector>

#include "engine/shown/models/renderer.h"

namespace QM {

// Several things in one mesh, whose vertices name theirs: see the shader "MultiMesh".
class MultiMeshAsset : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<MultiMeshAsset>& type);

    engine::Ref<engine::Mesh> m_multiMesh;
    engine::Ref<engine::Material> m_multiMeshMaterial;
};

// Draws up to twelve children at once. They move as ever, and tell the shader where they are.
class MultiMesh : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<MultiMesh>& type);
    static constexpr int k_maxChildMeshes = 12;

    struct MultiMeshChild {
        static void Describe(engine::TypeBuilder<MultiMeshChild>& type);

        engine::Ref<engine::Transform> m_transform;
        engine::Ref<engine::Renderer> m_renderer;
    };

    void EnableMultiMesh(bool enabled);  // else the children draw themselves
    bool IsMultiMeshActive() const { return m_multiMeshEnabled; }
    bool IsMultiMeshBaked() const { return m_isBaked; }
    engine::ShaderValues* GetMaterialPropertyBlock() const;  // none without a renderer

    void OnLateUpdate() override;

private:
    bool m_isBaked = false;
    bool m_multiMeshEnabled = false;
    bool m_manuallyAssignMeshes = false;
    std::vector<engine::Ref<engine::Transform>> m_manuallyAssignedChildMeshes;
    int m_numMeshes = 0;
    engine::Ref<MultiMeshAsset> m_asset;
    std::vector<MultiMeshChild> m_childMeshes;
    float m_cullingBoundsRadius = 15;
    engine::Ref<engine::MeshRenderer> m_meshRenderer;
    engine::Ref<engine::MeshFilter> m_meshFilter;
};

}  // namespace QM
