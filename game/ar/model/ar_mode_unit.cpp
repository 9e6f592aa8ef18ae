/*
 * Starts and stops the copying of a person's movements by the unit in the details, and opens and
 * closes the AR dialogs. StartArMocap switches the controller's body estimation and the unit's
 * bones together before it raises the event. Closing the mocap instructions leads into that start.
 */
#include "game/ar/model/ar_event.h"
#include "game/ar/model/ar_mode_manager.h"
#include "game/ar/model/ar_unit_details.h"
#include "game/ar/model/bodies/bone_controller.h"
#include "game/audio/mix/audio_director_qm.h"
#include "game/player/catalogue/unit_definition.h"

// --- Copying somebody's movements

void ARModeManager::StartArMocap(bool value) {
    // Controller, details and bones may each be missing; the flag and the event follow the request
    // all the same.
    m_mocapEnabled = value;
    if (m_arController) m_arController->SetHumanBodyEstimation(value);
    if (const ARUnitDetails* const details = ARUnitDetails::Current()) {
        if (BoneController* const bones = details->GetCurrentCharacterARMocapBoneController()) bones->SetEnabled(value);
        const UnitDefinition* const unit = details->ActiveUnitDefinition();
        if (value && unit) SendArEvent("ArUnitMocapStarted", unit->UnitId());
    }
    OnARMocapActivationChange.Raise(value);
}

BoneController* ARModeManager::GetCurrentCharacterARMocapBoneController() const {
    const ARUnitDetails* const details = ARUnitDetails::Current();
    return details ? details->GetCurrentCharacterARMocapBoneController() : nullptr;
}

// --- Dialogs

namespace {

template <class Dialog>
void CloseWithSound(Dialog& dialog) {
    AudioDirector_QM::PlayUIAudio(UIAudioType::UI_Back);
    dialog.Close();
}

}  // namespace

void ARModeManager::ShowFrontEndDialog() {
    m_dialogInstance = DialogDefinition_ARFrontEndOptions().EnqueueNow();
}

void ARModeManager::CloseFrontEndDialog() {
    CloseWithSound(m_dialogInstance);
}

void ARModeManager::ShowShareExperienceDialog() {
    m_shareDialogInstance = DialogDefinition_ARShareExperience().EnqueueNow();
}

void ARModeManager::CloseShareExperienceDialog() {
    CloseWithSound(m_shareDialogInstance);
}

void ARModeManager::ShowMocapInstructionsDialog() {
    m_mocapDialogInstance = DialogDefinition_ARMocapInstructions().EnqueueNow();
}

void ARModeManager::CloseMocapInstructionsDialog() {
    AudioDirector_QM::PlayUIAudio(UIAudioType::UI_Back);
    // AR may have gone off while the instructions stood open; then no copying starts.
    if (IsARActive()) StartArMocap(true);
}

void ARModeManager::ShowUnitViewerInstructionsDialog(bool fromButton) {
    const auto show = [this] {
        m_unitViewerInstructionsDialogInstance = DialogDefinition_ARUnitViewerInstructions().EnqueueNow();
    };
    if (fromButton) return show();
    // AR can be switched off during the delay, so it is asked for again before the dialog shows; a
    // press of the button skips both the wait and the question.
    CallLater(m_unitViewerInstructionsDisplayDelay, [show] {
        if (ARView::IsOn()) show();
    });
}
