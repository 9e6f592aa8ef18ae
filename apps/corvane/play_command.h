#pragma once

#include <string>

#include "apps/corvane/backend.h"

struct PlayOptions {
    BackendOptions backend;
    std::string link;  // "corvane://goto/DeckScreen": where the game opens; empty: at home
};

// The game, until the player closes its window. Without a display it tells a match between two computer opponents.
int PlayGame(const PlayOptions& options);
