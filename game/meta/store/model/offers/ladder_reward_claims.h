#pragma once

#include <functional>
#include <optional>
#include <string>

#include "game/online/providers/claims/tracked_response_flow_manager.h"
#include "game/player/model/rewards/reward_item.h"
#include "game/player/model/rewards/told_holdings.h"

// What the server grants for a step of an offer's ladder.
struct OfferLadderClaim : TrackableScriptData {
    void Fields(RecordFields& field) {
        TrackableScriptData::Fields(field);
        field("awardedReward", awardedReward);
    }

    std::optional<RewardItem> awardedReward;
};
using Offers_ClaimRewardsResponse = TrackableResponse<OfferLadderClaim>;

class OffersLadderRewardClaimProvider
    : public TrackedResponseFlowManager<OffersLadderRewardClaimProvider, Offers_ClaimRewardsResponse,
                                        OfferLadderClaim> {
public:
    static void Describe(engine::TypeBuilder<OffersLadderRewardClaimProvider>& type);
    static constexpr const char* c_trackedResponsePrefix = "offer_ladderReward";

    // Whoever asks gives the reward to the player, by what was told before the server paid, and says when it was shown.
    using ClaimedRewardHandler =
        std::function<void(const RewardItem& reward, const std::string& trackingId, const ToldHoldings& told)>;
    // False: refused, and the callback never runs; nor does it after a failure, of which the player is told.
    virtual bool StartRewardClaim(const std::string& offerInstanceId, int rewardIndex, ClaimedRewardHandler callback);
    // Since the player is told of a refusal, whoever claims without a tap asks this first.
    bool WouldStart() const;

private:
    std::string TrackedResponsePrefix() const override { return c_trackedResponsePrefix; }
    bool HandleHomescreenTrackedResponseResolution(const OfferLadderClaim& claim) override;
};
