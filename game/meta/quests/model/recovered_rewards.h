#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/player/model/rewards/reward_item.h"

// At home, after a claim whose answer was lost: a dialog for each reward, and what the player has now is fetched, since
// the dialogs only show. False without rewards, as nothing was recovered then.
bool ShowRecoveredRewards(const std::optional<std::vector<RewardItem>>& rewards, const std::string& titleId);
