#pragma once

#include "engine/objects/component.h"
#include "game/social/presence/platforms/social_platform_controller.h"

// Hides its object where it has no place: without the social network, in one country or outside it, on one platform.
class QMSceneObjectDisabler : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<QMSceneObjectDisabler>& type);

    void OnCreated() override;
    void OnEnabled() override;

private:
    bool m_disableInChina = false, m_disableOutsideChina = false;
    bool m_facebookBlocked = false;
    bool m_disableOnAndroid = false;
    // Those of other platforms, where this code doesn't run.
    bool m_disableOnIOS = false, m_disableOnFacebookGameroom = false, m_disableOnWin10 = false, m_disableOnTVOS = false;

    engine::Ref<SocialPlatformController> m_fbController;
};
