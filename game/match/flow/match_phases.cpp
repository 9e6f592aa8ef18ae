#include "game/match/flow/match_phases.h"

#include <algorithm>

#include "game/match/flow/game_manager.h"

GameStates NextStateOfMatch(GameStates current, GameStates requested) {
    using enum GameStates;
    const auto oneOf = [=](std::initializer_list<GameStates> allowed, GameStates otherwise) {
        return std::ranges::find(allowed, requested) != allowed.end() ? requested : otherwise;
    };
    switch (current) {
        case PrepareGame:
            return oneOf({FrontEnd}, ArenaLoader);
        case ArenaLoader:
            return WaitForPlayers;
        case WaitForPlayers:
            return oneOf({Disconnected, ExitingGame}, InGame);
        case InGame:
            return oneOf({ExitingGame, Disconnected, GameResults}, None);
        case Disconnected:
        case GameResults:
            return ExitingGame;
        default:
            return None;
    }
}

ArenaNames ArenaNames::OfMatch() {
    const GameManager& match = *GameManager::Instance();
    const std::string layout = "arena_" + match.GetArenaLayoutId() + "_";
    return {.artScene = layout + match.GetArenaEnvironmentId(),
            .gameplayScene = layout + (match.MatchConfig().m_useFtueArena ? "gameplay_ftue" : "gameplay"),
            .audio = "arena_" + match.GetArenaEnvironmentGroupId()};
}
