#pragma once

#include <string_view>

#include "server/play/player.h"

// Members of a guild ask each other for cards, and give some.
namespace server {

Json CardRequestWait(const Turn& turn, std::string_view playerId);  // as clients keep it; null for none
void EndCardRequestsOf(Turn& turn, std::string_view playerId);      // who leaves the guild keeps what came

}  // namespace server
