/*
 * Supplies what the game adds to the tutorial data: its own progress store, and the texts that
 * tell writers of lessons what the data of a kind means. Each label method takes the number of a
 * kind and looks it up in a table of the game's kinds. Triggers, payloads and completions without
 * an entry there go on to the method of the base class, which is how the engine's kinds get their
 * texts; autocomplete conditions end here. Payloads have one table for two methods, as they also
 * have a text for how they end by default.
 */
#include "game/tutorial/model/game_tutorial_data.h"

#include <algorithm>
#include <optional>
#include <span>

#include "game/tutorial/model/data/kind_labels.h"
#include "game/tutorial/model/progress/backend_store.h"

namespace {

using Labels = TutorialData_QM::Labels;
using Trigger = TriggerType_Game;
using Payload = PayloadType_Game;
using Completion = CompletionType_Game;
using Autocomplete = AutocompleteConditionType_Game;

// What is shown for one kind of payload. Both texts can be left out independently, and whichever
// is missing is asked of the base class.
struct PayloadText {
    Payload kind;
    // An empty Labels{} is not the same as none: it says that the three texts mean nothing for
    // this kind, and the base class isn't asked.
    std::optional<Labels> labels;  // none: the engine's
    // Null falls back to the base class even where the row has labels, as with ScrollStore.
    const char* defaultCompletion = nullptr;
};

constexpr const char* c_atOnce = "Complete Immediately";
// The label of the first text in the rows that use it. Shared, so that it reads alike in all of
// them.
constexpr const char* c_hands = "Guiding Hands UI Tags(coma separated)";

// The position of a label is that of the text in the step's payload data. ChangeMatchConfig has
// "Field to change" for the first and "value [true/false]" for the second, and its third label is
// empty. Changing the order within a row would label the wrong text.
std::span<const PayloadText> PayloadTexts() {
    // Built at the first call and kept until the program ends, so the span returned and pointers
    // to rows stay valid. A new kind needs one row; if a kind had two, the first would be found.
    static const PayloadText c_texts[] = {
        {Payload::CorvaneSetupGamePayload,
         Labels{"Bot script asset name", "AI definition asset name", "Match Config ID"}, "WARNING: no default"},
        {Payload::LockInputToCardSlots, Labels{"Index1", "Index2", "Index3"}, c_atOnce},
        {Payload::UnlockInputToCardSlots, Labels{}, c_atOnce},
        {Payload::TriggerActionHighlighting, Labels{"TimelineID"}, c_atOnce},
        {Payload::ChangeMatchConfig, Labels{"Field to change", "value [true/false]"}, c_atOnce},
        {Payload::PauseGame, Labels{"Bool: "}, c_atOnce},
        {Payload::LockFrontEndCarousel, Labels{}, c_atOnce},
        {Payload::UnlockFrontEndCarousel, Labels{}, c_atOnce},
        {Payload::LockFrontEndScreen, Labels{"Screen name"}, c_atOnce},
        {Payload::UnlockFrontEndScreen, Labels{"Screen name"}, c_atOnce},
        {Payload::TriggerBattleProgressWidget, Labels{}},
        {Payload::CompleteBattleProgressWidget, Labels{}},
        {Payload::LockJaggedListToTile, Labels{"List ID", "Tile ID"}},
        {Payload::UnlockJaggedList, Labels{"List ID"}},
        {Payload::EnableEnterBattle, Labels{}},
        {Payload::DisableEnterBattle, Labels{}},
        {Payload::TriggerGestureAnimation, Labels{"Animation ID"}},
        {Payload::EnqueueDialog, Labels{"Dialog name"}},
        {Payload::AdvanceLocalPlayerTerritory, Labels{}},
        {Payload::SetLocalPlayerTerritory, Labels{"Territory Index"}},
        {Payload::TriggerCometRushTutorial, Labels{c_hands}},
        {Payload::TriggerCometDragTutorial, Labels{c_hands}, "Comet extraction started"},
        {Payload::TriggerAddUnitTutorial, Labels{"Required Number of Cards"}, "Unit added to deck"},
        {Payload::TriggerUpgradeUnitLevelTutorial, Labels{"Unit ID", "Target Lvl"}},
        {Payload::HighlightButtonPulse, Labels{c_hands, "Lock Input"}, "Button Pressed"},
        {Payload::HighlightButtonTap, Labels{c_hands, "Lock Input", "Overwrite UI Sorting"}, "Button Pressed"},
        {Payload::DisableInputUI, std::nullopt},
        {Payload::RestoreInputUI, std::nullopt},
        {Payload::RequestNotificationsPermission, Labels{}},
        {Payload::TriggerRetryBattleIfDefeated, Labels{"Victory dialog", "Defeat dialog"}, "Battle Victory"},
        {Payload::ShowTiersIntroduction, Labels{}},
        {Payload::EnableRiftdoorZoom, Labels{}},
        {Payload::DisableRiftdoorZoom, Labels{}},
        {Payload::SetVictoryPointHighlighting, Labels{"Active: [true/false]"}},
        {Payload::OverrideGeneralHealthbarVisibility, Labels{"Active: [true/false]"}},
        {Payload::TriggerTowerDestructionTutorial, Labels{"Local player", "Dialog name"}, "Battle Victory"},
        {Payload::TriggerPlayCardsReminderTutorial, Labels{"Dialog name", "Resource amount"},
         "Card Played/Resource Reached"},
        {Payload::TriggerChangeDisplayNameTutorial, Labels{"Dialog name"}, "Changed name"},
        {Payload::ScrollStore, Labels{"Section ID", "Row Index"}},
        {Payload::SetPlacementConstraintWaypoint, Labels{"Waypoint Tag"}},
        {Payload::ClearPlacementConstraintWaypoint, Labels{}},
        {Payload::ShowHomeScreenGachaPanel, Labels{}, c_atOnce},
        {Payload::HideHomeScreenGachaPanel, Labels{}, c_atOnce},
        {Payload::EndTutorialBattle, Labels{}, "Server acknowledges set completion"},
        {Payload::CompleteSetIfUnitOwned, Labels{"Unit ID"}, "Unit not already owned"},
        {Payload::GoToDailyRewardScreen, std::nullopt, c_atOnce},
        {Payload::ShowLargeTooltip, Labels{"String ID"}, c_atOnce},
        {Payload::HideLargeTooltip, Labels{}, c_atOnce},
        {Payload::EnableUnitDetailsScreen, Labels{"Enabled"}, c_atOnce},
        {Payload::HighlightUnitAndWaitForPlayer, Labels{"UnitId", "Animation anchor name"},
         "Wait for unit to be played"},
        {Payload::LockInputToUnit, Labels{"UnitId"}, c_atOnce},
        {Payload::WaitForVictoryChestAnimation, Labels{"Duration"}, "Wait for chest animation to finish"},
        {Payload::WaitForRewardRevealConclusion, Labels{}, "Wait for reward reveal to finish"},
        {Payload::SetupMatchDeckOrder, Labels{"Card IDs (coma separated)"}, c_atOnce},
        {Payload::ActivateAIProfile, Labels{"Bool"}, c_atOnce},
        {Payload::FTUEDoublePower, Labels{}, c_atOnce},
        {Payload::ToggleEnergyBarAnimation, Labels{"Should Play"}, c_atOnce},
        {Payload::AutoEquipNewCards, Labels{"Card IDs (coma separated)"}, "Wait until the server sets the decks"},
        {Payload::TriggerReplaceUnitTutorial, Labels{"Unit to equip", "Unit to replace", "Enforce replacement?"},
         "Unit replaced in the deck"},
        {Payload::RemoveUnitFromMatchDeck, Labels{"Unit ID"}, c_atOnce},
        {Payload::SetPlacementTerritory, Labels{"Territory Index"}, c_atOnce},
        {Payload::ClearPlacementTerritory, Labels{}, c_atOnce},
        {Payload::OptionalCometOpening, Labels{c_hands, "Lock Input", "Overwrite UI Sorting"},
         "Open comet button pressed (or comet rushed)"},
    };
    return c_texts;
}
// The row of a kind, or null if the table has none, as for a number that belongs to one of the
// engine's kinds. Callers must check for null before they read the labels or the completion.
const PayloadText* FindPayload(int payloadType) {
    const auto found = std::ranges::find(PayloadTexts(), Payload(payloadType), &PayloadText::kind);
    // Each call of PayloadTexts gives a span over the same static array, so the iterator may be
    // compared with the end of another span, and the address outlives both.
    return found == PayloadTexts().end() ? nullptr : &*found;
}

}  // namespace

