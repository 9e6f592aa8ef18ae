/*
 * Passes the progress of a local match between two devices on to content as events, and opens and
 * closes the dialog for it. One routine waits for the managers, subscribes to their events and
 * keeps the tokens, which are handed back on destruction. A click starts a second routine, which
 * may first wait for a check of the server configuration and then asks the local match manager for
 * its dialog.
 */
#include "game/ar/ui/ar_local_multiplayer_ui_control.h"

#include <utility>

#include "game/ar/ui/ar_mode_event_hook.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/ui/dialogs/dialog_manager.h"

void ArLocalMultiplayerUIControl::Describe(engine::TypeBuilder<ArLocalMultiplayerUIControl>& type) {
    type.Class<engine::Component>("ArLocalMultiplayerUIControl");
    ENGINE_FIELDS(m_assetList, OnAvailable, OnUnavailable, OnArActivated, OnArDeactivated, OnDialogOpenedEvent,
                  OnDialogClosedEvent, OnArSharedWorldMapSynced, OnArMatchMakingFailed, OnArWorldMapStatus_NotAvailable,
                  OnArWorldMapStatus_Limited, OnArWorldMapStatus_Extending, OnArWorldMapStatus_Mapped);
    type.Operation("OnArLocalMultiplayerClicked", &ArLocalMultiplayerUIControl::OnArLocalMultiplayerClicked);
    type.Operation("CloseDialog", &ArLocalMultiplayerUIControl::CloseDialog);
    type.Operation("HideAllAssets", &ArLocalMultiplayerUIControl::HideAllAssets);
}

// The manager told its availability before anybody listened: what counts is asked for here.
engine::Routine ArLocalMultiplayerUIControl::Listen() {
    // Either manager may come up after this control, so it looks once a frame until both exist.
    // The code below uses them without another test.
    while (!ARLocalMultiplayerManager::IsInstanceCreated() || !ARModeManager::IsInstanceCreated())
        co_await engine::NextFrame{};
    ARLocalMultiplayerManager& local = *ARLocalMultiplayerManager::Instance();
    // The handlers here capture this control, so their tokens must go back before it is gone.
    m_availability = local.OnAvailabilityChanged.Add(
        [this](Availability state) { (state == Availability::Available ? OnAvailable : OnUnavailable).Raise(); });
    m_opened = local.OnDialogOpened.Add([this] { OnDialogOpenedEvent.Raise(); });
    m_closed = local.OnDialogClosed.Add([this] { OnDialogClosedEvent.Raise(); });
    m_synced = local.OnMapSyncComplete.Add([this] { OnArSharedWorldMapSynced.Raise(); });
    m_failed = local.OnMatchMakingFailed.Add([this] { OnArMatchMakingFailed.Raise(); });
    m_modeChanged = ARModeManager::Instance()->OnARModeChanged.Add(
        [this](bool on) { (on ? OnArActivated : OnArDeactivated).Raise(); });
    // Set after the last Add: a control destroyed while still waiting above has no tokens to
    // return.
    m_isListening = true;
    (ARController::IsSupported() ? OnAvailable : OnUnavailable).Raise();
}

void ArLocalMultiplayerUIControl::OnDestroyed() {
    if (!m_isListening) return;
    if (const auto local = ARLocalMultiplayerManager::Instance()) {
        local->OnAvailabilityChanged.Remove(m_availability);
        local->OnDialogOpened.Remove(m_opened);
        local->OnDialogClosed.Remove(m_closed);
        local->OnMapSyncComplete.Remove(m_synced);
        local->OnMatchMakingFailed.Remove(m_failed);
    }
    // The token came from the mode manager's event but goes back through ARView, so no mode
    // manager has to exist at this point.
    ARView::Instance().OnARModeChanged.Remove(m_modeChanged);
}

void ArLocalMultiplayerUIControl::HideAllAssets() {
    for (const engine::Ref<engine::SceneObject>& asset : m_assetList) {
        if (asset) asset->SetActive(false);
    }
}

void ArLocalMultiplayerUIControl::CloseDialog() {
    const bool isSwitching = ARModeManager::IsInstanceCreated() && ARModeManager::Instance()->IsArActivationRunning();
    const auto local = ARLocalMultiplayerManager::Instance();
    // A request made while AR is being activated is dropped, not postponed.
    if (local && !isSwitching) local->CloseDialog();
}

void ArLocalMultiplayerUIControl::OnArLocalMultiplayerClicked() {
    if (ARModeEventHook::IsChangingScreens() || HandlingArClick::IsActive()) return;
    m_handlingClick = HandlingArClick::Begin();
    StartRoutine(LaunchDialog());
}

// What the check for a new server version has to say comes first.
engine::Routine ArLocalMultiplayerUIControl::LaunchDialog() {
    // Moved into the routine, the mark lasts through its waits and is released at whichever exit
    // ends it.
    const HandlingArClick::Mark handling = std::exchange(m_handlingClick, nullptr);
    GameConfigurationProvider& configuration = *GameConfigurationProvider::Instance();
    if (configuration.IsReloadCheckInProgress()) co_return;
    // The flag is set before the check begins, so it runs once for this control. A click turned
    // away by the line above leaves the flag alone, and the next one still checks.
    if (!std::exchange(m_checkedForServerChangesRequiredThisSession, true)) {
        configuration.CheckForServerChangesReloadIfNeeded();
        while (configuration.IsReloadCheckInProgress()) co_await engine::NextFrame{};
        // A dialog that is open after the check goes first. A later click skips the check and goes
        // straight to the match dialog.
        if (UIDialogManager::Instance()->PeekDialog()) co_return;
    }
    if (const auto local = ARLocalMultiplayerManager::Instance()) local->ShowDialog();
}
