#pragma once

#include <functional>
#include <optional>
#include <string>

#include "game/online/providers/claims/tracked_response_flow_manager.h"
#include "game/player/model/rewards/reward_item.h"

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

    // False: refused, and the callback never runs; nor does it after a failure, of which the player is told. Whoever
    // asks gives the reward to the player, and says when it was shown.
    virtual bool StartRewardClaim(
        const std::string& offerInstanceId, int rewardIndex,
        std::function<void(const RewardItem& reward, const std::string& trackingId)> callback);
    // Of the last claim. Balances that came since may hold its reward: whoever gives it then asks for them again.
    bool WasAnswerLost() const { return m_wasAnswerLost; }

    bool ShouldRun() const override { return true; }
    void BeginPerformOperation() override {}
    void PerformOperation() override {}
    void EndPerformOperation() override {}

private:
    std::string TrackedResponsePrefix() const override { return c_trackedResponsePrefix; }
    bool HandleHomescreenTrackedResponseResolution(const OfferLadderClaim& claim) override;

    bool m_wasAnswerLost = false;
};
