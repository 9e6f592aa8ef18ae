/*
 * Moves the hero along an arc in three phases, with LockstepSimulate turning the phase clock into
 * a fraction of the leap and MoveTo turning that fraction into a place. A second clock runs over
 * all the phases and drives only the turn. Init takes the hero out of play and turns its
 * collisions off; nothing here undoes that, so a subclass has to do it in OnCompleted.
 */
#include "game/abilities/hero/moves/leap_base.h"

#include "engine/types/fixed_curve_kind.h"
#include "game/abilities/hero/steps.h"
#include "game/units/kinds/hero_unit.h"
#include "game/units/movement/base.h"
#include "game/units/targeting/unit_targeting_component.h"

using namespace HeroAbilitySteps;

void HeroAbilityLeapBase::Describe(engine::TypeBuilder<HeroAbilityLeapBase>& type) {
    type.Class<HeroAbilityComponentBase>("HeroAbilityLeapBase");
    // m_horizontalDistOverTime isn't registered here; a subclass does that, as HeroAbilityCompLeap
    // does.
    ENGINE_FIELDS(m_leapHeightFromDistance, m_verticalDistOverTime, m_turnToFaceDuration, m_windUpTimeInUnscaledAnim,
                  m_airborneTimeInUnscaledAnim, c_maxLeapRange);
}

void HeroAbilityLeapBase::Init(HeroUnit& hero) {
    HeroAbilityComponentBase::Init(hero);
    m_initialPos = hero.Position.Current();
    m_targetPos = hero.GetAbilityParams().m_targetPos;
    const FixedVec3 leap = m_targetPos - m_initialPos;
    m_leapDir = leap.Normalized();
    // A leap of 25 with c_maxLeapRange at 50 gives 0.5, the value at which the height curve is
    // then read.
    m_relativeDistance = Progress(leap.Magnitude(), c_maxLeapRange);
    m_leapHeightScale = m_leapHeightFromDistance.EvaluateFixed(m_relativeDistance);
    // The animation's own times serve as defaults, which a subclass may replace after calling this
    // Init.
    m_scaledWindUpDuration = m_windUpTimeInUnscaledAnim;
    m_scaledLeapDuration = m_airborneTimeInUnscaledAnim;
    m_startingOrientation = hero.Orientation.Current();
    m_targetOrientation = leap.ToXZAngle();
    m_leapPhase = LeapPhase::WindUp;
    m_timer = Fixed::Zero;
    m_overallTimer = Fixed::Zero;
    SetInPlay(hero, false);
    SetCollisions(hero, false);
}

bool HeroAbilityLeapBase::LockstepSimulate(Fixed timeStep) {
    m_timer = m_timer + timeStep;
    m_overallTimer = m_overallTimer + timeStep;
    switch (m_leapPhase) {
        case LeapPhase::WindUp:
            MoveTo(Fixed::Zero);
            if (m_timer < m_scaledWindUpDuration) break;
            m_leapPhase = LeapPhase::Leap;
            m_timer = Fixed::Zero;
            break;
        case LeapPhase::Leap:
            MoveTo(Progress(m_timer, m_scaledLeapDuration));
            // The last move comes before this test, so the hero is already at the end of its arc
            // when the targeter searches.
            if (m_timer <= m_scaledLeapDuration) break;
            m_leapPhase = LeapPhase::Landing;
            if (m_hero->Targeter()) m_hero->Targeter()->FindTarget(true);
            m_hero->TriggerCameraShakeSmall();
            break;
        case LeapPhase::Landing:
            // Goes on holding the hero at the end of the leap, and lets a turn that takes longer
            // than the flight finish.
            MoveTo(Fixed::One);
            break;
    }
    return false;  // it ends with its animation
}

// The height counts from where the leap began, not from the target point: with a scale of 6 and a
// vertical curve value of 0.5, the hero is 3 above its start.
void HeroAbilityLeapBase::MoveTo(Fixed leapFraction) {
    m_hero->Orientation.SetCurrent(
        Turn(m_startingOrientation, m_targetOrientation, Progress(m_overallTimer, m_turnToFaceDuration)));
    FixedVec3 place = FixedVec3::Lerp(m_initialPos, m_targetPos, m_horizontalDistOverTime.EvaluateFixed(leapFraction));
    place.y = m_initialPos.y + m_verticalDistOverTime.EvaluateFixed(leapFraction) * m_leapHeightScale;
    m_hero->MoveComponent()->ApplyDirectMovement(place - m_hero->Position.Current());
}
