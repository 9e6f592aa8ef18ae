#pragma once

#include "game/abilities/hero/single_target.h"
#include "game/abilities/hero/summons/spawn.h"

// Brings units into the arena by a card that is placed on the hero itself.
class HeroAbilityCompSpawnTargetSelf : public TargetingOwnHero<HeroAbilityCompSpawn> {
public:
    static void Describe(engine::TypeBuilder<HeroAbilityCompSpawnTargetSelf>& type) {
        type.Class<HeroAbilityCompSpawn>("HeroAbilityCompSpawnTargetSelf");
    }
};
