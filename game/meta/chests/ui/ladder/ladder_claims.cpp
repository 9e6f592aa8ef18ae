/*
 * Rewards of one offer's ladder are claimed here in turn, through a single process-wide object.
 * Claim fills a queue, ClaimNext sends its front to the provider, and the answer starts Settle,
 * which updates the pips, gives the reward, shows it and calls ClaimNext again. ShowOn has to come
 * first, since it sets the offer, player and ladder that the rest works with. Settle holds its own
 * copy of offer and player, so it can finish after another offer is shown.
 */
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
    // A ladder rebuilt for the same offer and player just replaces the reference, so the queue,
    // the claimed set and a running claim live on.
    if (offerInstanceId != m_offerInstanceId || !PlayerManager::IsCurrent(m_player)) {
        *this = {};
        m_player = PlayerManager::Instance()->PlayerData();
        m_offerInstanceId = offerInstanceId;
    }
    m_ladder = ladder;
}

void LadderClaims::Claim(const std::set<int>& due, int stepsBetweenRewards) {
    m_stepsBetweenRewards = stepsBetweenRewards;
    // The new list replaces the old queue. If nothing is running, an index still marked comes from
    // a claim that failed, and clearing it lets that reward be asked for again.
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
    // With 3 steps between rewards, index 1 carries 3 * 2 = 6 as its comets.
    const auto onAnswer =
        [claimant = Claimant{m_player, m_offerInstanceId, index, m_stepsBetweenRewards * (index + 1)}](
            const RewardItem& reward, const std::string& trackedResponseId, const ToldHoldings& told) {
            engine::Routines::Start(Settle(claimant, reward, trackedResponseId, told));
        };
    if (!OffersLadderRewardClaimProvider::Instance()->StartRewardClaim(m_offerInstanceId, index, onAnswer))
        m_rewardIndexToClaim.reset();
}

bool LadderClaims::Claimant::IsShown() const {
    return Instance().m_offerInstanceId == offerInstanceId && PlayerManager::IsCurrent(player);
}

StepUpCometRewardPip* LadderClaims::Claimant::Pip(int index) const {
    // Looked up afresh at each use, because the ladder may be rebuilt or gone between two frames
    // of Settle.
    return IsShown() && Instance().m_ladder ? Instance().m_ladder->RewardPip(index) : nullptr;
}

// The parameters are copies, since the routine outlives the callback whose references it was
// started from.
engine::Routine LadderClaims::Settle(Claimant claimant, RewardItem reward, std::string trackedResponseId,
                                     ToldHoldings told) {
    const int index = claimant.rewardIndex;
    if (claimant.IsShown()) {
        Instance().m_claimed.insert(index);
        Instance().m_isSettling = true;
    }
    if (claimant.Pip(index)) claimant.Pip(index)->UpdateState(true, false);
    co_await engine::NextFrame{};  // until its callback has returned, the flow refuses the next claim
    while (claimant.Pip(index) && claimant.Pip(index)->IsAnimating()) co_await engine::RealSeconds{0.1f};
    if (!told.IsPlayerThere()) co_return;

    if (claimant.Pip(index) && CurrencyHelper::Find(reward.CurrencyType())) claimant.Pip(index)->SpewReward();
    told.Give([&] { RewardHelper::ProcessRewardItem(reward, false); });
    Show(claimant, reward, trackedResponseId);
    if (StepUpCometRewardPip* const next = claimant.Pip(index + 1)) next->UpdateState(next->IsClaimed(), true);
    if (!claimant.IsShown()) co_return;
    // Both marks are cleared before ClaimNext, which sets the index of the next claim; clearing
    // afterwards would wipe that.
    Instance().m_isSettling = false;
    Instance().m_rewardIndexToClaim.reset();
    Instance().ClaimNext();
}

void LadderClaims::Show(const Claimant& claimant, const RewardItem& reward, const std::string& trackedResponseId) {
    // Other rewards need no dialog, so their response is resolved at once; for a unit the dialog
    // takes the id along.
    if (reward.GetRewardType() != RewardItem::RewardType::Unit) {
        return TrackedResponsesProvider::Instance()->MarkTrackedResponseAsResolved(trackedResponseId);
    }
    DialogDefinition_RewardSuccess("STR_STEP_UP_COMET_REWARD_CLAIM_TITLE", "STR_STEP_UP_COMET_REWARD_CLAIM_SUBTITLE",
                                   {std::to_string(claimant.cometsRequired)}, "STR_COMET_CLAIM",
                                   std::make_shared<RewardItem>(reward), trackedResponseId)
        .EnqueueNow();
}
