/*
 * Declares the state between waking and being up, timed by its animation.
 */
#pragma once

#include "game/units/states/animated_state.h"

// A unit that was dormant gets up.
class BT_Corvane_Inactive_Exit : public BT_AnimatedState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_Inactive_Exit>& type);
    // No right is named, so the defaults of EventRights apply.
    BT_Corvane_Inactive_Exit() : BT_AnimatedState(EventRights()) {}
    void OnStarted() override;
    engine::BehaviourStatus OnUpdated() override;
    void OnEnded() override {}

private:
    // Counts up from 0 at each start.
    Fixed m_timer;  // seconds
};
