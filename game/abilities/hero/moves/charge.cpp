/*
 * Drives a charge through three phases: a wind-up along a curve, the rush itself, and the impact.
 * LockstepSimulate advances two clocks, one for the phase and one for the whole move, and hands
 * the step to WindUp or Charge, which both place the hero through MoveTowards. During the rush
 * HitsArenaEdge and HitsObjective decide whether it stops early. Init takes the hero out of play
 * and turns its collisions off, and OnCompleted has to undo both.
 */
#include "game/abilities/hero/moves/charge.h"

#include "engine/types/fixed_curve_kind.h"
#include "game/abilities/hero/steps.h"
#include "game/abilities/zones/ability_hits.h"
#include "game/abilities/zones/target_zone.h"
#include "game/units/kinds/hero_unit.h"
#include "game/units/movement/base.h"
#include "game/units/movement/lockstep_collider.h"
#include "game/units/targeting/unit_targeting_component.h"

using namespace HeroAbilitySteps;

void HeroAbilityCompCharge::Describe(engine::TypeBuilder<HeroAbilityCompCharge>& type) {
    type.Class<HeroAbilityComponentBase>("HeroAbilityCompCharge");
    ENGINE_FIELDS(m_targetZone, m_windUpPullBack, m_distanceOverTime, m_heightOverTime, m_knockbackStrength,
                  m_windUpTime, m_chargeTime, m_turnToFaceDuration);
}

void HeroAbilityCompCharge::Init(HeroUnit& hero) {
    HeroAbilityComponentBase::Init(hero);
    m_initialPos = hero.Position.Current();
    // Fixed here for the whole charge: a target that moves later doesn't bend the path.
    m_chargeDir = (hero.GetAbilityParams().m_targetPos - m_initialPos).Normalized();
    m_baseHeight = FlyingHeight(hero);
    m_startingOrientation = hero.Orientation.Current();
    m_targetOrientation = m_chargeDir.ToXZAngle();
    m_timer = Fixed::Zero;
    m_overallTimer = Fixed::Zero;
    m_distanceTravelled = Fixed::Zero;
    m_chargePhase = ChargePhase::WindUp;
    m_useImpactAnim = false;
    // Without this, units hit in an earlier use would be passed over in this one.
    m_entitiesHit.clear();
    SetInPlay(hero, false);
    SetCollisions(hero, false);
    m_targetZone->Init(hero.GetUnitDefinition(), hero.Ref());
    m_targetZone->SetTransitionPercent(Fixed::One, false);
}

bool HeroAbilityCompCharge::LockstepSimulate(Fixed timeStep) {
    // After a collision it ends with the impact animation.
    if (m_chargePhase == ChargePhase::Impact) return !m_useImpactAnim;
    m_timer = m_timer + timeStep;
    m_overallTimer = m_overallTimer + timeStep;
    if (m_chargePhase == ChargePhase::WindUp) {
        WindUp();
    } else {
        Charge();
    }
    return false;
}

// The step that ends the wind-up has just reset the timer, so it reads the curve at 0, and that
// sets where the charge starts from.
void HeroAbilityCompCharge::WindUp() {
    if (m_timer >= m_windUpTime) {
        m_chargePhase = ChargePhase::Charge;
        m_timer = Fixed::Zero;
    }
    const Fixed progress = m_timer > 0 ? Progress(m_timer, m_windUpTime) : Fixed::Zero;
    MoveTowards(m_initialPos + m_chargeDir * m_windUpPullBack.EvaluateFixed(progress));
}

