#pragma once

#include <string>
#include <vector>

#include "game/core/data/data_object.h"
#include "game/player/catalogue/unit_stats_info.h"

// A deck: one general and the units to play, each with its level.
class DeckData {
public:
    DeckData() = default;
    DeckData(const std::string& generalUnitId, const std::vector<std::string>& unitIds);  // all of level 1, each once

    // Reads "general" and the list "units".
    void OnDeckUpdateReceived(QM::QMDataObject& deck);

    std::vector<std::string> UnitIds() const;  // in deck order
    std::string GeneralUnitId() const { return m_general ? m_general->unitId : std::string(); }
    UnitStatsInfoPtr GetStatsForUnit(const std::string& unitId) const;  // none when it is not in the deck

private:
    UnitStatsInfoPtr m_general;
    std::vector<UnitStatsInfoPtr> m_units;
};
