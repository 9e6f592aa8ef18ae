#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

#include "game/devtools/console/console_word.h"

// What a command wants to be told. Its type follows from the command's function.
struct ConsoleArgument {
    using Suggestions = std::function<std::vector<std::string>()>;

    // NOLINTNEXTLINE: a plain name is the usual argument
    ConsoleArgument(const char* argument, Suggestions words = {}) : name(argument), suggestions(std::move(words)) {}

    std::string name;
    Suggestions suggestions;  // none: those of its type
    std::string expected;     // "a whole number"
};

struct ConsoleCommand {
    std::string name, description;
    std::vector<ConsoleArgument> arguments;
    // What it has to say; none when the words don't fit, and nothing has happened.
    std::function<std::optional<std::string>(const std::vector<std::string>& words)> run;

    std::string Usage() const;  // "fpslimit targetFps (a whole number)"
};

// Every command that the console knows. Adding one is a line, wherever it belongs in game/devtools:
//
//     ConsoleCommands::Add("fpslimit", "Limit frames per second", {"targetFps"}, [](int targetFps) { ... });
//
// The function may answer a text, which is then printed.
class ConsoleCommands {
public:
    template <class Function>
    static void Add(std::string name, std::string description, std::vector<ConsoleArgument> arguments,
                    Function function) {
        AddTyped({std::move(name), std::move(description), std::move(arguments), {}},
                 std::function(std::move(function)));
    }
    static void Remove(std::string_view name);

    using Table = std::map<std::string, ConsoleCommand, std::less<>>;
    static const Table& All();

    // Runs what was typed, and answers what is to be printed: nothing, the command's own words, or what it expected.
    // Words with spaces stand in quotes.
    static std::string Run(std::string_view line);

private:
    static void Keep(ConsoleCommand command);

    template <class Result, class... Args>
    static void AddTyped(ConsoleCommand command, std::function<Result(Args...)> function) {
        const std::vector<std::string> expected{ConsoleWord<std::remove_cvref_t<Args>>::Expected()...};
        const std::vector<ConsoleArgument::Suggestions> choices{ConsoleWord<std::remove_cvref_t<Args>>::Choices...};
        for (std::size_t index = 0; index < command.arguments.size() && index < expected.size(); ++index) {
            ConsoleArgument& argument = command.arguments[index];
            argument.expected = expected[index];
            if (!argument.suggestions) argument.suggestions = choices[index];
        }
        command.run = [function = std::move(function)](const std::vector<std::string>& words) {
            return words.size() == sizeof...(Args) ? Call(function, words, std::index_sequence_for<Args...>())
                                                   : std::nullopt;
        };
        Keep(std::move(command));
    }

    template <class Result, class... Args, std::size_t... Index>
    static std::optional<std::string> Call(const std::function<Result(Args...)>& function,
                                           [[maybe_unused]] const std::vector<std::string>& words,
                                           std::index_sequence<Index...>) {
        const std::tuple values{ConsoleWord<std::remove_cvref_t<Args>>::Read(words[Index])...};
        if (!(std::get<Index>(values).has_value() && ...)) return std::nullopt;
        if constexpr (std::is_void_v<Result>) {
            function(*std::get<Index>(values)...);
            return "";
        } else {
            return function(*std::get<Index>(values)...);
        }
    }
};
