/*
 * Brings a flying hero down beside its target in three phases: it waits and turns, leaps along a
 * line, then stays put for the slam. LockstepSimulate drives the first two phases through
 * MoveTowards, while the animation's impact calls OnImpactEvent to spawn the unit. Turn and height
 * run on the clock of the whole move, the way along the line on the clock of the phase. What Init
 * switches off comes back in two parts, at the impact and on completion.
 */
#include "game/abilities/hero/moves/crimsonbrute_slam.h"

#include "engine/types/fixed_curve_kind.h"
#include "game/abilities/hero/steps.h"
#include "game/sim/entities/entity_manager.h"
#include "game/units/kinds/hero_unit.h"
#include "game/units/movement/base.h"
#include "game/units/targeting/unit_targeting_component.h"

using namespace HeroAbilitySteps;

void HeroAbilityCompCrimsonbruteSlam::Describe(engine::TypeBuilder<HeroAbilityCompCrimsonbruteSlam>& type) {
    type.Class<HeroAbilityComponentBase>("HeroAbilityCompCrimsonbruteSlam");
    ENGINE_FIELDS(m_horizontalDistOverTime, m_verticalDistOverTime, m_turnToFaceDuration, m_windUpDuration,
                  m_leapDuration, m_descentDuration, m_ofsBetweenUnitAndTarget);
}

void HeroAbilityCompCrimsonbruteSlam::Init(HeroUnit& hero) {
    HeroAbilityComponentBase::Init(hero);
    const FixedVec3 target = hero.GetAbilityParams().m_targetPos;
    m_initialPos = hero.Position.Current();
    FixedVec3 direction = target - m_initialPos;
    // Leaves a level direction, so that a height difference doesn't shorten the offset along the
    // ground.
    direction.y = Fixed::Zero;
    m_impactOffset = direction.Normalized() * m_ofsBetweenUnitAndTarget;
    // With the hero at x = 0, the target at x = 10 and an offset of 2, it lands at 8 and
    // m_impactOffset is 2 along x.
    m_destPos = target - m_impactOffset;
    m_initialHeight = FlyingHeight(hero);
    m_startingOrientation = hero.Orientation.Current();
    m_targetOrientation = direction.ToXZAngle();
    m_phase = Phase::WindUp;
    m_timer = Fixed::Zero;
    m_overallTimer = Fixed::Zero;
    SetInPlay(hero, false);
    SetCollisions(hero, false);
}

bool HeroAbilityCompCrimsonbruteSlam::LockstepSimulate(Fixed timeStep) {
    m_timer = m_timer + timeStep;
    m_overallTimer = m_overallTimer + timeStep;
    if (m_phase == Phase::WindUp) {
        if (m_timer >= m_windUpDuration) {
            m_phase = Phase::FlyingLeap;
            m_timer = Fixed::Zero;
        }
        // Keeps the hero over its starting point, but the call is still needed for the turn and
        // the height.
        MoveTowards(m_initialPos);
    } else if (m_phase == Phase::FlyingLeap) {
        const Fixed share = m_horizontalDistOverTime.EvaluateFixed(Progress(m_timer, m_leapDuration));
        MoveTowards(FixedVec3::Lerp(m_initialPos, m_destPos, share));
        // No phase after this one moves the hero, so the turn and the descent must be over by now.
        // Both count from the start of the ability: with a wind-up of 0.5 and a leap of 1, they
        // have about 1.5 seconds.
        if (m_timer >= m_leapDuration) {
            m_phase = Phase::Slam;
            m_timer = Fixed::Zero;
            if (m_hero->Targeter()) m_hero->Targeter()->FindTarget(false);
        }
    }
    return false;  // it ends with its animation
}

void HeroAbilityCompCrimsonbruteSlam::MoveTowards(FixedVec3 point) {
    m_hero->Orientation.SetCurrent(
        Turn(m_startingOrientation, m_targetOrientation, Progress(m_overallTimer, m_turnToFaceDuration)));
    const Fixed height = m_verticalDistOverTime.EvaluateFixed(Progress(m_overallTimer, m_descentDuration));
    // Replaces the height of the point passed in. With a flying height of 4, a curve value of 0.25
    // gives 1, and 0 puts the hero at height 0.
    point.y = Fixed::Lerp(Fixed::Zero, m_initialHeight, height);
    m_hero->MoveComponent()->ApplyDirectMovement(point - m_hero->Position.Current());
}

// Gives back collisions and ends invincibility at once; moving and being targeted wait for
// OnCompleted.
void HeroAbilityCompCrimsonbruteSlam::OnImpactEvent() {
    SetCollisions(*m_hero, true);
    SetInvincible(*m_hero, false);
    // Adds the offset that Init took off, so a hero standing at 8 puts the unit at 10, on the
    // target.
    m_hero->EntityManager()->SpawnUnit(UnitIdToSpawn(*m_hero), m_hero, m_hero->Position.Current() + m_impactOffset);
    m_hero->TriggerCameraShakeBig();
}

void HeroAbilityCompCrimsonbruteSlam::OnCompleted() {
    SetAllowedToMove(*m_hero, true);
    m_hero->SetIsTargetable(true);
}
