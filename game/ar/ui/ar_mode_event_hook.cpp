/*
 * Translates match messages and changes of the AR mode into events for content, and forwards
 * presses and slider moves to the managers. Two sets of events exist, and Raise picks the one for
 * replays or the normal one at the moment something happens. Enabling subscribes; disabling
 * unsubscribes only if the hook is set to do so, and destruction does it in any case. The managers
 * are looked up afresh for each operation, so a press without a mode or local match manager has no
 * effect there.
 */
#include "game/ar/ui/ar_mode_event_hook.h"

#include <cmath>
#include <utility>

#include "game/ar/model/local_match/ar_local_multiplayer_manager.h"
#include "game/ar/model/local_match/world_map_manager.h"
#include "game/ar/session/ar_messages.h"
#include "game/core/messages/screen_messages.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_messages.h"
#include "game/ui/overlays/overlay_manager.h"
#include "game/ui/screens/screen_manager.h"

using ARState = ARModeManager::ARState;

// Both sets of events in a hook are filled through this one record, so an event added to the
// struct has to be listed here as well to be described.
void ArEventContainer::Describe(engine::TypeBuilder<ArEventContainer>& type) {
    type.Record("ArEventContainer");
    ENGINE_FIELDS(OnAwake, OnEnableEvent, OnDisableEvent, OnSceneLoaded, OnGameplayStart, OnMatchEnded, OnMatchQuit,
                  OnCharacterStageLoaded, OnArSupported, OnArNotSupported, OnArActivated, OnArDeactivated,
                  OnArPlaneSearchBegin, OnArPlaneHovering, OnArPlaneSelected, OnArItemPlaced, OnArWorldScan,
                  OnArWorldScanComplete, OnArWorldMatch, OnArWorldMatchComplete, OnArWorldMapSaveAvailable,
                  OnArWorldMapSaveUnavailable, OnARFullEnvironmentSwitch, OnARNormalEnvironmentSwitch, OnARShowReplayUI,
                  OnARHideReplayUI);
}

void ARModeEventHook::Describe(engine::TypeBuilder<ARModeEventHook>& type) {
    type.Class<engine::Component>("ARModeEventHook");
    ENGINE_FIELDS(m_assetList, m_unregisterEventsOnDisable, m_normalEvents, m_replayEvents, m_scaleSlider,
                  m_rotationSlider, m_touchControls);
    type.Operation("OnArToggleButtonPressed", &ARModeEventHook::OnArToggleButtonPressed);
    type.Operation("OnArMocapToggleButtonPressed", &ARModeEventHook::OnArMocapToggleButtonPressed);
    type.Operation("StopAr", &ARModeEventHook::StopAr);
    type.Operation("OnArWorldScanToggleButtonPressed", &ARModeEventHook::OnArWorldScanToggleButtonPressed);
    type.Operation("OnArWorldMatchToggleButtonPressed", &ARModeEventHook::OnArWorldMatchToggleButtonPressed);
    type.Operation("CheckForArActivation", &ARModeEventHook::CheckForArActivation);
    type.Operation("ActivateARMap", &ARModeEventHook::ActivateARMap);
    type.Operation("UpdateSliderScalerFromController", &ARModeEventHook::UpdateSliderScalerFromController);
    type.Operation("UpdateScalarsFromController", &ARModeEventHook::UpdateScalarsFromController);
    type.Operation("UpdateRotationProxyFromController", &ARModeEventHook::UpdateRotationProxyFromController);
    type.Operation("OnArScaleSliderChanged", &ARModeEventHook::OnArScaleSliderChanged);
    type.Operation("OnArRotationSliderChanged", &ARModeEventHook::OnArRotationSliderChanged);
    type.Operation("CheckForWorldMapSave", &ARModeEventHook::CheckForWorldMapSave);
    type.Operation("OnSaveWorldMapPressed", &ARModeEventHook::OnSaveWorldMapPressed);
    type.Operation("OnLoadWorldMapPressed", &ARModeEventHook::OnLoadWorldMapPressed);
    type.Operation("OnHostScanComplete", &ARModeEventHook::OnHostScanComplete);
    type.Operation("OnWorldMatchComplete", &ARModeEventHook::OnWorldMatchComplete);
    type.Operation("OnPlaySharedARMatch", &ARModeEventHook::OnPlaySharedARMatch);
    type.Operation("CancelMatchMaking", &ARModeEventHook::CancelMatchMaking);
    type.Operation("HideAllAssets", &ARModeEventHook::HideAllAssets);
    type.Operation("PauseGame", &ARModeEventHook::PauseGame);
    // The method is static, so a lambda takes the hook and ignores it.
    type.Member("IsGameDeckTestOrReplay", [](const ARModeEventHook&) { return IsGameDeckTestOrReplay(); });
    type.Operation("ShowOverlays", &ARModeEventHook::ShowOverlays);
    type.Operation("OnShowUnitViewerInstructionsButton", &ARModeEventHook::OnShowUnitViewerInstructionsButton);
    type.Operation("OnUnitViewerItemPlacedShowDialog", &ARModeEventHook::OnUnitViewerItemPlacedShowDialog);
}

