#pragma once

#include "engine/shown/pictures/texture.h"
#include "engine/shown/views/light.h"
#include "engine/shown/views/reflection_probe.h"

// An arena's sun, fog and light on the figures, and the values that all its shaders read. Effects pull the light
// towards their own for as long as they report.
class EnvironmentModifier : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<EnvironmentModifier>& type);
    static EnvironmentModifier* Instance() { return s_instance.Get(); }  // the one enabled last
    static void SetQMStandardGlobalVars();

    void ApplyMainLightModifier(float targetIntensity, engine::Color targetColor, float blend);  // for this frame
    engine::Light* MainDirectionalLight() const { return m_mainDirectionalLight.Get(); }

    void OnEnabled() override;
    void OnStarted() override;
    void OnUpdate() override;
    void OnDisabled() override;

    engine::Ref<engine::Texture> m_specularLUT;
    engine::Ref<engine::Light> m_mainDirectionalLight;  // none: "Directional Light", which then turns grey
    engine::Ref<engine::ReflectionProbe> m_reflectionProbe;
    engine::Color m_characterLightColor;
    float m_characterLightIntensity = 1;
    float m_characterLightIndirectScale = 1;
    bool m_fogEnabled = true;
    engine::Color m_fogColor = c_grey;
    float m_fogStart = 25;
    float m_fogEnd = 500;
    float m_fogCurve = 0.5f;
    engine::Ref<engine::Texture> m_dissolveTex;
    engine::Ref<engine::Texture> m_arenaMaskTex;  // where the ground takes blobs and decals
    engine::Vec4 m_arenaMaskOfsScale;

private:
    static constexpr engine::Color c_grey{0.5f, 0.5f, 0.5f, 1};

    void UpdateSun(engine::Light& sun);
    void WriteGlobals();
    void WriteFog() const;
    void WriteCharacterLight();

    static inline engine::Ref<EnvironmentModifier> s_instance;

    // As they were at the start.
    float m_directionalLightIntensity = 1;
    engine::Color m_directionalLightColor = c_grey;
    float m_reflectionProbeIntensity = 0;

    // What this frame's reports come to.
    float m_lightModifierLerp = 0;
    float m_prevLightModifierLerp = 0;
    float m_lightModifierIntensity = 1;
    engine::Color m_lightModifierColor = c_grey;
    int m_numActiveLightModifiers = 0;

    engine::Color m_currentFogColor;
    engine::Color m_videoFeedTint;
};

// Pulls the arena's light towards its own while it is enabled.
class EnvironmentLightingEffect : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<EnvironmentLightingEffect>& type);
    void OnUpdate() override;

    float m_blend = 1;  // 0: off
    float m_targetIntensity = 1;
    engine::Color m_targetColor;
};
