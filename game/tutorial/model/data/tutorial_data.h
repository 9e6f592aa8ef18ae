#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "game/tutorial/model/data/tutorial_data_store.h"
#include "game/tutorial/model/data/tutorial_set.h"

// All that is taught, in order, and how far this player is. The asset "TutorialData" is of a class of the game's own.
class TutorialData_QM : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<TutorialData_QM>& type);
    ~TutorialData_QM() override;

    enum class DataStoreType { GameSpecific, StoredSettings };
    friend const engine::EnumTable& EnumTableOf(DataStoreType);

    std::vector<TutorialSet*> TutorialSets() const;  // they live as long as this asset
    std::vector<int> GetAllSetIDs() const;
    TutorialDataStore* DataStore() const { return m_dataStore.get(); }
    bool IsLoadedAndReady() const { return m_dataStore && m_dataStore->IsLoaded(); }
    bool EnableConsoleLogging() const { return m_enableConsoleLogging; }  // each step is logged
    bool ShouldSendAnalytics() const { return m_shouldThisPlayerSendAnalytics; }
    void SetShouldSendAnalytics(bool should) { m_shouldThisPlayerSendAnalytics = should; }

    void Init();  // after that of each set: makes the store, and loads the player's progress
    void OnProgressLoad(bool success, const std::vector<int>& completedSets, bool isComplete);
    virtual void OnTutorialSetComplete(TutorialSet& set);  // saves it
    void Unload();

    void Debug_ChangeDataStoreType(DataStoreType type);  // and loads the progress from there
    void Debug_ResetProgress();                          // the sets stay as they are until it is loaded again
    void Debug_CompleteAll();

    // --- For whoever writes lessons: what each text of a kind means; empty where it means nothing.
    using Labels = std::array<std::string, 3>;
    static constexpr const char* c_specialData_tutorialName = "Name of Tutorial";
    static constexpr const char* c_specialData_popupRelativePos = "Relative Position";
    static constexpr const char* c_specialData_dialogDefinition = "Dialog Definition";
    virtual Labels GetTriggerDataLabels_Editor(int triggerType) const;
    virtual Labels GetUnlockDataLabels_Editor(int unlockType) const;
    virtual Labels GetPayloadDataLabels_Editor(int payloadType) const;
    virtual std::string GetDefaultCompletionString_Editor(int payloadType) const;
    virtual Labels GetCompletionDataLabels_Editor(int completionType) const;
    virtual Labels GetSetAutocompleteConditionDataLabels_Editor(int conditionType) const;

protected:
    virtual std::unique_ptr<TutorialDataStore> CreateDataStore() = 0;  // the game's own

private:
    std::vector<engine::Ref<TutorialSetData>> m_tutorialSetDataObjects;
    DataStoreType m_dataStoreToUse = DataStoreType::GameSpecific;
    bool m_enableConsoleLogging = false;

    std::unique_ptr<TutorialDataStore> m_dataStore;
    bool m_shouldThisPlayerSendAnalytics = false;
};
