#pragma once

#include "game/units/states/animated_state.h"

// The unit dies. Its body leaves the match some time after it has come to rest; a general's stays.
class BT_Corvane_Death : public BT_AnimatedState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_Death>& type);
    BT_Corvane_Death();
    void Init() override;
    void OnStarted() override;
    engine::BehaviourStatus OnUpdated() override;
    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;

private:
    bool IsAtRest();

    Fixed m_stateTimer;  // seconds left
    bool m_haveStoppedPhysics = false;
};
