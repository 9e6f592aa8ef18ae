#pragma once

#include "server/play/player.h"

namespace server {

bool HasCompletedTraining(Turn& turn, const Player& player);  // or never had any

}  // namespace server
