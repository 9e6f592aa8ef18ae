#pragma once

#include "engine/objects/scene_object.h"
#include "game/core/services/singleton.h"
#include "services/ar_kit.h"

// Fits the light on arena and figures to the room in which they stand in augmented reality, as the device's camera
// estimates it. Until there is an estimate, it leaves all as it is.
class ARModeLighting : public QM::Singleton<ARModeLighting> {
public:
    static void Describe(engine::TypeBuilder<ARModeLighting>& type);

    // Whether what is seen stands in the room, and not in scenery of its own.
    static bool IsCorrectLightingState();
    static engine::Color ColorFromColorTemperature(float kelvin);

    void ModifyEnvLighting(engine::Color& envLightColor, engine::Color& fogColor,
                           engine::Color& videoFeedLightBoost) const;
    void ModifyCharacterLighting(engine::Color& charLightColor, float& charLightIndirectScale,
                                 float& reflectionIntensity) const;

    void UpdateLightEstimations(const services::ARKit::LightEstimate& estimate);
    float EstimatedLightIntensity() const { return m_estimatedLightIntensity; }
    float EstimatedLightColorTemp() const { return m_estimatedLightColorTemp; }  // kelvin
    engine::Color EstimatedLightColor() const { return m_estimatedLightColor; }
    bool IsARLightingActive() const { return m_arLightingActive; }
    void ToggleDebugOverlay();

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    engine::Ref<engine::SceneObject> m_debugOverlay;
    float m_directIntensityScale = 0.75f, m_indirectIntensityScale = 0.75f, m_reflectionIntensityScale = 0.75f;
    bool m_arLightingActive = true;

    float m_estimatedLightIntensity = 1000, m_estimatedLightColorTemp = 5700;
    engine::Color m_estimatedLightColor;
    float m_directIntensityMultiplier = 1, m_indirectIntensityMultiplier = 1, m_reflectionIntensityMultiplier = 1;
    engine::Event<const services::ARKit::LightEstimate&>::Token m_frames{};
};
