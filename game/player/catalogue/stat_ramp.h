#pragma once

#include <vector>

#include "engine/content/content.h"
#include "engine/fixed/fixed.h"

// Compound growth of a stat: at each level the value so far grows by that level's per cent.
class StatRamp : public engine::Asset {
public:
    enum class CardRarity { Common, Rare, Epic, Legendary, Any };

    static void Describe(engine::TypeBuilder<StatRamp>& type);

    // Levels count from 0, which is the base value.
    Fixed GetValueAsPerLevel(Fixed base, int level) const;
    Fixed GetValueUpgradeAmount(Fixed base, int level) const;  // 0 beyond the ramp
    bool CheckMatchingRarity(CardRarity rarity) const { return m_rarity == CardRarity::Any || m_rarity == rarity; }

    std::vector<Fixed> m_upgradeAmounts;  // in per cent; the first is not used
    CardRarity m_rarity = CardRarity::Common;
    bool m_lockEditing = false;  // for the content tools
};
const engine::EnumTable& EnumTableOf(StatRamp::CardRarity);
