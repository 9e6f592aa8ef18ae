#pragma once

#include <array>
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

// The scenes that lie over every arena.
struct HUDScenes {
    static constexpr const char* c_placement = "PlacementHUD";
    static constexpr const char* c_main = "HUD";
    static constexpr const char* c_results = "GameResults";
    static constexpr std::array c_all{c_placement, c_main, c_results};  // in the order of loading

    // The main one adds one of these by itself.
    static constexpr const char* c_battleLayout = "HUD_StandardBattle";
    static constexpr const char* c_replayLayout = "HUD_Replay";
    static constexpr std::array c_layouts{c_battleLayout, c_replayLayout};
};
