#pragma once

#include <concepts>
#include <string>
#include <string_view>

#include "game/ui/text/label_format.h"

// Words as somebody wrote them, such as a player's name: no text's id, and never markup.
struct Words {
    explicit Words(std::string words) : written(std::move(words)) {}
    std::string written;
};

// A player's or guild's name in a sentence. A very wide one is cut, or the rest would have no room.
struct ShortName : Words {
    explicit ShortName(std::string_view name);
};

// What a label shall say: a text by its id, or words as they stand.
//
//     Wording("STR_OK"), Wording(Words(player.name)), Wording("STR_GUILD_KICK_BODY", Words(member.name), 3)
//
// The last fills in "{0}" and "{1}" with numbers, further ids and words.
class Wording {
public:
    Wording() = default;
    Wording(const Words& words);
    template <std::convertible_to<std::string_view> Id, class... Fills>
    Wording(const Id& strID, const Fills&... fills) : m_label(TextOf(strID)) {
        if constexpr (sizeof...(fills) > 0) m_label = FormatLabel(m_label, Filling(fills)...);
    }

    const std::string& ForLabel() const { return m_label; }  // in the language of the moment it was made

private:
    static std::string TextOf(std::string_view strID);
    static std::string Filling(const Wording& wording) { return wording.m_label; }
    template <class Number>
    static Number Filling(Number number) requires std::is_arithmetic_v<Number> {
        return number;
    }

    std::string m_label;
};
