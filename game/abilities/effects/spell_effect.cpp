/*
 * Holds what the spell effects have in common: setup, the switch with its sound, and helpers for
 * targets, stats and healing the caster. Init looks up the components beside it on the same object
 * and then hands over to the derived class through InitEffect. Zone and attack component may both
 * be absent, and the helpers here allow for that.
 */
#include "game/abilities/effects/spell_effect.h"

#include "game/abilities/zones/target_zone.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/attacks/attack_component_base.h"
#include "game/units/health/lockstep_attackable.h"

void SpellEffect::Describe(engine::TypeBuilder<SpellEffect>& type) {
    type.Class<ComponentBase>("SpellEffect");
    ENGINE_FIELDS(m_audioOnEnable, m_audioFadeOutLength);
}

void SpellEffect::Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
                       LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) {
    m_effectEnabled = false;
    ComponentBase::Init(entity, parentEntityRef, target, entityMgr, player, speedModifier);
    // Both lookups must come before InitEffect, whose overrides already use the zone.
    m_targetZone = GetComponent<TargetZone>();
    m_attackComponent = GetComponent<AttackComponentBase>();
    InitEffect(*entity, entity->GetUnitDefinition());
}

void SpellEffect::DeInit() {
    ComponentBase::DeInit();
    DeInitEffect();
}

void SpellEffect::EnableEffect(bool enabled, std::optional<Fixed> /*duration*/) {
    m_effectEnabled = enabled;
    // An effect without a sound is still switched; it just has nothing to play or stop.
    if (m_audioOnEnable.empty()) return;
    Present([&](BattleSound& sound) {
        // The sound is tied to this effect, so stopping needs no name.
        if (!enabled) return sound.StopSound(*this, m_audioFadeOutLength);
        sound.SwitchSound(*this, m_audioOnEnable, *m_entity, m_audioFadeOutLength);
    });
}

std::vector<LockstepEntity*> SpellEffect::TargetsInZone() const {
    return m_targetZone ? m_targetZone->GetTargetEntities() : std::vector<LockstepEntity*>();
}

Fixed SpellEffect::DamageStat(UnitStatType type) const {
    const bool fromCaster = m_attackComponent && m_attackComponent->UseAttackDataFromParent();
    // A caster that is gone or was never there leads back to the spell's own stats.
    const LockstepEntity* const caster = fromCaster ? m_entity->Parent() : nullptr;
    return (caster ? *caster : *m_entity).GetStatValueAsFixed(type, Fixed());
}

void SpellEffect::HealCaster(Fixed healthPerVictim, std::size_t victims) {
    LockstepEntity* const caster = m_entity->Parent();
    if (victims == 0 || !caster || !caster->IsAttackable()) return;
    // The heal is given as one sum: 5 per victim and 3 victims make a single heal of 15, with the
    // spell as its source.
    LockstepAttackable::Of(*caster)->ApplyHeal(m_entity, healthPerVictim * victims);
}
