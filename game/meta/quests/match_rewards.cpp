#include "game/meta/quests/match_rewards.h"

#include "game/online/providers/claims/tracked_responses_provider.h"
#include "game/player/model/rewards/recovered_rewards.h"

void MatchRewardsClaimProvider::Describe(engine::TypeBuilder<MatchRewardsClaimProvider>& type) {
    type.Class<TrackedResponseFlowManager>("MatchRewardsClaimProvider");
}

bool MatchRewardsClaimProvider::StartClaim(const std::string& rewardEntryType, const std::string& context,
                                           MatchRewardsClaimCallback callback) {
    const auto onFinished = [callback = std::move(callback)](bool success, const ConsumedRewards* scriptData,
                                                             const std::string&, const std::string& trackingId) {
        OnClaimCompleted(success, trackingId);
        if (callback) callback(success, scriptData);
    };
    return StartPurchaseOrClaim(SpinnerAppearance::VerySlowAndSubtle, s_defaultStrings,
                                ConsumePendingRewardsRequest(rewardEntryType, context, true), onFinished,
                                /*messageErrorsToPlayer=*/true, /*showBlockingSpinner=*/true,
                                /*resendRequestIfPresumedMissedServer=*/true, /*blockAllInputWhilePending=*/false);
}

void MatchRewardsClaimProvider::OnClaimCompleted(bool, const std::string& trackingId) {
    if (TrackedResponsesProvider::HasInstance()) {
        TrackedResponsesProvider::Instance()->MarkTrackedResponseAsResolved(trackingId);
    }
}

bool MatchRewardsClaimProvider::HandleHomescreenTrackedResponseResolution(const ConsumedRewards& responseObject) {
    for (const ConsumedRewards::ConsumeResult& result : responseObject.results)
        ShowRecoveredRewards(result.rewardItems);
    return !responseObject.results.empty();
}
