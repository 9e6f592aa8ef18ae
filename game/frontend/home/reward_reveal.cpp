#include "game/frontend/home/reward_reveal.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/time/clock.h"
#include "game/appflow/screens/general_purpose.h"
#include "game/core/messages/screen_messages.h"
#include "game/core/settings/debug_values.h"
#include "game/frontend/home/home_screen.h"
#include "game/frontend/notices/connection_lost_popup.h"
#include "game/frontend/pages/messages.h"
#include "game/frontend/rank/info_widget.h"
#include "game/player/model/currencies.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/player_messages.h"
#include "game/ui/dialogs/dialog.h"
#include "game/ui/dialogs/dialog_displayer.h"
#include "game/ui/screens/screen_manager.h"
#include "game/widgets/currency/display_provider.h"

namespace {

std::vector<int> GoldAmountsOf(const MatchRewardsContainer& rewards) {
    std::vector<int> amounts;
    for (const RewardItem& item : rewards.ItemsEarned) {
        if (item.AmountToGive() > 0 && item.GetRewardType() == RewardItem::RewardType::Currency &&
            CurrencyHelper::Find(item.CurrencyType()) == CurrencyType::softCurrency) {
            amounts.push_back(item.AmountToGive());
        }
    }
    return amounts;
}

bool IsHomeCurrent() {
    const engine::Ref<ScreenManager> screens = ScreenManager::Instance();
    return screens && screens->CurrentScreen() &&
           &screens->CurrentScreen()->Type() == &engine::TypeInfo::Of<HomeScreen>();
}

bool IsDialogOnScreen() {
    const DialogInstancePtr dialog = DialogDisplayer::CurrentDialogInstance();
    return dialog && dialog->BoundDialogUI() && dialog->BoundDialogUI()->sceneObject().IsActive();
}

bool AreThereNewVictoryPoints() {
    return std::ranges::any_of(PlayerManager::Player().VictoryRewardsSlots(),
                               [](const VictoryRewardsSlot& slot) { return slot.newProgress > 0; });
}

// Where no count will run that would do it.
void SettleRankPoints() {
    const PlayerData& player = PlayerManager::Player();
    if (player.PendingVisibleRankPointChange() == 0 && player.PendingTierChange() >= 0) return;
    RovorodInfoWidget::CountRankChangeAsShown();
    Messaging::Dispatch(Messages::OnSetRankPointsImmediate);
}

}  // namespace

void FrontEndRewardFSM::Describe(engine::TypeBuilder<FrontEndRewardFSM>& type) {
    type.Class<QM::Provider<FrontEndRewardFSM>>("FrontEndRewardFSM");
}

bool FrontEndRewardFSM::ShouldRun() const {
    if (m_rewardRevealState == RewardRevealStates::NoRewards || !IsHomeCurrent()) return false;
    if (!ConnectionLostPopup::Instance() || ConnectionLostPopup::Instance()->IsShown()) return false;
    if (!LoadingScreenGeneralPurpose::IsInstanceValid() || !LoadingScreenGeneralPurpose::Instance()->IsFullyInvisible())
        return false;
    return !ScreenManager::Instance()->IsActiveTransition();
}

// Whoever looks at home sees the old values from the first moment on.
void FrontEndRewardFSM::HasEnteredFrontEnd() {
    if (DebugValues::Get().BlockHomeScreenPostBattleRewardReveal) return;
    m_rewardRevealState = RewardRevealStates::EnteredFrontEnd;
    if (PlayerManager::Player().LastMatchRewards && IsHomeCurrent()) SetDisplaysBack();
}

void FrontEndRewardFSM::BeginPerformOperation() {
    m_earned = {};
    GoTo(RewardRevealStates::ShowOldValues);
}

void FrontEndRewardFSM::PerformOperation() {
    using enum RewardRevealStates;
    const bool entering = std::exchange(m_previousState, m_rewardRevealState) != m_rewardRevealState;
    switch (m_rewardRevealState) {
        case ShowOldValues:
            return this->ShowOldValues();
        case BlockOtherSystems:
            Messaging::Dispatch(Messages::OnResultsDisplayOnHomeScreen, true);
            return GoTo(WaitingForHomeScreen);
        case WaitingForHomeScreen:
            PauseThen(m_rewardSpawnInitialDelay, CheckForDialogs);
            return;
        case CheckForDialogs:
            if (!IsDialogOnScreen()) GoTo(WaitForDailyLogin);
            return;
        case WaitForDailyLogin:
            if (m_dailyLoginCompleted) GoTo(VictoryChest);
            return;
        case VictoryChest:
            return RevealVictoryPoints(entering);
        case RankPoints:
            return RevealRankPoints(entering);
        case RewardItems:
            return RevealItems();
        case Comets:
            return RevealChests(entering);
        case UnblockOtherSystems:
            if (PauseThen(m_delayUntilAllowToastNotifications, NoRewards))
                Messaging::Dispatch(Messages::OnResultsDisplayOnHomeScreen, false);
            return;
        default:
            return;
    }
}

void FrontEndRewardFSM::GoTo(RewardRevealStates state) {
    m_pauseEnd.reset();
    m_rewardRevealState = state;
}

