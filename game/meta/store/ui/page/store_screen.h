#pragma once

#include "game/frontend/pages/carousel_screen.h"
#include "game/meta/store/model/store_messages.h"

// The first page: all that is on sale, in sections. It is shown with a ScrollPayload, or with a link's "section" and
// "row", to begin there.
class StoreScreen : public CorvaneCarouselScreen {
public:
    static void Describe(engine::TypeBuilder<StoreScreen>& type) { type.Class<CorvaneCarouselScreen>("StoreScreen"); }
    using ScrollPayload = StoreScrollPayload;
};
