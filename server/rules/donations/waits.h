#pragma once

#include <string_view>

#include "server/play/turn.h"

// How long a player waits until he may ask for cards again, and how he shortens that.
namespace server {

bool WaitsToAskAgain(const Turn& turn, std::string_view playerId);
void BeginWait(Turn& turn, std::string_view playerId);

}  // namespace server
