#pragma once

#include <algorithm>
#include <chrono>
#include <cstdint>
#include <optional>

#include "game/core/text/date_time_helper.h"
#include "game/core/utilities/saturated.h"
#include "game/player/model/rewards/reward_item.h"

// A chest that victory points fill.
struct VictoryRewardsSlot {
    void Fields(RecordFields& field);

    bool ProgressIsFull() const;
    QM::DateTime AvailableAt() const {
        return QM::DateTimeHelper::UnixEpochDateTime + std::chrono::milliseconds(availableAt);
    }
    std::chrono::milliseconds GetCooldownTimeRemaining() const;  // below 0 when it is over
    bool IsCoolingDown() const;                                  // never for a VIP
    bool FreeRewardReadyToClaim() const { return !IsCoolingDown() && ProgressIsFull() && !attachedFreeRewardClaimed; }
    bool VipRewardReadyToClaim() const;
    int DisplayedProgress() const { return progress - std::max(0, newProgress); }  // before the new points are shown
    void ClearNewProgress() { newProgress = 0; }
    void SetOldProgress(int oldProgress) { newProgress = QM::SaturatedDifference(progress, oldProgress); }

    int progress = 0;
    std::int64_t availableAt = 0;  // Unix milliseconds
    std::optional<RewardItem> attachedFreeReward;
    std::optional<RewardItem> attachedVipReward;
    bool attachedFreeRewardClaimed = false;
    bool attachedVipRewardClaimed = false;
    int newProgress = 0;  // the part that is still to be shown
};
