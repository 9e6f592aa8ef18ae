/*
 * Steps through a two-level choice of cards, a category and a value within it, and renders that
 * choice as names to show and as a map for a request. One integer holds the value for whichever
 * category is set, so a change of category also puts it back to that category's first value.
 */
#include "game/devtools/menu/unit_filter.h"

namespace {

constexpr int c_lastTier = 6;

template <class Enum>
bool IsMember(int value) {
    return !engine::EnumName(static_cast<Enum>(value)).empty();
}

}  // namespace

void UnitFilter::CycleCategory() {
    // Type counts as the last category: one placed after it in the enum would not be reached.
    m_category = m_category == Category::Type ? Category::All : static_cast<Category>(static_cast<int>(m_category) + 1);
    // Tiers count from 1, the enum values from 0.
    m_subcategory = m_category == Category::Tier ? 1 : 0;
}

void UnitFilter::CycleSubcategory() {
    if (IsAll()) return;
    ++m_subcategory;
    // The first number without a name ends the round, so values behind a gap in the enum would be
    // skipped.
    if (m_category == Category::Rarity && !IsMember<CardEnums::Rarity>(m_subcategory)) m_subcategory = 0;
    if (m_category == Category::Type && !IsMember<CardEnums::UnitType>(m_subcategory)) m_subcategory = 0;
    if (m_category == Category::Tier && m_subcategory > c_lastTier) m_subcategory = 1;
}

std::string UnitFilter::CategoryName() const {
    return std::string(engine::EnumName(m_category));
}

std::string UnitFilter::SubcategoryName() const {
    switch (m_category) {
        case Category::Rarity:
            return std::string(engine::EnumName(static_cast<CardEnums::Rarity>(m_subcategory)));
        case Category::Type:
            return std::string(engine::EnumName(static_cast<CardEnums::UnitType>(m_subcategory)));
        case Category::Tier:
            return "T" + std::to_string(m_subcategory);
        default:
            return "-";
    }
}

QM::DataMap UnitFilter::ForRequest() const {
    QM::DataMap filter;
    if (m_category == Category::Rarity) filter["rarity"] = m_subcategory;
    if (m_category == Category::Tier) filter["unlockedAtTier"] = m_subcategory;
    if (m_category == Category::Type) filter["cardType"] = m_subcategory;
    return filter;
}
