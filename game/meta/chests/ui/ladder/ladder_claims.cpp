#include "game/meta/chests/ui/ladder/ladder_claims.h"

#include <algorithm>
#include <iterator>

#include "engine/base/process_state.h"
#include "game/meta/chests/ui/ladder/step_up_comet_ladder.h"
#include "game/meta/store/model/offers/ladder_reward_claims.h"
#include "game/online/providers/claims/tracked_responses_provider.h"
#include "game/player/model/currencies.h"
#include "game/player/model/player_manager.h"
#include "game/widgets/dialogs/store_dialogs.h"

LadderClaims& LadderClaims::Instance() {
    return engine::ProcessState<LadderClaims>();
}

void LadderClaims::ShowOn(StepUpCometLadder& ladder, const std::string& offerInstanceId) {
    if (offerInstanceId != m_offerInstanceId || !PlayerManager::IsCurrent(m_player)) {
        *this = {};
        m_player = PlayerManager::Instance()->PlayerData();
        m_offerInstanceId = offerInstanceId;
    }
    m_ladder = ladder;
}

void LadderClaims::Claim(const std::set<int>& due, int stepsBetweenRewards) {
    m_stepsBetweenRewards = stepsBetweenRewards;
    m_due.clear();
    const bool isBusy = IsBusy();
    if (!isBusy) m_rewardIndexToClaim.reset();
    std::ranges::copy_if(due, std::back_inserter(m_due),
                         [this](int reward) { return reward != m_rewardIndexToClaim && !m_claimed.contains(reward); });
    if (!isBusy) ClaimNext();
}

// After a failure nobody is called: then the flow is free again.
bool LadderClaims::IsBusy() const {
    return m_isSettling || (m_rewardIndexToClaim && OffersLadderRewardClaimProvider::HasInstance() &&
                            OffersLadderRewardClaimProvider::Instance()->IsBusy());
}

void LadderClaims::ClaimNext() {
    if (m_due.empty() || !OffersLadderRewardClaimProvider::HasInstance()) return;
    const int index = m_due.front();
    m_due.pop_front();
    m_rewardIndexToClaim = index;
    const auto onAnswer = [index, player = m_player](const RewardItem& reward, const std::string& trackedResponseId) {
        if (PlayerManager::IsCurrent(player)) Instance().OnAnswer(index, reward, trackedResponseId);
    };
    if (!OffersLadderRewardClaimProvider::Instance()->StartRewardClaim(m_offerInstanceId, index, onAnswer))
        m_rewardIndexToClaim.reset();
}

void LadderClaims::OnAnswer(int rewardIndex, const RewardItem& reward, const std::string& trackedResponseId) {
    m_claimed.insert(rewardIndex);
    m_isSettling = true;
    engine::Routines::Start(Settle(rewardIndex, reward, trackedResponseId));
}

engine::Routine LadderClaims::Settle(int rewardIndex, RewardItem reward, std::string trackedResponseId) {
    const std::weak_ptr<PlayerData> player = Instance().m_player;
    const std::string offer = Instance().m_offerInstanceId;
    const auto pip = [&](int index) -> StepUpCometRewardPip* {
        const bool isShown = Instance().m_ladder && Instance().m_offerInstanceId == offer;
        return isShown ? Instance().m_ladder->RewardPip(index) : nullptr;
    };
    if (pip(rewardIndex)) pip(rewardIndex)->UpdateState(true, false);
    while (pip(rewardIndex) && pip(rewardIndex)->IsAnimating()) co_await engine::RealSeconds{0.1f};
    if (!PlayerManager::IsCurrent(player)) co_return;

    if (pip(rewardIndex) && CurrencyHelper::Find(reward.CurrencyType())) pip(rewardIndex)->SpewReward();
    Instance().Give(rewardIndex, reward, trackedResponseId);
    if (pip(rewardIndex + 1)) pip(rewardIndex + 1)->UpdateState(pip(rewardIndex + 1)->IsClaimed(), true);
    if (Instance().m_offerInstanceId != offer) co_return;
    Instance().m_isSettling = false;
    Instance().m_rewardIndexToClaim.reset();
    Instance().ClaimNext();
}

void LadderClaims::Give(int rewardIndex, const RewardItem& reward, const std::string& trackedResponseId) const {
    RewardHelper::ProcessRewardItem(reward, false);
    if (reward.GetRewardType() != RewardItem::RewardType::Unit) {
        return TrackedResponsesProvider::Instance()->MarkTrackedResponseAsResolved(trackedResponseId);
    }
    const std::string cometsRequired = std::to_string(m_stepsBetweenRewards * (rewardIndex + 1));
    DialogDefinition_RewardSuccess("STR_STEP_UP_COMET_REWARD_CLAIM_TITLE", "STR_STEP_UP_COMET_REWARD_CLAIM_SUBTITLE",
                                   {cometsRequired}, "STR_COMET_CLAIM", std::make_shared<RewardItem>(reward),
                                   trackedResponseId)
        .EnqueueNow();
}
