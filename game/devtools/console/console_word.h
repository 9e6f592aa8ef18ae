/*
 * Turns typed words into values of a command's parameter types. For its type, each specialisation
 * says what is expected, which words to suggest and how to read one; Read answers nullopt when the
 * word doesn't fit, and the command isn't run then. The primary template has no body, so a command
 * with a parameter of another type doesn't compile.
 */
#pragma once

#include <charconv>
#include <chrono>
#include <concepts>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/types/enum_table.h"

// How a word that was typed into the console becomes an argument of that type: text, a number, a switch or a member of
// an enumeration.
template <class T>
struct ConsoleWord;

template <>
struct ConsoleWord<std::string> {
    static std::string Expected() { return "text"; }
    static std::vector<std::string> Choices() { return {}; }  // empty: too many to list
    static std::optional<std::string> Read(const std::string& word) { return word; }
};

template <>
struct ConsoleWord<bool> {
    static std::string Expected() { return "true or false"; }
    static std::vector<std::string> Choices() { return {"true", "false"}; }
    // Only these spellings fit: "True" is refused, while 1 and 0 are taken though they aren't
    // suggested.
    static std::optional<bool> Read(std::string_view word) {
        if (word == "true" || word == "1") return true;
        if (word == "false" || word == "0") return false;
        return std::nullopt;
    }
};

// Bool is an integral type too, but its full specialisation above takes precedence.
template <class Number>
requires(std::integral<Number> || std::floating_point<Number>) struct ConsoleWord<Number> {
    static std::string Expected() { return std::integral<Number> ? "a whole number" : "a number"; }
    static std::vector<std::string> Choices() { return {}; }
    static std::optional<Number> Read(std::string_view word) {
        Number number{};
        const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
        // The whole word has to be used up: "12" fits, "12x" stops at the x and is refused, as is
        // a number too large for the type.
        return error == std::errc() && end == word.data() + word.size() ? std::optional(number) : std::nullopt;
    }
};

// A while to come: "90s", "30m", "8h" or "2d", ten years at most.
template <>
struct ConsoleWord<std::chrono::seconds> {
    static std::string Expected() { return "a time such as 30m, 8h or 2d"; }
    static std::vector<std::string> Choices() { return {}; }
    static std::optional<std::chrono::seconds> Read(std::string_view word) {
        constexpr std::pair<char, std::chrono::seconds> c_units[] = {{'s', std::chrono::seconds(1)},
                                                                     {'m', std::chrono::minutes(1)},
                                                                     {'h', std::chrono::hours(1)},
                                                                     {'d', std::chrono::days(1)}};
        // A chrono year has 365.2425 days, so the limit in whole days is 3652: "3652d" fits,
        // "3653d" doesn't.
        constexpr std::chrono::seconds c_most = std::chrono::years(10);
        for (const auto& [letter, unit] : c_units) {
            if (!word.ends_with(letter)) continue;
            const std::optional<int> count = ConsoleWord<int>::Read(word.substr(0, word.size() - 1));
            // Compared by division before anything is multiplied. Zero and negative counts are
            // refused; "30m" gives 30 * 60 = 1800 seconds.
            if (count && *count > 0 && *count <= c_most / unit) return *count * unit;
        }
        return std::nullopt;
    }
};

// EnumTableOf is found through the enum's own namespace, so the table has to be declared there.
template <engine::TabledEnum Enum>
struct ConsoleWord<Enum> {
    static std::string Expected() { return "one of " + std::string(engine::EnumTable(EnumTableOf(Enum{})).name); }
    static std::vector<std::string> Choices() {
        std::vector<std::string> names;
        for (const engine::EnumMember& member : EnumTableOf(Enum{}).members) names.emplace_back(member.name);
        return names;
    }
    static std::optional<Enum> Read(std::string_view word) { return engine::EnumFromName<Enum>(word); }
};
