#pragma once

#include "game/abilities/spells/base.h"

class AttackOverTimeComponent;

// A spell that acts on its area for a time, through its effects and its attack.
class SpellAOE : public SpellBase {
public:
    static void Describe(engine::TypeBuilder<SpellAOE>& type);

    void Init(LockstepEntity* parent, FixedVec3 target) override;
    void DeInit() override;
    void LockstepSimulate(Fixed timeStep) override;
    void ApplyUnitDefinition(const UnitDefinition* definition) override;

    // An effect may set it during Init; else it comes from the stats. In seconds.
    void SetTimeToLive(Fixed timeToLive) { m_timeToLive = timeToLive; }
    Fixed RemainingTimeToLive() const { return m_timeToLive; }

private:
    // On a child object: on the spell's own, the entity would step it a second time.
    engine::Ref<AttackOverTimeComponent> m_attackComp;
    Fixed m_timeToLive;
};
