/*
 * Gives a shot's victims a status effect whose strength was fixed at launch. Init stores the
 * source and the strength, and each later hit passes both on, so a change in the shooter's stats
 * during the flight doesn't alter the effect.
 */
#include "game/units/attacks/attack_with_status_effect_component.h"

#include "game/units/kinds/unit_base.h"

void AttackWithStatusEffectComponent::Describe(engine::TypeBuilder<AttackWithStatusEffectComponent>& type) {
    type.Class<AttackComponentBase>("AttackWithStatusEffectComponent");
    ENGINE_FIELDS(m_statusEffectType);
}

void AttackWithStatusEffectComponent::Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef,
                                           FixedVec3 target, LockstepEntityManager* entityMgr, MatchPlayer* player,
                                           Fixed speedModifier) {
    AttackComponentBase::Init(entity, parentEntityRef, target, entityMgr, player, speedModifier);
    // Asked for only after the base's Init has set up the component.
    LockstepEntity& source = DamageSourceEntity();
    m_statSource = source;
    const StatusEffectData* const data = StatusEffectCollection::DataForType(m_statusEffectType);
    // A type without data leaves a default strength, which goes unused, since OnApplyDamage looks
    // the data up again and adds nothing without it.
    m_strength = data ? StatusEffectStrength::Of(source, *data) : StatusEffectStrength();
}

void AttackWithStatusEffectComponent::OnApplyDamage(LockstepEntity& victim) {
    AttackComponentBase::OnApplyDamage(victim);
    UnitBase* const unit = victim.AsUnit();
    StatusEffectData* const data = StatusEffectCollection::DataForType(m_statusEffectType);
    if (unit && data) unit->GetStatusEffectManager()->AddStatusEffect(*data, m_strength, m_statSource.Get());
}
