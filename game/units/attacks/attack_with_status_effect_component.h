#pragma once

#include "game/units/attacks/attack_component_base.h"
#include "game/units/health/status_effects.h"

// For shots: whom one hits also takes a status effect. A unit that strikes by its behaviour tree has an
// AttackOverTimeWithStatusEffectComponent.
class AttackWithStatusEffectComponent : public AttackComponentBase {
public:
    static void Describe(engine::TypeBuilder<AttackWithStatusEffectComponent>& type);

    void Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
              LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) override;

protected:
    void OnApplyDamage(LockstepEntity& victim) override;

private:
    StatusEffectType m_statusEffectType = StatusEffectType::Poison;

    // Taken at launch: a shot may outlive its shooter.
    EntityHandle m_statSource;
    StatusEffectStrength m_strength;
};
