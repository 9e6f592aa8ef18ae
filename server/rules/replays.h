#pragma once

#include "server/play/player.h"

namespace server {

void KeepReplay(Turn& turn, const Player& player, const std::string& sessionId, Json document);
void ForgetReplay(Turn& turn, std::string_view sessionId);  // unless an event still names it

}  // namespace server
