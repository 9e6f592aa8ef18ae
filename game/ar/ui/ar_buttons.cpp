/*
 * Connects interface buttons with ARModeManager. The handlers check that the manager exists before
 * they use it, so a click without one does nothing. Two components offer their handlers to the
 * engine as named operations, while the third passes on its setting when it starts.
 */
#include "game/ar/ui/ar_buttons.h"

#include "game/ar/ui/ar_mode_event_hook.h"

void ARModeFrontEndButton::Describe(engine::TypeBuilder<ARModeFrontEndButton>& type) {
    type.Class<engine::Component>("ARModeFrontEndButton");
    type.Operation("OnArFrontEndOptionsClicked", &ARModeFrontEndButton::OnArFrontEndOptionsClicked);
    type.Operation("OnDialogClosed", &ARModeFrontEndButton::OnDialogClosed);
}

void ARModeFrontEndButton::OnArFrontEndOptionsClicked() {
    if (ARModeManager::IsInstanceCreated()) ARModeManager::Instance()->ShowFrontEndDialog();
}

void ARModeFrontEndButton::OnDialogClosed() {
    if (ARModeManager::IsInstanceCreated()) ARModeManager::Instance()->CloseFrontEndDialog();
}

void ARModeUnitDetailsARToggleButton::Describe(engine::TypeBuilder<ARModeUnitDetailsARToggleButton>& type) {
    type.Class<engine::Component>("ARModeUnitDetailsARToggleButton");
    ENGINE_FIELDS(m_assetToShowWhenMocapAvailable);
    type.Operation("UpdateMocapAvailability", &ARModeUnitDetailsARToggleButton::UpdateMocapAvailability);
    type.Operation("OnFollowClicked", &ARModeUnitDetailsARToggleButton::OnFollowClicked);
}

void ARModeUnitDetailsARToggleButton::UpdateMocapAvailability() {
    // The asset is optional; when set, it is shown or hidden to match the support for motion
    // capture.
    if (m_assetToShowWhenMocapAvailable) m_assetToShowWhenMocapAvailable->SetActive(ARModeManager::IsMocapSupported());
}

void ARModeUnitDetailsARToggleButton::OnFollowClicked() {
    // Clicks during a change of screens are dropped.
    if (!ARModeManager::IsInstanceCreated() || ARModeEventHook::IsChangingScreens()) return;
    // While motion capture is inactive, a click only opens the instructions. Once it is active,
    // the click goes to the event hook on the same object, if there is one.
    if (!ARModeManager::Instance()->IsMocapActive()) return ARModeManager::Instance()->ShowMocapInstructionsDialog();
    if (auto* const hook = GetComponent<ARModeEventHook>()) hook->OnArMocapToggleButtonPressed();
}

void ARModeFullEnvironmentToggle::Describe(engine::TypeBuilder<ARModeFullEnvironmentToggle>& type) {
    type.Class<engine::Component>("ARModeFullEnvironmentToggle");
    ENGINE_FIELDS(m_enableFullEnvironment);
}

void ARModeFullEnvironmentToggle::OnStarted() {
    // Passed on once, at the start; if the manager does not exist by then, the setting is not
    // delivered later.
    if (ARModeManager::IsInstanceCreated())
        ARModeManager::Instance()->SetFullArEnvironmentAvailable(m_enableFullEnvironment);
}
