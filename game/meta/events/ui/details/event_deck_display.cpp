#include "game/meta/events/ui/details/event_deck_display.h"

#include <algorithm>
#include <utility>

#include "game/frontend/cards/unit_tooltip.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/player/model/player_manager.h"

void EventFrontEndDeckDisplay::Describe(engine::TypeBuilder<EventFrontEndDeckDisplay>& type) {
    type.Class<engine::Component>("EventFrontEndDeckDisplay");
    ENGINE_FIELDS(m_cards);
}

void EventFrontEndDeckDisplay::SetFixedDeckData(const DeckData* presetDeck, int featuredUnitIndex) {
    if (presetDeck) {
        m_presetDeckReceived = true;
        Populate(*presetDeck, featuredUnitIndex);
    } else if (!m_presetDeckReceived) {
        Populate(PlayerManager::Player().EquippedDeck(), -1);
    }
}

void EventFrontEndDeckDisplay::Populate(const DeckData& deck, int primaryUnitIndex) {
    std::vector<UnitStatsInfoPtr> order = deck.Units();
    const int featured = std::min(primaryUnitIndex, static_cast<int>(order.size()) - 1);
    order.insert(order.begin(), deck.GetStatsForUnit(deck.GeneralUnitId()));
    if (featured >= 0) std::rotate(order.begin(), order.begin() + featured + 1, order.begin() + featured + 2);

    for (std::size_t i = 0; i < m_cards.size(); ++i) {
        SimpleFrontEndCardView& card = *m_cards[i];
        card.Setup(i < order.size() ? order[i] : nullptr, SimpleFrontEndCardView::DisplayContext::EverywhereElse);
        card.OnClickCustomAction = [this, stats = i < order.size() ? order[i] : nullptr](const UnitDefinition*) {
            OnUnitClicked(stats);
        };
        card.RefreshUI(0);
    }
}

void EventFrontEndDeckDisplay::OnUnitClicked(const UnitStatsInfoPtr& stats) {
    const UnitDefinition* const unit = stats ? GameConfigurationProvider::GetUnitDefinition(stats->unitId) : nullptr;
    if (unit && UnitTooltip::IsInstanceCreated()) UnitTooltip::Instance()->Show(*unit, stats);
}
