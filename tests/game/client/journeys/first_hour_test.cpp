#include "tests/game/client/journeys/first_hour.h"

#include <gtest/gtest.h>

#include "game/online/session/game_server_backend.h"
#include "tests/game/client/journeys/belongings.h"

namespace {

TEST(Journey, TheFirstHour) {
    RealClient client;
    client.Seed(1);
    FirstHour(client).Play();

    const std::string player = GameServerBackend::Instance()->UserId();
    const std::string belongings = BelongingsInTheClient();
    client.Stop();
    EXPECT_EQ(belongings, BelongingsOnTheServer(client.ServerDatabase(), player));
}

}  // namespace
