#pragma once

#include "game/tutorial/model/data/tutorial_data.h"

// The game's own lessons, the asset "TutorialData". The server remembers which are done.
class TutorialData : public TutorialData_QM {
public:
    static void Describe(engine::TypeBuilder<TutorialData>& type);

    // The short names that others ask about.
    static constexpr const char* c_ftueBattle1SetName = "battle_FTUE_0";
    static constexpr const char* c_ftueBattle2SetName = "battle_FTUE_1";
    static constexpr const char* c_ftueBattle3SetName = "battle_last";
    static constexpr const char* c_tierSetName = "frontend_3-1_tiers";
    static constexpr const char* c_lastSetName = "ftue_completed";

    Labels GetTriggerDataLabels_Editor(int triggerType) const override;
    Labels GetPayloadDataLabels_Editor(int payloadType) const override;
    std::string GetDefaultCompletionString_Editor(int payloadType) const override;
    Labels GetCompletionDataLabels_Editor(int completionType) const override;
    Labels GetSetAutocompleteConditionDataLabels_Editor(int conditionType) const override;

protected:
    std::unique_ptr<TutorialDataStore> CreateDataStore() override;
};
