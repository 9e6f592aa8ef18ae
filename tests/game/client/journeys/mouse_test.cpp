#include <gtest/gtest.h>

#include "engine/device/input.h"
#include "tests/game/client/journeys/card_player.h"
#include "tests/game/client/journeys/first_hour.h"

namespace {

// Many desktops list a touch screen that nobody touches.
TEST(Journey, BesideATouchScreenTheMouseEditsADeckAndPlaysACard) {
    RealClient client;
    client.Seed(1);
    client.hasMouse = true;
    FirstHour player(client);
    player.Arrive();
    ASSERT_TRUE(engine::Input::TouchSupported() && engine::Input::MousePresent());
    player.ChangeTheDeck();

    client.EnterBattle();
    CardPlayer hand;
    client.Await("a card that the mouse has played", [&] {
        hand.TakeATurn();
        return hand.CardsPlayed() > 0;
    });
}

}  // namespace
