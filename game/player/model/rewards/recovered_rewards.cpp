/*
 * Brings rewards back into view whose answer was lost, either by queueing dialogs at once or by
 * leaving them to the home screen. Both ways fetch the inventory again.
 */
#include "game/player/model/rewards/recovered_rewards.h"

#include <memory>

#include "game/online/providers/claims/recovery_dialog_definition.h"
#include "game/online/providers/claims/tracked_responses_provider.h"
#include "game/player/model/cards/inventory_provider.h"

void ShowRecoveredRewards(const std::vector<RewardItem>& rewards, const std::string& titleId) {
    for (const RewardItem& reward : rewards) {
        if (reward.GetRewardType() == RewardItem::RewardType::Nothing) continue;
        DialogDefinition_TrackedResponseRecovery(std::make_shared<RewardItem>(reward), titleId).EnqueueNow();
    }
    // Runs even if no dialog was queued, since the server may have paid regardless.
    PlayerInventoryProvider::FetchAgain();
}

void LeaveToRecovery() {
    PlayerInventoryProvider::FetchAgain();
    TrackedResponsesProvider::Instance()->RequestResolutionOnHomescreen();
    TrackedResponsesProvider::Instance()->InvalidateStateAndRefetch();
}
