#include "game/ar/model/ar_mode_settings.h"

#include <algorithm>

#include "engine/device/render_settings.h"
#include "engine/objects/layers.h"
#include "game/ar/model/ar_mode_manager.h"

void ARShadowSettings::Describe(engine::TypeBuilder<ARShadowSettings>& type) {
    type.Class<engine::Component>("ARShadowSettings");
    type.Field("m_light", &ARShadowSettings::m_light);
    type.Field("m_shadowDistance_min", &ARShadowSettings::m_shadowDistance_min);
    type.Field("m_shadowDistance_max", &ARShadowSettings::m_shadowDistance_max);
    type.Field("m_shadowStrength", &ARShadowSettings::m_shadowStrength);
}

void ARShadowSettings::ArShadowSwitch() {
    constexpr int c_fineShadowMap = 2048;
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
    engine::RenderSettings::Current().shadowDistance = std::max(
        engine::Lerp(m_shadowDistance_min, m_shadowDistance_max, normalisedScale), engine::Length(camPos - modelPos));
}

void ARModeSettings::Describe(engine::TypeBuilder<ARModeSettings>& type) {
    type.Record("ARModeSettings");
    type.Field("m_normalCamera", &ARModeSettings::m_normalCamera);
    type.Field("m_normalCamUIRef", &ARModeSettings::m_normalCamUIRef);
    type.Field<engine::LoadLayerMask>("m_arUiCameraLayerMask", &ARModeSettings::m_arUiCameraLayerMask);
    type.Field("m_minPlacedItemScale", &ARModeSettings::m_minPlacedItemScale);
    type.Field("m_maxPlacedItemScale", &ARModeSettings::m_maxPlacedItemScale);
    type.Field("m_initialPlacedItemScale", &ARModeSettings::m_initialPlacedItemScale);
    type.Field("m_initialPlacedItemRotationOffset", &ARModeSettings::m_initialPlacedItemRotationOffset);
    type.Field("m_placedItemPivot", &ARModeSettings::m_placedItemPivot);
    type.Field("m_shadowSettings", &ARModeSettings::m_shadowSettings);
}

void ARModeSceneSettings::Describe(engine::TypeBuilder<ARModeSceneSettings>& type) {
    type.Class<engine::Component>("ARModeSceneSettings");
    type.Field("m_sceneSettings", &ARModeSceneSettings::m_sceneSettings);
}

void ARModeSceneSettings::OnEnabled() {
    if (ARModeManager::IsInstanceCreated()) ARModeManager::Instance()->SetARModeSettings(m_sceneSettings);
}
