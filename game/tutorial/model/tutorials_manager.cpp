#include "game/tutorial/model/tutorials_manager.h"

#include "engine/base/process_state.h"

namespace {

struct ThisRun {
    bool isFirstBoot = false;
};

}  // namespace

void TutorialsManager_QM::Describe(engine::TypeBuilder<TutorialsManager_QM>& type) {
    type.Class<Provider>("QM.TutorialsManager_QM");
}

bool TutorialsManager_QM::HasValidData() {
    const engine::Ref<TutorialsManager_QM> manager = Instance();
    return !manager || (manager->m_data && manager->m_data->IsLoadedAndReady());
}
bool TutorialsManager_QM::IsFirstBoot() {
    return engine::ProcessState<ThisRun>().isFirstBoot;
}
void TutorialsManager_QM::SetIsFirstBoot(bool first) {
    engine::ProcessState<ThisRun>().isFirstBoot = first;
}

void TutorialsManager_QM::OnCreated() {
    Provider::OnCreated();
    TutorialProgress::Set(this);
    SetupTriggerListeners();
}
void TutorialsManager_QM::OnDestroyed() {
    CleanupTriggerListeners();
    if (&TutorialProgress::Get() == this) TutorialProgress::Set(nullptr);
    Provider::OnDestroyed();
}

TutorialSet* TutorialsManager_QM::GetEarliestIncompleteSet() const {
    return nullptr;
}
int TutorialsManager_QM::GetSetIDFromShortName(const std::string& /*shortName*/) const {
    return -1;
}
bool TutorialsManager_QM::IsTutorialSetComplete_bySaveID(const std::string& /*integerSaveID*/) const {
    return false;
}
bool TutorialsManager_QM::IsTutorialSetComplete_byName(const std::string& /*shortName*/) const {
    return false;
}
TutorialsManager_QM::CompletionStatus TutorialsManager_QM::GetTutorialCompletionStatus() const {
    return {};
}
bool TutorialsManager_QM::IsLastSetComplete() const {
    return false;
}
std::string TutorialsManager_QM::EarliestIncompleteSet() const {
    return {};
}
bool TutorialsManager_QM::IsSetAutocompleteConditionComplete(const TutorialSet& /*set*/) const {
    return false;
}

void TutorialsManager_QM::ReloadTutorialData() {}
void TutorialsManager_QM::CheckSetsForAutocompleteConditions() {}
void TutorialsManager_QM::Debug_ResetTutorialsData() {}
void TutorialsManager_QM::Debug_CompleteTutorials() {}
void TutorialsManager_QM::CheckTrigger_AllSteps(int /*trigger*/, const std::vector<std::string>& /*dataStrings*/) {}
void TutorialsManager_QM::InvokeTutorialStepPayload(TutorialStep& /*step*/) {}
void TutorialsManager_QM::SetupTutorialStepCompletionListener(TutorialStep& /*step*/) {}
void TutorialsManager_QM::Payload_SimplePopup(TutorialStep& /*step*/, engine::Asset* /*dialogObject*/) {}
void TutorialsManager_QM::Payload_ButtonTooltip(TutorialStep& /*step*/, const std::string& /*tutorialTooltipID*/,
                                                const std::string& /*buttonID*/) {}
void TutorialsManager_QM::Payload_GameplayTutorialDialog(TutorialStep& /*step*/, const std::string& /*dialogDef*/,
                                                         bool /*freezeTime*/) {}
void TutorialsManager_QM::Payload_GameplayTutorialHUDTooltip(TutorialStep& /*step*/,
                                                             const std::string& /*tutorialTooltipID*/) {}
void TutorialsManager_QM::Payload_HUDMessage_Positioned(TutorialStep& /*step*/, const std::string& /*quickTutMsgID*/) {}
void TutorialsManager_QM::Payload_DispatchMessage(TutorialStep& /*step*/, const std::string& /*messageName*/,
                                                  const std::string& /*messagePayload*/) {}
void TutorialsManager_QM::SetupCompletion_DismissAnyDialog(TutorialStep& /*step*/) {}
void TutorialsManager_QM::SetupCompletion_TapAnywhere(TutorialStep& /*step*/) {}
void TutorialsManager_QM::SetupCompletion_UIButtonClicked(TutorialStep& /*step*/, const std::string& /*buttonID*/) {}
void TutorialsManager_QM::SetupCompletion_DatalessMessageSentToTutorials(TutorialStep& /*step*/,
                                                                         const std::string& /*message*/) {}
void TutorialsManager_QM::SetupCompletion_PressC(TutorialStep& /*step*/) {}
void TutorialsManager_QM::SetupCompletion_FE_PanelClosed(TutorialStep& /*step*/, const std::string& /*panelID*/) {}
void TutorialsManager_QM::SetupCompletion_WaitForTimer(TutorialStep& /*step*/, const std::string& /*durationString*/) {}
