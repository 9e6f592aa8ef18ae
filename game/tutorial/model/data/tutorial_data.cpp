/*
 * Holds the player's progress through the tutorial sets and connects those sets with a store. Init
 * picks the store and asks it for progress; the answer comes to OnProgressLoad, which writes it
 * into the sets and announces it. Later a set that completes calls OnTutorialSetComplete, which
 * passes its id to the same store until Unload lets go of it.
 */
#include "game/tutorial/model/data/tutorial_data.h"

#include <algorithm>

#include "game/tutorial/model/progress/stored_settings_store.h"
#include "game/tutorial/model/progress/unlockable_features.h"
#include "game/tutorial/model/tutorial_messages.h"

const engine::EnumTable& EnumTableOf(TutorialData_QM::DataStoreType) {
    static constexpr engine::EnumMember members[] = {{"GameSpecific", 0}, {"StoredSettings", 1}};
    static constexpr engine::EnumTable table{"DataStoreType", members};
    return table;
}

void TutorialData_QM::Describe(engine::TypeBuilder<TutorialData_QM>& type) {
    type.Class<engine::Asset>("QM.TutorialData_QM");
    ENGINE_FIELDS(m_tutorialSetDataObjects, m_dataStoreToUse, m_enableConsoleLogging);
}

TutorialData_QM::~TutorialData_QM() {
    Unload();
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

// Can be called again: the old store is unloaded first. The new one is in m_dataStore before
// LoadProgress, because the answer may come within that call and listeners may ask for the store.
void TutorialData_QM::Init() {
    Unload();
    if (m_dataStoreToUse == DataStoreType::StoredSettings) {
        m_dataStore = std::make_unique<TutorialsDataStore_StoredSettings>();
    } else {
        m_dataStore = CreateDataStore();
    }
    m_dataStore->LoadProgress([this](bool success, const std::vector<int>& completedSets,
                                     bool isComplete) { OnProgressLoad(success, completedSets, isComplete); },
                              GetAllSetIDs());
    UnlockableFeatures::LoadUnlockedFeaturesFromPrefs();
}
// A failed load changes no set and announces nothing. With isComplete false and completedSets {3,
// 5}, the set with id 5 becomes complete and one with id 4 is reset; with isComplete true the ids
// don't matter.
void TutorialData_QM::OnProgressLoad(bool success, const std::vector<int>& completedSets, bool isComplete) {
    if (!success) return;
    for (TutorialSet* const set : TutorialSets())
        set->SetInternalIsComplete(isComplete || std::ranges::count(completedSets, set->UniqueSaveID()));
    QM::Messaging::Dispatch(Messages::OnTutorialProgressInitialized);
}
void TutorialData_QM::OnTutorialSetComplete(TutorialSet& set) {
    if (m_dataStore) m_dataStore->OnSetComplete(set.UniqueSaveID(), {});
}
void TutorialData_QM::Unload() {
    if (m_dataStore) m_dataStore->OnUnload();
    m_dataStore.reset();
}

void TutorialData_QM::Debug_ChangeDataStoreType(DataStoreType type) {
    m_dataStoreToUse = type;
    Init();
}
void TutorialData_QM::Debug_ResetProgress() {
    for (TutorialSet* const set : TutorialSets()) set->Debug_ResetTransientState();
    if (m_dataStore) m_dataStore->Debug_ResetAllProgress(GetAllSetIDs(), {});
    UnlockableFeatures::ClearSaveGame();
}
void TutorialData_QM::Debug_CompleteAll() {
    for (TutorialSet* const set : TutorialSets()) {
        // Without this check a set that is complete already would be saved and announced again, as
        // a debug completion doesn't look at that itself.
        if (!set->IsComplete()) set->Debug_SetComplete();
    }
}
