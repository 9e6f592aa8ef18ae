#pragma once

#include <optional>

#include "engine/objects/scene_object.h"
#include "engine/shown/views/camera.h"
#include "engine/shown/views/light.h"
#include "game/ui/cameras/ui_camera.h"

// How shadows look in augmented reality: the light's own values come back afterwards.
class ARShadowSettings : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ARShadowSettings>& type);

    void ArShadowSwitch();  // AR goes on
    void RestoreOriginalShadowSettings();
    void SetShadowDistanceForScale(float normalisedScale, engine::Vec3 camPos, engine::Vec3 modelPos) const;

private:
    struct Shadows {
        float bias, strength;
        int mapSize;
        float distance;
    };
    engine::Ref<engine::Light> m_light;
    float m_shadowDistance_min = 2, m_shadowDistance_max = 40;
    float m_shadowStrength = 0.35f;
    std::optional<Shadows> m_original;  // while AR is on
};

// What a scene offers augmented reality: what is placed in the room, and what is switched off meanwhile.
struct ARModeSettings {
    static void Describe(engine::TypeBuilder<ARModeSettings>& type);

    engine::Ref<engine::Camera> m_normalCamera;  // without one, the main camera
    engine::Ref<UICamera> m_normalCamUIRef;      // without one, that of the normal camera or above it
    int m_arUiCameraLayerMask = -1;              // what the main UI camera sees meanwhile
    float m_minPlacedItemScale = 1, m_maxPlacedItemScale = 150, m_initialPlacedItemScale = 1;
    float m_initialPlacedItemRotationOffset = 90;        // degrees, added to where the camera looks
    engine::Ref<engine::SceneObject> m_placedItemPivot;  // without one, a new object
    engine::Ref<ARShadowSettings> m_shadowSettings;
};

// Hands its settings to the manager each time that it is enabled.
class ARModeSceneSettings : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ARModeSceneSettings>& type);

    const ARModeSettings& GetARModeSettings() const { return m_sceneSettings; }
    void SetARModeSettings(ARModeSettings settings) { m_sceneSettings = std::move(settings); }

    void OnEnabled() override;

private:
    ARModeSettings m_sceneSettings;
};
