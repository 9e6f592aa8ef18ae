#include "game/online/screens/login_screen.h"

#include "engine/time/loop.h"
#include "game/audio/playback/audio_controller.h"
#include "game/online/providers/client_compatibility_provider.h"
#include "game/online/providers/server_maintenance_provider.h"
#include "game/online/session/login/login_provider.h"
#include "game/platform/model/notifications/notification.h"
#include "game/player/model/player_messages.h"
#include "game/social/presence/platforms/social_manager.h"
#include "game/tutorial/model/tutorials_manager.h"
#include "game/ui/dialogs/dialog_displayer.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/input/buttons/button.h"
#include "game/ui/screens/screen_manager.h"

namespace {

using PlatformAuthState = SocialPlatformController::AuthState;

SocialPlatformController* GamesService() {
    return SocialManager::GetPlatformController(SocialPlatform::NATIVE);
}

void ShowOnLoginScreen(const engine::Ref<engine::SceneObject>& object, bool shown) {
    if (object) object->SetActive(shown);
}

}  // namespace

void LoginScreen::Describe(engine::TypeBuilder<LoginScreen>& type) {
    type.Class<BaseLoginScreen>("LoginScreen");
    ENGINE_FIELDS(m_loadingPlatformGroup, m_iosPlatformIcon, m_googlePlatformIcon, m_continueGameButton,
                  m_platformButton, m_createNewAccountButton, m_loginButtonGroup, m_audioOnNewUserClicked,
                  m_audioOnSocialPlatformClicked);
    type.Operation("OnNewUserClicked", &LoginScreen::OnNewUserClicked);
    type.Operation("OnLoginWithSocialAccountClicked", &LoginScreen::OnLoginWithSocialAccountClicked);
    type.Operation("OnIOSNotificationPermissionClicked", &LoginScreen::OnIOSNotificationPermissionClicked);
}

void LoginScreen::OnCreated() {
    BaseLoginScreen::OnCreated();
    Messaging::AddListener(Messages::OnBackEndAuthenticated, this, &LoginScreen::OnBackEndAuthenticated);
    Messaging::AddListener(Messages::OnConfirmLoginCancel, this, &LoginScreen::OnConfirmLoginCancel);
}

// --- What it offers

void LoginScreen::OnEnabled() {
    for (const auto& hidden :
         {m_iosPlatformIcon, m_googlePlatformIcon, m_loadingPlatformGroup, m_continueGameButton, m_platformButton}) {
        ShowOnLoginScreen(hidden, false);
    }
    m_createNewAccountButton->SetVisualStyleFromString("Primary");
    m_loggingInWithSocialAccount = m_waitingForClientCompatibilityProvider = false;
    if (!GamesService()) return;
    const PlatformAuthState state = GamesService()->GetAuthState();
    if (state != PlatformAuthState::NotStarted && state != PlatformAuthState::Authenticating) return AdjustOptions();
    ShowOnLoginScreen(m_loadingPlatformGroup, true);
    Messaging::AddListener(Messages::OnPlatformAuthenticationEnded, this, &LoginScreen::AdjustOptions);
}

void LoginScreen::OnDisabled() {
    Messaging::RemoveListener(Messages::OnPlatformAuthenticationEnded, this, &LoginScreen::AdjustOptions);
}

void LoginScreen::OnHideStarted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    BaseLoginScreen::OnHideStarted(payload, stackInteraction);
    m_attemptToAutoLogin = false;
}

void LoginScreen::AdjustOptions() {
    Messaging::RemoveListener(Messages::OnPlatformAuthenticationEnded, this, &LoginScreen::AdjustOptions);
    const PlatformAuthState state = GamesService()->GetAuthState();
    const bool isSignedIn = state != PlatformAuthState::AuthFailed && state != PlatformAuthState::AuthCancelled;
    if (state == PlatformAuthState::AuthCancelled) GamesService()->LogOut();
    ShowOnLoginScreen(m_loadingPlatformGroup, false);
    ShowOnLoginScreen(m_continueGameButton, isSignedIn);
    ShowOnLoginScreen(m_platformButton, !isSignedIn);
    ShowOnLoginScreen(m_googlePlatformIcon, state == PlatformAuthState::AuthFailed);
    m_createNewAccountButton->SetVisualStyleFromString(isSignedIn ? "Secondary" : "Primary");
}

void LoginScreen::ShowButtons(bool shown) {
    ShowOnLoginScreen(m_loginButtonGroup, shown);
}

void LoginScreen::GoBack() {
    if (UIDialogManager::Instance()->IsDialogActive()) return;
    DialogDefinition_General(false, "STR_DIALOG_QUIT_GAME_TITLE", "", "STR_DIALOG_QUIT_GAME_BODY", "STR_NO", "STR_YES",
                             false)
        .EnqueueNow([](const DialogChoice& choice) {
            if (choice == "button1") engine::Loop::Quit();
        });
}

// --- Starting

bool LoginScreen::MayStartSignIn() const {
    return ServerMaintenanceProvider::CanPlayGame() && !m_waitingForGSAvailability;
}

void LoginScreen::OnNewUserClicked() {
    if (!MayStartSignIn()) return;
    m_loggingInWithSocialAccount = m_attemptToAutoLogin = false;
    ShowBlockingDialog();
    ShowButtons(false);
    m_waitingForClientCompatibilityProvider = true;
    m_waitingForGSAvailability = !GameServerBackend::Instance()->IsAvailable();
    if (!m_waitingForGSAvailability) GameServerBackend::Instance()->Login();
    AudioController::Play(m_audioOnNewUserClicked);
}

