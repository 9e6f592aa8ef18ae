#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "game/meta/quests/model/achievements/achievement_records.h"
#include "game/online/providers/claims/tracked_response_flow_manager.h"
#include "game/player/model/rewards/told_holdings.h"

// What the server grants for an achievement.
struct AchievementClaim : TrackableScriptData {
    void Fields(RecordFields& field) {
        TrackableScriptData::Fields(field);
        field("playerAchievementProgress", playerAchievementProgress)("claimedRewards", claimedRewards);
    }

    std::optional<PlayerAchievementData> playerAchievementProgress;
    std::optional<std::vector<RewardItem>> claimedRewards;
};
using Player_ClaimAchievementRewardResponse = TrackableResponse<AchievementClaim>;

// Claims a completed achievement, and hands its reward and the new progress to the player.
class AchievementClaimProvider
    : public TrackedResponseFlowManager<AchievementClaimProvider, Player_ClaimAchievementRewardResponse,
                                        AchievementClaim> {
public:
    static void Describe(engine::TypeBuilder<AchievementClaimProvider>& type);

    // By the places of its chapter and in that. False: refused, the player was told, and the callback never runs.
    bool StartClaim(int tierIndex, int achievementIndex, std::function<void(bool success)> callback);

private:
    static void OnPurchaseRequestCompleted(bool success, const AchievementClaim* claim, const std::string& trackingId,
                                           const ToldHoldings& told);
    static void ApplyRewards(const AchievementClaim& claim, const std::string& purchaseTrackingId,
                             const ToldHoldings& told);

    std::string TrackedResponsePrefix() const override { return "claim_achieve"; }
    bool HandleHomescreenTrackedResponseResolution(const AchievementClaim& claim) override;
};
