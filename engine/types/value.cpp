/*
 * Reads the number out of a Value, as a double or as a whole number, and looks up an enumeration
 * value's name.
 */
#include "engine/types/value.h"

#include <cmath>

namespace engine {

std::string_view EnumValue::Name() const {
    const EnumMember* const member = table ? table->Find(number) : nullptr;
    return member ? member->name : std::string_view();
}

std::optional<double> NumberIn(const Value& value) {
    return std::visit(
        []<class T>(const T& kept) -> std::optional<double> {
            if constexpr (std::is_arithmetic_v<T>) {
                return static_cast<double>(kept);
            } else if constexpr (std::same_as<T, Fixed>) {
                return static_cast<double>(kept.RawValue) / Fixed::RawOne;
            } else if constexpr (std::same_as<T, EnumValue>) {
                return static_cast<double>(kept.number);
            } else {
                return std::nullopt;
            }
        },
        value);
}

std::optional<std::int64_t> WholeNumberIn(const Value& value) {
    // Taken directly, since a double holds whole numbers exactly only up to 2^53: 9007199254740993
    // would come out as 9007199254740992.
    if (const auto* whole = std::get_if<std::int64_t>(&value)) return *whole;
    if (const auto* member = std::get_if<EnumValue>(&value)) return member->number;
    constexpr double limit = 9223372036854775808.0;  // 2^63
    const auto number = NumberIn(value);
    // The upper end is excluded because the largest 64-bit integer is 2^63 - 1. The negated form
    // also turns away NaN, for which both comparisons are false.
    if (!number || !(*number >= -limit && *number < limit)) return std::nullopt;
    return static_cast<std::int64_t>(*number);
}

}  // namespace engine
