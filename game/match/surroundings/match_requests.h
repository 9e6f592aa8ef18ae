#pragma once

#include <array>

#include "game/sim/sync/base_request.h"

class Tideglass_Analytics_EventRequest : public BaseRequest {
public:
    Tideglass_Analytics_EventRequest(const std::string& analyticsType, const std::array<std::string, 4>& texts,
                                     int number1, int number2)
        : BaseRequest("Tideglass_Analytics_Event") {
        m_attributes.SetValue("analyticsType", analyticsType);
        for (std::size_t i = 0; i < 6; ++i) {
            m_attributes.SetValue("stringArg" + std::to_string(i + 1), i < texts.size() ? texts[i] : std::string());
        }
        m_attributes.SetValue("numberArg1", number1);
        m_attributes.SetValue("numberArg2", number2);
    }
};

// Tells the backend that the player's side of a match against a computer opponent has loaded.
class Matchmaking_OnMatchLoadedRequest : public BaseRequest {
public:
    explicit Matchmaking_OnMatchLoadedRequest(const std::string& matchId) : BaseRequest("Matchmaking_OnMatchLoaded") {
        m_attributes.SetValue("matchId", matchId);
    }
};

// Has the backend judge the end of such a match. The winner's player index, -1 for a draw.
class Matchmaking_EndBotMatchRequest : public BaseRequest {
public:
    Matchmaking_EndBotMatchRequest(int winnerIdx, int playerScore, int opponentScore)
        : BaseRequest("Matchmaking_EndBotMatch") {
        m_attributes.SetValue("winnerIdx", winnerIdx);
        m_attributes.SetValue("playerScore", playerScore);
        m_attributes.SetValue("opponentScore", opponentScore);
    }
};
