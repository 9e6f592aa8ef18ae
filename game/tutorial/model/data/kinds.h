#pragma once

#include "engine/types/enum_table.h"

// The kinds of a step's parts. Each has a list of its own for what every game could teach (QM) and one for what only
// this game has; their numbers never meet, and lessons store either by name. Code that handles one list casts to it.

// What starts a step.
enum class TriggerType_QM {
    None = 0,
    FE_PanelShown = 1,
    DialogClosed = 2,
    Auto = 3,
    MessageSentToTutorials = 4,
    Debug_PressZ = 5
};
enum class TriggerType_Game {
    PlayerUnitKilled = 50,
    CarouselScreenBecomesSettled = 51,
    CorvaneSetupGame = 53,
    PlayerUsedCard = 54,
    ResourceGained = 55
};
enum class TutorialTrigger : int {};  // either
const engine::EnumTable& EnumTableOf(TutorialTrigger);

// What a step does when it starts.
enum class PayloadType_QM {
    NoPayload = 0,
    SimpleTutorialPopup = 1,
    UIHighlight = 2,
    UIButtonHighlightWithTooltip = 3,
    GameplayTutorial_Dialog = 4,
    HUDMessage_Positioned = 5,
    DispatchMessage = 6
};
enum class PayloadType_Game {
    CorvaneSetupGamePayload = 53,
    LockInputToCardSlots = 54,
    UnlockInputToCardSlots = 55,
    TriggerActionHighlighting = 56,
    ChangeMatchConfig = 57,
    PauseGame = 58,
    LockFrontEndCarousel = 59,
    UnlockFrontEndCarousel = 60,
    LockFrontEndScreen = 61,
    UnlockFrontEndScreen = 62,
    TriggerBattleProgressWidget = 1191949,
    CompleteBattleProgressWidget = 1191950,
    LockJaggedListToTile = 654125,
    UnlockJaggedList = 78521,
    EnableEnterBattle = 8452,
    DisableEnterBattle = 8453,
    TriggerGestureAnimation = 6546581,
    EnqueueDialog = 696969,
    AdvanceLocalPlayerTerritory = 9452,
    SetLocalPlayerTerritory = 64789451,
    TriggerCometRushTutorial = 119911,
    TriggerCometDragTutorial = 991199,
    TriggerAddUnitTutorial = 1988,
    TriggerUpgradeUnitLevelTutorial = 714403,
    HighlightButtonPulse = 919591,
    HighlightButtonTap = 787868,
    DisableInputUI = 9274,
    RestoreInputUI = 38240,
    RequestNotificationsPermission = 442451,
    TriggerRetryBattleIfDefeated = 191817,
    ShowTiersIntroduction = 659874,
    EnableRiftdoorZoom = 74165125,
    DisableRiftdoorZoom = 964512,
    SetVictoryPointHighlighting = 852541,
    OverrideGeneralHealthbarVisibility = 85231540,
    TriggerTowerDestructionTutorial = 555123,
    TriggerPlayCardsReminderTutorial = 555321,
    TriggerChangeDisplayNameTutorial = 574750,
    ScrollStore = 57063,
    SetPlacementConstraintWaypoint = 246494,
    ClearPlacementConstraintWaypoint = 246495,
    ShowHomeScreenGachaPanel = 92743824,
    HideHomeScreenGachaPanel = 92743825,
    EndTutorialBattle = 847713,
    CompleteSetIfUnitOwned = 4850173,
    GoToDailyRewardScreen = 52337,
    ShowLargeTooltip = 7001719,
    HideLargeTooltip = 7001718,
    EnableUnitDetailsScreen = 7156324,
    HighlightUnitAndWaitForPlayer = 68023491,
    LockInputToUnit = 12543329,
    WaitForVictoryChestAnimation = 237634123,
    WaitForRewardRevealConclusion = 7846281,
    SetupMatchDeckOrder = 1915355,
    ActivateAIProfile = 50979,
    FTUEDoublePower = 420,
    ToggleEnergyBarAnimation = 1337,
    AutoEquipNewCards = 760175,
    TriggerReplaceUnitTutorial = 300716,
    RemoveUnitFromMatchDeck = 1274737,
    SetPlacementTerritory = 1677226,
    ClearPlacementTerritory = 561446,
    OptionalCometOpening = 964825
};
enum class TutorialPayload : int {};  // either
const engine::EnumTable& EnumTableOf(TutorialPayload);

// What ends a step.
enum class CompletionType_QM {
    Default = 0,
    DismissAnyDialog = 1,
    TapAnywhere = 2,
    PressUIButton = 3,
    TutorialMessage = 4,
    PressC = 5,
    FE_PanelClosed = 6,
    Auto = 7,
    WaitForTimer = 8
};
enum class CompletionType_Game {
    CorvaneSetupGameCompletionTrigger = 53,
    HasRequiredResources = 54,
    EnemyUnitsKilled = 100,
    EnemyUnitsSpawned = 3654361,
    RemoteGeneralBelowHealth = 96845612,
    HasRequiredResourcesOrTimePassed = 5427,
    EnemyUnitsKilledOrTimePassed = 10027,
    PlayerUnitsKilledOrTimePassed = 20027,
    LocalNotificationsAccepted = 8989454,
    RemoteNotificationsAccepted = 8989455,
    WaitForLockstepTime = 908070
};
enum class TutorialCompletion : int {};  // either
const engine::EnumTable& EnumTableOf(TutorialCompletion);

// What makes a set count as learnt before it is played.
enum class AutocompleteConditionType_QM { None = 0 };
enum class AutocompleteConditionType_Game {
    OwnedUnitsCount = 50,
    EquippedUnitsCount = 51,
    CheckUnitLevelledUp = 52,
    OwnedUnitId = 53
};
enum class TutorialAutocomplete : int {};  // either
const engine::EnumTable& EnumTableOf(TutorialAutocomplete);

// What unlocks a set, for those who write lessons. A running game goes by TutorialUnlockCondition.
enum class UnlockType { None = 0, OtherTutSetComplete = 1, ShiftHeld = 2 };
