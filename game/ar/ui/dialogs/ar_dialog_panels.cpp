/*
 * Runs the dialogs of augmented reality. A common base raises an event to content once a dialog is
 * set up, and most of the panels add nothing but their type name. The mocap instructions report
 * their dismissal to the mode manager. The local match dialog also listens to the manager for when
 * to take its canvas off its world camera, and it must give back both the listener and the camera
 * when it is destroyed.
 */
#include "game/ar/ui/dialogs/ar_dialog_panels.h"

#include "game/ar/model/ar_mode_manager.h"
#include "game/ar/model/local_match/ar_local_multiplayer_manager.h"
#include "game/ui/dialogs/dialog_displayer.h"
#include "game/ui/input/buttons/button.h"

void UIDialog_ARInformation::Describe(engine::TypeBuilder<UIDialog_ARInformation>& type) {
    type.Class<UIDialog>("UIDialog_ARInformation");
    ENGINE_FIELDS(OnSetup);
}

void UIDialog_ARInformation::Setup(const DialogDefinition_Base<>& definition) {
    // The base goes first, so content that answers OnSetup finds its part done. In the local match
    // dialog the event comes before the canvas is looked up and the buttons are refreshed.
    UIDialog::Setup(definition);
    OnSetup.Raise();
}

void UIDialog_ARFrontEndOptions::Describe(engine::TypeBuilder<UIDialog_ARFrontEndOptions>& type) {
    type.Class<UIDialog_ARInformation>("UIDialog_ARFrontEndOptions");
}

void UIDialog_ARShareExperience::Describe(engine::TypeBuilder<UIDialog_ARShareExperience>& type) {
    type.Class<UIDialog_ARInformation>("UIDialog_ARShareExperience");
}

void UIDialog_ARUnitViewerInstructions::Describe(engine::TypeBuilder<UIDialog_ARUnitViewerInstructions>& type) {
    type.Class<UIDialog_ARInformation>("UIDialog_ARUnitViewerInstructions");
}

void UIDialog_ARMocapInstructions::Describe(engine::TypeBuilder<UIDialog_ARMocapInstructions>& type) {
    type.Class<UIDialog_ARInformation>("UIDialog_ARMocapInstructions");
}

void UIDialog_ARMocapInstructions::OnDismiss() {
    // The base finishes its own dismissal before the manager is told, so what the manager does in
    // reply comes after it.
    UIDialog::OnDismiss();
    if (ARModeManager::IsInstanceCreated()) ARModeManager::Instance()->CloseMocapInstructionsDialog();
}

// --- The local match

void UIDialog_ArLocalMultiplayer::Describe(engine::TypeBuilder<UIDialog_ArLocalMultiplayer>& type) {
    type.Class<UIDialog_ARInformation>("UIDialog_ArLocalMultiplayer");
    ENGINE_FIELDS(m_canvas, OnCloseDialog);
    type.Operation("CloseDialog", &UIDialog_ArLocalMultiplayer::CloseDialog);
    type.Operation("ToggleDialogInARView", &UIDialog_ArLocalMultiplayer::ToggleDialogInARView);
    type.Operation("ShowInRoom", &UIDialog_ArLocalMultiplayer::ShowInRoom);
    type.Operation("RefreshButtons", &UIDialog_ArLocalMultiplayer::RefreshButtons);
}

// Meant to run once for each dialog: m_visibility holds one token, and that is the one OnDestroyed
// removes.
void UIDialog_ArLocalMultiplayer::Setup(const DialogDefinition_Base<>& definition) {
    UIDialog_ARInformation::Setup(definition);
    if (ARModeManager::IsInstanceCreated()) {
        m_visibility = ARModeManager::Instance()->OnARSharedMultiplayerDialogVisibilitySwitch.Add(
            [this](bool value) { ToggleDialogInARView(value); });
    }
    // A canvas set in the content wins over the search. If neither gives one, switching the view
    // just refreshes the buttons.
    if (!m_canvas) m_canvas = sceneObject().GetComponentAbove<engine::Canvas>();
    RefreshButtons();
}

void UIDialog_ArLocalMultiplayer::OnDestroyed() {
    if (ARModeManager::IsInstanceCreated())
        ARModeManager::Instance()->OnARSharedMultiplayerDialogVisibilitySwitch.Remove(m_visibility);
    // A kept camera means that the view was switched at least once; without one the canvas was
    // never changed here.
    if (m_canvas && m_originalCameraReference) m_canvas->SetWorldCamera(m_originalCameraReference);  // all dialogs' own
    UIDialog_ARInformation::OnDestroyed();
}

void UIDialog_ArLocalMultiplayer::CloseDialog() {
    // While the activation runs, neither the manager nor the canvas is touched, so the dialog
    // stays as it is.
    if (ARModeManager::IsInstanceCreated() && ARModeManager::Instance()->IsArActivationRunning()) return;
    if (const auto local = ARLocalMultiplayerManager::Instance()) local->CloseDialog();
    ToggleDialogInARView(false);
}

// However it is closed. But the launch, which closes it too, goes on in the room and needs the other device.
void UIDialog_ArLocalMultiplayer::OnDismiss() {
    UIDialog_ARInformation::OnDismiss();
    const auto local = ARLocalMultiplayerManager::Instance();
    // Without a local match manager nothing can be launching, so the event is raised then too.
    if (!local || !local->IsLaunching()) OnCloseDialog.Raise();
}

void UIDialog_ArLocalMultiplayer::ToggleDialogInARView(bool value) {
    if (m_canvas) {
        // Kept at the first switch and not overwritten. After true, the canvas has no world
        // camera, so reading it again at the following false would lose the one to restore.
        if (!m_originalCameraReference) m_originalCameraReference = m_canvas->WorldCamera();
        m_canvas->SetWorldCamera(value ? nullptr : m_originalCameraReference);
    }
    RefreshButtons();
}

void UIDialog_ArLocalMultiplayer::ShowInRoom(bool inRoom) {
    // The meaning is turned round: true for the room means false for the background.
    if (DialogDisplayer::IsLoaded()) DialogDisplayer::Instance()->ToggleBackgroundVisisble(!inRoom);
}

void UIDialog_ArLocalMultiplayer::RefreshButtons() {
    for (UIButton_Cor* const button : sceneObject().GetComponentsBelow<UIButton_Cor>())
        button->ForceRefreshButtonVisualState();
}
