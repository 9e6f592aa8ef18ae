/*
 * Leads from a status effect's type to the numbers it has on a unit. DataForType finds the effect
 * in the present match's collection, StatusEffectStrength::Of reads the applier's stats that the
 * data names, and the unit's UnitStatusEffects object takes both. That object is made through
 * s_create, which must be set before a unit's object is created for effects to take hold.
 */
#include "game/units/health/status_effects.h"

#include "game/core/services/module_log.h"
#include "game/sim/entities/entity.h"
#include "game/units/spawning/battle_host.h"

namespace {

// Set where the classes are named, and like their names it outlives a process reset.
UnitStatusEffects::Creator s_create = nullptr;

}  // namespace

const engine::EnumTable& EnumTableOf(StatusEffectType) {
    // Content stores these numbers, so they must match the enum and stay fixed. Fear and those
    // after it lie beyond Count.
    static constexpr engine::EnumMember members[] = {{"Poison", 0},   {"Slow", 1},         {"Burn", 2},  {"Freeze", 3},
                                                     {"Stun", 4},     {"Taunt", 5},        {"Rage", 6},  {"Heal", 7},
                                                     {"DmgBuff", 8},  {"Count", 9},        {"Fear", 10}, {"Rooted", 11},
                                                     {"Confuse", 12}, {"BrugnarrBuff", 13}};
    static constexpr engine::EnumTable table{"StatusEffectType", members};
    return table;
}

const engine::EnumTable& EnumTableOf(StatusEffectCalcType) {
    static constexpr engine::EnumMember members[] = {{"None", 0}, {"Tick", 1}, {"Total", 2}};
    static constexpr engine::EnumTable table{"StatusEffectCalcType", members};
    return table;
}

void StatusEffectData::Describe(engine::TypeBuilder<StatusEffectData>& type) {
    type.Record("StatusEffectData");
    // m_customData isn't listed, as it is filled while the game runs.
    ENGINE_FIELDS(m_effectName, m_statusEffectType, m_valueData, m_visualData);
}

void StatusEffectData::ValueData::Describe(engine::TypeBuilder<ValueData>& type) {
    type.Record("ValueData");
    ENGINE_FIELDS(DamageStatType, DurationStatType, TickRateStatType, RangeStatType, ValueCalcType);
}

void StatusEffectData::VisualData::Describe(engine::TypeBuilder<VisualData>& type) {
    type.Record("VisualData");
    ENGINE_FIELDS(EnableBarTint, BarFillTint, SecondaryBarFillTint, VFXSmallString, VFXMediumString, VFXLargeString);
}

engine::Value StatusEffectData::GetCustomData(const std::string& key) const {
    const auto found = m_customData.find(key);
    return found == m_customData.end() ? engine::Value() : found->second;
}

void StatusEffectCollection::Describe(engine::TypeBuilder<StatusEffectCollection>& type) {
    type.Class<engine::Asset>("StatusEffectCollection");
    ENGINE_FIELDS(m_statusEffectData);
}

StatusEffectData* StatusEffectCollection::GetEffectDataForType(StatusEffectType type) {
    for (StatusEffectData& data : m_statusEffectData) {
        // The pointer leads into the vector: changes made through it last, and growing the vector
        // ends it.
        if (data.m_statusEffectType == type) return &data;
    }
    // insert reports true only for a type not yet in the set, which limits the warning to one per
    // type and collection.
    if (m_missing.insert(type).second) {
        QM::ModuleLog::Get("Abilities")
            .Warning("the match has no status effect \"" + std::string(engine::EnumName(type)) + "\"");
    }
    return nullptr;
}

StatusEffectData* StatusEffectCollection::DataForType(StatusEffectType type) {
    StatusEffectCollection* const collection = BattleHost::Get().GetStatusEffectCollection();
    // Without a collection the answer is none, and nothing is logged here.
    return collection ? collection->GetEffectDataForType(type) : nullptr;
}

StatusEffectStrength StatusEffectStrength::Of(const LockstepEntity& applier, const StatusEffectData& data) {
    const StatusEffectData::ValueData& stats = data.m_valueData;
    // The order is that of the struct's fields. All three are Fixed, so a swap would compile
    // unnoticed. An applier with damage 12, duration 3 and no tick rate gives 12, 3 and 0.
    return {applier.GetStatValueAsFixed(stats.DamageStatType, Fixed()),
            applier.GetStatValueAsFixed(stats.DurationStatType, Fixed()),
            applier.GetStatValueAsFixed(stats.TickRateStatType, Fixed())};
}

std::unique_ptr<UnitStatusEffects> UnitStatusEffects::Create(UnitBase& unit, LockstepAttackable* attackable,
                                                             AttackComponentBase* attackComponent,
                                                             MoveComponentBase* moveComponent) {
    // The base class accepts calls and does nothing, so the unit gets an object rather than null.
    if (!s_create) return std::make_unique<UnitStatusEffects>();
    return s_create(unit, attackable, attackComponent, moveComponent);
}

void UnitStatusEffects::SetCreator(Creator creator) {
    // Units that already have their object keep it; the new creator counts from the next Create.
    s_create = creator;
}
