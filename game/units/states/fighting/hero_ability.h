#pragma once

#include "game/units/states/fighting/ability_state.h"

// A hero uses its ability. Frozen before the effect has started, the hero waits, exposed, and goes on afterwards.
class BT_Corvane_HeroAbility : public BT_AbilityState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_HeroAbility>& type);
    BT_Corvane_HeroAbility();
    void Init() override;
    void OnStarted() override;
    engine::BehaviourStatus OnUpdated() override;
    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;

    enum class AbilityPhase { Inactive, Main, Impact };
    void BeginImpactPhase();

private:
    FixedVec3 EffectPlace(const AnimationEventTimeLineData& event) const override;
    void Wait();
    void GoOn();

    AbilityPhase m_phase = AbilityPhase::Inactive;
    bool m_unitIsfrozen = false;
    bool m_cachedInvincible = false;  // before the freeze
    bool m_cachedTargetable = false;
};
