#pragma once

#include "game/abilities/hero_ability_comp_spawn.h"
#include "game/abilities/hero_ability_single_target.h"

// Brings units into the arena by a card that is placed on the hero itself.
class HeroAbilityCompSpawnTargetSelf : public TargetingOwnHero<HeroAbilityCompSpawn> {
public:
    static void Describe(engine::TypeBuilder<HeroAbilityCompSpawnTargetSelf>& type) {
        type.Class<HeroAbilityCompSpawn>("HeroAbilityCompSpawnTargetSelf");
    }
};
