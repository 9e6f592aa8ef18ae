#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "game/core/data/data_value.h"
#include "game/core/text/culture.h"

// Numbers and placeholders as text, and numbers back from it. Never asks the process's own locale.
namespace QM {

struct DecimalLayout {
    int integerDigits = 1;  // at least so many before the point, filled up with 0
    int minDecimals = 0;
    int maxDecimals = 0;  // rounded to the nearest as written: 0.25 with one decimal is 0.3
    bool grouped = false;
};

// Begins with the shortest digits that read back as the same number. Never an exponent.
void AppendDecimal(std::string& text, double number, const DecimalLayout& layout, const Culture& culture);
void AppendDecimal(std::string& text, float number, const DecimalLayout& layout, const Culture& culture);

// Fills "{0}", "{1:N0}" and the like; "{{" and "}}" stand for braces. Kinds of number format: N, F, D, X with a count
// of digits, and pictures such as "0.0" and "#,0". Raises an error for a placeholder that is broken or has no argument.
std::string FormatText(const Culture& culture, std::string_view format, std::span<const DataValue> arguments);

// The same in the current culture: for what players see.
template <class... Arguments>
std::string Format(std::string_view format, const Arguments&... arguments) {
    const DataValue values[] = {DataValue(arguments)..., DataValue()};
    return FormatText(Culture::Current(), format, {values, sizeof...(arguments)});
}

// The value as text, as "{0}" shows it.
std::string ToText(const DataValue& value, const Culture& culture = Culture::Invariant());

// Whole numbers: an optional sign, white space around. Nothing for other texts or beyond 64 bits.
std::optional<std::int64_t> ParseInteger(std::string_view text);

// Any number as people write it: sign before or after or parentheses, "," between groups, exponent, white space around.
// The decimal point is always ".".
std::optional<double> ParseNumber(std::string_view text);

}  // namespace QM
