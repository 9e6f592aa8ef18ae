/*
 * Puts a status effect on a single unit, either the current target of its own unit's targeter or
 * one passed in. With m_reevaluateTargetBeforeApply the targeter searches anew first. In the first
 * case that search decides who is hit, and a missing target, or one that is not a unit, means that
 * nothing is applied.
 */
#include "game/abilities/status/apply_on_target.h"

#include "game/units/kinds/unit_base.h"
#include "game/units/targeting/unit_targeting_component.h"

void StatusEffectApply_OnTarget::Describe(engine::TypeBuilder<StatusEffectApply_OnTarget>& type) {
    type.Class<StatusEffectApply_Base>("StatusEffectApply_OnTarget");
    ENGINE_FIELDS(m_reevaluateTargetBeforeApply);
}

void StatusEffectApply_OnTarget::ApplyStatusEffect() {
    if (!m_unit || !m_unit->Targeter()) return;
    if (m_reevaluateTargetBeforeApply) m_unit->Targeter()->FindTarget(false);
    LockstepEntity* const target = m_unit->Targeter()->Target();
    if (UnitBase* const unit = target ? target->AsUnit() : nullptr) ApplyStatusEffectToUnit(*m_unit, *unit);
}

void StatusEffectApply_OnTarget::ApplyStatusEffectOnTarget(UnitBase& target, LockstepEntity* sourceEntity) {
    if (m_reevaluateTargetBeforeApply) {
        if (!m_unit || !m_unit->Targeter()) return;
        m_unit->Targeter()->FindTarget(false);  // for its own next attack: `target` stands
    }
    ApplyStatusEffectToUnit(sourceEntity ? *sourceEntity : *m_entity, target);
}
