/*
 * Runs typed lines through the command registry and compares both results: what the command did,
 * noted in a shared string, and what Run returns for printing. The commands are registered first,
 * then a table of lines is run against them. A line that does not fit yields the expected form
 * instead of a call.
 */
#include "game/devtools/console/console_commands.h"

#include <gtest/gtest.h>

namespace {

enum class Weather { Rain, Snow };
const engine::EnumTable& EnumTableOf(Weather) {
    static constexpr engine::EnumMember members[] = {{"Rain", 0}, {"Snow", 1}};
    static constexpr engine::EnumTable table{"Weather", members};
    return table;
}

TEST(ConsoleCommands, ATypedLineRunsItsCommandOnlyWhenEveryWordFits) {
    std::string done;
    ConsoleCommands::Add("limit", "", {"fps", "strict"},
                         [&](int fps, bool strict) { done = std::to_string(fps) + (strict ? "!" : ""); });
    ConsoleCommands::Add("sky", "", {"weather"},
                         [&](Weather weather) { return weather == Weather::Snow ? "cold" : "wet"; });
    ConsoleCommands::Add("say", "", {"words"}, [&](const std::string& words) { done = words; });
    ConsoleCommands::Add("stop", "", {}, [&] { done = "stopped"; });

    // Answers too few words, too many, a number with letters after it and one beyond the range of
    // int.
    const std::string limit = "Expected: limit fps (a whole number) strict (true or false)";
    // Extra spaces are skipped and 0 counts as false, so the second line gives -2 without the mark
    // that strict adds.
    const struct {
        const char* line;
        std::string done, printed;
    } cases[] = {
        {"limit 30 true", "30!", ""},
        {"  limit  -2  0 ", "-2", ""},
        {"limit 30", "", limit},
        {"limit 30 true 1", "", limit},
        {"limit 30fps true", "", limit},
        {"limit 99999999999 true", "", limit},
        {"sky Snow", "", "cold"},
        {"sky snow", "", "Expected: sky weather (one of Weather)"},
        {R"(say "two words")", "two words", ""},
        {R"(say "left open)", "", "Expected: say words (text)"},
        {"stop", "stopped", ""},
        {"Stop", "", "There is no command \"Stop\"."},
        {"", "", ""},
    };
    for (const auto& [line, expected, printed] : cases) {
        // Otherwise a refused line would still show what the line before it did.
        done.clear();
        EXPECT_EQ(ConsoleCommands::Run(line), printed) << line;
        EXPECT_EQ(done, expected) << line;
    }
    EXPECT_EQ(ConsoleCommands::All().at("sky").arguments[0].suggestions(), (std::vector<std::string>{"Rain", "Snow"}));
    ConsoleCommands::Remove("stop");
    EXPECT_FALSE(ConsoleCommands::All().contains("stop"));
}

}  // namespace
