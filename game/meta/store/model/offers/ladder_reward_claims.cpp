/*
 * Claims a reward from an offer's ladder and hands it to whoever asked. StartRewardClaim wraps the
 * caller's handler, which gets the reward, the tracking id and the told holdings, and must itself
 * give the reward and report it as shown. A failure leads to an info dialog instead. A claim that
 * is resolved on the home screen has no handler any more, so its reward is shown from here.
 */
#include "game/meta/store/model/offers/ladder_reward_claims.h"

#include "game/online/providers/claims/tracked_responses_provider.h"
#include "game/player/model/rewards/for_claimant.h"
#include "game/ui/dialogs/dialog_manager.h"

namespace {

struct Offers_ClaimRewardsRequest : BaseRequest {
    Offers_ClaimRewardsRequest(const std::string& offerInstanceId, int rewardIndex)
        : BaseRequest("Offers_ClaimLadderReward") {
        SetEventAttribute("offerInstanceId", offerInstanceId);
        SetEventAttribute("rewardIndex", rewardIndex);
    }
};

}  // namespace

void OffersLadderRewardClaimProvider::Describe(engine::TypeBuilder<OffersLadderRewardClaimProvider>& type) {
    type.Class<TrackedResponseFlowManager>("OffersLadderRewardClaimProvider");
}

// The callback is called without a test, so it must hold a function; an empty std::function would
// throw.
bool OffersLadderRewardClaimProvider::StartRewardClaim(const std::string& offerInstanceId, int rewardIndex,
                                                       ClaimedRewardHandler callback) {
    const auto onEnded = [callback = std::move(callback)](bool success, const OfferLadderClaim* claim,
                                                          const std::string& /*rawError*/,
                                                          const std::string& trackingId, const ToldHoldings& told) {
        // Comes before both outcomes: once the player is gone, neither the dialog nor the handler
        // may run.
        if (!told.IsPlayerThere()) return;
        if (!success) {
            UIDialogManager::Instance()->EnqueueInfoDialog(false, "STR_COMET_LADDER_CLAIM_FAILED",
                                                           "STR_COMET_LADDER_CLAIM_FAILED_BODY", "STR_OK");
        } else if (claim && claim->awardedReward) {
            callback(*claim->awardedReward, trackingId, told);
        }
    };
    return StartPurchaseOrClaim(SpinnerAppearance::Imposing, s_defaultStrings,
                                Offers_ClaimRewardsRequest(offerInstanceId, rewardIndex), ForClaimant(onEnded), true,
                                true, true, false);
}

// With response tracking on, the server's state must be known and no earlier ladder claim may be
// pending. With it off, a provider that exists and isn't busy is enough.
bool OffersLadderRewardClaimProvider::WouldStart() const {
    const auto tracked = TrackedResponsesProvider::Instance();
    if (!tracked || IsBusy()) return false;
    return !tracked->ResponseTrackingEnabled() ||
           (tracked->IsServerStateKnown() && !tracked->AreTrackedResponsesPending(c_trackedResponsePrefix));
}

// A claim without a reward shows nothing but still returns true.
bool OffersLadderRewardClaimProvider::HandleHomescreenTrackedResponseResolution(const OfferLadderClaim& claim) {
    if (claim.awardedReward) ShowRecoveredRewards({*claim.awardedReward});
    return true;
}
