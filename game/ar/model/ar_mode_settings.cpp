/*
 * Changes a scene's light and shadow distance for augmented reality and gives the old values back.
 * ArShadowSwitch saves them first, and only while that copy exists do the changing distance and
 * the restoring have an effect. A scene's own settings reach ARModeManager when their component is
 * enabled.
 */
#include "game/ar/model/ar_mode_settings.h"

#include <algorithm>

#include "engine/device/render_settings.h"
#include "engine/objects/layers.h"
#include "game/ar/model/ar_mode_manager.h"

void ARShadowSettings::Describe(engine::TypeBuilder<ARShadowSettings>& type) {
    type.Class<engine::Component>("ARShadowSettings");
    ENGINE_FIELDS(m_light, m_shadowDistance_min, m_shadowDistance_max, m_shadowStrength);
}

void ARShadowSettings::ArShadowSwitch() {
    constexpr int c_fineShadowMap = 2048;
    // A second call must leave the saved values alone, or it would keep AR's own shadows as the
    // originals.
    if (!m_light || m_original) return;
    m_original = Shadows{m_light->shadowBias, m_light->shadowStrength, m_light->shadowMapSize,
                         engine::RenderSettings::Current().shadowDistance};
    m_light->shadowBias = 0;
    m_light->shadowStrength = m_shadowStrength;
    m_light->shadowMapSize = c_fineShadowMap;
}

void ARShadowSettings::RestoreOriginalShadowSettings() {
    if (!m_original) return;
    if (m_light) {
        m_light->shadowBias = m_original->bias;
        m_light->shadowStrength = m_original->strength;
        m_light->shadowMapSize = m_original->mapSize;
    }
    engine::RenderSettings::Current().shadowDistance = m_original->distance;
    m_original.reset();
}

void ARShadowSettings::SetShadowDistanceForScale(float normalisedScale, engine::Vec3 camPos,
                                                 engine::Vec3 modelPos) const {
    if (!m_original) return;
    // Never less than the camera's distance from the model, or its shadows could be cut off: with
    // limits of 2 and 40, half the scale gives 21, but a camera 30 away gets 30.
    engine::RenderSettings::Current().shadowDistance = std::max(
        engine::Lerp(m_shadowDistance_min, m_shadowDistance_max, normalisedScale), engine::Length(camPos - modelPos));
}

void ARModeSettings::Describe(engine::TypeBuilder<ARModeSettings>& type) {
    type.Record("ARModeSettings");
    ENGINE_FIELDS(m_normalCamera, m_normalCamUIRef);
    type.Field<engine::LoadLayerMask>("m_arUiCameraLayerMask", &ARModeSettings::m_arUiCameraLayerMask);
    ENGINE_FIELDS(m_minPlacedItemScale, m_maxPlacedItemScale, m_initialPlacedItemScale,
                  m_initialPlacedItemRotationOffset, m_placedItemPivot, m_shadowSettings);
}

void ARModeSceneSettings::Describe(engine::TypeBuilder<ARModeSceneSettings>& type) {
    type.Class<engine::Component>("ARModeSceneSettings");
    ENGINE_FIELDS(m_sceneSettings);
}

void ARModeSceneSettings::OnEnabled() {
    // The manager is handed a copy, so later changes to this component count only from the next
    // time it is enabled.
    if (ARModeManager::IsInstanceCreated()) ARModeManager::Instance()->SetARModeSettings(m_sceneSettings);
}
