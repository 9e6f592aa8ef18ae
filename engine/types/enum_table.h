#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <span>
#include <string_view>
#include <type_traits>

namespace engine {

struct EnumMember {
    std::string_view name;
    std::int64_t number;
};

// The names and numbers of one enumeration: names are data (content, messages, text ids), numbers are stored.
struct EnumTable {
    std::string_view name;
    std::span<const EnumMember> members;  // in declaration order
    bool flags = false;                   // content may list several names

    const EnumMember* Find(std::string_view memberName) const;
    const EnumMember* Find(std::int64_t number) const;  // the first with that number
};

// An enumeration offers its table through a function `const engine::EnumTable& EnumTableOf(E)`, declared beside it
// (a friend when the enumeration is nested in a class):
//
//     enum class Phase { Idle, Firing };
//     inline const engine::EnumTable& EnumTableOf(Phase) {
//         static constexpr engine::EnumMember members[] = {{"Idle", 0}, {"Firing", 1}};
//         static constexpr engine::EnumTable table{"Phase", members};
//         return table;
//     }
template <class E>
concept TabledEnum = std::is_enum_v<E> && requires(E e) {
    { EnumTableOf(e) } -> std::same_as<const EnumTable&>;
};

// The member's name; empty for a number that no member has.
template <TabledEnum E>
std::string_view EnumName(E value) {
    const EnumMember* member = EnumTableOf(value).Find(static_cast<std::int64_t>(value));
    return member ? member->name : std::string_view();
}

template <TabledEnum E>
std::optional<E> EnumFromName(std::string_view name) {
    const EnumMember* member = EnumTableOf(E{}).Find(name);
    if (!member) return std::nullopt;
    return static_cast<E>(member->number);
}

}  // namespace engine
