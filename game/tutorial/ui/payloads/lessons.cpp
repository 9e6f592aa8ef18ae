// Payloads that the lessons and highlights go on with.
#include "game/tutorial/ui/engine/tutorials_manager.h"
#include "game/tutorial/ui/lessons/event_dispatcher.h"
#include "game/tutorial/ui/looks/gesture_manager.h"
#include "game/tutorial/ui/payloads/payloads.h"

namespace {

FTUE_EventDispatcher& Dispatcher() {
    // Dereferenced without a check, so the dispatcher must exist before a payload of this list
    // acts.
    return *FTUE_EventDispatcher::Instance();
}

void HighlightTap(TutorialsManager&, TutorialStep& step) {
    // List must run in a statement of its own, before the call below. It replaces the step's data,
    // into which Of returns references, and the order in which arguments are evaluated is not
    // fixed.
    const std::vector<std::string> tags = PayloadText::List(step);
    Dispatcher().HighlightButtonTap(step, tags, PayloadText::Of(step, 1), PayloadText::Of(step, 2));
}
void HighlightPulse(TutorialsManager&, TutorialStep& step) {
    // Read ahead of the call for the same reason as in HighlightTap.
    const std::vector<std::string> tags = PayloadText::List(step);
    Dispatcher().HighlightButtonPulse(step, tags, PayloadText::Of(step, 1));
}
void OpenComet(TutorialsManager& manager, TutorialStep& step) {
    // If the comet was rushed there is nothing left to tap, so the step is marked at once. The
    // flag is cleared with it, so that it spares one step only and the next comet is highlighted
    // again.
    if (!manager.CometRushed()) return HighlightTap(manager, step);
    manager.SetCometRushed(false);
    step.MarkStepCompleteIfDefault();
}
void RushComet(TutorialsManager&, TutorialStep& step) {
    // List may stand among the arguments here, as no other text of the step is read beside it.
    Dispatcher().ShowCometRushTutorial(step, PayloadText::List(step));
}
void DragComet(TutorialsManager&, TutorialStep& step) {
    Dispatcher().ShowCometDragTutorial(step, PayloadText::List(step));
}

void Gesture(TutorialsManager&, TutorialStep& step) {
    // The step goes along with the name of the gesture, since the rule does not end it.
    FTUEGestureManager::Instance()->TriggerGesture(PayloadText::Of(step), step);
}
void AddUnit(TutorialsManager&, TutorialStep& step) {
    Dispatcher().ShowAddUnitTutorial(step, PayloadText::Of(step));
}
void ReplaceUnit(TutorialsManager&, TutorialStep& step) {
    const std::optional<bool> enforces = PayloadText::Flag(PayloadText::Of(step, 2));
    // All three texts are needed, but the third only has to be readable: "False" goes on and is
    // passed as false, while "yes" shows nothing.
    if (!enforces || PayloadText::Of(step).empty() || PayloadText::Of(step, 1).empty()) return;
    Dispatcher().ShowReplaceUnitTutorial(step, PayloadText::Of(step), PayloadText::Of(step, 1), *enforces);
}
void UpgradeUnit(TutorialsManager&, TutorialStep& step) {
    // A level that cannot be read is passed on as -1 rather than stopping the lesson.
    Dispatcher().ShowUpgradeUnitLevelTutorial(step, PayloadText::Of(step),
                                              PayloadText::Integer(PayloadText::Of(step, 1)));
}

void AskForNotifications(TutorialsManager&, TutorialStep& step) {
    Dispatcher().RequestNotificationsPermission(step, PayloadText::Of(step));
}
void Rename(TutorialsManager&, TutorialStep& step) {
    Dispatcher().TriggerRenameTutorial(step, PayloadText::Of(step));
}
void ShowTiers(TutorialsManager&, TutorialStep& step) {
    Dispatcher().ShowTiersIntroduction(step);
}

void RetryBattle(TutorialsManager&, TutorialStep& step) {
    // The same call that SetUpGame makes, but here the step's texts name the two dialogs, victory
    // first and retry second.
    Dispatcher().ProcessFTUEBattleEnd(step, PayloadText::Of(step), PayloadText::Of(step, 1));
}
void EndBattle(TutorialsManager&, TutorialStep& step) {
    Dispatcher().EndTutorialBattle(step);
}
void TeachTowers(TutorialsManager&, TutorialStep& step) {
    Dispatcher().TriggerTowerDestructionTutorial(step);
}
void RemindOfCards(TutorialsManager&, TutorialStep& step) {
    Dispatcher().TriggerPlayCardsReminderTutorial(step);
}
void HighlightVictoryPoint(TutorialsManager&, TutorialStep& step) {
    Dispatcher().SetNextVictoryPointToUseExtraHighlighting(PayloadText::Of(step));
}
void ShowGate(TutorialsManager&, TutorialStep& step) {
    // No undo is filed with the set here, unlike for the effects in the battle list; LeaveGate is
    // the payload that turns the zoom off.
    Dispatcher().SetRiftdoorZoomActive(step, true);
}
void LeaveGate(TutorialsManager&, TutorialStep& step) {
    Dispatcher().SetRiftdoorZoomActive(step, false);
}

}  // namespace

std::span<const TutorialPayloadRule> LessonPayloads() {
    using Kind = PayloadType_Game;
    // Each entry passes false: acting only begins a lesson or highlight, and ending the step at
    // once would let the set run on before the player has done anything. A new entry that leaves
    // the value out would end its step immediately.
    static constexpr TutorialPayloadRule c_rules[] = {
        {Kind::HighlightButtonTap, HighlightTap, false},
        {Kind::HighlightButtonPulse, HighlightPulse, false},
        {Kind::OptionalCometOpening, OpenComet, false},
        {Kind::TriggerCometRushTutorial, RushComet, false},
        {Kind::TriggerCometDragTutorial, DragComet, false},
        {Kind::TriggerGestureAnimation, Gesture, false},
        {Kind::TriggerAddUnitTutorial, AddUnit, false},
        {Kind::TriggerReplaceUnitTutorial, ReplaceUnit, false},
        {Kind::TriggerUpgradeUnitLevelTutorial, UpgradeUnit, false},
        {Kind::RequestNotificationsPermission, AskForNotifications, false},
        {Kind::TriggerChangeDisplayNameTutorial, Rename, false},
        {Kind::ShowTiersIntroduction, ShowTiers, false},
        {Kind::TriggerRetryBattleIfDefeated, RetryBattle, false},
        {Kind::EndTutorialBattle, EndBattle, false},
        {Kind::TriggerTowerDestructionTutorial, TeachTowers, false},
        {Kind::TriggerPlayCardsReminderTutorial, RemindOfCards, false},
        {Kind::SetVictoryPointHighlighting, HighlightVictoryPoint, false},
        {Kind::EnableRiftdoorZoom, ShowGate, false},
        {Kind::DisableRiftdoorZoom, LeaveGate, false},
    };
    return c_rules;
}
