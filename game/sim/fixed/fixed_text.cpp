/*
 * Turns text into fixed-point numbers in two ways, both of which answer zero for text they refuse.
 * Fixed::ParseFromString adds up the decimals digit by digit in whole-number arithmetic.
 * Fixed::ParseNumber takes looser input, with commas and a sign at either end: Split checks and
 * tidies it, then Parsed reads it as an integer or, failing that, as a double.
 */
#include <algorithm>
#include <charconv>
#include <optional>

#include "game/sim/fixed/fixed.h"

namespace {

constexpr std::string_view kDigits = "0123456789";
constexpr std::string_view kWhiteSpace = " \t\n\v\f\r";

std::string_view Trimmed(std::string_view text) {
    const std::size_t first = text.find_first_not_of(kWhiteSpace);
    if (first == std::string_view::npos) return {};
    return text.substr(first, text.find_last_not_of(kWhiteSpace) - first + 1);
}

bool IsSign(char character) {
    return character == '-' || character == '+';
}

// Digits with at most a minus before them; nothing when it isn't that or doesn't fit.
template <class Number>
std::optional<Number> Parsed(std::string_view text) {
    Number number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc{} || end != text.data() + text.size()) return std::nullopt;
    return number;
}

std::optional<std::int32_t> ParsedInteger(std::string_view text) {
    text = Trimmed(text);
    // std::from_chars accepts no plus. In "+-5" the plus stays, so the text is refused instead of
    // being read as -5.
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    return Parsed<std::int32_t>(text);
}

// The parts of a number as people write it, with the separators taken out.
struct NumberText {
    std::string whole;  // with its minus
    std::string_view fraction;
};

std::optional<NumberText> Split(std::string_view text) {
    text = Trimmed(text);
    std::string_view sign;
    if (!text.empty() && IsSign(text.front())) {
        sign = text.substr(0, 1);
        text.remove_prefix(1);
    } else if (!text.empty() && IsSign(text.back())) {
        sign = text.substr(text.size() - 1);
        // "5 -" is read as -5, but a blank after a leading sign stays in the text and fails the
        // digit check below.
        text = Trimmed(text.substr(0, text.size() - 1));
    }

    const std::size_t point = std::min(text.find('.'), text.size());
    std::string whole{text.substr(0, point)};
    const std::string_view fraction = text.substr(std::min(point + 1, text.size()));
    if (whole.starts_with(',') || (whole.empty() && fraction.empty())) return std::nullopt;
    // Commas aren't checked for position, so "1,2,3" becomes 123. One behind the point stays and
    // is refused.
    std::erase(whole, ',');
    if ((whole + std::string(fraction)).find_first_not_of(kDigits) != std::string::npos) return std::nullopt;
    // The minus is kept as text because a whole part of zero couldn't carry it as a number: "-.5"
    // gives "-0" and "5".
    return NumberText{(sign == "-" ? "-" : "") + (whole.empty() ? "0" : whole), fraction};
}

}  // namespace

Fixed Fixed::ParseFromString(std::string_view text) {
    const std::size_t point = std::min(text.find('.'), text.size());
    const std::string_view whole = text.substr(0, point);
    const std::optional<std::int32_t> number = ParsedInteger(whole);
    if (!number) return Zero;

    // Looked up in the text, since the whole part of "-0.5" is parsed as plain 0.
    const bool negative = whole.find('-') != std::string_view::npos;
    Fixed result = CreateFromInt(*number);
    std::int32_t divisor = 1;
    for (const char character : text.substr(std::min(point + 1, text.size()))) {
        if (character < '0' || character > '9') return Zero;
        divisor = std::min(divisor * 10, 100'000);  // from there on every digit rounds to nothing
        if (character == '0') continue;
        // Half the divisor is added to round to nearest. For "1.25" this adds 2/10 and then 5/100
        // of RawOne, each rounded by itself.
        const Fixed part = CreateRaw(((character - '0') * RawOne + divisor / 2) / divisor);
        if (part == Zero) break;
        result = negative ? result - part : result + part;
    }
    return result;
}

Fixed Fixed::ParseNumber(std::string_view text, bool wholeNumbersOnly) {
    const std::optional<NumberText> number = Split(text);
    if (!number) return Zero;
    if (number->fraction.find_first_not_of('0') == std::string_view::npos) {
        // A whole number that doesn't fit 32 bits falls through to the double, unless only whole
        // numbers are wanted.
        if (const auto whole = Parsed<std::int32_t>(number->whole)) return CreateFromInt(*whole);
    }
    if (wholeNumbersOnly) return Zero;
    // The extra zero guarantees a digit after the point when the fraction is empty, and leaves the
    // value unchanged.
    const auto decimal = Parsed<double>(number->whole + "." + std::string(number->fraction) + "0");
    return decimal ? CreateFromDouble(*decimal) : Zero;
}
