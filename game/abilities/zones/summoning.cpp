/*
 * Works out two things for abilities that bring units into the arena: the level of the new unit
 * and whether a point has room for it. The functions keep no state, and an unknown unit or a hero
 * without a definition yields null instead of stats.
 */
#include "game/abilities/zones/summoning.h"

#include "game/sim/grid/env_grid.h"
#include "game/sim/host/match_host.h"
#include "game/units/kinds/hero_unit.h"

UnitStatsInfoPtr StatsScaledToHero(const HeroUnit& hero, const std::string& unitId) {
    const UnitDefinition* const ofUnit = UnitSource::Get().GetUnitDefinition(unitId);
    const UnitDefinition* const ofHero = hero.GetUnitDefinition();
    if (!ofUnit || !ofHero) return nullptr;
    const UnitStatsInfoPtr heroStats = hero.Stats() ? hero.Stats()->GetStatsInfo() : nullptr;
    int level = heroStats ? heroStats->unitLevel : 1;
    if (ofUnit->Rarity() != ofHero->Rarity()) {
        // Hero at level 5 of 10, unit that goes up to 14: 14 * 0.5 gives level 7. The clamp keeps
        // low results from rounding to 0.
        const Fixed highest(UnitSource::Get().GetMaxLevel(*ofUnit));
        const Fixed progress = Fixed(level) / UnitSource::Get().GetMaxLevel(*ofHero);
        level = Fixed::RoundToInt(Fixed::Clamp(highest * progress, Fixed::One, highest));
    }
    return std::make_shared<UnitStatsInfo>(UnitStatsInfo{unitId, level});
}

bool HasRoomAt(FixedVec3 place) {
    // A new one each time: a sampler calls a point that it is asked for twice in a row invalid.
    EnvGrid::Sampler sampler(MatchHost::Get().GetEnvGrid());
    sampler.Update(place);
    return sampler.IsValid() && sampler.m_sdfDistance > 0;
}
