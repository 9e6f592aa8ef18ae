/*
 * Mixes the light that effects ask for with the arena's own and hands the result to the sun, the
 * reflection probe and the global shader values. Reports come in through ApplyMainLightModifier
 * during a frame; OnUpdate, placed after them by its priority, applies their mixture to the sun,
 * lets its strength fade and opens the next round. The sun is worked out afresh each time from the
 * saved colour and intensity, so it does not drift from frame to frame. Fog, character light and
 * the other globals follow last, and are also written on enabling and at the start.
 */
#include "game/camera/looks/environment_modifier.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/graphic.h"
#include "engine/objects/scene.h"
#include "engine/shown/materials/shader_values.h"
#include "engine/shown/views/camera.h"
#include "engine/time/clock.h"
#include "game/camera/looks/ar_mode_lighting.h"

namespace {

using engine::Color;

constexpr std::string_view c_fogKeyword = "QM_VERTEXFOG";

Color Times(Color color, float factor) {
    return {color.r * factor, color.g * factor, color.b * factor, color.a * factor};
}

Color Plus(Color a, Color b) {
    return {a.r + b.r, a.g + b.g, a.b + b.b, a.a + b.a};
}

template <class Value>
Value Mixed(Value from, Value to, float share) {
    return engine::Lerp(from, to, std::clamp(share, 0.0f, 1.0f));
}

}  // namespace

void EnvironmentModifier::Describe(engine::TypeBuilder<EnvironmentModifier>& type) {
    type.Class<engine::Component>("EnvironmentModifier");
    type.UpdatePriority(100);  // after the effects have reported
    ENGINE_FIELDS(m_specularLUT, m_mainDirectionalLight, m_reflectionProbe, m_characterLightColor,
                  m_characterLightIntensity, m_characterLightIndirectScale, m_fogEnabled, m_fogColor, m_fogStart,
                  m_fogEnd, m_fogCurve, m_dissolveTex, m_arenaMaskTex, m_arenaMaskOfsScale);
}

void EnvironmentModifier::SetQMStandardGlobalVars() {
    engine::GlobalShaderValues().SetColor("_QM_ColorSpaceDielectricSpec", {0.816f, 0.816f, 0.816f, 1});
}

// Also when it comes back: the first picture would be without fog.
void EnvironmentModifier::OnEnabled() {
    s_instance = this;
    WriteGlobals();
}

void EnvironmentModifier::OnStarted() {
    WriteGlobals();
    SetQMStandardGlobalVars();
    if (m_reflectionProbe) m_reflectionProbeIntensity = m_reflectionProbe->intensity;
    engine::Light* const sun = MainDirectionalLight();
    if (!sun) return;
    m_directionalLightIntensity = sun->intensity;
    m_directionalLightColor = sun->color;
    sun->shadowBias = 0.05f;
    sun->shadowNormalBias = 0.4f;
    sun->shadowNearPlane = 0.2f;
}

// What is shown after the arena stands in white light again, and in no fog.
void EnvironmentModifier::OnDisabled() {
    // If another modifier was enabled in the meantime, the globals are now for that one to write
    // and must stay.
    if (s_instance != this) return;
    s_instance = nullptr;
    engine::SetGlobalKeyword(c_fogKeyword, false);
    for (const char* name : {"_CharacterLightColor", "_ArenaMaskTex", "_VideoFeedTint"})
        engine::GlobalShaderValues().Remove(name);
}

// The first report of a frame replaces what is left of earlier ones; later ones pull the mixture
// towards themselves. After intensity 1 at blend 1, a report of intensity 3 at blend 1 has a pull
// of 1 / (1 + 1) = 0.5 and gives 2, while the strength stays 1. From three reports on their order
// matters, as the strength kept is the largest and not the sum.
void EnvironmentModifier::ApplyMainLightModifier(float targetIntensity, Color targetColor, float blend) {
    if (m_numActiveLightModifiers++ == 0) {
        m_lightModifierIntensity = targetIntensity;
        m_lightModifierColor = targetColor;
        m_lightModifierLerp = blend;
    } else if (blend > 0) {
        // The divisor is above 0 even if the first report had no strength; the pull is then 1 and
        // this report takes over.
        const float pull = blend / (std::max(m_lightModifierLerp, 0.0f) + blend);
        m_lightModifierIntensity = Mixed(m_lightModifierIntensity, targetIntensity, pull);
        m_lightModifierColor = Mixed(m_lightModifierColor, targetColor, pull);
        m_lightModifierLerp = std::max(m_lightModifierLerp, blend);
    }
}

