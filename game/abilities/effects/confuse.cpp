/*
 * Applies confusion to everybody in the zone on each frame while the effect lasts, and takes it
 * from those of the last check when the spell ends.
 */
#include "game/abilities/effects/confuse.h"

#include <ranges>

#include "game/sim/entities/entity.h"

void SpellEffect_Confuse::Describe(engine::TypeBuilder<SpellEffect_Confuse>& type) {
    type.Class<SpellEffect_StatusEffect>("SpellEffect_Confuse");
    ENGINE_FIELDS(m_confuseLingerDuration);
}

void SpellEffect_Confuse::InitEffect(LockstepEntity& entity, const UnitDefinition* unitDef) {
    SpellEffect_StatusEffect::InitEffect(entity, unitDef);
    m_confuseStatusEffectData = StatusEffectCollection::DataForType(StatusEffectType::Confuse);
    m_activeDuration = entity.GetStatValueAsFixed(UnitStatType::AbilityDuration, Fixed());
    m_targetsInRange.clear();
}

// Those still inside when the spell ends are released with it.
void SpellEffect_Confuse::DeInitEffect() {
    for (const EntityHandle& target : m_targetsInRange) Remove(target, StatusEffectType::Confuse);
    m_targetsInRange.clear();
}

void SpellEffect_Confuse::LockstepSimulate(Fixed timeStep) {
    if (!m_effectEnabled) return;
    if (m_confuseStatusEffectData) CheckForTargets();
    // Time is taken off after the check, so the last frame still confuses: with 2 seconds left and
    // steps of 1, two frames act. A duration of 0 still gives one frame.
    m_activeDuration -= timeStep;
    if (m_activeDuration <= 0) m_effectEnabled = false;
}

void SpellEffect_Confuse::CheckForTargets() {
    const std::vector<LockstepEntity*> inside = TargetsInZone();
    const StatusEffectStrength strength{.damage = {}, .duration = m_confuseLingerDuration, .tickRate = Fixed::One};
    for (LockstepEntity* const target : inside | std::views::reverse) {
        Apply(*target, *m_confuseStatusEffectData, strength, m_entity);
    }
    // Replaces the list, so whoever has left drops out of it and is not released by DeInitEffect.
    m_targetsInRange.assign(inside.begin(), inside.end());
}
