#pragma once

#include "game/match/players/player_deck.h"
#include "game/match/surroundings/match_services.h"

// How the placement of a card ended.
enum class PlacementResult { None, Success, Cancelled, Failed };

// The HUD, as the player's input and the placement display need it. Without one nothing lies under the pointer and
// nothing is heard.
class PlacementView {
public:
    virtual ~PlacementView() = default;
    static PlacementView& Get();
    static void Set(PlacementView* view);

    virtual HUDState CurrentState() const { return HUDState::InGame; }
    virtual void ShowPlacementUnitInfo(const PlayerDeck::CardSlot* /*card*/) {}  // each frame; null: none

    // Asked for in each frame of a placement: the loop that plays already goes on.
    virtual void PlayCardPlacementAudioLoop() {}
    virtual void StopCardPlacementAudioLoop(float /*fadeOutSeconds*/) {}
    virtual void PlayCardPlacementResultAudio(PlacementResult /*result*/) {}
};

// A card's button on the HUD: a component that also derives from this.
class CardButton {
public:
    virtual ~CardButton() = default;
    virtual PlayerDeck::CardSlot& GetCardSlot() const = 0;
    virtual void SelectCard() = 0;  // unless it is locked
};
