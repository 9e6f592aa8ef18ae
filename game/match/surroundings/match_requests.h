#pragma once

#include "game/online/requests/base_request.h"

// Tells the backend that the player's side of a match against a computer opponent has loaded.
class Matchmaking_OnMatchLoadedRequest : public BaseRequest {
public:
    explicit Matchmaking_OnMatchLoadedRequest(const std::string& matchId) : BaseRequest("Matchmaking_OnMatchLoaded") {
        SetEventAttribute("matchId", matchId);
    }
};

// Has the backend judge the end of such a match. The winner's player index, -1 for a draw.
class Matchmaking_EndBotMatchRequest : public BaseRequest {
public:
    Matchmaking_EndBotMatchRequest(int winnerIdx, int playerScore, int opponentScore)
        : BaseRequest("Matchmaking_EndBotMatch") {
        SetEventAttribute("winnerIdx", winnerIdx);
        SetEventAttribute("playerScore", playerScore);
        SetEventAttribute("opponentScore", opponentScore);
    }
};
