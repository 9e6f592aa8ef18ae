/*
 * Brings a finished match to its end with the server: Run waits for the result, claims the reward
 * for playing, then the one for winning, and applies the progress to the signed-in player. The
 * claims run one after the other and report through callbacks that set flags, which the routine
 * polls each frame. State moves from Waiting to Settled or ClaimFailed and is what others should
 * watch. Account data that arrives with a claim is held back until HandOver.
 */
#include "game/battleview/results/settlement.h"

#include <utility>
#include <vector>
#include "engine/base/guard.h"
#include "game/online/requests/record.h"

#include "engine/time/clock.h"
#include "game/core/messages/messaging.h"
#include "game/core/services/tutorial_progress.h"
#include "game/match/flow/game_manager.h"
#include "game/match/surroundings/match_surroundings.h"
#include "game/online/requests/log_requests.h"
#include "game/online/requests/request_tracker.h"
#include "game/online/session/game_server_backend.h"
#include "game/player/model/cards/inventory.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/rewards/victory_rewards_slot.h"

PlayerData* MatchSettlement::SignedInPlayer() {
    // A player whose data is still loading counts as not signed in, so callers can use the pointer
    // without asking again in the same step.
    return PlayerManager::IsInstanceValid() && PlayerManager::Player().HasLoadedFullPlayerData()
               ? &PlayerManager::Player()
               : nullptr;
}

bool MatchSettlement::IsOfLesson() {
    // Both must hold: the tutorial is still unfinished and the match itself was set up as one of
    // its lessons.
    return !TutorialProgress::Get().IsLastSetComplete() && GameManager::Instance()->MatchConfig().m_isFtueMatch;
}

// The shared_ptr is taken by value, so the routine itself keeps the settlement alive and the
// reference below holds across every wait.
engine::Routine MatchSettlement::Run(std::shared_ptr<MatchSettlement> settlement, bool won) {
    MatchSettlement& self = *settlement;
    // Gives up after 5 seconds of unscaled time, so a stopped game clock can't prolong the wait.
    for (float waited = 0; !GameManager::Instance()->MatchResults() && waited < c_serverRequestTimeout;
         waited += engine::Clock::UnscaledDeltaTime())
        co_await engine::NextFrame{};
    self.result = GameManager::Instance()->MatchResults();
    // With no result or no player there is nothing to claim, and the state goes straight to
    // Settled.
    if (self.result && SignedInPlayer()) {
        // In a lesson the result takes the points the player has now.
        if (IsOfLesson())
            self.result->SetRankPoints(SignedInPlayer()->VisibleRankPoints(), SignedInPlayer()->RankPoints());
        // The won reward is claimed only if this claim didn't fail. A failure in either ends the
        // routine before any progress is applied. The player is looked up again afterwards,
        // because they may have signed out during the waits.
        co_await self.Claim(self.result->RewardPlayedId(), &MatchSettlement::TakePlayedReward);
        if (won && self.state == State::Waiting)
            co_await self.Claim(self.result->RewardWonId(), &MatchSettlement::TakeWonReward);
        if (self.state == State::ClaimFailed) co_return;
        if (PlayerData* const player = SignedInPlayer())
            engine::Guarded(nullptr, "a match's result", [&] { self.ApplyProgress(*player); });
    }
    self.state = State::Settled;
}

