/*
 * The label holds no login state of its own: both message handlers drop their arguments and call
 * the same refresh, which asks the button.
 */
#pragma once

#include "game/core/messages/listening.h"
#include "game/online/screens/login_widgets.h"
#include "game/ui/text/ui_text.h"

// Says on a login button whether its platform is signed in.
class TempSocialStatusLabel : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<TempSocialStatusLabel>& type);

    void OnEnabled() override;
    // Ends both subscriptions, which were made with a pointer to this object; OnEnabled makes them
    // again.
    void OnDisabled() override { m_listening.Stop(); }

private:
    void Refresh();
    void OnPlatformLoginResult(SocialPlatform, LoginResult, LoginContext) { Refresh(); }
    void OnPlatformLoggedOutResult(SocialPlatform, bool) { Refresh(); }

    engine::Ref<UIText> m_stateText;
    engine::Ref<SocialLoginButton> m_button;
    QM::Listening m_listening;
};
