/*
 * Decides when a set of steps may begin, starts its steps one after another and completes the set
 * after the last. A trigger comes in through CheckStepTriggers, which may begin the next step;
 * when that step ends, it calls back OnStepComplete, and the last one leads to MarkComplete. That
 * saves, announces, unlocks features and lets go of the audio. Init must have run before, since it
 * gives the set its owner and the steps their place.
 */
#include "game/tutorial/model/data/tutorial_set.h"

#include <algorithm>

#include "game/audio/mix/audio_controller_assistant.h"
#include "game/online/session/game_server_backend.h"
#include "game/platform/model/sharing/attribution_provider.h"
#include "game/tutorial/model/data/tutorial_data.h"
#include "game/tutorial/model/progress/unlockable_features.h"
#include "game/tutorial/model/tutorial_messages.h"
#include "services/analytics.h"

namespace {

bool IsSetComplete(const engine::Ref<TutorialSetData>& data) {
    return data->Set.IsComplete();
}

}  // namespace

const engine::EnumTable& EnumTableOf(TutorialUnlockCondition::RequiredSetMatchMode) {
    static constexpr engine::EnumMember members[] = {{"All", 0}, {"Any", 1}};
    static constexpr engine::EnumTable table{"RequiredSetMatchMode", members};
    return table;
}

void TutorialUnlockCondition::Describe(engine::TypeBuilder<TutorialUnlockCondition>& type) {
    type.Record("TutorialData_QM.TutorialUnlockCondition");
    ENGINE_FIELDS(m_debugUnlock, m_requiredSets, m_requiredSetMatchMode, m_requiredIncompleteSets);
}
// With no required sets, All holds and Any doesn't, as all_of is true of an empty list and any_of
// is false. With two required sets of which one is complete, Any is content and All is not. The
// debug flag goes before both this and the sets that must be incomplete.
bool TutorialUnlockCondition::IsUnlocked() const {
    if (m_debugUnlock) return true;
    const bool hasLearntEnough = m_requiredSetMatchMode == RequiredSetMatchMode::All
                                     ? std::ranges::all_of(m_requiredSets, IsSetComplete)
                                     : std::ranges::any_of(m_requiredSets, IsSetComplete);
    return hasLearntEnough && !IsPassed();
}
bool TutorialUnlockCondition::IsPassed() const {
    return !m_debugUnlock && std::ranges::any_of(m_requiredIncompleteSets, IsSetComplete);
}

void TutorialSet::Describe(engine::TypeBuilder<TutorialSet>& type) {
    type.Record("TutorialData_QM.TutorialSet");
    ENGINE_FIELDS(m_shortName, m_saveID, m_DEBUG_Complete, m_unlockCondition, m_autocompleteConditionType,
                  m_autocompleteConditionData, m_steps, m_unlockKeys, m_analyticsEventName, m_audioController);
}

// The steps keep a pointer to this set, so it must stay where it is in memory afterwards.
void TutorialSet::Init(TutorialData_QM& owner) {
    m_owner = &owner;
    UnloadAudio();
    m_isComplete = false;
    for (std::size_t index = 0; index < m_steps.size(); ++index)
        m_steps[index].SetPlace(*this, static_cast<int>(index));
}

bool TutorialSet::IsBattle() const {
    constexpr auto c_setsUpGame = static_cast<int>(PayloadType_Game::CorvaneSetupGamePayload);
    return std::ranges::find(m_steps, c_setsUpGame, &TutorialStep::PayloadType) != m_steps.end();
}

TutorialStep* TutorialSet::CheckStepTriggers(int trigger, const std::vector<std::string>& dataStrings) {
    if (!IsUnlocked()) return nullptr;
    const auto next = std::ranges::find(m_steps, false, &TutorialStep::IsStepComplete);
    // Asks the first incomplete step alone: with steps 0 and 1 complete, a trigger meant for step
    // 3 is checked against step 2. CheckShouldTrigger must come last, because a yes from it has
    // already unlocked features and sent the step's event.
    if (next == m_steps.end() || next->IsStepInProgress() || !next->CheckShouldTrigger(trigger, dataStrings))
        return nullptr;
    if (IsFirstStep(*next)) OnSetStarted();
    next->MarkInProgress();
    return &*next;
}
void TutorialSet::OnSetStarted() {
    if (m_audioController.empty() || m_audioLoader) return;
    m_audioLoader = AudioControllerAssistant::Instance()->LoadBundledAudioController(m_audioController, "Tutorial");
}

void TutorialSet::OnStepComplete(TutorialStep& step, bool debugCompletion) {
    if (step.SendAnalytics() && m_owner->ShouldSendAnalytics()) {
        services::Analytics::CustomEvent(
            "tutorial_step", services::Json::Object({{"step_index", step.StepIndex()},
                                                     {"tutorial_id", step.Name()},
                                                     {"tutorialSet", m_saveID},
                                                     {"user_info_did", GameServerBackend::Instance()->UserId()}}));
    }
    // A debug completion comes from the loop in MarkComplete, so it must not lead back there. In a
    // normal one IsComplete is already true when the loop reaches the last step, which keeps the
    // set from completing twice.
    if (!debugCompletion && &step == &m_steps.back() && !IsComplete()) MarkComplete(false);
}
// A debug completion saves and announces even a set that is complete; a normal one then goes
// straight to the steps and keys.
void TutorialSet::MarkComplete(bool debugCompletion) {
    if (debugCompletion || !IsComplete()) {
        m_isComplete = true;
        m_whatIsOn.TakeAllBack();  // before anybody hears of it, and begins the next lesson
        m_owner->OnTutorialSetComplete(*this);
        QM::Messaging::Dispatch(Messages::OnTutorialSetComplete, this);
        MarkAnalyticsComplete();
    }
    // Steps that were never reached are completed too, with their unlocks and events. Those
    // already complete return early.
    for (TutorialStep& step : m_steps) step.MarkStepComplete(debugCompletion);
    for (const int key : m_unlockKeys) UnlockableFeatures::UnlockFeature(key);
    UnloadAudio();
}
void TutorialSet::UnloadAudio() {
    if (m_audioLoader) AudioControllerAssistant::Instance()->UnloadAudioController(m_audioLoader);
    m_audioLoader = nullptr;
}
bool TutorialSet::IsLogged() const {
    return m_owner && m_owner->EnableConsoleLogging();
}
void TutorialSet::MarkAnalyticsComplete() {
    if (!m_analyticsEventName.empty()) AttributionProvider::SendEvent(m_analyticsEventName);
}

// Takes over a state without saving or announcing it, unlike MarkComplete.
void TutorialSet::SetInternalIsComplete(bool complete) {
    m_isComplete = complete;
    m_whatIsOn.TakeAllBack();
    complete ? UnloadAudio() : Debug_ResetTransientState();
}
void TutorialSet::Debug_ResetTransientState() {
    for (TutorialStep& step : m_steps) step.MarkStepIncomplete();
}

void TutorialSetData::Describe(engine::TypeBuilder<TutorialSetData>& type) {
    type.Class<engine::Asset>("TutorialSetData");
    ENGINE_FIELDS(Set);
}
