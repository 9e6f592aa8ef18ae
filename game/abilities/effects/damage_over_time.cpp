/*
 * Hurts those in the zone on ticks that run for the duration given to EnableEffect. InitEffect
 * reads the damage, EnableEffect builds the tick, and LockstepSimulate feeds it time, upon which
 * it calls OnTick. The life drain version adds healing in its OnTick.
 */
#include "game/abilities/effects/damage_over_time.h"

#include "game/sim/entities/entity.h"
#include "game/units/attacks/attack_component_base.h"

void SpellEffect_DamageOverTime::Describe(engine::TypeBuilder<SpellEffect_DamageOverTime>& type) {
    type.Class<SpellEffect>("SpellEffect_DamageOverTime");
    ENGINE_FIELDS(m_damageStat);
}

void SpellEffect_DamageOverTime::InitEffect(LockstepEntity& entity, const UnitDefinition* unitDef) {
    SpellEffect::InitEffect(entity, unitDef);
    m_tick.reset();
    m_damagePerTick = DamageStat(m_damageStat);
}

// Switching it off changes nothing: the ticks have a duration of their own.
void SpellEffect_DamageOverTime::EnableEffect(bool enabled, std::optional<Fixed> duration) {
    SpellEffect::EnableEffect(enabled, duration);
    if (!enabled || !duration) return;
    const Fixed tickRate = m_entity->GetStatValueAsFixed(UnitStatType::AbilityTickRate, Fixed());
    // The zone is searched anew at each tick, so victims may come and go. Enabling again with a
    // duration replaces the running tick and starts over.
    m_tick.emplace(tickRate, duration, [this] { OnTick(TargetsInZone()); });
}

void SpellEffect_DamageOverTime::LockstepSimulate(Fixed timeStep) {
    if (m_tick) m_tick->LockstepSimulate(timeStep);
}

void SpellEffect_DamageOverTime::OnTick(const std::vector<LockstepEntity*>& victims) {
    HitOptions hit;
    // At 0 the hit stays at its defaults, origin included.
    if (m_damagePerTick != 0) {
        hit.damageOriginPos = m_entity->Position.Current();
        hit.customDamageAmount = m_damagePerTick;
    }
    m_attackComponent->ApplyDamageToList(victims, hit);
}

// --- Life drain

void SpellEffect_LifedrainOverTime::Describe(engine::TypeBuilder<SpellEffect_LifedrainOverTime>& type) {
    type.Class<SpellEffect_DamageOverTime>("SpellEffect_LifedrainOverTime");
}

void SpellEffect_LifedrainOverTime::InitEffect(LockstepEntity& entity, const UnitDefinition* unitDef) {
    SpellEffect_DamageOverTime::InitEffect(entity, unitDef);
    m_lifedrainAmount = DamageStat(UnitStatType::AbilityLifedrain);
}

void SpellEffect_LifedrainOverTime::OnTick(const std::vector<LockstepEntity*>& victims) {
    SpellEffect_DamageOverTime::OnTick(victims);
    // Counts the victims of this tick alone: the same three over two ticks give two calls with a
    // count of 3.
    HealCaster(m_lifedrainAmount, victims.size());
}

void SpellEffect_LifedrainOverTime::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    if (m_tick) m_tick->CalcHashForSyncCheck(hash);
}
