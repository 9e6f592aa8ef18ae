#include "game/frontend/player/stats_view.h"

#include <algorithm>

#include "game/core/text/text.h"
#include "game/player/model/cards/unit_definitions_provider.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/player_messages.h"

void PlayerStatsView::Describe(engine::TypeBuilder<PlayerStatsView>& type) {
    type.Class<PlayerView>("PlayerStatsView");
    type.Member("UnitsDiscovered", &PlayerStatsView::UnitsDiscovered);
    type.Member("TotalUnitsAvailable", &PlayerStatsView::TotalUnitsAvailable);
    type.Member("UnitsLabel", [](const PlayerStatsView& view) {
        return QM::Format("{0} / {1}", view.UnitsDiscovered(), view.TotalUnitsAvailable());
    });
    type.Member("DisplayName", &PlayerStatsView::DisplayName);
    type.Member("Won", &PlayerStatsView::Won);
    type.Member("Lost", &PlayerStatsView::Lost);
    type.Member("Tied", &PlayerStatsView::Tied);
    type.Member("Played", &PlayerStatsView::Played);
    type.Member("WinStreak", &PlayerStatsView::WinStreak);
    type.Member("LoseStreak", &PlayerStatsView::LoseStreak);
    type.Member("WinRate", &PlayerStatsView::WinRate);
    type.Member("HighestTier", &PlayerStatsView::HighestTier);
}

int PlayerStatsView::UnitsDiscovered() const {
    if (!Data()) return 0;
    return Data()->Inventory() ? static_cast<int>(Data()->Inventory()->unitList.size()) : Data()->OwnedUnitCount();
}

int PlayerStatsView::TotalUnitsAvailable() const {
    if (!UnitDefinitionsProvider::HasInstance()) return 0;
    const auto isCard = [](const UnitDefinition* unit) {
        return unit->IsCollectable() &&
               (unit->IsGeneral() || unit->IsHero() || unit->IsGroup() || unit->IsSummon() || unit->IsSpell());
    };
    return static_cast<int>(
        std::ranges::count_if(UnitDefinitionsProvider::Instance()->GetAllUnitDefinitions(), isCard));
}

void PlayerStatsView::OnEnabled() {
    PlayerView::OnEnabled();
    m_listening.To(Messages::OnInventoryChanged, this, &PlayerStatsView::OnInventoryChanged);
}

void PlayerStatsView::OnDisabled() {
    PlayerView::OnDisabled();
    m_listening.Stop();
}
