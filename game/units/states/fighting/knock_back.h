/*
 * Declares the state that holds a unit from its throw until it has recovered; the flight itself is
 * kept by the health component.
 */
#pragma once

#include "game/units/states/unit_state.h"

class LockstepAttackable;

// The unit is thrown, comes to rest and gets up.
class BT_Corvane_KnockBack : public BT_UnitState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_KnockBack>& type);
    void OnStarted() override;
    engine::BehaviourStatus OnUpdated() override;
    void OnEnded() override;
    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;

private:
    LockstepAttackable& Health() const;
    bool HasRecovered();

    // Counts only while the unit is at rest.
    Fixed m_recoveryTimer;  // seconds
    bool m_hasRecoveryAnim = false;
    bool m_hasPlayedRecoveryAnim = false;
};
