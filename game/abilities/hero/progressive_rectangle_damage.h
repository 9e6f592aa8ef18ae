#pragma once

#include <set>

#include "engine/fixed/fixed_animation_curve.h"
#include "engine/objects/scene_object.h"
#include "game/abilities/zones/rectangle_sweep.h"
#include "game/units/attacks/attack_info.h"
#include "game/units/attacks/hero_ability_component_base.h"

class TargetingComponent;

// Sweeps a band over the ground in front of the hero, which strikes everybody it reaches once and may slow them.
class HeroAbilityCompProgressiveRectangleDamage : public HeroAbilityComponentBase {
public:
    static void Describe(engine::TypeBuilder<HeroAbilityCompProgressiveRectangleDamage>& type);

    void Init(HeroUnit& hero) override;
    bool LockstepSimulate(Fixed timeStep) override;
    void OnTriggerEvent(std::string_view id) override;

private:
    void Strike();
    void Slow(std::vector<LockstepEntity*> struck);  // objectives can't be slowed

    engine::Ref<TargetingComponent> m_targetingComponent;
    RadiusCheckType m_radiusCheckType = RadiusCheckType::Touching;
    KnockbackStrength m_knockbackStrength = KnockbackStrength::None;
    bool m_applySlowdownStatusEffect = false;
    bool m_usePowerFallOff = false;
    FixedAnimationCurve m_powerFallOff;
    bool m_startOnTrigger = false;  // it waits for the event "Ability" of the animation
    FixedAnimationCurve m_progressCurve;
    Fixed m_nearWidth;
    Fixed m_farWidth;
    Fixed m_length;
    Fixed m_damageZoneWidth;  // the band's, along the sides
    engine::Ref<engine::SceneObject> m_vfxParent;

    Fixed m_abilityTotalTime;
    Fixed m_progressTimer;
    bool m_started = false;
    Fixed m_timeAbilityStarted;
    Fixed m_transitionPercent;  // of the sweep
    RectangleSweep m_sweep;
    std::set<std::int32_t> m_entitiesAttacked;
};
