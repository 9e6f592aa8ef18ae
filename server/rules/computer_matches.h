/*
 * Tells other rules whether a player is in a recent match against the computer.
 */
#pragma once

#include "server/play/turn.h"

namespace server {

bool IsFightingTheComputer(Turn& turn, const std::string& userId);

}  // namespace server
