#pragma once

#include "game/abilities/general/spawn_units.h"

// Drops lightning hammers, and knows whom they have picked in this use: nobody is picked twice.
class GeneralAbilityComp_LordArgentorLightningHammer : public GeneralAbilityComp_SpawnUnits {
public:
    static void Describe(engine::TypeBuilder<GeneralAbilityComp_LordArgentorLightningHammer>& type);

    void Init(HeroUnit& general) override;

    bool HasAlreadyBeenTargetted(const LockstepEntity& entity) const;
    void AddUnitToTargettedList(LockstepEntity& entity) { m_alreadyTargettedUnits.push_back(entity); }

private:
    std::vector<EntityHandle> m_alreadyTargettedUnits;
};
