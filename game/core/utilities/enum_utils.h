#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/error.h"
#include "engine/base/letter_case.h"
#include "engine/types/enum_table.h"

namespace QM {

// The number of the member named so, or the number that the text itself is.
std::optional<std::int64_t> ParseEnumNumber(const engine::EnumTable& table, std::string_view name, bool ignoreCase);

// Reads enumerations by the names in their tables.
template <engine::TabledEnum T>
class EnumUtils {
public:
    static std::vector<std::string_view> GetNames() {  // by number
        std::vector<engine::EnumMember> members(Table().members.begin(), Table().members.end());
        std::stable_sort(members.begin(), members.end(),
                         [](const auto& a, const auto& b) { return a.number < b.number; });
        std::vector<std::string_view> names;
        for (const engine::EnumMember& member : members) names.push_back(member.name);
        return names;
    }
    static bool IsDefined(std::string_view name) { return Table().Find(name) != nullptr; }

    // A name or a number. Raises an error when it is neither.
    static T Parse(std::string_view name) {
        if (const std::optional<T> value = ParseOrNull(name)) return *value;
        throw engine::Error("no " + std::string(Table().name) + " is named \"" + std::string(name) + "\"");
    }
    // On failure false, and the value 0.
    static bool TryParse(std::string_view name, T& value, bool ignoreCase = false) {
        const std::optional<std::int64_t> number = ParseEnumNumber(Table(), name, ignoreCase);
        const bool fits =
            number && static_cast<std::int64_t>(static_cast<std::underlying_type_t<T>>(*number)) == *number;
        value = static_cast<T>(fits ? *number : 0);
        return fits;
    }
    static std::optional<T> ParseOrNull(std::string_view name) {
        T value{};
        if (!TryParse(name, value)) return std::nullopt;
        return value;
    }

    // A name alone, in any letter case.
    static std::optional<T> Named(std::string_view name) {
        const auto isIt = [&](const engine::EnumMember& m) { return engine::CompareIgnoringCase(m.name, name) == 0; };
        const auto found = std::ranges::find_if(Table().members, isIt);
        return found != Table().members.end() ? std::optional(static_cast<T>(found->number)) : std::nullopt;
    }

private:
    static const engine::EnumTable& Table() { return EnumTableOf(T{}); }
};

}  // namespace QM
