#pragma once

#include <optional>
#include <vector>

#include "game/player/catalogue/unit_stats_info.h"
#include "game/player/ui/stats/stat_entries.h"

// A unit's stats as a list of rows, made from a template.
class StatListDisplay : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<StatListDisplay>& type);

    // A row, and whose number it shows: the unit's, its group's, its ability's, or that of a unit it borrows from.
    struct StatDisplayData {
        const UnitDefinition* Definition;  // may be none
        UnitStat_MetaData MetaData;
        const UnitContainerFrontEnd* FrontEndContainer;
    };
    // PassiveAbility stands for both tabs.
    static std::vector<StatDisplayData> RowsOf(const UnitDefinition& unit, const UnitContainerFrontEnd& container,
                                               StatSource filter);

    void SetStatTypeFilter(StatSource filter) { m_statTypeFilter = filter; }  // from the next list on
    // At the level of the player's own card, unless another is given.
    void SetCurrentUnit(const UnitDefinition* unit, const UnitContainerFrontEnd* container, UpgradeMethod method,
                        const std::optional<CardAtLevel>& card = std::nullopt);
    void DisplayStats(const UnitDefinition* unit, const UnitContainerFrontEnd* container,
                      const std::optional<CardAtLevel>& card);
    void Clear();
    const std::vector<engine::Ref<BaseStatEntryDisplay>>& Entries() const { return m_statEntries; }

private:
    bool Shows(const StatDisplayData& row, int level) const;
    void AddNewStat(const StatDisplayData& row, int level);

    engine::Ref<engine::SceneObject> m_statRowListParent;
    engine::Ref<BaseStatEntryDisplay> m_statRowTemplate;
    StatSource m_statTypeFilter = StatSource::Unit;

    UpgradeMethod m_displayedUpgradeMethod = UpgradeMethod::Unset;
    std::vector<engine::Ref<BaseStatEntryDisplay>> m_statEntries;
};
