#pragma once

#include <string>
#include <vector>

#include "game/player/model/rewards/reward_item.h"

// A claim whose answer was lost, at home: a dialog for each reward, and what the player has now is fetched, since the
// dialogs only show. An empty title means the usual one.
void ShowRecoveredRewards(const std::vector<RewardItem>& rewards, const std::string& titleId = {});

// In place of showing what the server has paid: it keeps that until it was seen, and home shows it by and by.
void LeaveToRecovery();
