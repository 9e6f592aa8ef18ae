#pragma once

#include <string>

#include "game/core/data/data_value.h"
#include "game/player/catalogue/unit_definition.h"

// Which cards a developer changes: all, or those of one rarity, tier or type.
class UnitFilter {
public:
    using Category = CardEnums::DEV_UnitCategoryFilter;

    void CycleCategory();
    void CycleSubcategory();

    bool IsAll() const { return m_category == Category::All; }
    std::string CategoryName() const;
    std::string SubcategoryName() const;  // "Epic", "T3"; "-" for all

    QM::DataMap ForRequest() const;  // empty for all

private:
    Category m_category = Category::All;
    int m_subcategory = 0;
};
