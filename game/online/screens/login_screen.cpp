#include "game/online/screens/login_screen.h"

#include "engine/time/loop.h"
#include "game/audio/playback/audio_controller.h"
#include "game/online/providers/client_compatibility_provider.h"
#include "game/online/providers/server_maintenance_provider.h"
#include "game/online/session/login/login_provider.h"
#include "game/platform/model/notifications/notification.h"
#include "game/player/model/player_manager.h"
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
    m_choice = Choice::None;
    m_waitingForClientCompatibilityProvider = false;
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
    m_choice = Choice::NewPlayer;
    m_attemptToAutoLogin = false;
    ShowBlockingDialog();
    ShowButtons(false);
    BecomeNewPlayer();
    AudioController::Play(m_audioOnNewUserClicked);
}

// As soon as the server can be asked. Whoever is signed in by then is that player: an earlier answer was late.
void LoginScreen::BecomeNewPlayer() {
    GameServerBackend& session = *GameServerBackend::Instance();
    m_waitingForGSAvailability = !session.IsAvailable();
    if (m_waitingForGSAvailability) return;
    session.IsAuthenticated() ? OnBackEndAuthenticated(true) : session.Login();
}

void LoginScreen::OnLoginWithSocialAccountClicked() {
    if (!MayStartSignIn() || !GamesService() || !GamesService()->IsInitialized()) return;
    m_choice = Choice::SocialAccount;
    ListenForEnd();
    ShowButtons(false);
    AudioController::Play(m_audioOnSocialPlatformClicked);
}

void LoginScreen::OnUpdate() {
    if (m_waitingForGSAvailability) BecomeNewPlayer();
    if (m_waitingForGSAvailability) return;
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

// Also after a time-out has brought the buttons back.
void LoginScreen::OnBackEndAuthenticated(bool success) {
    const bool leadsOn = success && m_choice != Choice::None;
    const bool isFound = success && m_choice == Choice::SocialAccount;
    m_waitingForClientCompatibilityProvider = leadsOn;
    isFound ? ShowBlockingDialog() : ClearBlockingDialog();
    if (leadsOn || !success) ShowButtons(!success);
}

// A new player is linked to the games service, if that is signed in.
void LoginScreen::OnVersionChecked() {
    m_waitingForClientCompatibilityProvider = false;
    if (!ClientCompatibilityProvider::IsCompatible() || m_waitingForEnd) return;
    const bool links = m_choice == Choice::NewPlayer && GamesService() && GamesService()->IsLoggedIn();
    if (!links) return OnAuthEnded(AuthEndResult::Success);
    ListenForEnd();
    Messaging::AddListener(Messages::OnAccountSwapped, this, &LoginScreen::OnAccountSwapped);
    GamesService()->Login(LoginContext::AutomaticLogin);
}

void LoginScreen::ListenForEnd() {
    m_waitingForEnd = true;
    Messaging::AddListener(Messages::OnAuthEnded, this, &LoginScreen::OnAuthEnded);
}

void LoginScreen::StopListeningForEnd() {
    m_waitingForEnd = false;
    Messaging::RemoveListener(Messages::OnAuthEnded, this, &LoginScreen::OnAuthEnded);
    Messaging::RemoveListener(Messages::OnAccountSwapped, this, &LoginScreen::OnAccountSwapped);
}

void LoginScreen::OnAccountSwapped() {
    StopListeningForEnd();
    m_choice = Choice::None;  // a reload leads on
    if (TutorialsManager_QM::HasInstance()) TutorialsManager_QM::Instance()->ReloadTutorialData();
}

void LoginScreen::OnAuthEnded(AuthEndResult result) {
    ClearBlockingDialog();
    StopListeningForEnd();
    m_waitingForClientCompatibilityProvider = false;
    if (result != AuthEndResult::Success) {
        if (GameServerBackend::IsSignedIn()) GameServerBackend::Instance()->LogOut();
        return ShowButtons(true);
    }
    constexpr auto c_source = QM::Notification::NotificationsRequestSource::FirstTimeUserExperience;
    QM::Notification& notifications = *QM::Notification::Instance();
    const bool asks = notifications.CanRequestNotifications(true, c_source) && m_choice != Choice::SocialAccount &&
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
    m_choice == Choice::SocialAccount ? ClearBlockingDialog() : ShowBlockingDialog();
    GameServerBackend::Instance()->RefreshPlayerDetails();
    // They may have come while the player was asked something.
    if (PlayerManager::Player().HasReceivedDecks()) return OnDecksReceived();
    Messaging::AddListener(Messages::OnGetDecksRequestComplete, this, &LoginScreen::OnDecksReceived);
}

void LoginScreen::OnDecksReceived() {
    Messaging::RemoveListener(Messages::OnGetDecksRequestComplete, this, &LoginScreen::OnDecksReceived);
    ClearBlockingDialog();
    const bool foundAPlayer = m_choice == Choice::SocialAccount && !GameServerBackend::Instance()->NewPlayer();
    const ScreenType confirmation = engine::TypeRegistry::Find("ConfirmLoginDetailsScreen");
    if (foundAPlayer && confirmation && m_screenManager) return m_screenManager->Show(confirmation);
    if (!foundAPlayer) UsePlayerSocialDisplayName();
    Messaging::Dispatch(Messages::OnPlayerLoggedIn);
}
