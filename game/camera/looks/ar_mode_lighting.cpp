/*
 * Turns the camera's light estimates into a colour and three multipliers, and applies them to
 * light values that callers pass in. While enabled, the object listens to camera frames. Each
 * complete estimate replaces the stored one, and the Modify methods read whatever was stored last.
 * They don't ask whether augmented reality is on, so that choice is the caller's.
 */
#include "game/camera/looks/ar_mode_lighting.h"

#include <algorithm>
#include <cmath>

#include "game/ar/session/ar_view.h"
#include "game/camera/looks/light_manager.h"

using engine::Color;

void ARModeLighting::Describe(engine::TypeBuilder<ARModeLighting>& type) {
    type.Class<QM::Singleton<ARModeLighting>>("ARModeLighting");
    ENGINE_FIELDS(m_debugOverlay, m_directIntensityScale, m_indirectIntensityScale, m_reflectionIntensityScale,
                  m_arLightingActive);
}

bool ARModeLighting::IsCorrectLightingState() {
    const ARView& view = ARView::Instance();
    return view.isOn && (view.showsNormalEnvironment || view.showsUnit);
}

void ARModeLighting::OnCreated() {
    OnAwake(this);
    if (m_debugOverlay) m_debugOverlay->SetActive(false);
}

void ARModeLighting::OnEnabled() {
    // The handler holds this object's address, so the token must be kept for OnDisabled to take
    // the handler out again.
    m_frames = services::ARKit::Get().OnCameraFrame.Add(
        [this](const services::ARKit::LightEstimate& estimate) { UpdateLightEstimations(estimate); });
}

void ARModeLighting::OnDisabled() {
    services::ARKit::Get().OnCameraFrame.Remove(m_frames);
}

void ARModeLighting::ToggleDebugOverlay() {
    if (m_debugOverlay) m_debugOverlay->SetActive(!m_debugOverlay->IsActive());
}

// --- The estimate

void ARModeLighting::UpdateLightEstimations(const services::ARKit::LightEstimate& estimate) {
    // Both values are needed: a frame that lacks either one changes nothing, and the previous
    // estimate stays in force.
    if (!estimate.averageBrightness || !estimate.averageColorTemperature) return;
    m_estimatedLightIntensity = *estimate.averageBrightness;
    m_estimatedLightColorTemp = *estimate.averageColorTemperature;
    m_estimatedLightColor = ColorFromColorTemperature(m_estimatedLightColorTemp);
    // A brightness of 1000 counts as 1, so with a scale of 0.75 the multiplier becomes 0.75.
    const float brightness = m_estimatedLightIntensity * 0.001f;
    m_directIntensityMultiplier = brightness * m_directIntensityScale;
    m_indirectIntensityMultiplier = brightness * m_indirectIntensityScale;
    m_reflectionIntensityMultiplier = brightness * m_reflectionIntensityScale;
}

// Blue follows from green, which makes daylight bluer than it is.
Color ARModeLighting::ColorFromColorTemperature(float kelvin) {
    const auto inRange = [](float channel) { return std::clamp(channel, 0.0f, 255.0f); };
    const float t = kelvin / 100;
    // Above 66 the base t - 60 is more than 6, so pow gets no zero or negative base.
    const float red = t <= 66 ? 255 : inRange(329.69873f * std::pow(t - 60, -0.13320476f));
    // For 5700 kelvin t is 57 and green comes to about 241; for 500 kelvin the formula gives about
    // -1, which inRange lifts to 0.
    const float green =
        inRange(t <= 66 ? 99.4708f * std::log(t) - 161.11957f : 288.12216f * std::pow(t - 60, -0.075514846f));
    const float blue = t >= 66 ? 255 : t <= 19 ? 0 : inRange(138.51773f * std::log(green) - 305.0448f);
    return {red / 255, green / 255, blue / 255, 1};
}

// --- The light on what stands in the room

namespace {

void Tint(Color& light, Color tint, float factor) {
    light = {light.r * tint.r * factor, light.g * tint.g * factor, light.b * tint.b * factor,
             light.a * tint.a * factor};
}

}  // namespace

void ARModeLighting::ModifyCharacterLighting(Color& charLightColor, float& charLightIndirectScale,
                                             float& reflectionIntensity) const {
    // The arguments are scaled in place, so pass fresh values each time: a second call on the same
    // ones would multiply them again.
    Tint(charLightColor, m_estimatedLightColor, m_directIntensityMultiplier);
    charLightIndirectScale *= m_indirectIntensityMultiplier;
    reflectionIntensity *= m_reflectionIntensityMultiplier;
}

void ARModeLighting::ModifyEnvLighting(Color& envLightColor, Color& fogColor, Color& videoFeedLightBoost) const {
    Tint(envLightColor, m_estimatedLightColor, m_directIntensityMultiplier);
    // Unlike the light colour, the fog's alpha and the boost are overwritten, whatever they held
    // before.
    fogColor.a = 0;
    videoFeedLightBoost = QM::LightManager::GetVeryRoughAmbientBoost();
}
