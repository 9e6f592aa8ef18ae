#pragma once

#include "game/frontend/pages/carousel_screen.h"

// The page of the player's decks.
class DeckScreen : public CorvaneCarouselScreen {
public:
    static void Describe(engine::TypeBuilder<DeckScreen>& type) { type.Class<CorvaneCarouselScreen>("DeckScreen"); }
};