void LoginScreen::OnLoginWithSocialAccountClicked() {
    if (!MayStartSignIn() || !GamesService() || !GamesService()->IsInitialized()) return;
    m_loggingInWithSocialAccount = true;
    Messaging::AddListener(Messages::OnAuthEnded, this, &LoginScreen::OnAuthEnded);
    ShowButtons(false);
    AudioController::Play(m_audioOnSocialPlatformClicked);
}

void LoginScreen::OnUpdate() {
    if (m_waitingForGSAvailability) {
        if (!GameServerBackend::Instance()->IsAvailable()) return;
        m_waitingForGSAvailability = false;
        GameServerBackend::Instance()->Login();
    }
    if (m_attemptToAutoLogin && LoginProvider::Instance()->CanAutoLogin()) return TryAutoLogin();
    if (m_waitingForClientCompatibilityProvider && !ClientCompatibilityProvider::IsPending()) OnVersionChecked();
}

void LoginScreen::TryAutoLogin() {
    m_attemptToAutoLogin = false;
    ShowBlockingDialog("STR_ATTEMPTING_TO_LOGIN");
    ShowOnLoginScreen(m_loadingPlatformGroup, true);
    LoginProvider::Instance()->TryToAutoLoginToNativeSocialPlatform(WhileAlive(this, &LoginScreen::OnAutoLoginEnded));
}

void LoginScreen::OnAutoLoginEnded(bool success) {
    ClearBlockingDialog();
    ShowOnLoginScreen(m_loadingPlatformGroup, false);
    if (success) Continue();
}

// --- On the way

void LoginScreen::OnBackEndAuthenticated(bool success) {
    if (success && m_loggingInWithSocialAccount) {
        ShowBlockingDialog();
        m_waitingForClientCompatibilityProvider = true;
    } else {
        ClearBlockingDialog();
    }
    if (!success) {
        m_waitingForClientCompatibilityProvider = false;
        ShowButtons(true);
    }
    if (std::exchange(m_refreshPlayerDetails, false)) GameServerBackend::Instance()->RefreshPlayerDetails();
}

// A new player is linked to the games service, if that is signed in.
void LoginScreen::OnVersionChecked() {
    m_waitingForClientCompatibilityProvider = false;
    if (!ClientCompatibilityProvider::IsCompatible() || m_loggingInWithSocialAccount) return;
    if (!GamesService() || !GamesService()->IsLoggedIn()) return OnAuthEnded(AuthEndResult::Success);
    Messaging::AddListener(Messages::OnAuthEnded, this, &LoginScreen::OnAuthEnded);
    Messaging::AddListener(Messages::OnAccountSwapped, this, &LoginScreen::OnAccountSwapped);
    GamesService()->Login(LoginContext::AutomaticLogin);
}

void LoginScreen::StopListeningForEnd() {
    Messaging::RemoveListener(Messages::OnAuthEnded, this, &LoginScreen::OnAuthEnded);
    Messaging::RemoveListener(Messages::OnAccountSwapped, this, &LoginScreen::OnAccountSwapped);
}

void LoginScreen::OnAccountSwapped() {
    StopListeningForEnd();
    if (TutorialsManager_QM::HasInstance()) TutorialsManager_QM::Instance()->ReloadTutorialData();
}

void LoginScreen::OnAuthEnded(AuthEndResult result) {
    ClearBlockingDialog();
    StopListeningForEnd();
    if (result != AuthEndResult::Success) {
        if (GameServerBackend::IsSignedIn()) GameServerBackend::Instance()->LogOut();
        return ShowButtons(true);
    }
    constexpr auto c_source = QM::Notification::NotificationsRequestSource::FirstTimeUserExperience;
    QM::Notification& notifications = *QM::Notification::Instance();
    const bool asks = notifications.CanRequestNotifications(true, c_source) && !m_loggingInWithSocialAccount &&
                      !notifications.HasRegistrationError();
    if (!asks || !notifications.RequestNotificationPermission(true, false, c_source)) return Continue();
    Messaging::AddListener(Messages::OnNotificationPermissionAnswered, this, &LoginScreen::OnPermissionAnswered);
}

void LoginScreen::OnPermissionAnswered(bool /*accepted*/) {
    Messaging::RemoveListener(Messages::OnNotificationPermissionAnswered, this, &LoginScreen::OnPermissionAnswered);
    Continue();
}

// --- Arriving

void LoginScreen::Continue() {
    if (m_loggingInWithSocialAccount) ClearBlockingDialog();
    Messaging::AddListener(Messages::OnGetDecksRequestComplete, this, &LoginScreen::OnDecksReceived);
    m_refreshPlayerDetails = !GameServerBackend::Instance()->IsProviderAuthenticated();
    if (!m_refreshPlayerDetails) GameServerBackend::Instance()->RefreshPlayerDetails();
}

void LoginScreen::OnDecksReceived() {
    Messaging::RemoveListener(Messages::OnGetDecksRequestComplete, this, &LoginScreen::OnDecksReceived);
    const bool foundAPlayer = m_loggingInWithSocialAccount && !GameServerBackend::Instance()->NewPlayer();
    const ScreenType confirmation = engine::TypeRegistry::Find("ConfirmLoginDetailsScreen");
    if (foundAPlayer && confirmation && m_screenManager) return m_screenManager->Show(confirmation);
    if (!foundAPlayer) UsePlayerSocialDisplayName();
    Messaging::Dispatch(Messages::OnPlayerLoggedIn);
}
