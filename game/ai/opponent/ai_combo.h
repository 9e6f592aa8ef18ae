#pragma once

#include <vector>

#include "game/match/players/unit_ai_data.h"

// Cards that are strong together: the category of each, and where it stands beside the others.
struct AICombo {
    static void Describe(engine::TypeBuilder<AICombo>& type);

    struct CategoryWithPlacement {
        static void Describe(engine::TypeBuilder<CategoryWithPlacement>& type);
        bool operator==(const CategoryWithPlacement&) const = default;

        AICategory m_category = AICategory::Melee;
        // From the combo's place; z is turned into the direction in which the player's units advance there.
        Fixed m_relativePositionX;
        Fixed m_relativePositionZ;
    };

    // The higher appeal first. Never 0, so it is no order for a standard sort.
    int CompareTo(const AICombo& other) const;
    bool operator==(const AICombo& other) const { return m_comboMembers == other.m_comboMembers; }
    std::int32_t Hash() const;

    std::vector<CategoryWithPlacement> m_comboMembers;
    float m_latestAppeal = 0;  // of the best place for it, when it was last looked for
};

class AIComboList : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<AIComboList>& type);
    const std::vector<AICombo>& ComboList() const { return m_comboList; }

private:
    std::vector<AICombo> m_comboList;
};