namespace {

// Null as long as there is no manager; callers test the result before they use it.
ARModeManager* Mode() {
    return ARModeManager::Instance().Get();
}

ARLocalMultiplayerManager* LocalMatch() {
    return ARLocalMultiplayerManager::Instance().Get();
}

// The order matters: the instance is tested before it is used, and a manager that is idle counts
// as no replay whatever its replay mode says. Content then gets the normal events.
bool IsInReplay() {
    return GameManager::IsInstanceValid() && !GameManager::Instance()->IsInIdleState() &&
           GameManager::Instance()->IsReplayMode();
}

}  // namespace

// --- Its life

void ARModeEventHook::Raise(ArEvent event) const {
    ((IsInReplay() ? m_replayEvents : m_normalEvents).*event).Raise();
}

// The event goes out before the subscriptions are made, so content hears that it is enabled before
// it hears of any match or mode change from this round of listening.
void ARModeEventHook::OnEnabled() {
    Raise(&ArEventContainer::OnEnableEvent);
    Register();
}

void ARModeEventHook::OnDisabled() {
    Raise(&ArEventContainer::OnDisableEvent);
    // With the setting off, a disabled hook keeps listening and still raises events. OnDestroyed
    // then ends the subscriptions.
    if (m_unregisterEventsOnDisable) Unregister();
}

void ARModeEventHook::Register() {
    // Makes a second call harmless: a hook that kept listening while disabled comes through here
    // again when enabled, and without the flag each message would be handled twice.
    if (std::exchange(m_eventsRegistered, true)) return;
    m_listening.To(Messages::OnGameplayStart, this, &ARModeEventHook::OnGameplayStart);
    m_listening.To(Messages::OnMatchEnded, this, &ARModeEventHook::OnMatchEnded);
    m_listening.To(Messages::OnQuitMatch, this, &ARModeEventHook::OnQuitMatch);
    m_listening.To(Messages::OnCharacterStageLoaded, this, &ARModeEventHook::OnCharacterStageLoaded);
    m_listening.To(Messages::OnARFullEnvironmentToggleResult, this, &ARModeEventHook::OnEnvironmentToggled);
    m_listening.To(Messages::OnARToggleReplayUIResult, this, &ARModeEventHook::OnReplayUIToggled);
    // The manager is remembered so that the state token goes back to the same one it came from,
    // even if Instance() has changed by then.
    m_mode = Mode();
    // Without a manager only the messages above are listened to.
    if (!m_mode) return;
    m_modeChanged = m_mode->OnARModeChanged.Add(
        [this](bool on) { Raise(on ? &ArEventContainer::OnArActivated : &ArEventContainer::OnArDeactivated); });
    // The lambdas capture this hook, which is why Unregister must run before it is destroyed.
    m_stateChanged = m_mode->OnARModeStateChanged.Add([this](ARState state) { OnStateChanged(state); });
}

void ARModeEventHook::Unregister() {
    // Reached from both OnDisabled and OnDestroyed; the flag lets only the first of two calls in a
    // row do the work.
    if (!std::exchange(m_eventsRegistered, false)) return;
    m_listening.Stop();
    // Leaves 0 behind, so that a later round of Register that finds no manager does not end in an
    // old token being handed back.
    ARView::Instance().OnARModeChanged.Remove(std::exchange(m_modeChanged, 0));  // which outlives the manager
    // The state event belongs to the manager itself, so there is nothing to remove once that is
    // gone.
    if (m_mode) m_mode->OnARModeStateChanged.Remove(m_stateChanged);
}

void ARModeEventHook::OnStarted() {
    StartRoutine(TellWhetherSupported());
}

engine::Routine ARModeEventHook::TellWhetherSupported() {
    while (!Mode()) co_await engine::NextFrame{};
    // Support by the device is not enough: in an FTUE match AR is announced as not supported too.
    const bool isOffered = ARController::IsSupported() && !ARModeManager::IsFtueMatch();
    Raise(isOffered ? &ArEventContainer::OnArSupported : &ArEventContainer::OnArNotSupported);
    // Done here because the manager, and with it the scale, may not have existed when the hook was
    // enabled.
    UpdateScalarsFromController();
}