bool FrontEndRewardFSM::PauseThen(float seconds, RewardRevealStates state) {
    const double now = engine::Clock::SinceStartPrecise();
    const bool isOver = m_pauseEnd && now >= *m_pauseEnd;
    if (!m_pauseEnd) m_pauseEnd = now + seconds;
    if (isOver) GoTo(state);
    return isOver;
}

// --- The steps

bool FrontEndRewardFSM::ShowsRankPoints() const {
    return m_earned.RankPointsEarned != 0 && m_playerInfoOverlay && m_playerInfoOverlay->IsReady();
}

void FrontEndRewardFSM::SetDisplaysBack() {
    PlayerData& player = PlayerManager::Player();
    m_earned = *player.LastMatchRewards;
    for (const int amount : GoldAmountsOf(m_earned))
        CurrencyDisplayProvider::Instance()->SetCurrencyDisplayToPrevious(CurrencyType::softCurrency, amount);
    m_playerInfoOverlay = PlayerInfoOverlay::GetActiveOverlay();
    if (ShowsRankPoints()) {
        player.SetPendingVisibleRankPointChange(m_earned.RankPointsEarned);
        Messaging::Dispatch(Messages::OnSetRankPointsImmediate);
    }
}

void FrontEndRewardFSM::ShowOldValues() {
    if (!PlayerManager::Player().LastMatchRewards) return RevealNothing();
    SetDisplaysBack();
    GoTo(RewardRevealStates::BlockOtherSystems);
}

void FrontEndRewardFSM::RevealNothing() {
    SettleRankPoints();  // of a match whose rewards could not be claimed
    Messaging::Dispatch(Messages::OnMatchWinGachaBoxesChanged, true);
    Messaging::Dispatch(Messages::OnVictoryPointsGained);
    Messaging::Dispatch(Messages::OnResultsDisplayOnHomeScreen, false);
    GoTo(RewardRevealStates::NoRewards);
}

void FrontEndRewardFSM::RevealVictoryPoints(bool entering) {
    if (entering) {  // whoever shows the points counts them as shown at once
        m_victoryPointsCome = AreThereNewVictoryPoints();
        Messaging::Dispatch(Messages::OnVictoryPointsGained);
    }
    if (!m_victoryPointsCome) return GoTo(RewardRevealStates::RankPoints);
    PauseThen(m_rewardVictoryPointToRankPointDelay, RewardRevealStates::RankPoints);
}

void FrontEndRewardFSM::RevealRankPoints(bool entering) {
    if (!ShowsRankPoints()) {
        SettleRankPoints();
        return GoTo(RewardRevealStates::RewardItems);
    }
    const PlayerData& player = PlayerManager::Player();
    if (entering)
        Messaging::Dispatch(Messages::OnShowRankPointsChangeImitation, player.VisibleRankPoints(), player.RankPoints());
    PauseThen(m_rewardSpawnRankToCurrencyDelay, RewardRevealStates::RewardItems);
}

void FrontEndRewardFSM::RevealItems() {
    if (m_earned.ItemsEarned.empty()) return GoTo(RewardRevealStates::Comets);
    for ([[maybe_unused]] const int amount : GoldAmountsOf(m_earned)) {
        CurrencyDisplayProvider::Instance()->RefreshCurrencyDisplay(
            CurrencyType::softCurrency, MetaAnimTimelineManager::c_softCurrencyFromBattleID, false);
    }
    PauseThen(m_rewardSpawnCurrencyToCometDelay, RewardRevealStates::Comets);
}

void FrontEndRewardFSM::RevealChests(bool entering) {
    if (m_earned.GachaBoxesEarned.empty()) return GoTo(RewardRevealStates::UnblockOtherSystems);
    if (entering) Messaging::Dispatch(Messages::OnMatchWinGachaBoxesChanged, true);
    PauseThen(m_rewardGachaAppearDelay, RewardRevealStates::UnblockOtherSystems);
}

// --- An early end

void FrontEndRewardFSM::EndPerformOperation() {
    if (m_rewardRevealState == RewardRevealStates::NoRewards) return;
    RovorodInfoWidget::CountRankChangeAsShown();
    if (!std::exchange(m_refreshRewardPanels, true))
        m_listening.To(Messages::OnShowHomeScreen, this, &FrontEndRewardFSM::OnShowHomeScreen);
    if (m_rewardRevealState <= RewardRevealStates::RankPoints) Messaging::Dispatch(Messages::OnSetRankPointsImmediate);
    if (m_rewardRevealState <= RewardRevealStates::RewardItems && !GoldAmountsOf(m_earned).empty())
        CurrencyDisplayProvider::Instance()->RefreshCurrencyDisplay(CurrencyType::softCurrency, "", true);
    Messaging::Dispatch(Messages::OnResultsDisplayOnHomeScreen, false);
    m_dailyLoginCompleted = true;
    GoTo(RewardRevealStates::NoRewards);
}

void FrontEndRewardFSM::OnShowHomeScreen() {
    m_refreshRewardPanels = false;
    m_listening.Stop();
    Messaging::Dispatch(Messages::OnVictoryPointsGained);
    Messaging::Dispatch(Messages::OnMatchWinGachaBoxesChanged, true);
}
