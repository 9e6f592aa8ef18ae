#pragma once

#include "server/play/player.h"

// What every match starts with, and what its end does to those who played it.
namespace server {

enum class Outcome { Loss, Win, Tie };

struct MatchEnd {
    std::string sessionId;
    Outcome outcome = Outcome::Tie;
    bool counts = true;  // ranked, and not void
    bool leftEarly = false;
};

Json NewGameSettings(Turn& turn, int playerTier);
void SettleMatch(Turn& turn, Player& player, const MatchEnd& end);
void SettleRoom(Turn& turn, const Lobby::Match& match, const RoomOutcome& outcome);

}  // namespace server
