/*
 * Declares a wait whose length comes from the behaviour tree and which counts in fixed-point time.
 */
#pragma once

#include "engine/behaviour/behaviour_tree.h"
#include "engine/fixed/fixed.h"
#include "game/units/states/qm_base_state.h"

using SharedFixed = engine::Shared<Fixed>;

// Waits in simulated time.
class BT_Corvane_WaitLockstep : public BT_QMBaseState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_WaitLockstep>& type);
    void OnStarted() override;
    engine::BehaviourStatus OnUpdated() override;
    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;

private:
    // Looked up in the tree at each start.
    SharedFixed m_waitDuration;  // seconds
    // Seconds left, 0 or less once the wait is over.
    Fixed m_timer;
};
