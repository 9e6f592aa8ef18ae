#pragma once

#include "game/abilities/hero/summons/spawn.h"

// Brings units into the arena, and heals the hero from the event "heal" of its animation to the end.
class HeroAbilityCompSpawnAndSelfHeal : public HeroAbilityCompSpawn {
public:
    static void Describe(engine::TypeBuilder<HeroAbilityCompSpawnAndSelfHeal>& type);

    void Init(HeroUnit& hero) override;
    void OnTriggerEvent(std::string_view id) override;
    bool LockstepSimulate(Fixed timeStep) override;

private:
    Fixed m_healDuration;  // seconds in which all that the hero lacks would come back
    Fixed m_healRate;      // each second; 0 while it doesn't heal
};
