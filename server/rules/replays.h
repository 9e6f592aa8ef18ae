#pragma once

#include "server/play/player.h"

namespace server {

void KeepReplay(Turn& turn, const Player& player, const std::string& sessionId, Json document);

}  // namespace server
