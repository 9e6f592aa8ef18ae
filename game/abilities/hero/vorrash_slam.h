#pragma once

#include <string>

#include "game/abilities/hero/moves/leap_base.h"
#include "game/units/attacks/attack_info.h"

class TargetingComponent;

// Leaps onto the target and strikes the ground just beyond it, which costs the hero some of its own health.
class HeroAbilityCompVorrashSlam : public HeroAbilityLeapBase {
public:
    static void Describe(engine::TypeBuilder<HeroAbilityCompVorrashSlam>& type);

    void Init(HeroUnit& hero) override;
    bool LockstepSimulate(Fixed timeStep) override;
    void OnImpactEvent() override;
    void OnCompleted() override;

private:
    void HurtItself();

    engine::Ref<TargetingComponent> m_targetingComponent;
    Fixed m_ofsBetweenUnitAndTarget;
    KnockbackStrength m_knockbackStrength = KnockbackStrength::None;
    std::string m_windUpAudio;
    std::string m_leapAudio;
    std::string m_landAudio;

    bool m_waitingToPlayAudioInPhase = false;
};
