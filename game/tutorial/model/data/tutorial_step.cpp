#include "game/tutorial/model/data/tutorial_step.h"

#include "engine/types/fields.h"

void TutorialStep::Describe(engine::TypeBuilder<TutorialStep>& type) {
    type.Record("TutorialData_QM.TutorialStep");
    ENGINE_FIELDS(m_name, m_setID, m_trigger, m_triggerData, m_triggerFiresEvent, m_payload, m_payloadData,
                  m_payloadLinkedObject, m_completion, m_completionData, m_completionFiresEvent, m_triggerUnlockKey,
                  m_completionUnlockKey, m_audioToPlay, m_sendAnalytics);
}

void TutorialStep::SetPayloadData(std::vector<std::string> data) {
    m_payloadData = std::move(data);
    m_payloadData.resize(3);
}
void TutorialStep::SetPlace(TutorialSet& containingSet, int stepIndex) {
    m_containingSet = &containingSet;
    m_stepIndex = stepIndex;
    for (std::vector<std::string>* const data : {&m_triggerData, &m_payloadData, &m_completionData}) data->resize(3);
}

bool TutorialStep::CheckShouldTrigger(int /*triggerID*/, const std::vector<std::string>& /*dataStrings*/) {
    return false;
}
void TutorialStep::MarkInProgress() {
    m_stepInProgress = true;
    m_run = std::shared_ptr<TutorialStep>(this, [](TutorialStep*) {});
}
void TutorialStep::MarkStepComplete(bool /*debugCompletion*/) {
    m_run.reset();
    m_stepInProgress = false;
    m_stepComplete = true;
}
void TutorialStep::MarkStepCompleteIfDefault() {
    if (m_completion == TutorialCompletion(CompletionType_QM::Default)) MarkStepComplete(false);
}
void TutorialStep::MarkStepIncomplete() {
    m_run.reset();
    m_stepInProgress = m_stepComplete = false;
}
