#include "game/meta/quests/ui/page/reroll_payment_dialog.h"

#include "game/core/services/internet.h"
#include "game/core/text/text.h"
#include "game/meta/quests/model/quests/quests_provider.h"
#include "game/meta/quests/ui/progress/goal_bar.h"
#include "game/online/providers/client_compatibility_provider.h"
#include "game/online/providers/property_provider.h"
#include "game/online/requests/server_time.h"
#include "game/player/model/player_manager.h"
#include "game/widgets/dialogs/store_dialogs.h"
#include "game/widgets/parts.h"

void UIDialog_DailyQuestRerollPayment::Describe(engine::TypeBuilder<UIDialog_DailyQuestRerollPayment>& type) {
    type.Class<UIDialog>("UIDialog_DailyQuestRerollPayment");
    ENGINE_FIELDS(m_hardCurrencyCostLabel, m_rerollsLabel, m_questName, m_questDescription, m_rewardsList,
                  m_progressText, m_progressBarTweener, m_difficultyHard, m_difficultyNotHard, m_watchAdvertButton,
                  m_hardCurrencyButton, m_clickthroughBlocker);
    type.Operation("OnWatchAdvertClicked", &UIDialog_DailyQuestRerollPayment::OnWatchAdvertClicked);
    type.Operation("OnSpendCorvaneiteClicked", &UIDialog_DailyQuestRerollPayment::OnSpendCorvaneiteClicked);
}

void UIDialog_DailyQuestRerollPayment::Fill(const DialogDefinition_DailyQuestRerollPayment& definition) {
    m_dialogDefinition.emplace(definition);
    const int rerolls = QuestsProvider::Instance()->Rerolls();
    const ::DailyQuestRerollCost* const cost = PropertyProvider::DailyQuestRerollCost();
    m_hardCurrencyCost = cost ? cost->hardCurrencyCost : 0;
    ShowPart(m_clickthroughBlocker, false);
    m_hardCurrencyButton->SetInteractable(cost != nullptr);
    const bool isAdvertReady = AdvertisingProvider::Instance()->IsAdReady(c_advertPlacementID);
    ShowPart(m_watchAdvertButton, isAdvertReady || rerolls == 0);  // where there is none at all, only gems help
    m_watchAdvertButton->SetInteractable(rerolls > 0 && isAdvertReady);
    WriteLabel(m_hardCurrencyCostLabel, QM::Text::GetFormatted(c_corvaneiteCost, m_hardCurrencyCost));
    WriteLabel(m_rerollsLabel, QM::Text::GetFormatted(c_advertRerollsCount, rerolls));
    ShowQuest(definition.Quest);
}

void UIDialog_DailyQuestRerollPayment::ShowQuest(const Quest& quest) {
    WriteLabel(m_questName, quest.LocalizedTitle());
    WriteLabel(m_questDescription, quest.LocalizedDescription());
    ShowPart(m_difficultyHard, quest.difficulty == "hard");
    ShowPart(m_difficultyNotHard, quest.difficulty != "hard");
    ShowGoalProgress(quest, m_progressText, m_progressBarTweener);
    m_rewardsList->ShowGenericRewards(quest.AllRewards());
}

void UIDialog_DailyQuestRerollPayment::BlockFurtherChoices() {
    ShowPart(m_clickthroughBlocker, true);
    m_hardCurrencyButton->SetInteractable(false);
    m_watchAdvertButton->SetInteractable(false);
}

void UIDialog_DailyQuestRerollPayment::OnSpendCorvaneiteClicked() {
    if (!PlayerManager::Player().CanAfford(CurrencyType::hardCurrency, m_hardCurrencyCost)) {
        DialogDefinition_MiniStore(CurrencyType::hardCurrency, m_hardCurrencyCost, true).EnqueueNow();
        return CloseNow();
    }
    BlockFurtherChoices();
    SendReroll(Quests_RerollRequest::RerollRequestType::HardCurrency);
}

void UIDialog_DailyQuestRerollPayment::OnWatchAdvertClicked() {
    BlockFurtherChoices();
    const auto onFinished = WhileAlive(this, &UIDialog_DailyQuestRerollPayment::OnAdvertFinished);
    if (!AdvertisingProvider::Instance()->ShowAdvert(c_advertPlacementID, onFinished)) CloseNow();
}

void UIDialog_DailyQuestRerollPayment::OnAdvertFinished(AdvertisingProvider::ShowResult result) {
    if (result != AdvertisingProvider::ShowResult::Finished) return CloseNow();
    StartRoutine(RerollOnceOnline());
}

engine::Routine UIDialog_DailyQuestRerollPayment::RerollOnceOnline() {
    co_await engine::Until(
        [] { return QM::Internet::IsConnected() && ClientCompatibilityProvider::IsAuthenticatedAndCompatible(); });
    co_await engine::Until([] { return ServerTime::IsServerTimeValid(); });
    SendReroll(Quests_RerollRequest::RerollRequestType::Advert);
}

// The answer counts even if the dialog has gone.
void UIDialog_DailyQuestRerollPayment::SendReroll(Quests_RerollRequest::RerollRequestType payment) {
    const auto onAnswer = [dialog = engine::Ref(this),
                           onSuccess = m_dialogDefinition->RerollSucceededCallback](bool success) {
        if (dialog) dialog->CloseNow();
        if (success && onSuccess) onSuccess();
    };
    Quests_RerollRequest::SendFor(m_dialogDefinition->Quest, payment, onAnswer);
}
