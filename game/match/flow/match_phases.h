#pragma once

#include <string>

#include "game/match/surroundings/match_surroundings.h"

// What every application does alike with a match.

// Where a request leads, from PrepareGame up to ExitingGame. None: nowhere, or the state is not one of those.
GameStates NextStateOfMatch(GameStates current, GameStates requested);

// What the arena of the prepared match is called in the content.
struct ArenaNames {
    static ArenaNames OfMatch();

    std::string artScene;
    std::string gameplayScene;
    std::string audio;  // how its sounds and its music begin
};
