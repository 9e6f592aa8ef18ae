#include "game/meta/store/model/offers/ladder_reward_claims.h"

#include "game/online/providers/claims/recovery_dialog_definition.h"
#include "game/player/model/player_manager.h"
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

bool OffersLadderRewardClaimProvider::StartRewardClaim(
    const std::string& offerInstanceId, int rewardIndex,
    std::function<void(const RewardItem& reward, const std::string& trackingId)> callback) {
    const auto onEnded =
        [callback = std::move(callback), asker = std::weak_ptr(PlayerManager::Instance()->PlayerData()), this](
            bool success, const OfferLadderClaim* claim, const std::string& rawError, const std::string& trackingId) {
            if (!PlayerManager::IsCurrent(asker)) return;
            m_wasAnswerLost = !rawError.empty();
            if (!success) {
                UIDialogManager::Instance()->EnqueueInfoDialog(false, "STR_COMET_LADDER_CLAIM_FAILED",
                                                               "STR_COMET_LADDER_CLAIM_FAILED_BODY", "STR_OK");
            } else if (claim && claim->awardedReward) {
                callback(*claim->awardedReward, trackingId);
            }
        };
    return StartPurchaseOrClaim(SpinnerAppearance::Imposing, s_defaultStrings,
                                Offers_ClaimRewardsRequest(offerInstanceId, rewardIndex), onEnded, true, true, true,
                                false);
}

bool OffersLadderRewardClaimProvider::HandleHomescreenTrackedResponseResolution(const OfferLadderClaim& claim) {
    if (claim.awardedReward)
        DialogDefinition_TrackedResponseRecovery(std::make_shared<RewardItem>(*claim.awardedReward)).EnqueueNow();
    return true;
}
