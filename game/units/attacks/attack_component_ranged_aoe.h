#pragma once

#include "game/units/attacks/attack_component_base.h"

// A shot that splashes: its target takes the full damage, the nearest others around it a share.
class AttackComponentRangedAOE : public AttackComponentBase {
public:
    static void Describe(engine::TypeBuilder<AttackComponentRangedAOE>& type);

    void Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
              LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) override;
    void ApplyRangedDamage(LockstepEntity* primaryTarget, KnockbackStrength strength, FixedVec3 damageOriginPos,
                           const AltDamageInfo* altDamage = nullptr) override;

private:
    void FindTargets(const LockstepEntity& primaryTarget);
    void ShowSecondaryImpact(const LockstepEntity& victim) const;

    Fixed m_splashRange;
    int m_maxTargets = 0;                  // nearest first, the primary target included; 0: all
    Fixed m_secondaryTargetDamagePercent;  // as a fraction
    engine::Ref<engine::SceneObject> m_secondaryImpactTemplate;

    std::vector<LockstepEntity*> m_targets;  // of the last impact, nearest first
};
