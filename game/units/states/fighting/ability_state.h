#pragma once

#include "game/units/states/animated_state.h"

class HeroAbilityComponentBase;
class HeroUnit;

// The use of an ability, from its start to its end: the animation calls in what the ability does.
class BT_AbilityState : public BT_AnimatedState {
public:
    static void Describe(engine::TypeBuilder<BT_AbilityState>& type);
    void Init() override;

protected:
    using BT_AnimatedState::BT_AnimatedState;

    void BeginAbility();
    bool SimulateAbility();  // by one update; whether it has finished
    void CompleteAbility();
    bool HasEndedWithItsUser() const;

    void OnImpactEvent() override;
    void OnTriggerEvent(const AnimationEventTimeLineData& event) override;

    HeroUnit* m_heroUnit = nullptr;
    HeroAbilityComponentBase* m_heroAbilityComp = nullptr;
};
