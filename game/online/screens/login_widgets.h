/*
 * Declares a button bound to one platform's sign-in, a label that follows the backend, and a
 * holder of two developer buttons. The platform button keeps the status it last displayed apart
 * from the result of its last attempt: the first tells when to refresh, the second helps to decide
 * what is shown.
 */
#pragma once

#include <optional>
#include <string>

#include "engine/objects/component.h"
#include "game/core/messages/listening.h"
#include "game/online/session/game_server_backend.h"
#include "game/platform/social_platform_table.h"

class SocialPlatformController;
class StyledButton;
class UIText;

// Starts one platform's sign-in, and shows whether it holds. It hides itself where there is no such platform.
class SocialLoginButton : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<SocialLoginButton>& type);
    // Dev_Status uses these values as indices into its names, so a new order has to be made there
    // too.
    enum class AuthenticationStatus { LoggedIn, AuthenticatedOnServer, NotLoggedIn, Unknown };

    void ButtonPressed();
    bool GetLoginState() const;
    std::string Dev_Status() const;

    void OnEnabled() override;
    void OnUpdate() override;

private:
    SocialPlatformController* Controller() const;
    AuthenticationStatus Status() const;
    void OnAuthEnded(AuthEndResult result);

    engine::Ref<StyledButton> m_button;
    SocialPlatform m_platform = SocialPlatform::NATIVE;
    bool m_disableWhenLoggedIn = false;
    engine::Ref<engine::SceneObject> m_contentWhenLoggedIn, m_contentWhenLoggedOut;

    AuthenticationStatus m_authStatus = AuthenticationStatus::Unknown;  // the one that is shown
    // True from an accepted press until OnAuthEnded; presses in between are ignored.
    bool m_authStarted = false;
    // Starts as Success, so that a platform signed in before any press counts as logged in.
    AuthEndResult m_authResult = AuthEndResult::Success;
    QM::Listening m_listening;
};

// A label that tells how far the sign-in is.
class LoginStateInfo : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<LoginStateInfo>& type);
    void OnUpdate() override;

private:
    engine::Ref<UIText> m_message;
};

class LoginScreen_DevMenu : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<LoginScreen_DevMenu>& type);

private:
    engine::Ref<StyledButton> m_useWorkingCopyButton, m_ignoreWorkingCopyButton;
};