// The slider follows the fingers that pinch.
void ARModeEventHook::OnUpdate() {
    // Runs every frame, but only while an item is placed; in other states the slider keeps its
    // last value.
    if (m_scaleSlider && Mode() && Mode()->PlacementState() == ARState::ItemPlaced) UpdateSliderScalerFromController();
}

void ARModeEventHook::OnSceneLoaded(engine::Scene& /*scene*/) {
    // Does not depend on the message subscriptions, so the flag is asked here to keep a hook that
    // has stopped listening silent.
    if (m_eventsRegistered) Raise(&ArEventContainer::OnSceneLoaded);
}

// Maps each state to one event. There is no default case, so a state added to the enum raises
// nothing until it gets a line here.
void ARModeEventHook::OnStateChanged(ARState state) {
    switch (state) {
        case ARState::Idle:
            // No event of its own: the end of AR reaches content as OnArDeactivated, through the
            // listener for mode changes.
            return;
        case ARState::SearchingForPlane:
            return Raise(&ArEventContainer::OnArPlaneSearchBegin);
        case ARState::HoveringOnPlane:
            return Raise(&ArEventContainer::OnArPlaneHovering);
        case ARState::PlaneSelected:
            return Raise(&ArEventContainer::OnArPlaneSelected);
        case ARState::ItemPlaced:
            // Scale and rotation are brought up to date before the event, so content that reacts
            // to the placing finds the controls already showing the current values.
            UpdateScalarsFromController();
            UpdateRotationProxyFromController();
            return Raise(&ArEventContainer::OnArItemPlaced);
        case ARState::WorldScan:
            return Raise(&ArEventContainer::OnArWorldScan);
        case ARState::WorldScanComplete:
            return Raise(&ArEventContainer::OnArWorldScanComplete);
        case ARState::WorldMatch:
            return Raise(&ArEventContainer::OnArWorldMatch);
        case ARState::WorldMatchComplete:
            return Raise(&ArEventContainer::OnArWorldMatchComplete);
    }
}

// True stands for the normal environment and false for the full one, the reverse of what the name
// of the message suggests.
void ARModeEventHook::OnEnvironmentToggled(bool isNormal) {
    Raise(isNormal ? &ArEventContainer::OnARNormalEnvironmentSwitch : &ArEventContainer::OnARFullEnvironmentSwitch);
}

void ARModeEventHook::OnReplayUIToggled(bool isShown) {
    Raise(isShown ? &ArEventContainer::OnARShowReplayUI : &ArEventContainer::OnARHideReplayUI);
}

// --- Switching

bool ARModeEventHook::IsChangingScreens() {
    // Without a screen manager there is no transition to wait for, so the answer is false.
    return ScreenManager::IsInstanceCreated() && ScreenManager::Instance()->IsActiveTransition();
}

void ARModeEventHook::OnArToggleButtonPressed() {
    // A press during a transition is lost, not kept for later.
    if (Mode() && !IsChangingScreens()) Mode()->ToggleArActive(ARState::SearchingForPlane);
}

void ARModeEventHook::OnArMocapToggleButtonPressed() {
    if (Mode() && !IsChangingScreens()) Mode()->ToggleArMocap();
}

void ARModeEventHook::StopAr() {
    if (Mode()) Mode()->DisableAR();
}

void ARModeEventHook::OnArWorldScanToggleButtonPressed() {
    if (Mode()) Mode()->ToggleArActive(ARState::WorldScan);
}

void ARModeEventHook::OnArWorldMatchToggleButtonPressed() {
    if (!Mode()) return;
    // One button with two meanings: outside AR it starts AR in the WorldMatch state, inside AR it
    // reports the match of the place as complete.
    Mode()->IsARActive() ? Mode()->OnWorldMatchComplete() : Mode()->SetArActive(true, ARState::WorldMatch);
}

void ARModeEventHook::CheckForArActivation() {
    // Repeats the current mode as an event on request, for content that was not listening when the
    // mode last changed.
    if (Mode()) Raise(Mode()->IsARActive() ? &ArEventContainer::OnArActivated : &ArEventContainer::OnArDeactivated);
}

void ARModeEventHook::ActivateARMap() {
    if (!Mode()) return;
    // The event is raised on the replay set directly, without asking whether a replay is running,
    // and only then is the manager told which environment is showing.
    const bool isFull = Mode()->GetFullArEnvironmentAvailable();
    (isFull ? m_replayEvents.OnARFullEnvironmentSwitch : m_replayEvents.OnARNormalEnvironmentSwitch).Raise();
    Mode()->SetShowingNormalAREnvironment(!isFull);
}

// --- Sliders

