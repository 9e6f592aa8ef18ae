// The lessons of FTUE_EventDispatcher that watch a battle.
#include "engine/time/clock.h"
#include "game/camera/battle/camera_manager.h"
#include "game/core/text/text_format.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_messages.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/tutorial/model/tutorial_messages.h"
#include "game/tutorial/model/tutorials_manager.h"
#include "game/tutorial/ui/lessons/event_dispatcher.h"
#include "game/tutorial/ui/lessons/listeners.h"
#include "game/tutorial/ui/payloads/payloads.h"
#include "game/ui/dialogs/dialog_manager.h"

namespace {

// A match may hold its end until its lesson is over.
void ReleaseEndOfMatch() {
    Messaging::Dispatch(Messages::OnSetPauseOnFinishingGame, "false");
}

}  // namespace

// --- Its end

void FTUE_EventDispatcher::ProcessFTUEBattleEnd(TutorialStep& step, const std::string& victoryDialogName,
                                                const std::string& defeatDialogName) {
    m_retryBattleRoutine = StartRoutine(WatchBattle(step, victoryDialogName, defeatDialogName));
    step.ContainingSet().WhatIsOn().Add("end of the battle", m_retryBattleRoutine);
}
engine::Routine FTUE_EventDispatcher::WatchBattle(TutorialStep& step, std::string victoryDialogName,
                                                  std::string defeatDialogName) {
    const BattleCompletionListener battle;
    co_await engine::Until([&battle] { return battle.hasEnded; });
    ReleaseEndOfMatch();
    const std::string& dialogName = battle.localPlayerWon ? victoryDialogName : defeatDialogName;
    const DialogInstancePtr dialog = ShowDialog(dialogName);
    co_await engine::Until([&dialog] { return !dialog || dialog->IsCompleted(); });
    StopRoutine(std::exchange(m_playCardsReminderRoutine, {}));
    if (battle.localPlayerWon) StartRoutine(DoEndTutorialBattle(step));  // not among the set's: it outlasts that
    step.ContainingSet().SetInternalIsComplete(battle.localPlayerWon);   // which ends this routine, too
}

void FTUE_EventDispatcher::EndTutorialBattle(TutorialStep& step) {
    StartRoutine(DoEndTutorialBattle(step));
}
engine::Routine FTUE_EventDispatcher::DoEndTutorialBattle(TutorialStep& step) {
    for (bool isSaved = false; !isSaved; co_await engine::NextFrame{}) {
        const engine::Ref<TutorialsManager_QM> manager = TutorialsManager_QM::Instance();
        TutorialDataStore* const store = manager && manager->Data() ? manager->Data()->DataStore() : nullptr;
        if (!store) co_return;
        const auto answer = std::make_shared<std::optional<bool>>();
        const auto keep = [answer](bool success) { *answer = success; };
        store->OnSetComplete(step.SetID(), keep);
        co_await engine::Until(
            [&answer] { return answer->has_value() || GameConfigurationProvider::GameIsReloading(); });
        if (!answer->has_value()) co_return;
        isSaved = answer->value();
    }
    ReleaseEndOfMatch();
    step.ContainingSet().SetInternalIsComplete(true);
    step.ContainingSet().MarkAnalyticsComplete();
}

// --- What Brugnarr says

// The match stands still while a dialog is open. One that doesn't exist is not waited for.
engine::Routine FTUE_EventDispatcher::SpeakInFrozenMatch(TutorialStep& step, std::string dialogName) {
    const DialogInstancePtr dialog = ShowDialog(dialogName);
    if (!dialog) co_return;
    SwitchedOn& whatIsOn = step.ContainingSet().WhatIsOn();
    GameManager::Instance()->FreezeGame(true);
    whatIsOn.Add("frozen match", [] { GameManager::Instance()->FreezeGame(false); });
    whatIsOn.Add("dialog", [dialog] { dialog->CloseNow(); });
    co_await engine::Until([&dialog] { return dialog->IsCompleted(); });  // another one may be open, and close before
    whatIsOn.TakeBack("frozen match");
}

void FTUE_EventDispatcher::TriggerPlayCardsReminderTutorial(TutorialStep& step) {
    const float amount = static_cast<float>(QM::ParseNumber(PayloadText::Of(step, 1)).value_or(1));
    m_playCardsReminderRoutine = StartRoutine(RemindToPlayCards(step, PayloadText::Of(step), amount));
    step.ContainingSet().WhatIsOn().Add("reminder", m_playCardsReminderRoutine);
}
engine::Routine FTUE_EventDispatcher::RemindToPlayCards(TutorialStep& step, std::string dialogName, float amount) {
    constexpr float c_samplePeriod = 1;
    constexpr float c_leastTimeFull = 3;
    constexpr float c_leastTimeSinceDialog = 5;
    co_await engine::Until([] { return LocalPower().has_value(); });
    float timeFull = 0;
    const auto isFull = [amount] { return LocalPower().value_or(0) >= amount; };
    while (!isFull() || timeFull < c_leastTimeFull ||
           engine::Clock::SinceStart() - m_lastDialogTime < c_leastTimeSinceDialog) {
        co_await engine::Seconds{c_samplePeriod};
        timeFull = isFull() ? timeFull + c_samplePeriod : 0;
    }
    co_await SpeakInFrozenMatch(step, dialogName);
    step.MarkStepCompleteIfDefault();
}

void FTUE_EventDispatcher::TriggerTowerDestructionTutorial(TutorialStep& step) {
    const bool ofLocalPlayer = PayloadText::Flag(PayloadText::Of(step)).value_or(true);
    Run(step, "towers", TeachAboutTowers(step, ofLocalPlayer, PayloadText::Of(step, 1)));
}
engine::Routine FTUE_EventDispatcher::TeachAboutTowers(TutorialStep& step, bool ofLocalPlayer, std::string dialogName) {
    const BattleCompletionListener battle;
    const TowerKilledListener tower(ofLocalPlayer);
    co_await engine::Until([&] { return battle.hasEnded || tower.wasKilled; });
    if (!battle.hasEnded) co_await SpeakInFrozenMatch(step, dialogName);
    co_await engine::Until([&battle] { return battle.hasEnded; });
    battle.localPlayerWon ? step.MarkStepCompleteIfDefault() : step.MarkStepIncomplete();
}

// --- What is shown

void FTUE_EventDispatcher::SetRiftdoorZoomActive(TutorialStep& step, bool enabled) {
    SwitchedOn& whatIsOn = step.ContainingSet().WhatIsOn();
    if (!enabled) {
        whatIsOn.TakeBack("gate's camera");
        return;
    }
    const engine::Ref<CameraManager> cameras = CameraManager::Instance();
    if (!cameras) return;
    cameras->TriggerSpecialArenaCamera(CameraManager::SequenceType::FTUE_ShowRiftdoor);
    whatIsOn.Add("gate's camera", [cameras] {
        if (cameras) cameras->RestoreGameplayCamera();
    });
}
void FTUE_EventDispatcher::SetNextVictoryPointToUseExtraHighlighting(const std::string& flag) {
    Messaging::Dispatch(Messages::OnFTUE_VictoryPointExtraHighlighting, PayloadText::Flag(flag).value_or(false));
}