// Moves by the difference between the distance due now and the distance already made. With a
// chargeDistance of 10 and curve values of 0.3 and then 0.5, the second step moves 5 - 3 = 2. It
// adds this to the current position, so a push away from a wall is kept.
void HeroAbilityCompCharge::Charge() {
    const Fixed distance = DefinedNumber(*m_hero, "chargeDistance", Fixed::Zero) *
                           m_distanceOverTime.EvaluateFixed(Progress(m_timer, m_chargeTime));
    MoveTowards(m_hero->Position.Current() + m_chargeDir * (distance - m_distanceTravelled));
    m_distanceTravelled = distance;
    // Once the time is up the charge ends with m_useImpactAnim still false, and the next step
    // reports it as finished.
    if (m_timer < m_chargeTime) {
        if (!HitsArenaEdge() && !HitsObjective()) return;
        m_useImpactAnim = true;
        m_hero->TriggerCameraShakeMedium();
    }
    m_chargePhase = ChargePhase::Impact;
    if (m_hero->Targeter()) m_hero->Targeter()->FindTarget(false);
}

// The height passed in is dropped. The new one blends from the current height by the same share as
// the turn: from 2 towards 3 at half the turn gives 2.5, and with the turn complete the hero
// follows the height curve exactly.
void HeroAbilityCompCharge::MoveTowards(FixedVec3 point) {
    const Fixed turned = Progress(m_overallTimer, m_turnToFaceDuration);
    m_hero->Orientation.SetCurrent(Turn(m_startingOrientation, m_targetOrientation, turned));
    const FixedVec3 place = m_hero->Position.Current();
    const Fixed height = m_heightOverTime.EvaluateFixed(Progress(m_overallTimer, m_windUpTime + m_chargeTime));
    point.y = Fixed::Lerp(place.y, m_baseHeight + height, turned);
    m_hero->MoveComponent()->ApplyDirectMovement(point - place);
}

bool HeroAbilityCompCharge::HitsArenaEdge() {
    LockstepCollider* collider = LockstepCollider::Of(*m_hero);
    if (!collider) return false;
    const FixedVec3 pushedOut = collider->DoSDFCollisions(m_hero->Position.Current());
    const EnvGrid::Sampler& edge = collider->ArenaSample();
    // Compares squares, so the sign of the distance plays no part.
    if (edge.m_sdfDistance * edge.m_sdfDistance >= collider->CollisionRadius * collider->CollisionRadius) return false;
    // For a level charge this is -1 straight into the wall and 0 along it. At -0.4 the hero is
    // pushed out and goes on; at -0.8 it is pushed out and the charge stops. The limit of -0.5
    // lies 60 degrees from head-on.
    const Fixed against = FixedVec2::Dot(m_chargeDir.xz(), edge.m_sdfNormal);
    if (against >= 0) return false;
    m_hero->Position.SetCurrent(pushedOut);
    return against < -Fixed::Half;
}

// Does more than test: each entity in the zone that this charge hasn't hit yet takes damage here.
bool HeroAbilityCompCharge::HitsObjective() {
    const Fixed passingDamage = m_hero->GetStatValueAsFixed(UnitStatType::AbilitySplashDamage, Fixed::Zero);
    const Fixed impactDamage = m_hero->GetStatValueAsFixed(UnitStatType::AbilityDamage, Fixed::Zero);
    bool hasHitObjective = false;
    const std::vector<LockstepEntity*> inTheWay = m_targetZone->GetTargetEntities();  // hits may ask the zone again
    for (LockstepEntity* entity : inTheWay) {
        // insert reports false for an entity already in the set, which keeps it to one hit per
        // charge though it may stay in the zone for many steps.
        if (!m_entitiesHit.insert(entity->EntityId()).second) continue;
        // Only the first objective found takes the impact damage; a second one in the same step
        // takes the passing damage.
        const bool stopsHere = !hasHitObjective && LockstepEntityManager::SubtypeContainsMask(entity->UnitSubtypes,
                                                                                              UnitSubTypes::Objective);
        hasHitObjective |= stopsHere;
        HitFor(*m_hero, *m_hero, {&entity, 1}, stopsHere ? impactDamage : passingDamage,
               {.knockback = m_knockbackStrength, .damageOriginPos = m_hero->Position.Current()});
    }
    return hasHitObjective;
}

void HeroAbilityCompCharge::OnCompleted() {
    SetInPlay(*m_hero, true);
    SetCollisions(*m_hero, true);
}
