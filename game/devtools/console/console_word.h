#pragma once

#include <charconv>
#include <concepts>
#include <optional>
#include <string>
#include <string_view>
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
    static std::optional<bool> Read(std::string_view word) {
        if (word == "true" || word == "1") return true;
        if (word == "false" || word == "0") return false;
        return std::nullopt;
    }
};

template <class Number>
requires(std::integral<Number> || std::floating_point<Number>) struct ConsoleWord<Number> {
    static std::string Expected() { return std::integral<Number> ? "a whole number" : "a number"; }
    static std::vector<std::string> Choices() { return {}; }
    static std::optional<Number> Read(std::string_view word) {
        Number number{};
        const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
        return error == std::errc() && end == word.data() + word.size() ? std::optional(number) : std::nullopt;
    }
};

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
