#pragma once

#include "engine/shown/models/particle_system.h"
#include "game/abilities/general/base.h"

// Strikes every enemy on the field at once, towers and the other general too.
class GeneralAbilityCompAttackArena : public GeneralAbilityComp_Base {
public:
    static void Describe(engine::TypeBuilder<GeneralAbilityCompAttackArena>& type);

    void Init(HeroUnit& general) override;
    bool LockstepSimulate(Fixed timeStep) override;

private:
    void Strike();

    std::vector<engine::Ref<engine::ParticleSystem>> m_vfxs;
    bool m_damagePerformed = false;  // in this use
};