void EnvironmentModifier::OnUpdate() {
    // If OnStarted had no sun to read, one found here is lit from the defaults of the saved colour
    // and intensity.
    if (!m_mainDirectionalLight && engine::Camera::Main()) {
        const engine::SceneObject* const named = engine::Scenes::FindObject("Directional Light");
        if (named) m_mainDirectionalLight = named->GetComponent<engine::Light>();
    }
    if (m_mainDirectionalLight) UpdateSun(*m_mainDirectionalLight);
    m_prevLightModifierLerp = m_lightModifierLerp;
    // At 2 a second, full strength is gone half a second after the last report. The count below
    // must go back to 0, or the next frame's first report would be mixed into the old ones.
    m_lightModifierLerp = std::max(m_lightModifierLerp - 2 * engine::Clock::DeltaTime(), 0.0f);
    m_numActiveLightModifiers = 0;
    WriteGlobals();
}

void EnvironmentModifier::UpdateSun(engine::Light& sun) {
    // Colour and intensity become one product, so that a single mix covers both: grey 0.5 at
    // intensity 2 gives 1.
    Color base = Times(m_directionalLightColor, m_directionalLightIntensity);
    Color boost{0, 0, 0, 1};
    // Begun anew from the field each frame, so that no change made to it below can pile up.
    m_currentFogColor = m_fogColor;
    if (ARModeLighting::IsCorrectLightingState())
        ARModeLighting::Instance()->ModifyEnvLighting(base, m_currentFogColor, boost);

    const bool modified = m_lightModifierLerp > 0 || m_prevLightModifierLerp > 0;
    const Color target = Times(m_lightModifierColor, m_lightModifierIntensity);
    sun.color = modified ? Mixed(base, target, m_lightModifierLerp) : base;
    sun.intensity = 1;  // it lives in the colour
    m_videoFeedTint = Plus(boost, modified ? Mixed(Color{}, target, m_lightModifierLerp * 0.675f) : Color{});
}

void EnvironmentModifier::WriteGlobals() {
    WriteFog();
    WriteCharacterLight();
    engine::ShaderValues& values = engine::GlobalShaderValues();
    // Wraps every 16 seconds, so 20 seconds after loading it is 4; the number stays small however
    // long the scene runs.
    values.SetFloat("_FXTimer", std::fmod(engine::Clock::SinceSceneLoad(), 16.0f));
    if (m_specularLUT) values.SetTexture("_QM_PBRSpecLUT", m_specularLUT);
    if (m_dissolveTex) values.SetTexture("_DissolveMap", m_dissolveTex);
    values.SetTexture("_ArenaMaskTex", m_arenaMaskTex ? *m_arenaMaskTex : engine::Graphic::WhiteTexture());
    values.SetVector("_ArenaMaskOfsScale", m_arenaMaskTex ? m_arenaMaskOfsScale : engine::Vec4{});
    values.SetColor("_VideoFeedTint", m_videoFeedTint);
}

void EnvironmentModifier::WriteFog() const {
    engine::SetGlobalKeyword(c_fogKeyword, m_fogEnabled);
    if (!m_fogEnabled) return;
    constexpr float c_wall = 0.001f;  // fog without any depth
    // Keeps the division below finite: equal start and end give 1 / 0.001 = 1000. The usual 25 to
    // 500 gives 1 / 475.
    const float depth = std::abs(m_fogEnd - m_fogStart) < c_wall ? c_wall : m_fogEnd - m_fogStart;
    engine::GlobalShaderValues().SetVector("_FogParams", {m_fogStart, 1 / depth, m_fogCurve, 0});
    engine::GlobalShaderValues().SetColor("_FogColor", m_currentFogColor);
}

void EnvironmentModifier::WriteCharacterLight() {
    // Intensity 3 at strength 0.5 gives a scale of 2. The colour goes only half as far towards the
    // modifier's, even at full strength.
    const float scale = Mixed(1.0f, m_lightModifierIntensity, m_lightModifierLerp);
    Color light = Times(Mixed(m_characterLightColor, m_lightModifierColor, m_lightModifierLerp * 0.5f),
                        m_characterLightIntensity);
    float indirect = m_characterLightIndirectScale, reflection = m_reflectionProbeIntensity;
    if (ARModeLighting::IsCorrectLightingState())
        ARModeLighting::Instance()->ModifyCharacterLighting(light, indirect, reflection);
    // The saved intensity is 0 until OnStarted has read it, so the write on first enabling leaves
    // the probe alone.
    if (m_reflectionProbe && m_reflectionProbeIntensity > 0) m_reflectionProbe->intensity = reflection;
    // The indirect share travels in the alpha, and is scaled along with the colour.
    engine::GlobalShaderValues().SetColor("_CharacterLightColor", Times({light.r, light.g, light.b, indirect}, scale));
}

void EnvironmentLightingEffect::Describe(engine::TypeBuilder<EnvironmentLightingEffect>& type) {
    type.Class<engine::Component>("EnvironmentLightingEffect");
    ENGINE_FIELDS(m_blend, m_targetIntensity, m_targetColor);
}

void EnvironmentLightingEffect::OnUpdate() {
    EnvironmentModifier* const environment = EnvironmentModifier::Instance();
    // Has to be repeated each frame; once it stops, the modifier fades the light back by itself.
    if (m_blend > 0 && environment) environment->ApplyMainLightModifier(m_targetIntensity, m_targetColor, m_blend);
}
