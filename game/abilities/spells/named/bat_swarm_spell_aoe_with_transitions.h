#pragma once

#include "game/abilities/spells/aoe_with_transitions.h"
#include "game/units/attacks/attack_info.h"

class TargetZone_Box;

// A swarm that crosses its box. Its first bats throw back whom they meet, each once; the effects do the damage.
class BatSwarm_SpellAOEWithTransitions : public SpellAOEWithTransitions {
public:
    static void Describe(engine::TypeBuilder<BatSwarm_SpellAOEWithTransitions>& type);

    void Init(LockstepEntity* parent, FixedVec3 target) override;
    void LockstepSimulate(Fixed timeStep) override;

private:
    void ThrowBackThoseAtFront();

    KnockbackStrength m_knockbackStrength = KnockbackStrength::None;
    Fixed m_lengthOfBigBatHitZone = Fixed(2);
    TargetZone_Box* m_targetBox = nullptr;
    std::vector<EntityHandle> m_entitiesHit;
};
