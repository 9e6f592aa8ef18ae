/*
 * Asks the server to hand over rewards it has kept, and describes its answer. The answer tells the
 * rewards in groups, each with its own message, and also the inventory and player data that
 * result. The rewards are thus for showing once those totals are applied; adding them on top would
 * count them twice.
 */
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/online/providers/claims/tracked_response_types.h"
#include "game/player/model/cards/inventory.h"
#include "game/player/model/rewards/reward_item.h"

// Collects rewards that the server holds for the player: those of a type of entry or, without one, of a context.
struct ConsumePendingRewardsRequest : BaseRequest {
    ConsumePendingRewardsRequest(const std::string& rewardEntryType, const std::string& context,
                                 bool useTrackedResponses)
        : BaseRequest("ConsumePendingRewards") {
        // The type wins when both are given, and the context is then not sent. With neither, the
        // request carries no filter.
        if (!rewardEntryType.empty()) {
            SetEventAttribute("rewardEntryType", rewardEntryType);
        } else if (!context.empty()) {
            SetEventAttribute("context", context);
        }
        SetEventAttribute("useTrackedResponses", useTrackedResponses);
    }
};

struct ConsumedRewards : TrackableScriptData {
    struct ConsumeResult {
        void Fields(RecordFields& field) { field("rewardItems", rewardItems)("customMessage", customMessage); }

        std::vector<RewardItem> rewardItems;
        std::string customMessage;
    };
    void Fields(RecordFields& field) {
        // The base reads its own fields from the same data; without this call they would keep
        // their defaults.
        TrackableScriptData::Fields(field);
        field("results", results)("playerInventory", playerInventory)("playerData", playerData);
    }

    std::vector<ConsumeResult> results;
    // Both as they are afterwards.
    std::optional<PlayerInventory> playerInventory;
    QM::QMDataObjectPtr playerData;
};

struct ConsumePendingRewardsResponse : TrackableResponse<ConsumedRewards> {
    using ConsumeResult = ConsumedRewards::ConsumeResult;
};
