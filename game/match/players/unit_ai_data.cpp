#include "game/match/players/unit_ai_data.h"

const engine::EnumTable& EnumTableOf(AICategory) {
    static constexpr engine::EnumMember members[] = {
        {"None", 0},           {"Melee", 1 << 0},      {"Ranged", 1 << 1},     {"Ground", 1 << 2},
        {"Flying", 1 << 3},    {"HighDamage", 1 << 4}, {"Tank", 1 << 5},       {"AoE", 1 << 6},
        {"MovesFast", 1 << 7}, {"MovesSlow", 1 << 8},  {"MainLane", 1 << 9},   {"GateLane", 1 << 10},
        {"AntiAir", 1 << 11},  {"LowHealth", 1 << 12}, {"Group", 1 << 13},     {"DmgAll", 1 << 14},
        {"Travels", 1 << 15},  {"Buffs", 1 << 16},     {"DoT", 1 << 17},       {"Spawns", 1 << 18},
        {"Slows", 1 << 19},    {"PowerGen", 1 << 20},  {"Knockback", 1 << 21}, {"AntiStructure", 1 << 22},
        {"HighCost", 1 << 23}, {"Heals", 1 << 24},     {"Solo", 1 << 25},
    };
    static constexpr engine::EnumTable table{"AICategory", members, true};
    return table;
}

void UnitAIData::AppealSetting::Describe(engine::TypeBuilder<AppealSetting>& type) {
    type.Record("AppealSetting");
    ENGINE_FIELDS(m_category, m_appealScore);
}

void UnitAIData::Describe(engine::TypeBuilder<UnitAIData>& type) {
    type.Class<engine::Asset>("UnitAIData");
    ENGINE_FIELDS(m_unitCategories, m_abilityCategories, m_unitIsTimeSensitive, m_abilityIsTimeSensitive,
                  m_placeUnitWithZeroAppeal, m_placeAbilityWithZeroAppeal, m_attackedAppealAmplifier, m_appealSettings);
}

std::vector<AICategory> UnitAIData::CategoryFlagsToList(AICategory flags) {
    std::vector<AICategory> categories;
    for (int bit = 0; bit < c_aiCategoryCount; ++bit) {
        const auto category = static_cast<AICategory>(1 << bit);
        if (Contains(flags, category)) categories.push_back(category);
    }
    return categories;
}
