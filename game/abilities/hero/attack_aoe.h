/*
 * An area attack whose fields fall into two groups: those up to m_groundSmashVfx are settings
 * registered in Describe, and those after it are state that Init sets anew for each use.
 */
#pragma once

#include <string>

#include "engine/objects/scene_object.h"
#include "game/units/attacks/attack_info.h"
#include "game/units/attacks/hero_ability_component_base.h"

class StatusEffectApply_AOE;
class TargetingComponent;

// Strikes everybody around the target point at a set moment.
class HeroAbilityCompAttackAOE : public HeroAbilityComponentBase {
public:
    static void Describe(engine::TypeBuilder<HeroAbilityCompAttackAOE>& type);

    void Init(HeroUnit& hero) override;
    bool LockstepSimulate(Fixed timeStep) override;

private:
    void Strike();

    // Must be set, since Strike dereferences it directly.
    engine::Ref<TargetingComponent> m_targetingComponent;
    KnockbackStrength m_knockbackStrength = KnockbackStrength::None;
    engine::Ref<StatusEffectApply_AOE> m_statusEffectApply;  // none: it only hurts
    Fixed m_damageTime;                                      // seconds after the start
    // Measured on the same clock as m_damageTime but tested on its own, so either may come first.
    Fixed m_summonVfxTime;
    std::string m_effectID;
    engine::Ref<engine::SceneObject> m_groundSmashVfx;

    Fixed m_progressTimer;
    Fixed m_abilityTotalTime;
    bool m_summonVFXPerformed = false;
    bool m_damagePerformed = false;
};
