#pragma once

#include "game/units/states/animated_state.h"

class HeroUnit;

// A hero stands for one pass of its idle animation, whose impact may set off its passive ability.
class BT_Corvane_Idle : public BT_AnimatedState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_Idle>& type);
    BT_Corvane_Idle();
    void Init() override;
    void OnStarted() override;
    engine::BehaviourStatus OnUpdated() override;
    void OnEnded() override {}

private:
    FixedVec3 EffectPlace(const AnimationEventTimeLineData& event) const override;
    void OnImpactEvent() override;

    HeroUnit* m_hero = nullptr;
    Fixed m_timeSinceStartingState;
    Fixed m_stateDuration = Fixed::One;
};
