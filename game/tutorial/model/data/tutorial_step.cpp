/*
 * Runs one step from its trigger to its end. CheckShouldTrigger compares an incoming trigger with
 * the written one and, if they match, fires the unlocks and event of the beginning; the set then
 * calls MarkInProgress. MarkStepComplete ends the run, carries out what was put into OnComplete,
 * fires the unlocks and event of the end and reports to the set. MarkStepIncomplete drops the run
 * without any of that. SetPlace has to come before all this, as the steps reach their set through
 * it.
 */
#include "game/tutorial/model/data/tutorial_step.h"

#include <algorithm>

#include "engine/base/guard.h"
#include "game/core/services/module_log.h"
#include "game/match/flow/match_messages.h"
#include "game/tutorial/model/data/tutorial_set.h"
#include "game/tutorial/model/progress/unlockable_features.h"
#include "game/tutorial/model/tutorial_messages.h"

namespace {

void Announce(const std::string& event) {
    if (!event.empty()) QM::Messaging::Dispatch(Messages::OnTutorialDrivenEvent, event);
}

// Leaves out empty texts: "PauseGame" with {"true", "", ""} becomes PauseGame "true".
std::string Phrase(std::string_view kind, const std::vector<std::string>& data) {
    std::string phrase(kind);
    for (const std::string& text : data) {
        if (!text.empty()) phrase += " \"" + text + "\"";
    }
    return phrase;
}

}  // namespace

void TutorialStep::Describe(engine::TypeBuilder<TutorialStep>& type) {
    type.Record("TutorialData_QM.TutorialStep");
    ENGINE_FIELDS(m_name, m_setID, m_trigger, m_triggerData, m_triggerFiresEvent, m_payload, m_payloadData,
                  m_payloadLinkedObject, m_completion, m_completionData, m_completionFiresEvent, m_triggerUnlockKey,
                  m_completionUnlockKey, m_audioToPlay, m_sendAnalytics);
}

void TutorialStep::SetPayloadData(std::vector<std::string> data) {
    // A single text gets two empty ones after it, and a fourth would be cut off.
    m_payloadData = std::move(data);
    m_payloadData.resize(3);
}
void TutorialStep::SetPlace(TutorialSet& containingSet, int stepIndex) {
    m_containingSet = &containingSet;
    m_stepIndex = stepIndex;
    for (std::vector<std::string>* const data : {&m_triggerData, &m_payloadData, &m_completionData}) data->resize(3);
}

bool TutorialStep::IsTriggeredBy(int triggerID, const std::vector<std::string>& dataStrings) const {
    constexpr auto c_auto = static_cast<int>(TriggerType_QM::Auto);
    const auto trigger = static_cast<int>(m_trigger);
    const bool opensItsSet = m_containingSet->IsFirstStep(*this) && m_containingSet->UnlockCondition().IsUnlocked();
    // An Auto step that opens an unlocked set starts on a trigger of whatever kind.
    if (trigger == c_auto && opensItsSet) return true;
    if (trigger != triggerID) return false;
    if (triggerID == c_auto && !dataStrings.empty() && dataStrings.front() == std::to_string(m_setID)) return true;
    // Compares as many texts as came in, three at most. A step written with {"Home", "", ""}
    // starts on {"Home"}, but not on {"Home", "x"}, since the empty second text is compared as
    // well. A trigger without data fits each step of its kind.
    const std::size_t compared = std::min(dataStrings.size(), m_triggerData.size());
    return std::equal(m_triggerData.begin(), m_triggerData.begin() + static_cast<std::ptrdiff_t>(compared),
                      dataStrings.begin());
}
bool TutorialStep::CheckShouldTrigger(int triggerID, const std::vector<std::string>& dataStrings) {
    if (m_stepComplete || !IsTriggeredBy(triggerID, dataStrings)) return false;
    UnlockFeaturesForTriggering();
    BroadcastEventForTriggering();
    return true;
}

void TutorialStep::MarkInProgress() {
    m_stepInProgress = true;
    // A new pointer for each run, so that weak pointers from an earlier run stay expired. The
    // deleter does nothing because the set's list owns the step; a plain one would delete it on
    // reset.
    m_run = std::shared_ptr<TutorialStep>(this, [](TutorialStep*) {});
    Log();
}
void TutorialStep::MarkStepComplete(bool debugCompletion) {
    m_run.reset();
    m_stepInProgress = false;
    // A second call stops here, so unlocks, events and the report to the set happen once per run.
    if (std::exchange(m_stepComplete, true)) return;
    Log();
    // The list is emptied before its actions run, so that one of them may change OnComplete
    // without disturbing this loop.
    for (const auto& action : std::exchange(OnComplete, {})) engine::Guarded(nullptr, m_name, action);
    UnlockFeaturesForCompleting();
    BroadcastEventForCompletion();
    // A step completed this way may never have been triggered, so what its beginning would have
    // fired is made up for.
    if (debugCompletion) {
        UnlockFeaturesForTriggering();
        BroadcastEventForTriggering();
    }
    // Goes before the advance message: after the last step, the set is complete and has said so by
    // the time OnTutorialAdvance is sent.
    m_containingSet->OnStepComplete(*this, debugCompletion);
    QM::Messaging::Dispatch(Messages::OnTutorialAdvance, m_setID);
}
void TutorialStep::MarkStepCompleteIfDefault() {
    if (EndsByDefault()) MarkStepComplete(false);
}
void TutorialStep::MarkStepIncomplete() {
    // Logged before the flags are cleared, since InWords reads them to tell what the step was
    // waiting for.
    if (m_stepInProgress) Log(": cut off");
    m_run.reset();
    OnComplete.clear();  // what it has switched on, the set's list takes back
    m_stepInProgress = m_stepComplete = false;
}

void TutorialStep::SwitchOn(const std::string& name, std::function<void()> takeBack) {
    m_containingSet->WhatIsOn().Add(name, std::move(takeBack));
    // Holds the name alone, so it ends whatever is on under that name by then. If that has been
    // taken back already, nothing happens.
    OnComplete.push_back([this, name] { m_containingSet->WhatIsOn().TakeBack(name); });
}

void TutorialStep::Log(const std::string& end) const {
    if (m_containingSet && m_containingSet->IsLogged()) QM::ModuleLog::Get("Tutorial").Write(InWords() + end);
}
std::string TutorialStep::InWords() const {
    const std::string deed = m_containingSet->ShortName() + ", step " + std::to_string(m_stepIndex + 1) + ": " +
                             Phrase(engine::EnumName(m_payload), m_payloadData);
    if (m_stepComplete) return deed + "; complete";
    return m_stepInProgress ? deed + "; ends with " + Phrase(engine::EnumName(m_completion), m_completionData)
                            : deed + "; begins with " + Phrase(engine::EnumName(m_trigger), m_triggerData);
}

void TutorialStep::UnlockFeaturesForTriggering() const {
    UnlockableFeatures::UnlockFeature(m_triggerUnlockKey);
}
void TutorialStep::UnlockFeaturesForCompleting() const {
    UnlockableFeatures::UnlockFeature(m_completionUnlockKey);
}
void TutorialStep::BroadcastEventForTriggering() const {
    Announce(m_triggerFiresEvent);
}
void TutorialStep::BroadcastEventForCompletion() const {
    Announce(m_completionFiresEvent);
}
