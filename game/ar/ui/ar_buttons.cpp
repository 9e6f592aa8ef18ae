#include "game/ar/ui/ar_buttons.h"

#include "game/ar/model/ar_mode_manager.h"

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
    if (m_assetToShowWhenMocapAvailable) m_assetToShowWhenMocapAvailable->SetActive(ARModeManager::IsMocapSupported());
}

void ARModeUnitDetailsARToggleButton::OnFollowClicked() {
    if (!ARModeManager::IsInstanceCreated()) return;
    ARModeManager& mode = *ARModeManager::Instance();
    mode.IsMocapActive() ? mode.StartArMocap(false) : mode.ShowMocapInstructionsDialog();
}

void ARModeFullEnvironmentToggle::Describe(engine::TypeBuilder<ARModeFullEnvironmentToggle>& type) {
    type.Class<engine::Component>("ARModeFullEnvironmentToggle");
    ENGINE_FIELDS(m_enableFullEnvironment);
}

void ARModeFullEnvironmentToggle::OnStarted() {
    if (ARModeManager::IsInstanceCreated())
        ARModeManager::Instance()->SetFullArEnvironmentAvailable(m_enableFullEnvironment);
}
