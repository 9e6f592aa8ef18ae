#pragma once

#include "game/units/states/animated_state.h"

// The unit appears: until its animation has ended it takes no part in the battle. Fails for units that come through the
// capture gate.
class BT_Corvane_Spawn : public BT_AnimatedState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_Spawn>& type);
    BT_Corvane_Spawn();
    void Init() override;
    void OnStarted() override;
    engine::BehaviourStatus OnUpdated() override;
    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;

private:
    bool ShowsEffects() const override;

    Fixed m_stateTimer;  // seconds left
};
