#pragma once

#include "server/play/player.h"

// A season's row of rewards, which points from ranked matches fill one after the other.
namespace server {

// The player's whole row, as the clients read "victoryRewardsSlots". Empty: nothing is on offer.
Json VictoryRewardsSlots(Turn& turn, const Player& player);

// What one slot can't take goes into the next.
void AddVictoryPoints(Turn& turn, const Player& player, int points);
void EndVictoryCooldown(Turn& turn, const Player& player);

}  // namespace server
