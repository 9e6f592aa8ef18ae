#pragma once

#include "game/frontend/pages/carousel_screen.h"

// The page of quests and achievements. Its payload is the name of a tab, as text, or nothing.
class QuestsScreen : public CorvaneCarouselScreen {
public:
    static void Describe(engine::TypeBuilder<QuestsScreen>& type) { type.Class<CorvaneCarouselScreen>("QuestsScreen"); }

    static constexpr const char* c_questPageName = "dailies";
    static constexpr const char* c_journeyQuestPageName = "journey";
    static constexpr const char* c_achievementsPageName = "achievements";
};
