#include "game/meta/store/model/offers/ladder_reward_claims.h"

void OffersLadderRewardClaimProvider::Describe(engine::TypeBuilder<OffersLadderRewardClaimProvider>& type) {
    type.Class<TrackedResponseFlowManager>("OffersLadderRewardClaimProvider");
}

bool OffersLadderRewardClaimProvider::StartRewardClaim(
    const std::string& /*offerInstanceId*/, int /*rewardIndex*/,
    std::function<void(const RewardItem& reward, const std::string& trackingId)> /*callback*/) {
    return false;
}

bool OffersLadderRewardClaimProvider::HandleHomescreenTrackedResponseResolution(const OfferLadderClaim& /*claim*/) {
    return false;
}
