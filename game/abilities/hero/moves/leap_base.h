#pragma once

#include "engine/fixed/fixed_animation_curve.h"
#include "game/units/attacks/hero_ability_component_base.h"

// Throws the hero in an arc onto the target point: the farther, the higher. Nothing touches the hero on its way.
class HeroAbilityLeapBase : public HeroAbilityComponentBase {
public:
    static void Describe(engine::TypeBuilder<HeroAbilityLeapBase>& type);

    void Init(HeroUnit& hero) override;
    bool LockstepSimulate(Fixed timeStep) override;

protected:
    enum class LeapPhase { WindUp, Leap, Landing };

    FixedAnimationCurve m_horizontalDistOverTime;  // share of the way; each kind names it in its own way
    Fixed m_windUpTimeInUnscaledAnim;              // seconds
    Fixed m_airborneTimeInUnscaledAnim;

    FixedVec3 m_leapDir;
    Fixed m_relativeDistance;  // of the leap, to the longest one
    Fixed m_scaledWindUpDuration;
    Fixed m_scaledLeapDuration;
    LeapPhase m_leapPhase = LeapPhase::WindUp;

private:
    void MoveTo(Fixed leapFraction);

    FixedAnimationCurve m_leapHeightFromDistance;
    FixedAnimationCurve m_verticalDistOverTime;  // for a leap of height 1
    Fixed m_turnToFaceDuration;
    Fixed c_maxLeapRange = Fixed::CreateFromInt(50);

    FixedVec3 m_initialPos;
    FixedVec3 m_targetPos;
    Fixed m_leapHeightScale;
    Fixed m_startingOrientation;
    Fixed m_targetOrientation;
    Fixed m_timer;  // in this phase
    Fixed m_overallTimer;
};
