/*
 * Reads numbers from text in two ways. ParseFromString adds up the decimal digits itself, in whole
 * numbers. ParseNumber first has Plain rewrite loose notation as strict text, then reads it as an
 * integer where it can and as a double otherwise. Helpers report bad input as an empty optional,
 * which both turn into Zero.
 */
#include <algorithm>
#include <charconv>
#include <optional>

#include "engine/fixed/fixed.h"

namespace {

constexpr std::string_view kDigits = "0123456789";
constexpr std::string_view kWhiteSpace = " \t\n\v\f\r";

std::string_view Trimmed(std::string_view text) {
    const std::size_t first = text.find_first_not_of(kWhiteSpace);
    if (first == std::string_view::npos) return {};
    return text.substr(first, text.find_last_not_of(kWhiteSpace) - first + 1);
}

bool IsDigit(char character) {
    return character >= '0' && character <= '9';
}

bool IsSign(char character) {
    return character == '-' || character == '+';
}

// Digits with at most a minus before them; nothing when it isn't that or doesn't fit.
template <class Number>
std::optional<Number> Parsed(std::string_view text) {
    Number number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The end must be reached too, or "12a" would pass as 12.
    if (error != std::errc{} || end != text.data() + text.size()) return std::nullopt;
    return number;
}

std::optional<std::int32_t> ParsedInteger(std::string_view text) {
    text = Trimmed(text);
    // from_chars takes no plus, so it is removed here. In "+-5" it stays, so that the text is
    // refused and not read as -5.
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    return Parsed<std::int32_t>(text);
}

// A number as people write it, as the computer reads it: the minus in front, a digit before the point, no separators.
std::optional<std::string> Plain(std::string_view text) {
    text = Trimmed(text);
    char sign = '+';
    // One sign is taken, in front or behind. In "-5-" the second stays in the text and is refused
    // by the loop.
    if (!text.empty() && IsSign(text.front())) {
        sign = text.front();
        text.remove_prefix(1);
    } else if (!text.empty() && IsSign(text.back())) {
        sign = text.back();
        text = Trimmed(text.substr(0, text.size() - 1));
    }
    if (text.find_first_of(kDigits) == std::string_view::npos) return std::nullopt;

    // The leading zero gives ".5" a digit before its point.
    std::string number = sign == '-' ? "-0" : "0";
    const std::size_t point = std::min(text.find('.'), text.size());
    for (std::size_t i = 0; i < text.size(); ++i) {
        // Commas are dropped between the first character and the point, wherever they stand: "1,5"
        // is 15, while ",5" and "1.5,0" are refused.
        if (text[i] == ',' && i > 0 && i < point) continue;
        if (!IsDigit(text[i]) && i != point) return std::nullopt;
        number += text[i];
    }
    return number;
}

}  // namespace

Fixed Fixed::ParseFromString(std::string_view text) {
    const std::size_t point = std::min(text.find('.'), text.size());
    const std::string_view whole = text.substr(0, point);
    const std::optional<std::int32_t> number = ParsedInteger(whole);
    if (!number) return Zero;

    // Taken from the text, because the whole part of "-0.25" is read as 0 and has lost its minus.
    const bool negative = whole.find('-') != std::string_view::npos;
    Fixed result = CreateFromInt(*number);
    std::int32_t divisor = 1;
    for (const char character : text.substr(std::min(point + 1, text.size()))) {
        if (!IsDigit(character)) return Zero;
        divisor = std::min(divisor * 10, 100'000);  // from there on every digit rounds to nothing
        if (character == '0') continue;
        // Each digit is rounded to the nearest raw unit by itself: 0.25 is 819 + 205 = raw 1024.
        const Fixed part = CreateRaw(((character - '0') * RawOne + divisor / 2) / divisor);
        if (part == Zero) break;
        result = negative ? result - part : result + part;
    }
    return result;
}

Fixed Fixed::ParseNumber(std::string_view text, bool wholeNumbersOnly) {
    const std::optional<std::string> number = Plain(text);
    if (!number) return Zero;
    const std::size_t point = std::min(number->find('.'), number->size());
    // A fraction of zeros still counts as whole, so "3.0" takes the exact integer path. A whole
    // part too large for 32 bits falls through to the double, unless only whole numbers count.
    if (number->find_first_not_of('0', point + 1) == std::string::npos) {
        if (const auto whole = Parsed<std::int32_t>({number->data(), point})) return CreateFromInt(*whole);
    }
    if (wholeNumbersOnly) return Zero;
    const auto decimal = Parsed<double>(*number);
    return decimal ? CreateFromDouble(*decimal) : Zero;
}
