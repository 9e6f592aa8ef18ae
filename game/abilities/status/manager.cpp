/*
 * Keeps one unit's effects in a map with a single entry per type, so a repeated application merges
 * into the running effect instead of starting another. A new effect is created, given its first
 * application, initialised and only then stored. From there LockstepSimulate advances it until it
 * reports itself inactive, then cleans it up and frees its place. Callers can also end a type
 * outright, withdraw what one source contributed, or clean up everything at once.
 */
#include "game/abilities/status/manager.h"

#include <algorithm>

#include "game/abilities/status/kinds.h"
#include "game/core/services/module_log.h"
#include "game/units/kinds/unit_base.h"

void StatusEffectManager::AddStatusEffect(StatusEffectData& data, Fixed damage, Fixed duration, Fixed tickRate,
                                          bool showVFX, LockstepEntity* sourceEntity) {
    if (!Enabled || (m_victim.attackable && m_victim.unit.IsDead())) return;
    const StatusEffectCalcType valueType = data.m_valueData.ValueCalcType;
    // An effect that is already running only takes the new numbers: showVFX is ignored and
    // Initialize does not run a second time.
    if (const auto* const present = m_effects.Find(data.m_statusEffectType)) {
        (*present)->AddEffect(damage, duration, tickRate, valueType, sourceEntity);
        return;
    }
    const std::shared_ptr<StatusEffectBase> effect = CreateStatusEffect(data, m_victim);
    if (!effect) {
        QM::ModuleLog::Get("Abilities")
            .Warning("no unit can have the status effect " + std::string(engine::EnumName(data.m_statusEffectType)));
        return;
    }
    if (!effect->IsEntityValid()) return;
    // The application comes before Initialize, which therefore runs on an effect that has already
    // been given its damage and duration.
    effect->AddEffect(damage, duration, tickRate, valueType, sourceEntity);
    effect->Initialize(showVFX);
    m_effects[data.m_statusEffectType] = effect;
}

void StatusEffectManager::AddStatusEffectToList(const std::vector<LockstepEntity*>& targets, StatusEffectData& data,
                                                Fixed damage, Fixed duration, Fixed tickRate, bool showVFX) {
    for (LockstepEntity* const target : targets) {
        if (UnitBase* const unit = target->AsUnit())
            unit->GetStatusEffectManager()->AddStatusEffect(data, damage, duration, tickRate, showVFX, nullptr);
    }
}

void StatusEffectManager::RemoveStatusEffect(StatusEffectType type) {
    const auto* const present = m_effects.Find(type);
    if (!present) return;
    // This copy keeps the effect alive until Cleanup returns, even if the entry disappears from
    // the map meanwhile.
    const std::shared_ptr<StatusEffectBase> effect = *present;
    effect->Cleanup();
    m_effects.Remove(type);
}

void StatusEffectManager::RemoveStatusEffect(StatusEffectType type, const LockstepEntity& sourceEntity) {
    if (const auto* const present = m_effects.Find(type)) (*present)->RemoveEffect(sourceEntity);
}

void StatusEffectManager::LockstepSimulate(Fixed timestep) {
    std::vector<StatusEffectType> over;
    for (auto [type, present] : m_effects) {
        const std::shared_ptr<StatusEffectBase> effect = present;
        // Activity is checked before simulating, so an effect that runs out during this step keeps
        // its place until the next one.
        if (effect->IsEffectActive()) {
            effect->LockstepSimulate(timestep);
        } else {
            effect->Cleanup();
            over.push_back(type);
        }
    }
    // Afterwards, as the order in which places become free decides who gets them.
    for (const StatusEffectType type : over) m_effects.Remove(type);
}

void StatusEffectManager::Cleanup() {
    for (auto [type, present] : m_effects) {
        const std::shared_ptr<StatusEffectBase> effect = present;
        effect->Cleanup();
    }
    m_effects.Clear();
}

std::vector<StatusEffectType> StatusEffectManager::GetCurrentStatusEffects() const {
    std::vector<StatusEffectType> types;
    for (const auto [type, effect] : m_effects) {
        if (type < StatusEffectType::Count) types.push_back(type);
    }
    // The map's order depends on which places were free, so sorting gives callers ascending enum
    // order instead.
    std::sort(types.begin(), types.end());
    return types;
}