void ARModeEventHook::UpdateSliderScalerFromController() {
    if (Mode() && m_scaleSlider) m_scaleSlider->ShowValue(Mode()->GetNormalisedScale());
}

void ARModeEventHook::UpdateScalarsFromController() {
    // The touch controls keep their own copy of the scale, so it has to be written whenever the
    // scale is set from elsewhere.
    if (Mode() && m_touchControls) m_touchControls->m_normalisedScale = Mode()->GetNormalisedScale();
    UpdateSliderScalerFromController();
}

void ARModeEventHook::UpdateRotationProxyFromController() {
    // Whole turns are dropped and the rest becomes a share of a circle: 450 degrees leave 90,
    // which shows as 0.25. Exactly 360 shows as 0.
    if (LocalMatch() && m_rotationSlider)
        m_rotationSlider->ShowValue(std::fmod(LocalMatch()->SelectedWorldRotation().y, 360.0f) / 360);
}

void ARModeEventHook::OnArScaleSliderChanged(float value) {
    if (Mode()) Mode()->SetScale(value);
}

void ARModeEventHook::OnArRotationSliderChanged(float value) {
    if (LocalMatch()) LocalMatch()->SetRotationFromUISlider(value);
}

// --- The local match

void ARModeEventHook::CheckForWorldMapSave() {
    // Content gets one of the two events on each call, so it can show or hide what depends on a
    // saved map.
    Raise(WorldMapManager::IsSavedMapAvailable() ? &ArEventContainer::OnArWorldMapSaveAvailable
                                                 : &ArEventContainer::OnArWorldMapSaveUnavailable);
}

void ARModeEventHook::OnSaveWorldMapPressed() {
    if (Mode() && Mode()->GetWorldMapManager()) Mode()->GetWorldMapManager()->Save();
}

void ARModeEventHook::OnLoadWorldMapPressed() {
    // All three conditions are needed: the map is loaded through the mode manager's map manager,
    // and only when a saved one exists. Otherwise the scan is not reported as complete.
    if (!Mode() || !Mode()->GetWorldMapManager() || !WorldMapManager::IsSavedMapAvailable()) return;
    Mode()->GetWorldMapManager()->Load();
    // A loaded map takes the place of a scan, so the scan is reported as complete with true;
    // OnHostScanComplete passes false after a real one.
    Mode()->OnWorldScanComplete(true);
}

void ARModeEventHook::OnHostScanComplete() {
    if (Mode()) Mode()->OnWorldScanComplete(false);
}

void ARModeEventHook::OnWorldMatchComplete() {
    if (Mode()) Mode()->OnWorldMatchComplete();
}

void ARModeEventHook::OnPlaySharedARMatch() {
    if (LocalMatch()) LocalMatch()->LaunchLocalMultiplayerGame();
}

void ARModeEventHook::CancelMatchMaking() {
    // The search is cancelled whether or not a local match manager exists; the flow around it is
    // stopped afterwards.
    MatchmakingManager::Instance()->CancelFindMatch();
    if (LocalMatch()) LocalMatch()->StopMatchMakingFlow();
}

// --- What else is seen

void ARModeEventHook::HideAllAssets() {
    for (const engine::Ref<engine::SceneObject>& asset : m_assetList) {
        // Empty entries in the list are skipped.
        if (asset) asset->SetActive(false);
    }
}

bool ARModeEventHook::IsGameDeckTestOrReplay() {
    // The replay is asked first, so the matchmaking manager matters only outside one. There the
    // last entry point decides.
    return IsInReplay() || (MatchmakingManager::IsInstanceValid() && MatchmakingManager::Instance()->LastEntryPoint() ==
                                                                         MatchmakingManager::MatchEntryPoint::DeckTest);
}

void ARModeEventHook::PauseGame(bool value) {
    // Outside a replay or a deck test nothing happens, for true and false alike, so other matches
    // cannot be frozen from content.
    if (GameManager::IsInstanceValid() && IsGameDeckTestOrReplay()) GameManager::Instance()->FreezeGame(value);
}

void ARModeEventHook::ShowOverlays(bool value) {
    // Switches the manager's own scene object, and with it whatever hangs below it.
    if (OverlayManager::IsInstanceCreated()) OverlayManager::Instance()->sceneObject().SetActive(value);
}

void ARModeEventHook::OnShowUnitViewerInstructionsButton() {
    // True marks a request by button; the call after an item is placed passes false.
    if (Mode()) Mode()->ShowUnitViewerInstructionsDialog(true);
}

void ARModeEventHook::OnUnitViewerItemPlacedShowDialog() {
    if (Mode()) Mode()->ShowUnitViewerInstructionsDialog(false);
}
