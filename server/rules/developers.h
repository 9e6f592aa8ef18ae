#pragma once

#include "server/play/player.h"

namespace server {

// The filter that developers' requests come with: {} for all cards, or one of "rarity", "unlockedAtTier", "cardType".
bool PassesUnitFilter(const CardDefinition& card, const Json& filter);

bool UsesDevelopersMatchmaking(const Turn& turn, const Player& player);  // and meets only who does, too

}  // namespace server
