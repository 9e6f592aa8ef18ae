/*
 * Decides whether a chest's rewards can be claimed, from the points against the requirement in the
 * settings, the cooldown by the server's clock, the claimed flags and, for the VIP reward, the VIP
 * status.
 */
#include "game/player/model/rewards/victory_rewards_slot.h"

#include "game/core/services/season_pass.h"
#include "game/online/providers/property_provider.h"
#include "game/online/requests/server_time.h"

void VictoryRewardsSlot::Fields(RecordFields& field) {
    field("progress", progress)("availableAt", availableAt);
    field("attachedFreeReward", attachedFreeReward)("attachedFreeRewardClaimed", attachedFreeRewardClaimed);
    field("attachedVipReward", attachedVipReward)("attachedVipRewardClaimed", attachedVipRewardClaimed);
}

bool VictoryRewardsSlot::ProgressIsFull() const {
    // Until the settings are there no slot counts as full, so nothing can be claimed.
    const VictoryChestSettings* const settings = PropertyProvider::VictoryChestSettings();
    return settings && progress >= settings->victoryPointRequirement;
}

std::chrono::milliseconds VictoryRewardsSlot::GetCooldownTimeRemaining() const {
    const std::int64_t now = ServerTime::IsServerTimeValid() ? ServerTime::UnixMillisecondsNow() : 0;
    // With availableAt at 5000 and now at 7000 this gives -2000. Without a valid clock now is 0,
    // which is why IsCoolingDown asks for the clock first.
    return std::chrono::milliseconds(QM::SaturatedDifference(availableAt, now));
}

bool VictoryRewardsSlot::IsCoolingDown() const {
    if (SeasonPass::IsVip()) return false;
    // Without the server's clock no cooldown is over.
    return !ServerTime::IsServerTimeValid() || GetCooldownTimeRemaining().count() > 0;
}

bool VictoryRewardsSlot::VipRewardReadyToClaim() const {
    return !IsCoolingDown() && ProgressIsFull() && !attachedVipRewardClaimed && SeasonPass::IsVip();
}
