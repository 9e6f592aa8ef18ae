#include "game/tutorial/ui/lessons/event_dispatcher.h"

#include "game/core/services/tutorial_progress.h"

void FTUE_EventDispatcher::Describe(engine::TypeBuilder<FTUE_EventDispatcher>& type) {
    type.Class<Singleton>("FTUE_EventDispatcher");
}

void FTUE_EventDispatcher::SendTutorialMessage(const std::string& messageName) {
    QM::Messaging::Dispatch(Messages::OnRequestTriggerTutorial, messageName);
}

void FTUE_EventDispatcher::ProcessFTUEBattleEnd(TutorialStep& /*step*/, const std::string& /*victoryDialogName*/,
                                                const std::string& /*defeatDialogName*/) {}
void FTUE_EventDispatcher::EndTutorialBattle(TutorialStep& /*step*/) {}
void FTUE_EventDispatcher::TriggerPlayCardsReminderTutorial(TutorialStep& /*step*/) {}
void FTUE_EventDispatcher::TriggerTowerDestructionTutorial(TutorialStep& /*step*/) {}
void FTUE_EventDispatcher::SetRiftdoorZoomActive(TutorialStep& /*step*/, bool /*enabled*/) {}
void FTUE_EventDispatcher::SetNextVictoryPointToUseExtraHighlighting(const std::string& /*flag*/) {}
void FTUE_EventDispatcher::TriggerRenameTutorial(TutorialStep& /*step*/, const std::string& /*dialogName*/) {}
void FTUE_EventDispatcher::ShowTiersIntroduction(TutorialStep& /*step*/) {}
void FTUE_EventDispatcher::ShowCometRushTutorial(TutorialStep& /*step*/,
                                                 const std::vector<std::string>& /*uiTagNames*/) {}
void FTUE_EventDispatcher::ShowCometDragTutorial(TutorialStep& /*step*/,
                                                 const std::vector<std::string>& /*uiTagNames*/) {}
void FTUE_EventDispatcher::RequestNotificationsPermission(TutorialStep& /*step*/, const std::string& /*dialogName*/) {}
void FTUE_EventDispatcher::ShowAddUnitTutorial(TutorialStep& /*step*/, const std::string& /*requiredCards*/) {}
void FTUE_EventDispatcher::ShowReplaceUnitTutorial(TutorialStep& /*step*/, const std::string& /*unitToEquip*/,
                                                   const std::string& /*unitToReplace*/, bool /*enforceReplacement*/) {}
void FTUE_EventDispatcher::ShowUpgradeUnitLevelTutorial(TutorialStep& /*step*/, const std::string& /*unitId*/,
                                                        int /*targetLevel*/) {}
void FTUE_EventDispatcher::HighlightButtonPulse(TutorialStep& /*step*/, const std::vector<std::string>& /*uiTagNames*/,
                                                const std::string& /*lockInput*/,
                                                HighlightActionComplete /*onComplete*/) {}
void FTUE_EventDispatcher::HighlightButtonTap(TutorialStep& /*step*/, const std::vector<std::string>& /*uiTagNames*/,
                                              const std::string& /*lockInput*/,
                                              const std::string& /*overwriteUISort*/) {}
void FTUE_EventDispatcher::HighlightButtonTap(TutorialStep& /*step*/, const std::vector<std::string>& /*uiTagNames*/,
                                              HighlightActionComplete /*onComplete*/, bool /*overwriteUISort*/,
                                              bool /*completeIfDefault*/) {}
void FTUE_EventDispatcher::ShowDialog(const std::string& /*dialogName*/, DialogResultCallback callback) {
    if (callback) callback(std::nullopt);
}
void FTUE_EventDispatcher::PlayTimeline(const std::string& /*timelineId*/) {}
void FTUE_EventDispatcher::StopTimeline(const std::string& /*timelineId*/) {}
void FTUE_EventDispatcher::Debug_StopActiveChecks() {}
