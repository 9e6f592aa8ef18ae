/*
 * Compounds a base value through a table of per cents, with a second entry that checks the level
 * against the table first.
 */
#include "game/player/catalogue/stat_ramp.h"

const engine::EnumTable& EnumTableOf(StatRamp::CardRarity) {
    static constexpr engine::EnumMember members[] = {
        {"Common", 0}, {"Rare", 1}, {"Epic", 2}, {"Legendary", 3}, {"Any", 4}};
    static constexpr engine::EnumTable table{"StatRamp.CardRarity", members};
    return table;
}

void StatRamp::Describe(engine::TypeBuilder<StatRamp>& type) {
    type.Class<engine::Asset>("StatRamp");
    ENGINE_FIELDS(m_upgradeAmounts, m_rarity, m_lockEditing);
}

Fixed StatRamp::GetValueAsPerLevel(Fixed base, int level) const {
    Fixed value = base;
    // Callers must keep level below the table's size. With 10 at levels 1 and 2, 100 becomes 110
    // and then 121.
    for (int reached = 1; reached <= level; ++reached) value = value + value * m_upgradeAmounts[reached] / 100;
    return value;
}

// Gives the whole grown value, not the increase. An empty table gives 0 even at level 0.
Fixed StatRamp::GetValueUpgradeAmount(Fixed base, int level) const {
    const bool isCovered = level >= 0 && level < static_cast<int>(m_upgradeAmounts.size());
    return isCovered ? GetValueAsPerLevel(base, level) : Fixed::Zero;
}
