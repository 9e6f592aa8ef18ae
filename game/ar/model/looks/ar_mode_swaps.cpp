/*
 * Two components that swap light probes or a mesh's material on request. Their Describe methods
 * register the switching methods as operations under a name, so renaming one there breaks whatever
 * refers to it.
 */
#include "game/ar/model/looks/ar_mode_swaps.h"

void ARModeLightProbeSwapper::Describe(engine::TypeBuilder<ARModeLightProbeSwapper>& type) {
    type.Class<engine::Component>("ARModeLightProbeSwapper");
    ENGINE_FIELDS(m_lightProbeData);
    type.Operation("OnSceneEnabled", &ARModeLightProbeSwapper::OnSceneEnabled);
}

void ARModeLightProbeSwapper::OnSceneEnabled() {
    // Without assigned probes the first call only stores those in force; later calls put these
    // back. The cast to void gives both branches the same type.
    m_lightProbeData ? m_lightProbeData->PutIntoForce() : void(m_lightProbeData = engine::LightProbes::InForce());
}

void ARModeEnvironmentMaterialSwitch::Describe(engine::TypeBuilder<ARModeEnvironmentMaterialSwitch>& type) {
    type.Class<engine::Component>("ARModeEnvironmentMaterialSwitch");
    ENGINE_FIELDS(m_defaultMaterial, m_arMaterial, m_meshRenderer, m_materialIndex);
    type.Operation("SwitchToArMaterial", &ARModeEnvironmentMaterialSwitch::SwitchToArMaterial);
    type.Operation("SwitchToDefaultMaterial", &ARModeEnvironmentMaterialSwitch::SwitchToDefaultMaterial);
}

void ARModeEnvironmentMaterialSwitch::SwitchTo(const engine::Ref<engine::Material>& material) const {
    engine::MeshRenderer* const renderer = m_meshRenderer ? m_meshRenderer.Get() : GetComponent<engine::MeshRenderer>();
    if (!renderer) return;
    std::vector<engine::Ref<engine::Material>> materials = renderer->SharedMaterials();
    // A negative index turns into a huge one, so the single check below covers both ends.
    const auto index = static_cast<std::size_t>(m_materialIndex);
    if (index >= materials.size()) return;
    materials[index] = material;
    // The list was a copy, so the change takes effect only when it is handed back.
    renderer->SetSharedMaterials(std::move(materials));
}
