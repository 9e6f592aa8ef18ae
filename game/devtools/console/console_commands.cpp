/*
 * Keeps the console's commands in one table by name, shared through process state, and runs typed
 * lines against it. Run splits a line into words, finds the command by the first one and hands the
 * rest to its function; when that gives no answer, the words didn't fit and the usage is printed
 * instead.
 */
#include "game/devtools/console/console_commands.h"

#include <iomanip>
#include <sstream>

#include "engine/base/process_state.h"

namespace {

ConsoleCommands::Table& Commands() {
    return engine::ProcessState<ConsoleCommands::Table>();
}

std::vector<std::string> WordsOf(std::string_view line) {
    std::istringstream text{std::string(line)};
    std::vector<std::string> words;
    // The line learn "first steps" gives two words, learn and first steps.
    for (std::string word; text >> std::quoted(word);) words.push_back(word);
    return words;
}

}  // namespace

std::string ConsoleCommand::Usage() const {
    std::string usage = name;
    for (const ConsoleArgument& argument : arguments) usage += " " + argument.name + " (" + argument.expected + ")";
    return usage;
}

void ConsoleCommands::Keep(ConsoleCommand command) {
    // A copy, so that the key doesn't refer into the command being moved. A later command of the
    // same name replaces the earlier one.
    const std::string name = command.name;
    Commands().insert_or_assign(name, std::move(command));
}

void ConsoleCommands::Remove(std::string_view name) {
    if (const auto found = Commands().find(name); found != Commands().end()) Commands().erase(found);
}

const ConsoleCommands::Table& ConsoleCommands::All() {
    return Commands();
}

std::string ConsoleCommands::Run(std::string_view line) {
    std::vector<std::string> words = WordsOf(line);
    if (words.empty()) return "";
    const auto found = Commands().find(words.front());
    if (found == Commands().end()) return "There is no command \"" + words.front() + "\".";
    words.erase(words.begin());
    const ConsoleCommand command = found->second;  // it may remove itself
    return command.run(words).value_or("Expected: " + command.Usage());
}
