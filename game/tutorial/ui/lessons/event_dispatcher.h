#pragma once

#include <string>
#include <vector>

#include "engine/objects/scene_object.h"
#include "engine/time/routine.h"
#include "game/core/messages/listening.h"
#include "game/core/messages/screen_messages.h"
#include "game/core/services/singleton.h"
#include "game/player/catalogue/upgrade_method.h"
#include "game/sim/entities/entity_reference.h"
#include "game/tutorial/model/data/tutorial_set.h"
#include "game/tutorial/ui/looks/button_highlight_manager.h"
#include "game/ui/dialogs/dialog_instance.h"

// Runs the lessons that watch the game over many frames. Each operation either acts at once or starts a routine, which
// ends the step when the player has done what it asks for. What a lesson switches on, its routines among them, goes
// into the list of the step's set. Texts are those of the step, as they were written.
class FTUE_EventDispatcher : public QM::Singleton<FTUE_EventDispatcher> {
public:
    static void Describe(engine::TypeBuilder<FTUE_EventDispatcher>& type);

    // Those that several lessons wait for.
    static constexpr const char* c_onEnterFrontendOrCloseDialog = "OnEnterFrontendOrCloseDialog";
    static constexpr const char* c_onEnterCometScreenOrCompleteRushTutorial =
        "OnEnterCometScreenOrCompleteRushTutorial";
    static constexpr const char* c_onEnterQuestsScreen = "OnEnterQuestsScreen";
    static constexpr const char* c_onEnterFrontendOrRenameTutorialComplete = "OnEnterFrontendOrRenameTutorialComplete";
    static constexpr const char* c_deckDoneButtonTag = "DeckEditDone";

    // --- In a battle. Dialogs may be unnamed: then there is none.
    void ProcessFTUEBattleEnd(TutorialStep& step, const std::string& victoryDialogName,
                              const std::string& defeatDialogName);
    void EndTutorialBattle(TutorialStep& step);
    void TriggerPlayCardsReminderTutorial(TutorialStep& step);
    void TriggerTowerDestructionTutorial(TutorialStep& step);
    void SetRiftdoorZoomActive(TutorialStep& step, bool enabled);
    void SetNextVictoryPointToUseExtraHighlighting(const std::string& flag);

    // --- At home
    void TriggerRenameTutorial(TutorialStep& step, const std::string& dialogName);
    void ShowTiersIntroduction(TutorialStep& step);
    void ShowCometRushTutorial(TutorialStep& step, const std::vector<std::string>& uiTagNames);
    void ShowCometDragTutorial(TutorialStep& step, const std::vector<std::string>& uiTagNames);
    void RequestNotificationsPermission(TutorialStep& step, const std::string& dialogName);

    // --- On the deck page
    void ShowAddUnitTutorial(TutorialStep& step, const std::string& requiredCards);
    void ShowReplaceUnitTutorial(TutorialStep& step, const std::string& unitToEquip, const std::string& unitToReplace,
                                 bool enforceReplacement);
    void ShowUpgradeUnitLevelTutorial(TutorialStep& step, const std::string& unitId, int targetLevel);

    // --- Anywhere. Without a callback the press ends the step.
    void HighlightButtonPulse(TutorialStep& step, const std::vector<std::string>& uiTagNames,
                              const std::string& lockInput, HighlightActionComplete onComplete = {});
    void HighlightButtonTap(TutorialStep& step, const std::vector<std::string>& uiTagNames,
                            const std::string& lockInput, const std::string& overwriteUISort);
    // Here only if `completeIfDefault` says so.
    void HighlightButtonTap(TutorialStep& step, const std::vector<std::string>& uiTagNames,
                            HighlightActionComplete onComplete, bool overwriteUISort, bool completeIfDefault);

    // --- What lessons share
    static void SendTutorialMessage(const std::string& messageName);
    // None, and an answer without a choice at once, for a name that means nothing.
    static DialogInstancePtr ShowDialog(const std::string& dialogName, DialogResultCallback callback = {});
    static const DialogDefinition_Base<>* TryGetDialogDefinition(const std::string& dialogName);  // or none
    void PlayTimeline(const std::string& timelineId);
    void StopTimeline(const std::string& timelineId);
    void Debug_StopActiveChecks();

    // It tells the lessons what happens until they are all learnt.
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override { m_translating.Stop(); }

private:
    // --- What happens, in the words that lessons wait for
    void UpdateEnabledState();
    void OnTutorialMessage(const std::string& message);
    void OnDialogClosed(const DialogInstancePtr& dialog);
    void OnUnitKilled(LockstepEntityReference* unit);
    void OnRiftdoorCardShown(const std::string& text);
    void OnDeckScreenCardAdded(const std::string& cardId);
    void OnDailyQuestClaimed(const std::string& questId);
    void OnUpgradeComplete(UpgradeMethod method);
    void OnFTUECompleted(const std::string& /*text*/) { SetEnabled(false); }

    void Run(const TutorialStep& step, const std::string& name, engine::Routine routine);

    // --- In a battle
    engine::Routine WatchBattle(TutorialStep& step, std::string victoryDialogName, std::string defeatDialogName);
    engine::Routine DoEndTutorialBattle(TutorialStep& step);
    engine::Routine RemindToPlayCards(TutorialStep& step, std::string dialogName, float amount);
    engine::Routine TeachAboutTowers(TutorialStep& step, bool ofLocalPlayer, std::string dialogName);
    engine::Routine SpeakInFrozenMatch(TutorialStep& step, std::string dialogName);

    // --- At home
    engine::Routine Rename(TutorialStep& step, std::string dialogName);
    engine::Routine IntroduceTiers(TutorialStep& step);
    engine::Routine RushComet(TutorialStep& step);
    engine::Routine DragComet(TutorialStep& step);

    // --- On the deck page
    engine::Routine AddUnits(TutorialStep& step, int requiredCards);
    engine::Routine ReplaceUnit(TutorialStep& step, std::string unitToEquip, std::string unitToReplace, bool enforces);
    engine::Routine UpgradeUnit(TutorialStep& step, std::string unitId);
    void DimAllBut(TutorialStep& step, const std::vector<std::string>& tags);

    engine::Ref<engine::SceneObject> m_backgroundFadeTemplate;  // dims the page behind a card
    engine::Ref<engine::SceneObject> m_frontEndCardMaskCutout;  // lets the card through

    engine::RoutineHandle m_retryBattleRoutine;
    engine::RoutineHandle m_playCardsReminderRoutine;
    float m_lastDialogTime = 0;  // of game time
    QM::Listening m_listening;
    QM::Listening m_translating;
};
