#pragma once

#include <string>
#include <utility>

#include "game/player/model/rewards/recovered_rewards.h"
#include "game/player/model/rewards/told_holdings.h"

// The callback of a claim or purchase (TrackedResponseFlowManager) that also gets what the server had told before it
// paid, and gives by it, so that nothing counts twice. For a player who has logged out since it ends without success.
//
//     StartPurchaseOrClaim(..., ForClaimant([](bool success, const Gift* gift, const std::string& rawError,
//                                              const std::string& trackingId, const ToldHoldings& told) {
//         if (gift) told.Give([&] { RewardHelper::ProcessRewardItems(gift->rewards, false); });
//     }), ...);
template <class OnEnded>
auto ForClaimant(OnEnded onEnded) {
    return [toldAtFirst = ToldHoldings(), onEnded = std::move(onEnded)](
               bool success, const auto* data, const std::string& rawError, const std::string& trackingId) {
        const bool wasRecovered = success && !rawError.empty();
        if (!toldAtFirst.IsPlayerThere()) {
            if (wasRecovered) LeaveToRecovery();
            return onEnded(false, decltype(data){}, rawError, std::string(), toldAtFirst);
        }
        // After a lost answer nobody knows when it was paid: whatever was told since the claim may hold it.
        onEnded(success, data, rawError, trackingId, wasRecovered ? toldAtFirst : ToldHoldings());
    };
}
