#pragma once

#include <vector>

#include "game/frontend/cards/card_view.h"
#include "game/player/catalogue/deck_data.h"

// The eight cards that an event is fought with, the featured one first. Once it has shown an event's own deck it
// doesn't show the player's until it is hidden.
class EventFrontEndDeckDisplay : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<EventFrontEndDeckDisplay>& type);

    void SetFixedDeckData(const DeckData* presetDeck, int featuredUnitIndex);  // none: the player's own
    void Populate(const DeckData& deck, int primaryUnitIndex);                 // below 0: the general comes first
    void Clear() { Populate({}, -1); }
    void OnUnitClicked(const UnitStatsInfoPtr& stats);

    void OnDisabled() override { m_presetDeckReceived = false; }

private:
    std::vector<engine::Ref<SimpleFrontEndCardView>> m_cards;
    bool m_presetDeckReceived = false;
};
