/*
 * Gives the tables that pair the name of a trigger, payload, completion or autocomplete kind with
 * its number. EnumTableOf has one overload for each of these four enums, and each puts the list
 * for every game and the list for this game from kinds.h into one table. The enums that stand for
 * either list have no enumerators of their own, so the tables supply their names. The numbers are
 * written out here a second time and the compiler doesn't compare them with kinds.h: whoever adds,
 * renames or renumbers a kind has to change both places alike.
 */
#include "game/tutorial/model/data/kinds.h"

// The argument has no name because its value isn't looked at; its type alone picks the overload.
// EnumTableOf(TutorialTrigger{}) gives the same table as a call with TutorialTrigger(54). A plain
// int or a TriggerType_QM fits none of the four overloads and has to be cast first.
const engine::EnumTable& EnumTableOf(TutorialTrigger) {
    // The numbers 0 to 5 are those of TriggerType_QM, and those from 50 on belong to
    // TriggerType_Game; 52 isn't in use. A number says nothing without its enum: 54 is
    // PlayerUsedCard here, LockInputToCardSlots among the payloads and HasRequiredResources among
    // the completions.
    static constexpr engine::EnumMember members[] = {{"None", 0},
                                                     {"FE_PanelShown", 1},
                                                     {"DialogClosed", 2},
                                                     {"Auto", 3},
                                                     {"MessageSentToTutorials", 4},
                                                     {"Debug_PressZ", 5},
                                                     {"PlayerUnitKilled", 50},
                                                     {"CarouselScreenBecomesSettled", 51},
                                                     {"CorvaneSetupGame", 53},
                                                     {"PlayerUsedCard", 54},
                                                     {"ResourceGained", 55}};
    // Both the list and the table are static, so the reference that is returned stays good for the
    // whole run and a caller may keep it. Being constexpr, they need no set-up at the first call,
    // so it makes no difference who asks first.
    static constexpr engine::EnumTable table{"TutorialTrigger", members};
    return table;
}

// The number 57, for instance, is TutorialPayload(57) to code that handles both lists, and this
// table ties it to "ChangeMatchConfig". The enum has int beneath it, so it can also hold a number
// that isn't in the table, such as 7; a search has to reckon with finding nothing.
const engine::EnumTable& EnumTableOf(TutorialPayload) {
    // Not sorted by number: 0 to 6 and 53 to 62 go upwards, but later 1191950 is followed by
    // 654125. Position and number differ as well, since the eighth entry has 53, so find an entry
    // by comparing, not by index or by halving. Don't work out one number of a pair from the
    // other: ShowHomeScreenGachaPanel is one below its Hide, ShowLargeTooltip is one above, and
    // LockJaggedListToTile and UnlockJaggedList lie far apart. A new number must differ from every
    // one here; the greatest, 237634123, is well within an int.
    static constexpr engine::EnumMember members[] = {{"NoPayload", 0},
                                                     {"SimpleTutorialPopup", 1},
                                                     {"UIHighlight", 2},
                                                     {"UIButtonHighlightWithTooltip", 3},
                                                     {"GameplayTutorial_Dialog", 4},
                                                     {"HUDMessage_Positioned", 5},
                                                     {"DispatchMessage", 6},
                                                     {"CorvaneSetupGamePayload", 53},
                                                     {"LockInputToCardSlots", 54},
                                                     {"UnlockInputToCardSlots", 55},
                                                     {"TriggerActionHighlighting", 56},
                                                     {"ChangeMatchConfig", 57},
                                                     {"PauseGame", 58},
                                                     {"LockFrontEndCarousel", 59},
                                                     {"UnlockFrontEndCarousel", 60},
                                                     {"LockFrontEndScreen", 61},
                                                     {"UnlockFrontEndScreen", 62},
                                                     {"TriggerBattleProgressWidget", 1191949},
                                                     {"CompleteBattleProgressWidget", 1191950},
                                                     {"LockJaggedListToTile", 654125},
                                                     {"UnlockJaggedList", 78521},
                                                     {"EnableEnterBattle", 8452},
                                                     {"DisableEnterBattle", 8453},
                                                     {"TriggerGestureAnimation", 6546581},
                                                     {"EnqueueDialog", 696969},
                                                     {"AdvanceLocalPlayerTerritory", 9452},
                                                     {"SetLocalPlayerTerritory", 64789451},
                                                     {"TriggerCometRushTutorial", 119911},
                                                     {"TriggerCometDragTutorial", 991199},
                                                     {"TriggerAddUnitTutorial", 1988},
                                                     {"TriggerUpgradeUnitLevelTutorial", 714403},
                                                     {"HighlightButtonPulse", 919591},
                                                     {"HighlightButtonTap", 787868},
                                                     {"DisableInputUI", 9274},
                                                     {"RestoreInputUI", 38240},
                                                     {"RequestNotificationsPermission", 442451},
                                                     {"TriggerRetryBattleIfDefeated", 191817},
                                                     {"ShowTiersIntroduction", 659874},
                                                     {"EnableRiftdoorZoom", 74165125},
                                                     {"DisableRiftdoorZoom", 964512},
                                                     {"SetVictoryPointHighlighting", 852541},
                                                     {"OverrideGeneralHealthbarVisibility", 85231540},
                                                     {"TriggerTowerDestructionTutorial", 555123},
                                                     {"TriggerPlayCardsReminderTutorial", 555321},
                                                     {"TriggerChangeDisplayNameTutorial", 574750},
                                                     {"ScrollStore", 57063},
                                                     {"SetPlacementConstraintWaypoint", 246494},
                                                     {"ClearPlacementConstraintWaypoint", 246495},
                                                     {"ShowHomeScreenGachaPanel", 92743824},
                                                     {"HideHomeScreenGachaPanel", 92743825},
                                                     {"EndTutorialBattle", 847713},
                                                     {"CompleteSetIfUnitOwned", 4850173},
                                                     {"GoToDailyRewardScreen", 52337},
                                                     {"ShowLargeTooltip", 7001719},
                                                     {"HideLargeTooltip", 7001718},
                                                     {"EnableUnitDetailsScreen", 7156324},
                                                     {"HighlightUnitAndWaitForPlayer", 68023491},
                                                     {"LockInputToUnit", 12543329},
                                                     {"WaitForVictoryChestAnimation", 237634123},
                                                     {"WaitForRewardRevealConclusion", 7846281},
                                                     {"SetupMatchDeckOrder", 1915355},
                                                     {"ActivateAIProfile", 50979},
                                                     {"FTUEDoublePower", 420},
                                                     {"ToggleEnergyBarAnimation", 1337},
                                                     {"AutoEquipNewCards", 760175},
                                                     {"TriggerReplaceUnitTutorial", 300716},
                                                     {"RemoveUnitFromMatchDeck", 1274737},
                                                     {"SetPlacementTerritory", 1677226},
                                                     {"ClearPlacementTerritory", 561446},
                                                     {"OptionalCometOpening", 964825}};
    static constexpr engine::EnumTable table{"TutorialPayload", members};
    return table;
}

