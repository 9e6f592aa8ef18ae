/*
 * Queues a dialog for each recovered reward and has the inventory fetched.
 */
#include "game/meta/quests/model/recovered_rewards.h"

#include "game/online/providers/claims/recovery_dialog_definition.h"
#include "game/player/model/cards/inventory_provider.h"

bool ShowRecoveredRewards(const std::optional<std::vector<RewardItem>>& rewards, const std::string& titleId) {
    // An empty list differs from none: it shows no dialog but still fetches and gives true.
    if (!rewards) return false;
    for (const RewardItem& reward : *rewards) {
        DialogDefinition_TrackedResponseRecovery(std::make_shared<RewardItem>(reward), titleId).EnqueueNow();
    }
    PlayerInventoryProvider::FetchAgain();
    return true;
}
