#include "game/tutorial/model/data/tutorial_set.h"

#include "engine/types/fields.h"

const engine::EnumTable& EnumTableOf(TutorialUnlockCondition::RequiredSetMatchMode) {
    static constexpr engine::EnumMember members[] = {{"All", 0}, {"Any", 1}};
    static constexpr engine::EnumTable table{"RequiredSetMatchMode", members};
    return table;
}

void TutorialUnlockCondition::Describe(engine::TypeBuilder<TutorialUnlockCondition>& type) {
    type.Record("TutorialData_QM.TutorialUnlockCondition");
    ENGINE_FIELDS(m_debugUnlock, m_requiredSets, m_requiredSetMatchMode, m_requiredIncompleteSets);
}
bool TutorialUnlockCondition::IsUnlocked() const {
    return m_debugUnlock;
}

void TutorialSet::Describe(engine::TypeBuilder<TutorialSet>& type) {
    type.Record("TutorialData_QM.TutorialSet");
    ENGINE_FIELDS(m_shortName, m_saveID, m_DEBUG_Complete, m_unlockCondition, m_autocompleteConditionType,
                  m_autocompleteConditionData, m_steps, m_unlockKeys, m_analyticsEventName, m_audioController);
}

void TutorialSet::Init(TutorialData_QM& owner) {
    m_owner = &owner;
    m_isComplete = false;
    for (std::size_t index = 0; index < m_steps.size(); ++index)
        m_steps[index].SetPlace(*this, static_cast<int>(index));
}
TutorialStep* TutorialSet::CheckStepTriggers(int /*trigger*/, const std::vector<std::string>& /*dataStrings*/) {
    return nullptr;
}
void TutorialSet::OnStepComplete(TutorialStep& /*step*/, bool /*debugCompletion*/) {}
void TutorialSet::MarkComplete(bool /*debugCompletion*/) {}
void TutorialSet::SetInternalIsComplete(bool complete) {
    m_isComplete = complete;
    m_whatIsOn.TakeAllBack();
    if (complete) return;
    for (TutorialStep& step : m_steps) step.MarkStepIncomplete();
}
void TutorialSet::MarkAnalyticsComplete() {}

void TutorialSetData::Describe(engine::TypeBuilder<TutorialSetData>& type) {
    type.Class<engine::Asset>("TutorialSetData");
    ENGINE_FIELDS(Set);
}
