#pragma once

#include "game/units/states/animated_state.h"

class HeroUnit;

// Lets the unit walk until it is close enough, or something else is due. Its movement component does the walking.
class BT_Corvane_MoveToTarget : public BT_AnimatedState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_MoveToTarget>& type);
    BT_Corvane_MoveToTarget();
    void Init() override;
    engine::BehaviourStatus OnUpdated() override;
    void OnEnded() override {}  // the footsteps go on where they stopped
    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;

private:
    bool IsSomethingElseDue() const;

    HeroUnit* m_heroUnit = nullptr;  // the unit, if it is one
};