// Lists no fields, since this class adds none here; those of the asset are described in
// TutorialData_QM.
void TutorialData::Describe(engine::TypeBuilder<TutorialData>& type) {
    type.Class<TutorialData_QM>("TutorialData");
}

// Called by Init of the base class when the asset doesn't ask for StoredSettings. The caller owns
// the store, and each such Init gets a new one.
std::unique_ptr<TutorialDataStore> TutorialData::CreateDataStore() {
    return std::make_unique<TutorialDataStore_Corvane>();
}

TutorialData::Labels TutorialData::GetTriggerDataLabels_Editor(int triggerType) const {
    static const KindLabels<Trigger> c_labels[] = {
        {Trigger::PlayerUnitKilled, {"Unit Type"}},
        {Trigger::CarouselScreenBecomesSettled, {"Screen Name"}},
        {Trigger::PlayerUsedCard, {"UnitType"}},
        {Trigger::ResourceGained, {"Total Required: "}},
    };
    // The game's table goes first, so an entry here wins over the base class. PlayerUsedCard gets
    // "UnitType" as its first label from this table.
    const auto labels = FindLabels<Trigger>(c_labels, triggerType);
    return labels ? *labels : TutorialData_QM::GetTriggerDataLabels_Editor(triggerType);
}

TutorialData::Labels TutorialData::GetPayloadDataLabels_Editor(int payloadType) const {
    const PayloadText* const text = FindPayload(payloadType);
    // PauseGame gives "Bool: " from its row. EnableRiftdoorZoom gives three empty labels, also
    // from its row. DisableInputUI has a row without labels, so it goes to the base class just
    // like a kind without a row.
    return text && text->labels ? *text->labels : TutorialData_QM::GetPayloadDataLabels_Editor(payloadType);
}
std::string TutorialData::GetDefaultCompletionString_Editor(int payloadType) const {
    const PayloadText* const text = FindPayload(payloadType);
    // LockInputToUnit gives "Complete Immediately", while LockJaggedListToTile has labels but no
    // text here and takes that of the base class.
    return text && text->defaultCompletion ? text->defaultCompletion
                                           : TutorialData_QM::GetDefaultCompletionString_Editor(payloadType);
}

