/*
 * Ties the shared lesson data to this game. It gives short names to the sets that other code asks
 * about, overrides the labels and default texts that the editor shows, and supplies the store that
 * remembers progress. All but the last set name are aliases of those in TutorialSets, so a rename
 * there carries over.
 */
#pragma once

#include "game/core/services/tutorial_sets.h"
#include "game/tutorial/model/data/tutorial_data.h"

// The game's own lessons, the asset "TutorialData". The server remembers which are done.
class TutorialData : public TutorialData_QM {
public:
    static void Describe(engine::TypeBuilder<TutorialData>& type);

    // The short names that others ask about.
    static constexpr const char* c_ftueBattle1SetName = TutorialSets::c_firstBattle;
    static constexpr const char* c_ftueBattle2SetName = TutorialSets::c_secondBattle;
    static constexpr const char* c_ftueBattle3SetName = TutorialSets::c_lastBattle;
    static constexpr const char* c_tierSetName = TutorialSets::c_ladder;
    static constexpr const char* c_lastSetName = "ftue_completed";

    Labels GetTriggerDataLabels_Editor(int triggerType) const override;
    Labels GetPayloadDataLabels_Editor(int payloadType) const override;
    std::string GetDefaultCompletionString_Editor(int payloadType) const override;
    Labels GetCompletionDataLabels_Editor(int completionType) const override;
    Labels GetSetAutocompleteConditionDataLabels_Editor(int conditionType) const override;

protected:
    // The caller owns the store it gets.
    std::unique_ptr<TutorialDataStore> CreateDataStore() override;
};
