#pragma once

#include "game/frontend/pages/carousel_screen.h"

// A page without a deed of its own.
class DummyScreen : public CorvaneCarouselScreen {
public:
    static void Describe(engine::TypeBuilder<DummyScreen>& type) { type.Class<CorvaneCarouselScreen>("DummyScreen"); }
};
