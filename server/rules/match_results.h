#pragma once

#include "server/play/battle.h"
#include "server/play/lobby.h"
#include "server/play/player.h"

// What every match starts with, and what its end does to those who played it.
namespace server {

class Call;

inline constexpr int kMostScore = 3;               // of one side, in one battle
inline constexpr int kShortestBattleSeconds = 20;  // at speed 1: who says to have won sooner lies

Json NewGameSettings(Turn& turn, int playerTier, const Json& changes = {});  // an event's, for example
int64_t RankPointsFor(const GameData& data, Outcome outcome);                // of a ranked match
SettledBattle::Side SideOf(const Turn& turn, const Player& player);          // without score and outcome
void SettleBattle(Turn& turn, Player& player, const SettledBattle& battle);
void TellResultAgain(Call& call);  // to who was cut off as his battle ended
void SettleRoom(Turn& turn, const Lobby::Match& match, const RoomOutcome& outcome);

}  // namespace server
