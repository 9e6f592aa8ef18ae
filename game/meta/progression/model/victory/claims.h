#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "game/online/providers/claims/tracked_response_flow_manager.h"
#include "game/player/model/rewards/told_holdings.h"
#include "game/player/model/rewards/victory_rewards_slot.h"

// What a claim along the victory rewards gave, and the whole row after it.
struct VictoryRewardClaim : TrackableScriptData {
    void Fields(RecordFields& field) {
        TrackableScriptData::Fields(field);
        field("rewards", rewards)("slots", slots);
    }

    std::vector<RewardItem> rewards;  // the claimed one first
    std::vector<VictoryRewardsSlot> slots;
};
using VictoryRewards_ClaimAttachedRewardResponse = TrackableResponse<VictoryRewardClaim>;

class VictoryRewardsHelper {
public:
    static int GetCountOfCompletedRewardsSlots();  // the leading ones

    // Gives the player what a claim brought, and shows it. True: as a chest that is being opened. Without what was told
    // before the server paid, as after a restart, the inventory holds it already.
    static bool PerformClientSideAttachedRewardClaim(const VictoryRewardClaim& claim,
                                                     const std::optional<ToldHoldings>& toldBefore);
};

// Claims a slot's reward and hands it to the player, whatever becomes of the view that asked.
class VictoryRewardsClaimAttachedRewardProvider
    : public TrackedResponseFlowManager<VictoryRewardsClaimAttachedRewardProvider,
                                        VictoryRewards_ClaimAttachedRewardResponse, VictoryRewardClaim> {
public:
    static void Describe(engine::TypeBuilder<VictoryRewardsClaimAttachedRewardProvider>& type);

    // Once everything is applied; `opensChest` tells that the chest screen is coming.
    using ClaimHandler = std::function<void(bool success, bool opensChest)>;
    bool Send(int slotIndex, bool vip, ClaimHandler callback);  // false: refused, and it never calls back

private:
    std::string TrackedResponsePrefix() const override { return "victoryChest_claimAttachedReward"; }
    bool HandleHomescreenTrackedResponseResolution(const VictoryRewardClaim& claim) override;
};
