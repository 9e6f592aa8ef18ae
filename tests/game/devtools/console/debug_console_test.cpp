/*
 * Drives the console by key presses in a running client and reads back its text. One test follows
 * a line through completion, refusal, recall and correction, and checks that input to the game is
 * blocked meanwhile. The other checks that a battle stops while the console is open, and that
 * closing it does not end a freeze set by something else.
 */
#include "game/devtools/console/debug_console.h"
#include "game/devtools/console/battle_commands.h"
#include "game/match/flow/game_manager.h"
#include "game/ui/input/pointer_input_module.h"
#include "tests/game/devtools/developers_client.h"

namespace {

class ConsoleKeys : public DevelopersClient {
protected:
    static std::string Typed() { return TextAt("DebugConsole/Typed"); }
};

TEST_F(ConsoleKeys, ALineIsCompletedRunAndRecalled) {
    GoHome();
    const auto date = engine::Clock::UtcNow();
    const OnDeviceConsoleCommands_InGame binding;
    EXPECT_FALSE(binding.IsActive());
    Press(engine::Key::BackQuote);
    EXPECT_TRUE(binding.IsActive());
    EXPECT_FALSE(PointerInputModule_QM::BlockedBy().empty());
    Type("clo");
    EXPECT_THAT(TextAt("DebugConsole/Suggestions"), testing::StartsWith("clock"));
    Press(engine::Key::Tab);
    EXPECT_THAT(Typed(), testing::StartsWith("> clock"));
    // Completion has also added the space after the command, so the argument can be typed at once.
    Step("console");
    Type("8 weeks");
    Press(engine::Key::Enter);
    EXPECT_THAT(TextAt("DebugConsole/Printed"), testing::HasSubstr("a time such as"));
    Press(engine::Key::Up);
    // The recalled line is "clock 8 weeks"; six deletions take off " weeks" and leave "clock 8"
    // for the h.
    for (int i = 0; i < 6; ++i) Press(engine::Key::Backspace);
    Type("h");
    EXPECT_EQ(Typed(), "> clock 8h_");
    Press(engine::Key::Enter);
    EXPECT_GE(engine::Clock::UtcNow() - date, std::chrono::hours(8));

    Press(engine::Key::Escape);
    EXPECT_FALSE(DebugConsole::IsVisible());
    EXPECT_TRUE(PointerInputModule_QM::BlockedBy().empty());
    EXPECT_TRUE(IsAtHome()) << "the key went no further";
}

TEST_F(ConsoleKeys, ABattleAgainstTheComputerStandsStillMeanwhile) {
    GoHome();
    EnterBattle();
    const auto frame = [] { return LockstepManager::Instance()->CurrentFrame(); };
    Press(engine::Key::BackQuote);
    const int stopped = frame();
    Wait(2);
    EXPECT_EQ(frame(), stopped);
    Press(engine::Key::BackQuote);
    Wait(1);
    EXPECT_GT(frame(), stopped + 20);

    GameManager::Instance()->FreezeGame(true);  // as a lesson does
    // Opens and closes the console. The time scale must stay 0, since the freeze from FreezeGame
    // still holds.
    for (int press = 0; press < 2; ++press) Press(engine::Key::BackQuote);
    EXPECT_EQ(engine::Clock::TimeScale(), 0);
    GameManager::Instance()->FreezeGame(false);
    EXPECT_EQ(engine::Clock::TimeScale(), 1);
}

}  // namespace
