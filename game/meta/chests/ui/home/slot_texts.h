#pragma once

#include <string>

#include "game/meta/chests/records/chest_slots.h"

// What stands on the plate of a chest that is only stored: "START - 3h". While another one unlocks, whoever may queue
// chests reads that.
std::string GetUnlockDurationString(const MatchWinGachaBox& chest, const char* between = " - ");

// On the button that opens it at once, with its price.
std::string GetNowText(const MatchWinGachaBox& chest);

// How long a stored chest takes to open, in its largest units: "3h", "2h 15m".
std::string UnlockTimeText(const MatchWinGachaBox& chest);
