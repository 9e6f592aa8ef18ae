#pragma once

#include <set>

#include "engine/fixed/fixed_animation_curve.h"
#include "game/units/attacks/attack_info.h"
#include "game/units/attacks/hero_ability_component_base.h"

class TargetZone;

// Pulls the hero back and rushes it along a line. It hurts whatever it passes, once, and stops at a wall or an
// objective.
class HeroAbilityCompCharge : public HeroAbilityComponentBase {
public:
    static void Describe(engine::TypeBuilder<HeroAbilityCompCharge>& type);

    void Init(HeroUnit& hero) override;
    bool LockstepSimulate(Fixed timeStep) override;
    bool TriggerAbilityImpactAnim() override { return m_useImpactAnim; }
    void OnCompleted() override;

private:
    enum class ChargePhase { WindUp, Charge, Impact };

    void WindUp();
    void Charge();
    void MoveTowards(FixedVec3 point);
    bool HitsArenaEdge();  // head-on; along a wall it slides
    bool HitsObjective();  // and hurts everybody in its way

    engine::Ref<TargetZone> m_targetZone;  // goes with the hero
    FixedAnimationCurve m_windUpPullBack;  // along the charge: below 0 is backwards
    FixedAnimationCurve m_distanceOverTime;
    FixedAnimationCurve m_heightOverTime;
    KnockbackStrength m_knockbackStrength = KnockbackStrength::High;
    Fixed m_windUpTime;  // seconds, like the next two
    Fixed m_chargeTime;
    Fixed m_turnToFaceDuration;

    FixedVec3 m_initialPos;
    FixedVec3 m_chargeDir;
    Fixed m_baseHeight;
    Fixed m_startingOrientation;
    Fixed m_targetOrientation;
    Fixed m_timer;  // in this phase
    Fixed m_overallTimer;
    Fixed m_distanceTravelled;
    ChargePhase m_chargePhase = ChargePhase::WindUp;
    bool m_useImpactAnim = false;  // something stopped it
    std::set<std::int32_t> m_entitiesHit;
};
