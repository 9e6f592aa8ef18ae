#pragma once

#include <string>

#include "game/meta/chests/records/chest_slots.h"

// What stands on the plate of a chest that is only stored: "UNLOCK - 3h". While another one unlocks, whoever may queue
// chests reads that.
std::string GetUnlockDurationString(const MatchWinGachaBox& chest);
