#pragma once

#include "game/core/services/installed.h"
#include "game/match/players/player_deck.h"
#include "game/match/surroundings/match_services.h"

// How the placement of a card ended.
enum class PlacementResult { None, Success, Cancelled, Failed };

// The HUD, as the player's input and the placement display need it. Without one nothing lies under the pointer.
class PlacementView : public QM::Installed<PlacementView> {
public:
    virtual ~PlacementView() = default;

    virtual HUDState CurrentState() const { return HUDState::InGame; }
    virtual void ShowPlacementUnitInfo(const PlayerDeck::CardSlot* /*card*/) {}  // each frame; null: none
};

// A card's button on the HUD: a component that also derives from this.
class CardButton {
public:
    virtual ~CardButton() = default;
    virtual PlayerDeck::CardSlot& GetCardSlot() const = 0;
    virtual void SelectCard() = 0;  // unless it is locked
};
