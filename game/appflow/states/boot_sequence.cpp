/*
 * Takes the application from its start, or from a reload, to the check of the player's progress or
 * to the login screen. Boot and CleanUp both announce the start and hand on to BundlePreload,
 * which polls until the phase "init" is in. WaitForAuth then goes through consent, the server's
 * state and the saved ways to sign in. Waits are polled in Execute, so steps that must not repeat
 * are guarded by flags, and callbacks merely change members that a later poll reads.
 */
#include "game/appflow/states/boot_sequence.h"

#include "engine/base/process_state.h"
#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/appflow/downloads/bundled_content_manager.h"
#include "game/appflow/downloads/shown/loading_bar.h"
#include "game/appflow/screens/loading_screen.h"
#include "game/audio/reactions/audio_director.h"
#include "game/core/messages/application_messages.h"
#include "game/online/providers/client_compatibility_provider.h"
#include "game/online/providers/server_maintenance_provider.h"
#include "game/online/session/game_server_backend.h"
#include "game/online/session/login/login_provider.h"
#include "game/online/session/requests_handler.h"
#include "game/platform/privacy/compliance.h"
#include "game/tutorial/boot/player_progress_handler.h"
#include "game/tutorial/model/tutorials_manager.h"
#include "game/ui/dialogs/dialog_displayer.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/widgets/dialogs/account_dialogs.h"

namespace BootSequence {
namespace {

// Kept for the process and never set back: from the first CleanUp on, BundlePreload knows that it
// may follow a reload.
struct Reloads {
    bool cleanedUp = false;
};

void LetDialogsShow() {
    if (DialogDisplayer::IsLoaded()) DialogDisplayer::Instance()->SetStopOperations(false);
}

// Also when a legal page has gone without bringing the dialog back.
void AskForConsent() {
    if (!UIDialogManager::Instance()->IsDialogActiveOrQueued()) DialogDefinition_GDPRConfirmation().EnqueueNow();
    LetDialogsShow();
}

}  // namespace

void State_Boot::Execute() {
    // No connection yet: WaitForAuth gives the permission back after consent, once the server can
    // be played on.
    if (GameServerBackend::IsInstanceValid()) GameServerBackend::Instance()->SetPermissionToConnect(false);
    QM::Messaging::Dispatch(Messages::OnBootStart);
    owner->UpdateState(GameStates::None);
}

void State_CleanUp::Enter() {
    AudioDirector::Instance()->UnloadAllMusicStores();
    AudioDirector::Instance()->UnloadFrontEndAudio();
    AudioDirector::Instance()->UnloadGameplayAudio();  // of a match that ended with the reload
    GameServerBackend::Instance()->Init();
}

void State_CleanUp::Execute() {
    QM::Messaging::Dispatch(Messages::OnBootStart);
    engine::ProcessState<Reloads>().cleanedUp = true;
    owner->UpdateState(GameStates::None);
}

// --- BundlePreload

void State_BundlePreload::Enter() {
    // A reload before "init" is there must not leave its download behind a black screen.
    if (!engine::ProcessState<Reloads>().cleanedUp || !m_assetBundlesComplete) ScreenFade::Instance()->FadeIn();
    m_manifestOperation = AssetBundles::AssetBundleManager::Initialize();
}

void State_BundlePreload::Execute() {
    if (m_manifestOperation && m_manifestOperation->IsDone()) RequestInitPhase();
    LetDialogsShow();
    if (!m_assetBundlesComplete) return;

    AssetBundleLoadingBar::CanShowLoadingBar() = false;
    // Nothing here waits for this phase. Bundles_CheckProgress does, if the player's progress
    // needs it.
    BundledContentManager::Instance()->RequestToDownloadPhase("FirstFTUE", {}, true);
    owner->UpdateState(GameStates::None);
}

void State_BundlePreload::RequestInitPhase() {
    // Takes several polls: the first begins the content manager, later ones wait until it is idle
    // with its groups ready, and one of them asks for "init".
    BundledContentManager& content = *BundledContentManager::Instance();
    if (content.GetState() == BundledContentManager::InternalState::NotStarted) return content.Begin();
    if (!content.IsIdle() || m_requestedInitBundle || !content.AreBundleGroupsReady()) return;

    m_requestedInitBundle = true;
    AssetBundleLoadingBar::CanShowLoadingBar() = true;
    // With |= a late failure can't take back a completion already noted. A true result of the
    // request itself counts as complete without the callback.
    const auto downloaded = [this](bool success, const std::string& /*phase*/) { m_assetBundlesComplete |= success; };
    if (content.RequestToDownloadPhase("init", downloaded, true)) m_assetBundlesComplete = true;
}

// --- WaitForAuth

void State_WaitForAuth::Enter() {
    // The state is entered again after a reload, and then the backend has to be set up and the
    // sign-in tried afresh.
    m_initializedGameServer = m_checkingStarted = false;
    m_credentialLoginState = CredentialLoginState::None;
    m_listening.To(Messages::OnBackEndAuthenticated, this, &State_WaitForAuth::OnBackEndAuthenticated);
}

void State_WaitForAuth::Exit() {
    m_listening.Stop();
}

void State_WaitForAuth::Execute() {
    if (!Compliance::GDPRAccepted()) return AskForConsent();
    if (!ServerMaintenanceProvider::CanPlayGame() || !GameServerBackend::IsInstanceValid()) return;

    GameServerBackend& backend = *GameServerBackend::Instance();
    if (!std::exchange(m_initializedGameServer, true)) {
        backend.SetPermissionToConnect(true);
        backend.Init();
    }
    if (m_credentialLoginState == CredentialLoginState::Waiting) return;
    if (GSRequestsHandler::HasGameServerAuthToken()) {
        if (!backend.IsAuthenticated() || !ClientCompatibilityProvider::CanPlayGame()) return;
    } else if (TriesToSignIn() || backend.IsAuthenticating()) {
        return;
    }
    CheckFirstLaunchAndContinue();
}

// By the saved name and password, else through the games service. False when there is nothing left to try.
bool State_WaitForAuth::TriesToSignIn() {
    GameServerBackend& backend = *GameServerBackend::Instance();
    // The saved name is tried only from None. Its answer, good or bad, sets Received, so that
    // without a token the next poll turns to the games service instead of repeating the name.
    const bool byName =
        m_credentialLoginState == CredentialLoginState::None && GameServerBackend::HasLoginCredentials();
    if (!byName && !LoginProvider::Instance()->CanAutoLogin()) return false;
    // True although nothing was started: false would send the player to the login screen just
    // because the backend isn't available at this moment.
    if (!backend.IsAvailable()) return true;

    // Set before the call, so that an answer given during the call isn't overwritten with Waiting.
    m_credentialLoginState = CredentialLoginState::Waiting;
    if (byName) {
        backend.LoginWithSavedCredentials();
    } else {
        LoginProvider::Instance()->TryToAutoLoginToNativeSocialPlatform(
            [this](bool /*success*/) { m_credentialLoginState = CredentialLoginState::None; });
    }
    return true;
}

void State_WaitForAuth::CheckFirstLaunchAndContinue() {
    // Execute can come here on every poll until the state changes, but the check or the login must
    // be started once per entry.
    if (std::exchange(m_checkingStarted, true)) return;
    if (GSRequestsHandler::HasGameServerAuthToken()) return PlayerProgressHandler::StartCheck();

    LoadingScreen::DismissAndFadeOutLoadingScreen();
    TutorialsManager_QM::SetIsFirstBoot(true);
    owner->UpdateState(GameStates::Login);
}

}  // namespace BootSequence
