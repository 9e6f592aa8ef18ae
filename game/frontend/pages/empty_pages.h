/*
 * Two pages that add only a type of their own to CorvaneCarouselScreen, enough for lookups by type
 * and locks by type name to tell them apart.
 */
#pragma once

#include "game/frontend/pages/carousel_screen.h"

class DummyScreen : public CorvaneCarouselScreen {
public:
    static void Describe(engine::TypeBuilder<DummyScreen>& type) { type.Class<CorvaneCarouselScreen>("DummyScreen"); }
};

// This one is locked in this version: "Data/LockedCarouselScreens".

class EventsScreen : public CorvaneCarouselScreen {
public:
    static void Describe(engine::TypeBuilder<EventsScreen>& type) { type.Class<CorvaneCarouselScreen>("EventsScreen"); }
};
