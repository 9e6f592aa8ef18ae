/*
 * Looks up the data and strength of the configured status effect when the spell starts, then gives
 * it to those in the zone either once or through a TickManager::TickInstance.
 */
#include "game/abilities/effects/apply_status_effect.h"

#include "game/sim/entities/entity.h"

void SpellEffect_ApplyStatusEffect::Describe(engine::TypeBuilder<SpellEffect_ApplyStatusEffect>& type) {
    type.Class<SpellEffect_StatusEffect>("SpellEffect_ApplyStatusEffect");
    ENGINE_FIELDS(m_statusEffectType, m_useTickRate);
}

void SpellEffect_ApplyStatusEffect::InitEffect(LockstepEntity& entity, const UnitDefinition* unitDef) {
    SpellEffect_StatusEffect::InitEffect(entity, unitDef);
    m_statusEffectData = StatusEffectCollection::DataForType(m_statusEffectType);
    if (m_statusEffectData) m_strength = StatusEffectStrength::Of(entity, *m_statusEffectData);
    // Drops the tick of an earlier cast, so that without m_useTickRate the one-time path is taken.
    m_tick.reset();
    if (!m_useTickRate) return;
    m_tick.emplace(entity.GetStatValueAsFixed(UnitStatType::AbilityTickRate, Fixed()),
                   [this] { SearchTargetsAndApplyEffect(); });
}

void SpellEffect_ApplyStatusEffect::LockstepSimulate(Fixed timeStep) {
    if (!m_effectEnabled) return;
    if (m_tick) return m_tick->LockstepSimulate(timeStep);
    SearchTargetsAndApplyEffect();
    // Switching itself off is what makes this happen once; another round needs the effect enabled
    // again.
    m_effectEnabled = false;
}

void SpellEffect_ApplyStatusEffect::SearchTargetsAndApplyEffect() {
    if (!m_statusEffectData) return;
    for (LockstepEntity* const target : TargetsInZone()) Apply(*target, *m_statusEffectData, m_strength, m_entity);
}
