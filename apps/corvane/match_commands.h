#pragma once

#include <array>
#include <string>

#include "apps/corvane/backend.h"

// What command_line.cpp explains.
struct MatchOptions {
    int seed = 1;
    std::array<std::string, 2> decks{"A", "B"};
    std::string recordFile;
    std::string soundFile;
    bool quiet = false;
    bool window = false;
    std::string quality;  // the name of a graphics level; empty: the player's, or what suits the machine
    std::string screenshotFile;
    int screenshotSeconds = 0;
};

// A whole match between two computer opponents.
int PlayMatch(const MatchOptions& wanted);

// A match that nobody has seen yet, in a window where there is a display.
int WatchAnyMatch(const BackendOptions& backend);

// Plays a recorded match and confirms that it runs as it did.
int PlayReplay(const std::string& file, const std::string& soundFile);
