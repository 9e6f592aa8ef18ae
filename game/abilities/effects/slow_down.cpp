/*
 * Keeps a list of the units it has slowed and compares it with the zone on each enabled step.
 * Those who left lose the slow, newcomers get it for the time still left, and those who stayed are
 * not touched. When the time runs out the effect switches itself off; DeInitEffect takes the slow
 * from whoever is still listed.
 */
#include "game/abilities/effects/slow_down.h"

#include <algorithm>
#include <ranges>

#include "game/sim/entities/entity_manager.h"

void SpellEffect_SlowDown::InitEffect(LockstepEntity& entity, const UnitDefinition* unitDef) {
    SpellEffect_StatusEffect::InitEffect(entity, unitDef);
    m_targetsInRange.clear();
    m_slowDuration = Fixed();
    m_slowingStatusEffectData = StatusEffectCollection::DataForType(StatusEffectType::Slow);
    // Without data for the slow the duration stays 0, so the first enabled step switches the
    // effect off.
    if (!m_slowingStatusEffectData) return;
    const StatusEffectStrength stats = StatusEffectStrength::Of(entity, *m_slowingStatusEffectData);
    m_slowDuration = stats.duration;
    // A stat of 0.3 leaves 0.7 of the speed. The clamp keeps a stat above 1 from giving a negative
    // speed.
    m_slowSpeedMult = Fixed::Clamp01(Fixed::One - stats.damage);  // the stat holds the part of the speed taken away
}

void SpellEffect_SlowDown::DeInitEffect() {
    for (const EntityHandle& target : m_targetsInRange) Remove(target, StatusEffectType::Slow);
    m_targetsInRange.clear();
}

void SpellEffect_SlowDown::LockstepSimulate(Fixed timeStep) {
    if (!m_effectEnabled) return;
    if (m_slowingStatusEffectData) CheckForTargets();
    m_slowDuration -= timeStep;
    if (m_slowDuration <= 0) m_effectEnabled = false;
}

void SpellEffect_SlowDown::CheckForTargets() {
    std::vector<LockstepEntity*> entered = TargetsInZone();
    std::vector<const LockstepEntity*> stayed;
    std::erase_if(m_targetsInRange, [&](const EntityHandle& target) {
        // A handle that no longer leads to an entity isn't found in the zone either, so it is
        // dropped here; Remove accepts it.
        if (std::find(entered.begin(), entered.end(), target.Get()) == entered.end()) {
            Remove(target, StatusEffectType::Slow);
            return true;
        }
        stayed.push_back(target.Get());
        return false;
    });
    // What remains are the newcomers. Applying the slow again to those who stayed would repeat it
    // on each step.
    std::erase_if(entered, [&](const LockstepEntity* entity) {
        return LockstepEntityManager::SubtypeContainsMask(entity->UnitSubtypes, UnitSubTypes::Objective) ||
               std::find(stayed.begin(), stayed.end(), entity) != stayed.end();
    });

    // The duration is the spell's remaining time, so someone who enters with 2 of 5 seconds left
    // is slowed for 2.
    const StatusEffectStrength strength{.damage = m_slowSpeedMult, .duration = m_slowDuration, .tickRate = Fixed::One};
    for (LockstepEntity* const target : entered | std::views::reverse) {
        Apply(*target, *m_slowingStatusEffectData, strength, m_entity);
    }
    m_targetsInRange.insert(m_targetsInRange.end(), entered.begin(), entered.end());
}
