#pragma once

#include "server/data/game_data.h"

namespace server {

// Notes a fault where purchases that can be repeated, one after the other, make gold or gems.
void CheckCircles(const DataCheck& store, const GameData& data);

}  // namespace server
