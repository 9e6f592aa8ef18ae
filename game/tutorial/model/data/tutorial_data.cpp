#include "game/tutorial/model/data/tutorial_data.h"

#include "engine/types/fields.h"

const engine::EnumTable& EnumTableOf(TutorialData_QM::DataStoreType) {
    static constexpr engine::EnumMember members[] = {{"GameSpecific", 0}, {"StoredSettings", 1}};
    static constexpr engine::EnumTable table{"DataStoreType", members};
    return table;
}

void TutorialData_QM::Describe(engine::TypeBuilder<TutorialData_QM>& type) {
    type.Class<engine::Asset>("QM.TutorialData_QM");
    ENGINE_FIELDS(m_tutorialSetDataObjects, m_dataStoreToUse, m_enableConsoleLogging);
}

std::vector<TutorialSet*> TutorialData_QM::TutorialSets() const {
    std::vector<TutorialSet*> sets;
    for (const engine::Ref<TutorialSetData>& data : m_tutorialSetDataObjects) sets.push_back(&data->Set);
    return sets;
}
std::vector<int> TutorialData_QM::GetAllSetIDs() const {
    std::vector<int> ids;
    for (const TutorialSet* const set : TutorialSets()) ids.push_back(set->UniqueSaveID());
    return ids;
}

void TutorialData_QM::Init() {}
void TutorialData_QM::OnProgressLoad(bool /*success*/, const std::vector<int>& /*completedSets*/, bool /*isComplete*/) {
}
void TutorialData_QM::OnTutorialSetComplete(TutorialSet& /*set*/) {}
void TutorialData_QM::Unload() {
    m_dataStore.reset();
}
void TutorialData_QM::Debug_ResetProgress() {}
void TutorialData_QM::Debug_CompleteAll() {}

TutorialData_QM::Labels TutorialData_QM::GetTriggerDataLabels_Editor(int /*triggerType*/) const {
    return {};
}
TutorialData_QM::Labels TutorialData_QM::GetUnlockDataLabels_Editor(int /*unlockType*/) const {
    return {};
}
TutorialData_QM::Labels TutorialData_QM::GetPayloadDataLabels_Editor(int /*payloadType*/) const {
    return {};
}
std::string TutorialData_QM::GetDefaultCompletionString_Editor(int /*payloadType*/) const {
    return {};
}
TutorialData_QM::Labels TutorialData_QM::GetCompletionDataLabels_Editor(int /*completionType*/) const {
    return {};
}
TutorialData_QM::Labels TutorialData_QM::GetSetAutocompleteConditionDataLabels_Editor(int /*conditionType*/) const {
    return {};
}
