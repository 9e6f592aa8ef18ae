/*
 * Each time the component is enabled, this decides from its flags, the device's country and the
 * state of the Facebook controller whether its object is active. The controller is looked up once
 * on creation but asked again on each enabling, so a change in its state counts from the next one.
 */
#include "game/platform/ui/widgets/scene_object_disabler.h"

#include "game/core/text/languages.h"
#include "game/social/presence/platforms/social_manager.h"

void QMSceneObjectDisabler::Describe(engine::TypeBuilder<QMSceneObjectDisabler>& type) {
    type.Class<Component>("QMSceneObjectDisabler");
    ENGINE_FIELDS(m_disableInChina, m_disableOutsideChina, m_facebookBlocked, m_disableOnAndroid, m_disableOnIOS,
                  m_disableOnFacebookGameroom, m_disableOnWin10, m_disableOnTVOS);
}

void QMSceneObjectDisabler::OnCreated() {
    m_fbController = SocialManager::GetPlatformController(SocialPlatform::FACEBOOK);
}

// In this order: the country may show again what lacks the network.
void QMSceneObjectDisabler::OnEnabled() {
    engine::SceneObject& object = sceneObject();
    const bool hasNetwork = m_fbController && m_fbController->IsInitialized() && m_fbController->IsAvailable();
    if (m_facebookBlocked && !hasNetwork) object.SetActive(false);
    if (m_disableInChina || m_disableOutsideChina) {
        const bool isInChina = QM::Languages::GetDeviceCountryString() == "CN";
        // With only m_disableInChina set, "CN" gives SetActive(false) and another country gives
        // SetActive(true).
        object.SetActive(isInChina ? m_disableOutsideChina : m_disableInChina);
    }
    // It comes last because the country step can call SetActive(true), which would otherwise undo
    // it.
    if (m_disableOnAndroid) object.SetActive(false);
}
