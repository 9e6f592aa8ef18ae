#include "game/player/catalogue/deck_data.h"

#include <algorithm>

namespace {

UnitStatsInfoPtr ReadUnit(const QM::QMDataObject& unit) {
    return std::make_shared<UnitStatsInfo>(UnitStatsInfo{unit.GetString("unitId", ""), unit.GetInt("unitLevel", 1)});
}

}  // namespace

DeckData::DeckData(const std::string& generalUnitId, const std::vector<std::string>& unitIds)
    : m_general(std::make_shared<UnitStatsInfo>(UnitStatsInfo{generalUnitId, 1})) {
    for (const std::string& unitId : unitIds) {
        if (!GetStatsForUnit(unitId)) m_units.push_back(std::make_shared<UnitStatsInfo>(UnitStatsInfo{unitId, 1}));
    }
}

void DeckData::OnDeckUpdateReceived(QM::QMDataObject& deck) {
    const QM::QMDataObjectPtr general = deck.GetQMDataObject("general");
    m_general = general ? ReadUnit(*general) : nullptr;
    m_units.clear();
    const auto units = deck.GetQMDataObjectList("units");
    if (!units) return;
    for (const QM::QMDataObjectPtr& unit : *units) m_units.push_back(ReadUnit(*unit));
}

std::vector<std::string> DeckData::UnitIds() const {
    std::vector<std::string> ids;
    for (const UnitStatsInfoPtr& unit : m_units) ids.push_back(unit->unitId);
    return ids;
}

UnitStatsInfoPtr DeckData::GetStatsForUnit(const std::string& unitId) const {
    if (m_general && m_general->unitId == unitId) return m_general;
    const auto found = std::find_if(m_units.begin(), m_units.end(),
                                    [&](const UnitStatsInfoPtr& unit) { return unit->unitId == unitId; });
    return found == m_units.end() ? nullptr : *found;
}
