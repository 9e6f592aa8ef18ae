#pragma once

#include "game/units/attacks/attack_component_base.h"

// Its unit's attack grows stronger step by step while it goes on, and begins anew after a pause. It must come after the
// attack component on the unit's object.
class AttackDamageRamp : public ComponentBase {
public:
    static void Describe(engine::TypeBuilder<AttackDamageRamp>& type);

    void Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
              LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) override;
    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;
    void LockstepSimulate(Fixed timeStep) override;

private:
    engine::Ref<AttackComponentBase> m_attackComponent;

    Fixed m_adjustedDamageMultiplier;  // at its end
    Fixed m_warmUpDuration;            // seconds until then
    Fixed m_refreshRate;               // seconds a step
    Fixed m_refreshTimer;
    Fixed m_changePerRefresh;
    UnitStatModifier::Handle m_damageModifierData;
    Fixed m_currentModifierValue = Fixed::One;
};
