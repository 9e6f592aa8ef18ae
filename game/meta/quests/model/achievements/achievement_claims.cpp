#include "game/meta/quests/model/achievements/achievement_claims.h"

#include "game/audio/reactions/audio_director.h"
#include "game/meta/quests/model/achievements/achievements_provider.h"
#include "game/meta/quests/model/recovered_rewards.h"
#include "game/online/providers/claims/tracked_responses_provider.h"

namespace {

struct Player_ClaimAchievementRewardRequest : BaseRequest {
    Player_ClaimAchievementRewardRequest(int tierIndex, int achievementIndex)
        : BaseRequest("Player_ClaimAchievementReward") {
        SetEventAttribute("tierIndex", tierIndex);
        SetEventAttribute("achievementIndex", achievementIndex);
    }
};

}  // namespace

void AchievementClaimProvider::Describe(engine::TypeBuilder<AchievementClaimProvider>& type) {
    type.Class<TrackedResponseFlowManager>("AchievementClaimProvider");
}

bool AchievementClaimProvider::StartClaim(int tierIndex, int achievementIndex,
                                          std::function<void(bool success)> callback) {
    const auto onFinished = [callback = std::move(callback)](bool success, const AchievementClaim* claim,
                                                             const std::string&, const std::string& trackingId) {
        OnPurchaseRequestCompleted(success, claim, trackingId);
        if (callback) callback(success);
    };
    return StartPurchaseOrClaim(SpinnerAppearance::Imposing, s_defaultStrings,
                                Player_ClaimAchievementRewardRequest(tierIndex, achievementIndex), onFinished,
                                /*messageErrorsToPlayer=*/true, /*showBlockingSpinner=*/true,
                                /*resendRequestIfPresumedMissedServer=*/false, /*blockAllInputWhilePending=*/false);
}

void AchievementClaimProvider::OnPurchaseRequestCompleted(bool success, const AchievementClaim* claim,
                                                          const std::string& trackingId) {
    if (success && claim) ApplyRewards(*claim, trackingId);
    AudioDirector::Instance()->PlayPurchaseCompleteAudio("no store id", success);
}

void AchievementClaimProvider::ApplyRewards(const AchievementClaim& claim, const std::string& purchaseTrackingId) {
    TrackedResponsesProvider::Instance()->MarkTrackedResponseAsResolved(purchaseTrackingId);
    if (claim.claimedRewards) RewardHelper::ProcessRewardItems(*claim.claimedRewards, false);
    if (!claim.playerAchievementProgress) return;
    const auto achievements = AchievementsProvider::Instance();
    achievements->SetUpdatedAchievements(achievements->AchievementTiers(), *claim.playerAchievementProgress);
}

bool AchievementClaimProvider::HandleHomescreenTrackedResponseResolution(const AchievementClaim& claim) {
    AchievementsProvider::Instance()->RequestAchievements();
    return ShowRecoveredRewards(claim.claimedRewards, "STR_RECOVERED_REWARD_ACHIEVE_TITLE");
}
