#pragma once

#include <bit>
#include <cstdint>
#include <vector>

#include "engine/content/content.h"

// Flags: what a card is good for and where it is wanted, as the computer opponent sees it.
enum class AICategory : std::int32_t {
    None = 0,
    Melee = 1 << 0,
    Ranged = 1 << 1,
    Ground = 1 << 2,
    Flying = 1 << 3,
    HighDamage = 1 << 4,
    Tank = 1 << 5,
    AoE = 1 << 6,
    MovesFast = 1 << 7,
    MovesSlow = 1 << 8,
    MainLane = 1 << 9,
    GateLane = 1 << 10,
    AntiAir = 1 << 11,
    LowHealth = 1 << 12,
    Group = 1 << 13,
    DmgAll = 1 << 14,
    Travels = 1 << 15,
    Buffs = 1 << 16,
    DoT = 1 << 17,
    Spawns = 1 << 18,
    Slows = 1 << 19,
    PowerGen = 1 << 20,
    Knockback = 1 << 21,
    AntiStructure = 1 << 22,
    HighCost = 1 << 23,
    Heals = 1 << 24,
    Solo = 1 << 25,
};
const engine::EnumTable& EnumTableOf(AICategory);

constexpr int c_aiCategoryCount = 26;
constexpr bool Contains(AICategory categories, AICategory category) {
    return (static_cast<std::int32_t>(categories) & static_cast<std::int32_t>(category)) != 0;
}

constexpr std::size_t AICategoryIndex(AICategory category) {  // of a single one
    return static_cast<std::size_t>(std::countr_zero(static_cast<std::uint32_t>(category)));
}

// What the computer opponent knows of one unit: to which ends it plays the card, and which cards the unit attracts when
// an enemy has it on the field.
class UnitAIData : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<UnitAIData>& type);

    struct AppealSetting {
        static void Describe(engine::TypeBuilder<AppealSetting>& type);
        AICategory m_category = AICategory::Melee;
        float m_appealScore = 0;  // below 0 it repels cards of the category
    };

    static std::vector<AICategory> CategoryFlagsToList(AICategory flags);  // one by one, lowest bit first

    AICategory UnitCategories() const { return m_unitCategories; }
    AICategory AbilityCategories() const { return m_abilityCategories; }
    // Only worth playing against units on the field.
    bool IsTimeSensitive(bool isAbility) const { return isAbility ? m_abilityIsTimeSensitive : m_unitIsTimeSensitive; }
    bool PlaceUnitWithZeroAppeal() const { return m_placeUnitWithZeroAppeal; }
    float AttackedAppealAmplifier() const { return m_attackedAppealAmplifier; }  // of whoever attacks such a unit
    const std::vector<AppealSetting>& AppealSettings() const { return m_appealSettings; }

private:
    AICategory m_unitCategories = AICategory::None;
    AICategory m_abilityCategories = AICategory::None;
    bool m_unitIsTimeSensitive = false;
    bool m_abilityIsTimeSensitive = false;
    bool m_placeUnitWithZeroAppeal = true;
    bool m_placeAbilityWithZeroAppeal = false;  // for authors: no decision reads it
    float m_attackedAppealAmplifier = 1;
    std::vector<AppealSetting> m_appealSettings;
};
