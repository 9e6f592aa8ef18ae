#pragma once

#include "apps/corvane/backend.h"

// The game, until the player closes its window. Without a display it tells a match between two computer opponents.
int PlayGame(const BackendOptions& backend);
