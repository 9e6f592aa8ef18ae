/*
 * Deals the caster's ability damage, with an optional knockback, to the units handed over by the
 * progressive rectangle. The damage is read once, in Init, so a later change of the stat doesn't
 * reach a spell under way; without a caster it is zero.
 */
#include "game/abilities/spells/named/damage_spell_progressive_rectangle.h"

#include "game/units/attacks/attack_component_base.h"

void Damage_SpellProgressiveRectangle::Describe(engine::TypeBuilder<Damage_SpellProgressiveRectangle>& type) {
    type.Class<SpellProgressiveRectangleBase>("Damage_SpellProgressiveRectangle");
    ENGINE_FIELDS(m_knockbackStrength);
}

void Damage_SpellProgressiveRectangle::Init(LockstepEntity* parent, FixedVec3 target) {
    SpellProgressiveRectangleBase::Init(parent, target);
    m_dmgPerImpact = parent ? parent->GetStatValueAsFixed(UnitStatType::AbilityDamage) : Fixed::Zero;
    m_attackComponent = GetComponent<AttackComponentBase>();
}

void Damage_SpellProgressiveRectangle::ApplyToUnitsInsideZone(const std::vector<LockstepEntity*>& entitiesInZone) {
    HitOptions hit;
    hit.knockback = m_knockbackStrength;
    hit.damageOriginPos = Position.Current();
    // Where the fall-off curve gives 0.5, a damage of 40 becomes 20 for the whole list.
    hit.customDamageAmount =
        m_usePowerFallOff ? m_dmgPerImpact * m_powerFallOff.EvaluateFixed(m_transitionPercent) : m_dmgPerImpact;
    m_attackComponent->ApplyDamageToList(entitiesInZone, hit);
}
