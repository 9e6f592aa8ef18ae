/*
 * Looks text up in an enum's table, first by exact name, then in any letter case if asked, and
 * last as a decimal number.
 */
#include "game/core/utilities/enum_utils.h"

#include <charconv>

#include "game/core/utilities/reflection_helper.h"

namespace QM {

std::optional<std::int64_t> ParseEnumNumber(const engine::EnumTable& table, std::string_view name, bool ignoreCase) {
    if (const engine::EnumMember* member = table.Find(name)) return member->number;
    if (ignoreCase) {
        for (const engine::EnumMember& member : table.members) {
            if (EqualIgnoringCase(member.name, name)) return member.number;
        }
    }
    std::int64_t number = 0;
    const auto [end, error] = std::from_chars(name.data(), name.data() + name.size(), number);
    // The number must fill the whole text: "12x" gives nothing.
    if (error != std::errc() || end != name.data() + name.size()) return std::nullopt;
    return number;
}

}  // namespace QM
