#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <iostream>
#include <optional>

#include "game/online/session/game_server_backend.h"
#include "tests/game/client/journeys/belongings.h"
#include "tests/game/client/journeys/random_player.h"

// By hand, with each deed printed:
//
//     CORVANE_MONKEY_SEED=17 CORVANE_MONKEY_MINUTES=60 test_client --gtest_filter='*Monkey*'

namespace {

std::optional<int> MonkeySetting(const char* name) {
    const char* const text = std::getenv(name);
    return text ? std::optional(std::stoi(text)) : std::nullopt;
}

// Each begins at another of the five stages.
std::vector<int> MonkeySeeds() {
    if (const std::optional<int> seed = MonkeySetting("CORVANE_MONKEY_SEED")) return {*seed};
    return {1, 2, 3, 4, 5};
}

class Monkey : public testing::TestWithParam<int>, public RandomPlayer {
protected:
    Monkey() : RandomPlayer(GetParam(), c_stages[GetParam() % std::ssize(c_stages)]) {
        if (!MonkeySetting("CORVANE_MONKEY_SEED")) return;
        onDeed = [](const std::string& deed) {
            std::cout << "in " << engine::EnumName(State()) << " the monkey " << deed << std::endl;
        };
    }
};

TEST_P(Monkey, BreaksNothingAndFindsHome) {
    BeginAt(stage, *this);
    PlayFor(std::chrono::minutes(MonkeySetting("CORVANE_MONKEY_MINUTES").value_or(2)));
    if (stage != Stage::Learner) ShopFor(4);
    GoHome();
    Wait(30);  // for what was lost last, too
    GoHome();

    const std::string player = GameServerBackend::Instance()->UserId();
    const std::string belongings = BelongingsInTheClient();
    EXPECT_THAT(belongings, testing::HasSubstr(stage == Stage::Learner ? "deck 0" : "bought "));
    Stop();
    EXPECT_EQ(belongings, BelongingsOnTheServer(ServerDatabase(), player));
}

INSTANTIATE_TEST_SUITE_P(Seed, Monkey, testing::ValuesIn(MonkeySeeds()), testing::PrintToStringParamName());

}  // namespace
