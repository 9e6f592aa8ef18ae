/*
 * Runs one platform's sign-in from a button press to its answer, and keeps two pieces of content
 * in step with a status polled each frame from the player's linked IDs and the platform's
 * controller. A press starts to listen before it starts the sign-in; the answer ends the
 * listening, stores the result and lets the next press through. A separate label polls the backend
 * in the same way and puts its state into words.
 */
#include "game/online/screens/login_widgets.h"

#include "game/core/text/text.h"
#include "game/player/model/player_manager.h"
#include "game/social/presence/platforms/social_manager.h"
#include "game/ui/input/buttons/styled_button.h"
#include "game/ui/text/ui_text.h"

void SocialLoginButton::Describe(engine::TypeBuilder<SocialLoginButton>& type) {
    type.Class<engine::Component>("SocialLoginButton");
    ENGINE_FIELDS(m_button, m_platform, m_disableWhenLoggedIn, m_contentWhenLoggedIn, m_contentWhenLoggedOut);
    type.Operation("ButtonPressed", &SocialLoginButton::ButtonPressed);
}

SocialPlatformController* SocialLoginButton::Controller() const {
    return SocialManager::GetPlatformController(m_platform);
}

// The linked ID decides first: without it the platform counts as NotLoggedIn even when its
// controller is signed in. Unknown is never returned.
SocialLoginButton::AuthenticationStatus SocialLoginButton::Status() const {
    if (!PlayerManager::Player().HasExternalID(m_platform)) return AuthenticationStatus::NotLoggedIn;
    return Controller() && Controller()->IsLoggedIn() ? AuthenticationStatus::LoggedIn
                                                      : AuthenticationStatus::AuthenticatedOnServer;
}

std::string SocialLoginButton::Dev_Status() const {
    // Indexed by the enum's value, so the names must keep the order of AuthenticationStatus.
    constexpr const char* c_names[] = {"LoggedIn", "AuthenticatedOnServer", "NotLoggedIn", "Unknown"};
    return c_names[static_cast<int>(Status())];
}

bool SocialLoginButton::GetLoginState() const {
    return Controller() && Controller()->IsLoggedIn() && m_authResult == AuthEndResult::Success;
}

void SocialLoginButton::OnEnabled() {
    const SocialPlatformController* const controller = Controller();
    if (controller && (controller->IsLoggedIn() || controller->CanLogIn())) return m_button->SetInteractable(true);
    m_button->sceneObject().SetActive(false);
}

void SocialLoginButton::OnUpdate() {
    // The stored status starts as Unknown, which Status() doesn't return, so the first update sets
    // both contents; later ones touch them only when the status has changed.
    if (std::exchange(m_authStatus, Status()) == Status()) return;
    if (m_contentWhenLoggedIn) m_contentWhenLoggedIn->SetActive(GetLoginState());
    if (m_contentWhenLoggedOut) m_contentWhenLoggedOut->SetActive(!GetLoginState());
}

void SocialLoginButton::ButtonPressed() {
    if (!Controller() || !Controller()->IsInitialized() || m_authStarted) return;
    if (m_disableWhenLoggedIn && Status() == AuthenticationStatus::LoggedIn) return;
    m_authStarted = true;
    // Listening comes before Login, so that an answer given during that call isn't missed.
    m_listening.To(Messages::OnAuthEnded, this, &SocialLoginButton::OnAuthEnded);
    Controller()->Login(LoginContext::UserInstantiated);
}

void SocialLoginButton::OnAuthEnded(AuthEndResult result) {
    m_listening.Stop();
    m_authResult = result;
    // A failed attempt also logs the controller out, so it doesn't stay half signed in.
    if (result != AuthEndResult::Success && Controller()) Controller()->LogOut();
    m_authStarted = false;
}

void LoginStateInfo::Describe(engine::TypeBuilder<LoginStateInfo>& type) {
    type.Class<engine::Component>("LoginStateInfo");
    ENGINE_FIELDS(m_message);
}

void LoginStateInfo::OnUpdate() {
    GameServerBackend& backend = *GameServerBackend::Instance();
    m_message->SetText(QM::Text::Get(backend.IsAuthenticated()    ? "STR_BACKEND_CONNECTED"
                                     : backend.IsAuthenticating() ? "STR_BACKEND_AUTHENTICATING"
                                                                  : "STR_BACKEND_CONNECTING"));
}

void LoginScreen_DevMenu::Describe(engine::TypeBuilder<LoginScreen_DevMenu>& type) {
    type.Class<engine::Component>("LoginScreen_DevMenu");
    ENGINE_FIELDS(m_useWorkingCopyButton, m_ignoreWorkingCopyButton);
}
