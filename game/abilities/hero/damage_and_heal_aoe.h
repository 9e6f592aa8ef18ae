/*
 * Pairs a damaging strike with a healing one, each with its own targeting component and its own
 * effect shown on the units it reaches.
 */
#pragma once

#include "engine/objects/scene_object.h"
#include "game/units/attacks/attack_info.h"
#include "game/units/attacks/hero_ability_component_base.h"

class TargetingComponent;

// At each impact of its animation, hurts enemies and heals friends around the target point.
class HeroAbilityCompDamageAndHealAOE : public HeroAbilityComponentBase {
public:
    static void Describe(engine::TypeBuilder<HeroAbilityCompDamageAndHealAOE>& type);

    void Init(HeroUnit& hero) override;
    void OnImpactEvent() override;

private:
    void Heal(FixedVec3 centre, Fixed radius);

    // Chooses who is hurt, and m_healTargetingComponent who is healed. Both are dereferenced at
    // each impact, so both must be set.
    engine::Ref<TargetingComponent> m_damageTargetingComponent;
    engine::Ref<TargetingComponent> m_healTargetingComponent;
    KnockbackStrength m_knockbackStrength = KnockbackStrength::None;
    bool m_healSelf = false;
    engine::Ref<engine::SceneObject> m_unitDamageVFX;
    engine::Ref<engine::SceneObject> m_unitHealVFX;
};
