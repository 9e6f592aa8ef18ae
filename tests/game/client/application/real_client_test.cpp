#include "tests/game/client/application/real_client.h"

#include <gmock/gmock.h>
#include <gtest/gtest-spi.h>
#include <gtest/gtest.h>

#include "engine/canvas/canvas_group.h"

namespace {

// For every test of this program.
[[maybe_unused]] const bool s_lastErrorsFailTheTest = (
    RealClient::onLastErrors = [](const std::string& message) { ADD_FAILURE() << message; }, true);

template <class... Words>
auto RaisesAnErrorWith(Words... words) {
    return testing::ThrowsMessage<engine::Error>(testing::AllOf(testing::HasSubstr(words)...));
}

TEST(TheDriver, FailsOnAnErrorInTheLogThatItWasNotToldOf) {
    {
        RealClient client;
        client.Tolerate("foreseen");
        engine::Log(engine::LogLevel::Error, "a foreseen mishap");
        client.Frame();
        engine::Log(engine::LogLevel::Error, "a surprise");
        EXPECT_THAT(RealClient::Frame, RaisesAnErrorWith("a surprise"));
    }
    const auto endWithOne = [] {
        const RealClient client;
        engine::Log(engine::LogLevel::Error, "last words");
    };
    EXPECT_NONFATAL_FAILURE(endWithOne(), "last words");
}

TEST(TheDriver, ReachesNothingCoveredHiddenOrOffScreenAndSaysWhatIsInTheWay) {
    RealClient client;
    client.GoHome();
    ASSERT_TRUE(client.Find("DeckScreen/Sort"));
    EXPECT_FALSE(client.FindInReach("DeckScreen/Sort"));

    auto& veil = client.AwaitInReach("Rank").AddComponent<engine::CanvasGroup>();
    veil.SetAlpha(0);
    EXPECT_FALSE(client.FindInReach("Rank"));
    veil.SetAlpha(1);

    client.Tap("Rank");
    client.AwaitInReach("DLG_PlayerProfile/Close");
    EXPECT_FALSE(client.FindInReach("Battle"));
    const InputBlock block("a lesson");
    EXPECT_THAT([&] { client.Await(GameStates::InGame, 0.1); },
                RaisesAnErrorWith("in FrontEnd", "screen HomeScreen", "dialog DLG_PlayerProfile", "a lesson"));
}

TEST(TheDriver, FindsHomeFromAReplayThatIsPausedInItsIntro) {
    RealClient client;
    client.GoHome();
    client.WatchOwnBattle(2);
    client.Tap("Toolbar/Pause");
    client.GoHome();
}

}  // namespace
