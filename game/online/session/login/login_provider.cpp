/*
 * Runs the automatic sign-in with the native platform, and clears the spinner once a platform has
 * answered. An attempt stores its callback, listens for the backend's answer, an ended
 * authentication or a game reload, and then asks the platform to log in. A failed platform login
 * comes in through OnPlatformLoginResult instead, which hears it only while the provider runs. All
 * four paths meet in EndAutoLogin.
 */
#include "game/online/session/login/login_provider.h"

#include "game/social/presence/platforms/social_manager.h"
#include "game/ui/standard_dialogs/general.h"

void LoginProvider::Describe(engine::TypeBuilder<LoginProvider>& type) {
    type.Class<Provider>("LoginProvider");
}

void LoginProvider::BeginPerformOperation() {
    m_listening.To(Messages::OnPlatformStartedLogin, this, &LoginProvider::OnPlatformStartedLogin);
    m_listening.To(Messages::OnPlatformLoginResult, this, &LoginProvider::OnPlatformLoginResult);
}

void LoginProvider::EndPerformOperation() {
    m_listening.Stop();
}

bool LoginProvider::CanAutoLogin() const {
    const SocialPlatformController* const controller = SocialManager::GetPlatformController(SocialPlatform::NATIVE);
    return m_canAutoLogin && controller &&
           controller->GetAuthState() == SocialPlatformController::AuthState::AuthSucceeded;
}

void LoginProvider::TryToAutoLoginToNativeSocialPlatform(std::function<void(bool)> onLoginResultReceived) {
    // A refused call answers false at once and leaves m_canAutoLogin alone, so a later call can
    // still use the one attempt.
    if (!CanAutoLogin()) return onLoginResultReceived(false);
    m_canAutoLogin = false;
    m_onLoginResultReceived = std::move(onLoginResultReceived);
    // The listeners go in before Login, so an answer sent during that call isn't missed.
    Messaging::AddListener(Messages::OnBackEndAuthenticated, this, &LoginProvider::EndAutoLogin);
    Messaging::AddListener(Messages::OnAuthEnded, this, &LoginProvider::OnAuthEnded);
    Messaging::AddListener(Messages::OnReloadGame, this, &LoginProvider::OnReloadGame);
    SocialManager::GetPlatformController(SocialPlatform::NATIVE)->Login(LoginContext::AutomaticLogin);
}

void LoginProvider::EndAutoLogin(bool success) {
    Messaging::RemoveListener(Messages::OnBackEndAuthenticated, this, &LoginProvider::EndAutoLogin);
    Messaging::RemoveListener(Messages::OnAuthEnded, this, &LoginProvider::OnAuthEnded);
    Messaging::RemoveListener(Messages::OnReloadGame, this, &LoginProvider::OnReloadGame);
    // The exchange empties the member before the call, so a second ending signal finds no callback
    // to run.
    if (const auto callback = std::exchange(m_onLoginResultReceived, {})) callback(success);
}

void LoginProvider::OnPlatformLoginResult(SocialPlatform /*platform*/, LoginResult result, LoginContext context) {
    m_spinner.Clear();
    // A success is only the platform's half; the attempt stays open until the backend's messages
    // arrive.
    if (result != LoginResult::Failed) return;
    if (context == LoginContext::AutomaticLogin) return EndAutoLogin(false);
    DialogDefinition_General(false, "STR_LOGIN_FAILED_TITLE", "", "STR_LOGIN_FAILED_BODY", "STR_OK", "", false)
        .EnqueueNow();
}
