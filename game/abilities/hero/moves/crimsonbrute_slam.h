#pragma once

#include <string>

#include "engine/fixed/fixed_animation_curve.h"
#include "game/units/attacks/hero_ability_component_base.h"

// A flying hero dives to just before the target, and a unit appears at the target itself.
class HeroAbilityCompCrimsonbruteSlam : public HeroAbilityComponentBase {
public:
    static void Describe(engine::TypeBuilder<HeroAbilityCompCrimsonbruteSlam>& type);

    void Init(HeroUnit& hero) override;
    bool LockstepSimulate(Fixed timeStep) override;
    void OnImpactEvent() override;
    void OnCompleted() override;

private:
    enum class Phase { WindUp, FlyingLeap, Slam };

    void MoveTowards(FixedVec3 point);

    FixedAnimationCurve m_horizontalDistOverTime;  // share of the way
    FixedAnimationCurve m_verticalDistOverTime;    // share of the flying height
    Fixed m_turnToFaceDuration;                    // seconds, like the next three
    Fixed m_windUpDuration;
    Fixed m_leapDuration;
    Fixed m_descentDuration;
    Fixed m_ofsBetweenUnitAndTarget;

    FixedVec3 m_initialPos;
    FixedVec3 m_destPos;
    FixedVec3 m_impactOffset;  // from where it lands to the target
    Fixed m_initialHeight;
    Fixed m_startingOrientation;
    Fixed m_targetOrientation;
    Fixed m_timer;  // in this phase
    Fixed m_overallTimer;
    Phase m_phase = Phase::WindUp;
};