// Completions have a table apart from the triggers even where a word is the same: "Auto" is 3 for
// a trigger and 7 for a completion. A name can therefore be looked up only once it is known which
// part of the step it belongs to.
const engine::EnumTable& EnumTableOf(TutorialCompletion) {
    // 0 to 8 come from CompletionType_QM and the rest from CompletionType_Game. Here too the order
    // isn't that of the numbers, as 96845612 comes before 5427.
    static constexpr engine::EnumMember members[] = {{"Default", 0},
                                                     {"DismissAnyDialog", 1},
                                                     {"TapAnywhere", 2},
                                                     {"PressUIButton", 3},
                                                     {"TutorialMessage", 4},
                                                     {"PressC", 5},
                                                     {"FE_PanelClosed", 6},
                                                     {"Auto", 7},
                                                     {"WaitForTimer", 8},
                                                     {"CorvaneSetupGameCompletionTrigger", 53},
                                                     {"HasRequiredResources", 54},
                                                     {"EnemyUnitsKilled", 100},
                                                     {"EnemyUnitsSpawned", 3654361},
                                                     {"RemoteGeneralBelowHealth", 96845612},
                                                     {"HasRequiredResourcesOrTimePassed", 5427},
                                                     {"EnemyUnitsKilledOrTimePassed", 10027},
                                                     {"PlayerUnitsKilledOrTimePassed", 20027},
                                                     {"LocalNotificationsAccepted", 8989454},
                                                     {"RemoteNotificationsAccepted", 8989455},
                                                     {"WaitForLockstepTime", 908070}};
    static constexpr engine::EnumTable table{"TutorialCompletion", members};
    return table;
}

const engine::EnumTable& EnumTableOf(TutorialAutocomplete) {
    // The list for every game has just None, so the other four conditions are this game's.
    // GetSetAutocompleteConditionDataLabels_Editor in labels.cpp knows only None as well, and
    // answers 50 to 53 with the text for a kind that isn't set up.
    static constexpr engine::EnumMember members[] = {{"None", 0},
                                                     {"OwnedUnitsCount", 50},
                                                     {"EquippedUnitsCount", 51},
                                                     {"CheckUnitLevelledUp", 52},
                                                     {"OwnedUnitId", 53}};
    static constexpr engine::EnumTable table{"TutorialAutocomplete", members};
    return table;
}
