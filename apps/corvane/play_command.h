#pragma once

#include <optional>
#include <string>

#include "apps/corvane/backend.h"

struct PlayOptions {
    BackendOptions backend;
    std::string link;  // "corvane://goto/DeckScreen": where the game opens; empty: at home

    // Of development builds only.
    int scenario = 0;                           // of a test harness; 0 for none
    std::string logTo;                          // a web address that gets its reports
    std::optional<int> secondsToSkipLessons{};  // none: they aren't skipped
};

// The game, until the player closes its window. Without a display it tells a match between two computer opponents.
int PlayGame(const PlayOptions& options);
