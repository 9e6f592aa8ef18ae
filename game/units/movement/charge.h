#pragma once

#include <memory>
#include <string>

#include "game/units/movement/ground.h"

class EffectGroup;

// Breaks into a charge after walking for a while, and keeps it until it stops short of its target or has struck.
class MoveComponentCharge : public MoveComponentGround {
public:
    static void Describe(engine::TypeBuilder<MoveComponentCharge>& type);

    void Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
              LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) override;
    void LockstepSimulate(Fixed timeStep) override;

    bool BT_CanCharge() const override { return true; }
    bool BT_IsCharging() const { return m_isCharging; }
    void ResetCharge();

private:
    void CheckCharge(Fixed timeStep);
    void StartCharge();
    void ShowCharge(bool charging);

    std::string m_audioId_chargeMovementId;
    bool m_canCharge = false;
    bool m_isCharging = false;
    Fixed m_chargeWindupTime = Fixed::One;  // seconds of walking before it
    Fixed m_chargeTimer;
    Fixed m_chargeMovementSpeed;
    Fixed m_nonChargeMovementSpeed;
    std::shared_ptr<EffectGroup> m_activeChargeEffectGroup;
};
