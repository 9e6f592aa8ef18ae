#include "game/meta/quests/model/achievements/achievement_claims.h"

#include "game/audio/reactions/audio_director.h"
#include "game/meta/quests/model/achievements/achievements_provider.h"
#include "game/online/providers/claims/tracked_responses_provider.h"
#include "game/player/model/rewards/for_claimant.h"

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
                                                             const std::string& /*rawError*/,
                                                             const std::string& trackingId, const ToldHoldings& told) {
        OnPurchaseRequestCompleted(success, claim, trackingId, told);
        if (callback) callback(success);
    };
    return StartPurchaseOrClaim(SpinnerAppearance::Imposing, s_defaultStrings,
                                Player_ClaimAchievementRewardRequest(tierIndex, achievementIndex),
                                ForClaimant(onFinished),
                                /*messageErrorsToPlayer=*/true, /*showBlockingSpinner=*/true,
                                /*resendRequestIfPresumedMissedServer=*/false, /*blockAllInputWhilePending=*/false);
}

void AchievementClaimProvider::OnPurchaseRequestCompleted(bool success, const AchievementClaim* claim,
                                                          const std::string& trackingId, const ToldHoldings& told) {
    if (success && claim) ApplyRewards(*claim, trackingId, told);
    AudioDirector::Instance()->PlayPurchaseCompleteAudio("no store id", success);
}

void AchievementClaimProvider::ApplyRewards(const AchievementClaim& claim, const std::string& purchaseTrackingId,
                                            const ToldHoldings& told) {
    TrackedResponsesProvider::Instance()->MarkTrackedResponseAsResolved(purchaseTrackingId);
    if (claim.claimedRewards) told.Give([&] { RewardHelper::ProcessRewardItems(*claim.claimedRewards, false); });
    if (!claim.playerAchievementProgress) return;
    const auto achievements = AchievementsProvider::Instance();
    achievements->SetUpdatedAchievements(achievements->AchievementTiers(), *claim.playerAchievementProgress);
}

bool AchievementClaimProvider::HandleHomescreenTrackedResponseResolution(const AchievementClaim& claim) {
    AchievementsProvider::Instance()->RequestAchievements();
    if (claim.claimedRewards) ShowRecoveredRewards(*claim.claimedRewards, "STR_RECOVERED_REWARD_ACHIEVE_TITLE");
    return claim.claimedRewards.has_value();
}
