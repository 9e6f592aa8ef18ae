#pragma once

#include "game/units/states/fighting/attack.h"

class MoveComponentCharge;
class UnitCharge;

// The one blow at the end of a charge.
class BT_Corvane_ChargeAttack : public BT_Corvane_Attack {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_ChargeAttack>& type);
    void Init() override;
    void OnStarted() override;
    void OnEnded() override { m_running = false; }
    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;

private:
    void OnAttackTimelineFinish() override;

    UnitCharge* m_charger = nullptr;                  // the unit, if it is one
    MoveComponentCharge* m_moveChargeComp = nullptr;  // its movement, if it charges
};
