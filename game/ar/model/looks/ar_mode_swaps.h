#pragma once

#include "engine/shown/models/renderer.h"
#include "engine/shown/views/light_probes.h"

// What content switches when the battle comes to stand in the room.

// Puts its light probes into force; without any, it remembers those that are.
class ARModeLightProbeSwapper : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ARModeLightProbeSwapper>& type);
    void OnSceneEnabled();

private:
    engine::Ref<engine::LightProbes> m_lightProbeData;
};

// Gives a mesh another material.
class ARModeEnvironmentMaterialSwitch : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ARModeEnvironmentMaterialSwitch>& type);
    void SwitchToArMaterial() { SwitchTo(m_arMaterial); }
    void SwitchToDefaultMaterial() { SwitchTo(m_defaultMaterial); }

private:
    void SwitchTo(const engine::Ref<engine::Material>& material) const;

    engine::Ref<engine::Material> m_defaultMaterial, m_arMaterial;
    engine::Ref<engine::MeshRenderer> m_meshRenderer;  // else the one beside it
    int m_materialIndex = 0;
};
