#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/online/providers/claims/tracked_response_flow_manager.h"
#include "game/player/model/rewards/pending_rewards.h"

// What a match earned, from the results to the home screen that reveals it.
struct MatchRewardsContainer {
    int RankPointsEarned = 0;
    std::vector<RewardItem> ItemsEarned;
    std::vector<MatchWinGachaBox> GachaBoxesEarned;
};

// Claims what the server holds for a match that was played. An answer that is lost is found again, at once or at home.
class MatchRewardsClaimProvider
    : public TrackedResponseFlowManager<MatchRewardsClaimProvider, ConsumePendingRewardsResponse, ConsumedRewards> {
public:
    static void Describe(engine::TypeBuilder<MatchRewardsClaimProvider>& type);
    using MatchRewardsClaimCallback = std::function<void(bool success, const ConsumedRewards* scriptData)>;

    // False: refused, the player was told, and the callback never runs.
    bool StartClaim(const std::string& rewardEntryType, const std::string& context, MatchRewardsClaimCallback callback);
    static void OnClaimCompleted(bool success, const std::string& trackingId);

protected:
    std::string TrackedResponsePrefix() const override { return "consume_p_rew"; }
    bool HandleHomescreenTrackedResponseResolution(const ConsumedRewards& responseObject) override;
};
