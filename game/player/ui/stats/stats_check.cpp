#include "game/player/ui/stats/stats_check.h"

#include "game/core/text/text.h"
#include "game/player/catalogue/unit_catalogue.h"
#include "game/player/ui/stats/stat_list_display.h"

namespace {

constexpr std::size_t c_mostRowsOnTab = 6;

void CheckStatsOf(const UnitDefinition& unit, std::vector<std::string>& faults) {
    const std::string file = "content/units/stats_containers/" + unit.UnitId() + "_StatsContainer.json: ";
    const UnitContainerFrontEnd* const container = UnitContainerFrontEnd::Find(unit.UnitId());
    if (!container || container->GetDisplayStatTypes().empty()) {
        return faults.push_back(file + "the card has no stats, or no \"" + unit.UnitId() + "_FrontEnd\"");
    }
    for (const StatSource tab : {StatSource::Unit, StatSource::Ability}) {
        const auto rows = StatListDisplay::RowsOf(unit, *container, tab);
        if (rows.size() > c_mostRowsOnTab) faults.push_back(file + "more than six rows on one tab");
        for (const auto& row : rows) {
            if (!BaseStatEntryDisplay::ValueText(row.MetaData, row.Definition, row.FrontEndContainer, 1).empty())
                continue;
            faults.push_back(file + std::string(engine::EnumName(row.MetaData.StatData.StatType)) + " has no value");
        }
    }
}

}  // namespace

std::vector<std::string> CheckCardDisplays() {
    std::vector<std::string> faults;
    for (const UnitDefinition& unit : UnitCatalogue::CurrentOrLocal().Definitions()) {
        const auto fault = [&](const char* what) {
            faults.push_back("content/resources/units/definitions.json: " + unit.UnitId() + what);
        };
        if (unit.IsGeneral() && !unit.PlayerSpawnableDef()) fault(" can't be equipped without \"playerSpawnable\"");
        if (unit.PlayerSpawnableDef() || unit.IsStructure()) CheckStatsOf(unit, faults);
    }
    return faults;
}
