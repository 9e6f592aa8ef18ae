/*
 * Describes combos for content and gives them an order by appeal and a hash over their members.
 */
#include "game/ai/opponent/ai_combo.h"

#include <cmath>

void AICombo::CategoryWithPlacement::Describe(engine::TypeBuilder<CategoryWithPlacement>& type) {
    type.Record("CategoryWithPlacement");
    ENGINE_FIELDS(m_category, m_relativePositionX, m_relativePositionZ);
}

void AICombo::Describe(engine::TypeBuilder<AICombo>& type) {
    type.Record("AICombo");
    ENGINE_FIELDS(m_comboMembers);
}

void AIComboList::Describe(engine::TypeBuilder<AIComboList>& type) {
    type.Class<engine::Asset>("AIComboList");
    ENGINE_FIELDS(m_comboList);
}

int AICombo::CompareTo(const AICombo& other) const {
    // With 7 here and 4 in the other the result is -3, so this one goes first. Differences that
    // round to 0 count as 1: of two combos at 4.0 and 4.3, each comes after the other.
    const int order = static_cast<int>(std::lrint(other.m_latestAppeal - m_latestAppeal));
    return order == 0 ? 1 : order;
}

std::int32_t AICombo::Hash() const {
    // XOR ignores the order of members, while operator== heeds it. Equal combos still hash alike,
    // and neither looks at m_latestAppeal.
    std::int32_t hash = 0;
    for (const CategoryWithPlacement& member : m_comboMembers) {
        hash ^= static_cast<std::int32_t>(member.m_category) ^ member.m_relativePositionX.RawValue ^
                member.m_relativePositionZ.RawValue;
    }
    return hash;
}
