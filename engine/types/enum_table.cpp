/*
 * Finds an enumeration's member by name or number in a linear search; with duplicates the first
 * one declared wins, and the result points into the table's own members.
 */
#include "engine/types/enum_table.h"

#include <algorithm>

namespace engine {

const EnumMember* EnumTable::Find(std::string_view memberName) const {
    const auto found =
        std::find_if(members.begin(), members.end(), [&](const auto& m) { return m.name == memberName; });
    return found == members.end() ? nullptr : &*found;
}

const EnumMember* EnumTable::Find(std::int64_t number) const {
    const auto found = std::find_if(members.begin(), members.end(), [&](const auto& m) { return m.number == number; });
    return found == members.end() ? nullptr : &*found;
}

}  // namespace engine
