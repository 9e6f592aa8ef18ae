/*
 * Runs the registered commands in a live client, first at home and then in a battle, and fails if
 * one refuses words that fit its own description. The words come from the commands' arguments, so
 * a new command is covered without a change here. Order matters: commands that end the battle are
 * held back until the others have run.
 */
#include <set>

#include "game/devtools/console/console_commands.h"
#include "game/devtools/console/debug_console.h"
#include "game/match/flow/game_manager.h"
#include "game/match/players/player_deck.h"
#include "tests/game/devtools/developers_client.h"

namespace {

// Each command is run with every word that it suggests, or with one that fits.
class EveryCommand : public DevelopersClient {
protected:
    static std::set<std::string> Names() {
        std::set<std::string> names;
        for (const auto& [name, command] : ConsoleCommands::All()) names.insert(name);
        return names;
    }
    // Used where an argument suggests nothing. It goes by the argument's description, so a new
    // kind of argument may need a case here.
    static std::string WordFor(const ConsoleArgument& argument) {
        if (argument.expected == "a whole number") return "1";
        if (argument.expected.starts_with("a time")) return "1h";
        return argument.name == "unitId" ? "uFootman" : "nothing";
    }
    static void Run(const std::string& name) {
        SCOPED_TRACE(name);
        const ConsoleCommand command = ConsoleCommands::All().at(name);
        // Six words are too many for these commands, so the answer must be the expected form.
        EXPECT_THAT(ConsoleCommands::Run(name + " 1 2 3 4 5 6"), testing::StartsWith("Expected: " + name));
        std::vector<std::string> lasts = {""};
        std::string line = name;
        for (const ConsoleArgument& argument : command.arguments) {
            // The first choice of the previous argument is fixed here, and the last argument goes
            // through all its choices. With choices x, y and then p, q, the lines end in "x p" and
            // "x q".
            line += lasts.front();
            const std::vector<std::string> choices = argument.suggestions();
            lasts.clear();
            for (const std::string& choice : choices) lasts.push_back(" " + choice);
            if (choices.empty()) lasts = {" " + WordFor(argument)};
        }
        for (const std::string& last : lasts) {
            EXPECT_THAT(ConsoleCommands::Run(line + last), testing::Not(testing::StartsWith("Expected"))) << last;
            Wait(0.3);
        }
    }
};

TEST_F(EveryCommand, RunsAtHomeAndInABattle) {
    GoHome();
    // Kept so that the battle runs just the commands that it adds.
    const std::set<std::string> everywhere = Names();
    EXPECT_GT(everywhere.size(), 60u);
    for (const std::string& name : everywhere) {
        Run(name);
        // Some commands leave a state that would disturb those after them, so it is undone at
        // once.
        if (name == "disrupt") ConsoleCommands::Run("disrupt DailyLoginRewards_GetRewardData Off");
        if (name == "restrictinputtotag") ConsoleCommands::Run("disabletagrestriction");
        if (name == "qual" || name == "arl" || name == "traffic" || name == "memory") Run(name);  // away again
    }
    Show("HomeScreen");  // links have led elsewhere
    GoHome();
    EnterBattle();
    const std::set<std::string> ends = {"defeatFaction", "killTower", "lose", "quit", "win"};
    for (const std::string& name : Names()) {
        if (!everywhere.contains(name) && !ends.contains(name)) Run(name);
    }
    Run("toggleSlowMo");
    Await("the free card", [] {
        const auto& free = GameManager::Instance()->GetLocalPlayer()->Deck()->Hand()[PlayerDeck::c_firstBonusCardSlot];
        return !free->IsEmpty() && free->Level() == 5;
    });
    Run("defeatFaction");
    Await("the end", [] { return !GameManager::Instance()->IsInGameplayState(); });
    // The battle is already decided, so each way of losing must be refused.
    for (const std::string& winType : ConsoleCommands::All().at("lose").arguments.front().suggestions())
        EXPECT_EQ(ConsoleCommands::Run("lose " + winType), "Wait until the battle has begun.") << "it has its result";
}

}  // namespace