TutorialData::Labels TutorialData::GetCompletionDataLabels_Editor(int completionType) const {
    // Positions differ between similar kinds: the time limit is the second text of
    // HasRequiredResourcesOrTimePassed, but the third of EnemyUnitsKilledOrTimePassed, where the
    // unit comes between. The entry with empty labels keeps its kind from being passed on to the
    // base class.
    static const KindLabels<Completion> c_labels[] = {
        {Completion::CorvaneSetupGameCompletionTrigger, {}},
        {Completion::HasRequiredResources, {"Total Required: "}},
        {Completion::EnemyUnitsKilled, {"Required count", "Unit ID"}},
        {Completion::EnemyUnitsSpawned, {"Required count", "Unit ID"}},
        {Completion::RemoteGeneralBelowHealth, {"Health: "}},
        {Completion::HasRequiredResourcesOrTimePassed, {"Total Required: ", "Time limit (s)"}},
        {Completion::EnemyUnitsKilledOrTimePassed, {"Required count", "Unit ID", "Time limit (s)"}},
        {Completion::PlayerUnitsKilledOrTimePassed, {"Required count", "Unit ID", "Time limit (s)"}},
        {Completion::WaitForLockstepTime, {"Time (s)"}},
    };
    const auto labels = FindLabels<Completion>(c_labels, completionType);
    return labels ? *labels : TutorialData_QM::GetCompletionDataLabels_Editor(completionType);
}

TutorialData::Labels TutorialData::GetSetAutocompleteConditionDataLabels_Editor(int conditionType) const {
    static const KindLabels<Autocomplete> c_labels[] = {
        {Autocomplete::OwnedUnitsCount, {"Inventory Units Count"}},
        {Autocomplete::EquippedUnitsCount, {"Equipped Deck Units Count"}},
        {Autocomplete::CheckUnitLevelledUp, {"Unit ID"}},
        {Autocomplete::OwnedUnitId, {"Unit ID"}},
    };
    const auto labels = FindLabels<Autocomplete>(c_labels, conditionType);
    // There is no way on to the base class here. A condition without an entry shows this text as
    // its first label, with the other two empty, so a new kind needs its entry above.
    return labels ? *labels : Labels{"?? not set up ??"};
}
