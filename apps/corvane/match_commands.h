#pragma once

#include <array>
#include <string>

// What command_line.cpp explains.
struct MatchOptions {
    int seed = 1;
    std::array<std::string, 2> decks{"A", "B"};
    std::string arena;  // the name of its scenery; empty: the first tier's
    std::string recordFile;
    std::string soundFile;
    bool quiet = false;
    bool window = false;
    std::string quality;  // the name of a graphics level; empty: the player's, or what suits the machine
    std::string screenshotFile;
    int screenshotSeconds = 0;
};

// From here on the terminal shows only what goes wrong.
void HushLog();

// A whole match between two computer opponents.
int PlayMatch(const MatchOptions& wanted);

// Plays a recorded match and confirms that it runs as it did.
int PlayReplay(const std::string& file, const std::string& soundFile, bool window);
