#pragma once

#include <string>
#include <vector>

#include "game/abilities/general/vesperine_life_drain_view.h"
#include "game/abilities/hero/single_target.h"
#include "game/abilities/hero/summons/spawn.h"

// Replaces the troop of the hero's passive by units whose lives are linked to the hero's. One that dies is replaced by
// the passive; all of them die with the hero or when their time is over, which may be long after the ability.
class HeroAbilityCompSpawnLadyMirewen : public TargetingOwnHero<HeroAbilityCompSpawn> {
public:
    static void Describe(engine::TypeBuilder<HeroAbilityCompSpawnLadyMirewen>& type);

    void Init(HeroUnit& hero) override;
    void PassiveInit() override { m_linkedUnits.clear(); }
    bool LockstepPassiveSimulate(Fixed timeStep) override;
    void DoSpawning() override;
    void AddSpawnedUnit(UnitBase& unit) override;
    void OnUpdate() override;  // the links, as they are shown

private:
    void ReplaceTheDead();
    void ShowReplacement();
    void KillSpawnedUnits();

    Fixed m_abilityDurationPadding;  // seconds beyond the stat
    std::string m_effectIdOnMinionRespawn;
    std::string m_audioOnRespawn;

    std::vector<LifeDrainVictim> m_linkedUnits;
    Fixed m_abilityDuration;
    Fixed m_abilityTimer;
    bool m_respawnEffectPlayed = false;
};