engine::Routine MatchSettlement::Claim(std::string rewardId, Take take) {
    // An empty id means there is no such reward. The state stays Waiting, so Run simply goes on.
    if (rewardId.empty()) co_return;
    // The callback holds only a weak reference, so an answer that comes after the settlement is
    // gone is dropped.
    const auto answered = [weak = weak_from_this(), take](bool success, const ConsumedRewards* answer) {
        const std::shared_ptr<MatchSettlement> self = weak.lock();
        if (!self) return;
        // Cleared before any check below can return, or the waiting loop would never end.
        self->m_awaitingClaim = false;
        if (!success) self->state = State::ClaimFailed;
        if (!success || !answer || !SignedInPlayer()) return;
        // The inventory must be brought up to date before the take method runs: TakeWonReward
        // looks for the new chest in it.
        if (answer->playerInventory) SignedInPlayer()->UpdateEntireInventory(answer->playerInventory);
        if (answer->playerData) self->m_playerDataUpdate = answer->playerData;
        (*self.*take)(*answer);
    };
    // Set before the claim starts, since an answer might come within that very call; set later, it
    // would wait for an answer already given.
    m_awaitingClaim = true;
    // A claim that is refused never calls back.
    if (!MatchRewardsClaimProvider::Instance()->StartClaim(rewardId, "", answered)) answered(false, nullptr);
    while (m_awaitingClaim) co_await engine::NextFrame{};
}

void MatchSettlement::TakePlayedReward(const ConsumedRewards& answer) {
    for (const ConsumedRewards::ConsumeResult& consumed : answer.results) {
        rewards.ItemsEarned = consumed.rewardItems;
        for (const RewardItem& item : consumed.rewardItems) {
            // A currency of at least 1 is kept for display. Other items are handed out here only
            // if the answer brought no inventory.
            if (!item.CurrencyType().empty() && item.AmountToGive() >= 1) {
                currencyReward = item;
            } else if (!answer.playerInventory) {  // which holds it
                RewardHelper::ProcessRewardItem(item, true);
            }
        }
    }
}

void MatchSettlement::TakeWonReward(const ConsumedRewards& answer) {
    const PlayerInventory* const inventory = SignedInPlayer()->Inventory();
    if (!inventory) return;
    for (const ConsumedRewards::ConsumeResult& consumed : answer.results) {
        for (const RewardItem& item : consumed.rewardItems) {
            // Slot 0 is valid, so only negative indexes are passed over.
            if (item.GachaBoxType().empty() || item.GachaBoxAwardedSlotIndex() < 0) continue;
            // The slot is remembered only when the updated inventory really has a comet there, so
            // the screen won't try to show an empty one.
            if (inventory->GetCometForMatchWinSlot(item.GachaBoxAwardedSlotIndex()))
                gachaBoxSlot = item.GachaBoxAwardedSlotIndex();
        }
    }
}

void MatchSettlement::ApplyProgress(PlayerData& player) const {
    const auto report = [](const char* type, int value, int change) {
        GSRequestTracker::Send(Tideglass_Analytics_EventRequest(type, "", "", value, change));
    };
    if (result->RankPointsChange() != 0)
        report("ProgressionUserBattlePoints", result->RankPointsAfter(), result->RankPointsChange());
    // Written even when the change is zero, which replaces a pending change from an earlier match.
    // It also comes before the report below, which reads it back from the player.
    player.SetPendingTierChange(result->TierChange());
    player.SetIsNewTier(result->IsNewTier());
    if (result->TierChange() != 0) {
        report("ProgressionUserTier", player.ActualTier(), player.PendingTierChange());
        if (result->IsNewTier()) MatchBystanders::Get().PlayerTierUp(player.ActualTier());
    }

    std::vector<VictoryRewardsSlot> slots;
    for (const QM::QMDataObjectPtr& slot : result->VictoryRewardsSlots())
        slots.push_back(ReadRecord<VictoryRewardsSlot>(ToJson(*slot)));
    // An empty list leaves the player's present slots alone instead of clearing them.
    if (!slots.empty()) player.UpdateVictoryRewardsSlots(std::move(slots));
}

void MatchSettlement::HandOver() {
    // The exchange empties the field, so a second call doesn't send the same update again.
    if (const auto update = std::exchange(m_playerDataUpdate, nullptr))
        Messaging::Dispatch(Messages::OnBackEndAccountDetailsUpdated, update);
    if (PlayerData* const player = SignedInPlayer())
        player->LastMatchRewards = std::make_shared<MatchRewardsContainer>(rewards);
}
