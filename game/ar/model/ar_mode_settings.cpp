#include "game/ar/model/ar_mode_settings.h"

#include "game/ar/model/ar_mode_manager.h"

void ARShadowSettings::Describe(engine::TypeBuilder<ARShadowSettings>& type) {
    type.Class<engine::Component>("ARShadowSettings");
    type.Field("m_light", &ARShadowSettings::m_light);
    type.Field("m_shadowDistance_min", &ARShadowSettings::m_shadowDistance_min);
    type.Field("m_shadowDistance_max", &ARShadowSettings::m_shadowDistance_max);
    type.Field("m_shadowStrength", &ARShadowSettings::m_shadowStrength);
}

void ARModeSettings::Describe(engine::TypeBuilder<ARModeSettings>& type) {
    type.Record("ARModeSettings");
    type.Field("m_normalCamera", &ARModeSettings::m_normalCamera);
    type.Field("m_normalCamUIRef", &ARModeSettings::m_normalCamUIRef);
    type.Field("m_arUiCameraLayerMask", &ARModeSettings::m_arUiCameraLayerMask);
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
