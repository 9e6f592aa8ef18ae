#pragma once

#include <string>

#include "engine/fixed/fixed_vector.h"
#include "game/player/catalogue/unit_stats_info.h"

// What abilities that summon units share.

class HeroUnit;

// The stats of a unit that a hero summons. With the same rarity it has the hero's level; otherwise it is as far on its
// way to its own highest level as the hero.
UnitStatsInfoPtr StatsScaledToHero(const HeroUnit& hero, const std::string& unitId);

bool HasRoomAt(FixedVec3 place);  // within the arena's walls
