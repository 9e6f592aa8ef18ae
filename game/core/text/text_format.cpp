/*
 * Turns numbers and other values into text with a culture's signs, and reads numbers back from
 * text. FormatText splits a format into plain text and placeholders and hands each value with its
 * kind to FormatValue, which picks D or X, a DecimalLayout, or ToText when there is no kind.
 * Numbers with a layout go through Decimal, which holds decimal digits and the place of the point,
 * rounds them and writes them out. The parsers return nothing for a text they can't read to its
 * end, while a broken format raises an error.
 */
#include "game/core/text/text_format.h"

#include <array>
#include <charconv>
#include <cmath>

#include "engine/base/error.h"
#include "engine/base/work_done.h"
#include "game/core/text/unicode.h"

namespace QM {

namespace {

bool IsDigit(char c) {
    return c >= '0' && c <= '9';
}

// 0.DIGITS times 10 to the power of `point`, without zeros at the end.
class Decimal {
public:
    template <class Float>
    explicit Decimal(Float number) requires std::is_floating_point_v<Float> {
        std::array<char, 40> text;
        const char* end = std::to_chars(text.begin(), text.end(), std::abs(number), std::chars_format::scientific).ptr;
        const char* read = text.begin();
        // 1234.5 comes as "1.2345e+03": the digits become 12345, and the exponent 3 plus one for
        // the digit before the point gives m_point 4. NaN and infinity have no "e" to stop this
        // loop, so callers must keep them away.
        for (; *read != 'e'; ++read) {
            if (*read != '.') m_digits[m_count++] = *read;
        }
        read += read[1] == '+' ? 2 : 1;  // from_chars takes no plus
        std::from_chars(read, end, m_point);
        ++m_point;
        m_negative = number < 0;
        DropZeros();
    }

    explicit Decimal(std::int64_t number) : m_negative(number < 0) {
        // Negating in unsigned arithmetic also gives the right size for the smallest 64-bit
        // number, whose positive counterpart an int64 can't hold.
        const std::uint64_t size = m_negative ? 0 - static_cast<std::uint64_t>(number) : number;
        m_count = m_point =
            static_cast<int>(std::to_chars(m_digits.begin(), m_digits.end(), size).ptr - m_digits.begin());
        DropZeros();
    }

    // Rounding changes the digits in place, so a Decimal is good for one Append.
    void Append(std::string& text, const DecimalLayout& layout, const Culture& culture) {
        ++engine::WorkDone::SoFar().textsFormatted;
        Round(layout.maxDecimals);
        if (m_negative) text += '-';
        // Places count down to 0, the ones. With three integer digits, 7 reads digits -2, -1 and 0
        // and comes out as 007. In 1234567 a separator follows places 6 and 3, which gives
        // 1,234,567.
        for (int place = std::max(m_point, layout.integerDigits) - 1; place >= 0; --place) {
            text += Digit(m_point - 1 - place);
            if (layout.grouped && place > 0 && place % 3 == 0) text += culture.groupSeparator;
        }
        // 0.05 is the digit 5 with m_point -1, so two decimals are due: index -1 gives the 0 and
        // index 0 the 5.
        const int decimals = std::max(m_count - m_point, layout.minDecimals);
        if (decimals <= 0) return;
        text += culture.decimalPoint;
        for (int i = 0; i < decimals; ++i) text += Digit(m_point + i);
    }

    int Point() const { return m_point; }

private:
    char Digit(int i) const { return i >= 0 && i < m_count ? m_digits[i] : '0'; }

    void Round(int decimals) {
        // 0.25 with one decimal keeps one digit, and the 5 behind it lifts the 2 to 3. For 0.004
        // with one decimal the count is -1, the digit there reads as 0, and zero is left.
        const int kept = m_point + decimals;
        if (kept >= m_count) return;
        const bool up = Digit(kept) >= '5';
        m_count = std::max(kept, 0);
        if (up) {
            while (m_count > 0 && m_digits[m_count - 1] == '9') --m_count;
            if (m_count > 0) {
                ++m_digits[m_count - 1];
            } else {
                // No digit is left to raise: 9.99 with one decimal becomes a single 1, with
                // m_point going from 1 to 2, which is 10.
                m_digits[m_count++] = '1';
                ++m_point;
            }
        }
        DropZeros();
    }

    void DropZeros() {
        while (m_count > 0 && m_digits[m_count - 1] == '0') --m_count;
        // Zero has one form, without digits or sign, so -0.04 rounded to one decimal shows no
        // minus.
        if (m_count > 0) return;
        m_point = 0;
        m_negative = false;
    }

    std::array<char, 24> m_digits;
    int m_count = 0;
    int m_point = 0;
    bool m_negative = false;
};

template <class Float>
void AppendFloat(std::string& text, Float number, const DecimalLayout& layout, const Culture& culture) {
    // These must be caught before a Decimal is made, whose constructor looks for an exponent.
    if (std::isnan(number)) {
        text += "NaN";
    } else if (std::isinf(number)) {
        text += number < 0 ? "-Infinity" : "Infinity";
    } else {
        Decimal(number).Append(text, layout, culture);
    }
}

// As a number is shown when nothing is said about its layout: very large and very small ones get an exponent.
template <class Float>
std::string PlainText(Float number, const Culture& culture) {
    std::string text;
    const int point = std::isfinite(number) ? Decimal(number).Point() : 0;
    // 0.0001 has point -3 and 1e14 has point 15, so both are written out, while 0.00001 and 1e15
    // become 1E-05 and 1E+15. Within these bounds 30 decimals are enough for all digits, so
    // nothing is rounded.
    if (point > -4 && point <= 15) {
        AppendFloat(text, number, {.maxDecimals = 30}, culture);
        return text;
    }
    std::array<char, 40> digits;
    const char* end = std::to_chars(digits.begin(), digits.end(), number, std::chars_format::scientific).ptr;
    for (const char* c = digits.begin(); c != end; ++c) {
        if (*c == '.') {
            text += culture.decimalPoint;
        } else {
            text += *c == 'e' ? 'E' : *c;
        }
    }
    return text;
}

// "0.0", "#,0": a 0 is always shown, a # only when it counts.
std::optional<DecimalLayout> ParsePicture(std::string_view picture) {
    DecimalLayout layout{.integerDigits = 0};
    bool behindPoint = false;
    for (const char c : picture) {
        if (c == '.' && !behindPoint) {
            behindPoint = true;
        } else if (c == ',' && !behindPoint) {
            layout.grouped = true;
        } else if (c == '0' || c == '#') {
            if (behindPoint) {
                ++layout.maxDecimals;
                // A 0 makes all decimals up to it required: "0.0#" gives one to two decimals,
                // "0.#0" exactly two.
                if (c == '0') layout.minDecimals = layout.maxDecimals;
            } else if (c == '0') {
                ++layout.integerDigits;
            }
        } else {
            return std::nullopt;
        }
    }
    return layout;
}

// The layout behind N, F and pictures.
std::optional<DecimalLayout> ParseLayout(std::string_view kind) {
    // The kind must not be empty, which FormatValue sees to. Setting bit 0x20 makes a capital
    // small, so "N0" and "n0" mean the same.
    const char letter = static_cast<char>(kind[0] | 0x20);
    if (letter != 'n' && letter != 'f') return ParsePicture(kind);
    int decimals = 2;
    if (kind.size() > 1) {
        const auto read = std::from_chars(kind.data() + 1, kind.data() + kind.size(), decimals);
        if (read.ptr != kind.data() + kind.size() || decimals < 0 || decimals > 99) return std::nullopt;
    }
    return DecimalLayout{.minDecimals = decimals, .maxDecimals = decimals, .grouped = letter == 'n'};
}

// D and X: whole numbers filled up with 0.
template <class Integer>
std::optional<std::string> WholeNumberText(Integer number, std::string_view kind) {
    const char letter = static_cast<char>(kind[0] | 0x20);
    if (letter != 'd' && letter != 'x') return std::nullopt;
    std::size_t width = 0;
    if (kind.size() > 1) {
        const auto read = std::from_chars(kind.data() + 1, kind.data() + kind.size(), width);
        if (read.ptr != kind.data() + kind.size() || width > 99) return std::nullopt;
    }
    const bool negative = letter == 'd' && number < 0;
    // X shows a negative number as the bits of its own width, so -1 in 32 bits is FFFFFFFF; D
    // takes the size and puts a minus before it.
    auto size = static_cast<std::make_unsigned_t<Integer>>(number);
    if (negative) size = 0 - size;
    std::array<char, 24> digits;
    char* end = std::to_chars(digits.begin(), digits.end(), size, letter == 'd' ? 10 : 16).ptr;
    if (kind[0] == 'X') {
        for (char* c = digits.begin(); c != end; ++c) *c = *c >= 'a' ? static_cast<char>(*c - 32) : *c;
    }
    const auto count = static_cast<std::size_t>(end - digits.begin());
    std::string text(negative, '-');
    // The width counts digits without the sign: -42 with D5 is -00042.
    text.append(std::max(width, count) - count, '0');
    return text.append(digits.begin(), end);
}

template <class Number>
constexpr bool kIsWhole = std::is_same_v<Number, std::int32_t> || std::is_same_v<Number, std::int64_t>;

std::string FormatValue(const Culture& culture, std::string_view kind, const DataValue& value) {
    if (kind.empty()) return ToText(value, culture);
    return std::visit(
        [&]<class T>(const T& held) -> std::string {
            std::string text;
            if constexpr (kIsWhole<T>) {
                // D and X come first; a kind they don't take is then tried as a layout, and the
                // error is raised when that fails, too.
                if (auto whole = WholeNumberText(held, kind)) return *whole;
                if (const auto layout = ParseLayout(kind)) {
                    Decimal(std::int64_t{held}).Append(text, *layout, culture);
                    return text;
                }
            } else if constexpr (std::is_floating_point_v<T>) {
                if (const auto layout = ParseLayout(kind)) {
                    AppendFloat(text, held, *layout, culture);
                    return text;
                }
            } else if constexpr (std::is_same_v<T, Fixed>) {
                // A Fixed goes round again as a floating-point number, so D and X raise an error
                // for it.
                return FormatValue(culture, kind, held.FloatValue());
            } else {
                return ToText(value, culture);
            }
            throw engine::Error("no number format \"" + std::string(kind) + "\"");
        },
        static_cast<const DataVariant&>(value));
}

}  // namespace

void AppendDecimal(std::string& text, double number, const DecimalLayout& layout, const Culture& culture) {
    AppendFloat(text, number, layout, culture);
}

void AppendDecimal(std::string& text, float number, const DecimalLayout& layout, const Culture& culture) {
    AppendFloat(text, number, layout, culture);
}

std::string FormatText(const Culture& culture, std::string_view format, std::span<const DataValue> arguments) {
    ++engine::WorkDone::SoFar().textsFormatted;
    const auto fail = [&] { throw engine::Error("broken placeholder in \"" + std::string(format) + "\""); };
    std::string text;
    for (std::size_t i = 0; i < format.size(); ++i) {
        const char c = format[i];
        if (c != '{' && c != '}') {
            text += c;
            continue;
        }
        // Doubled braces are tested first, so "{{0}}" gives "{0}" and fills nothing in.
        if (i + 1 < format.size() && format[i + 1] == c) {
            text += c;
            ++i;
            continue;
        }
        const std::size_t end = format.find('}', i);
        if (c == '}' || end == format.npos) fail();
        const std::string_view inside = format.substr(i + 1, end - i - 1);
        std::size_t index = 0;
        const auto read = std::from_chars(inside.data(), inside.data() + inside.size(), index);
        const std::string_view rest(read.ptr, inside.data() + inside.size());
        // The index is unsigned, so a minus fails here, as do a leading space and an empty
        // placeholder. "{0:}" has an empty kind and shows the same as "{0}".
        if (read.ec != std::errc() || index >= arguments.size() || (!rest.empty() && rest[0] != ':')) fail();
        text += FormatValue(culture, rest.empty() ? rest : rest.substr(1), arguments[index]);
        i = end;
    }
    return text;
}

std::string ToText(const DataValue& value, const Culture& culture) {
    return std::visit(
        [&]<class T>(const T& held) -> std::string {
            if constexpr (std::is_same_v<T, std::string>) {
                return held;
            } else if constexpr (std::is_same_v<T, bool>) {
                return held ? "True" : "False";
            } else if constexpr (kIsWhole<T>) {
                return std::to_string(held);
            } else if constexpr (std::is_floating_point_v<T>) {
                return PlainText(held, culture);
            } else if constexpr (std::is_same_v<T, Fixed>) {
                return PlainText(held.FloatValue(), culture);
            } else {
                return {};
            }
        },
        static_cast<const DataVariant&>(value));
}

std::optional<std::int64_t> ParseInteger(std::string_view text) {
    text = TrimWhiteSpace(text);
    // from_chars reads a minus but no plus, so the plus is taken off here. Without the check that
    // follows, "+-5" would pass as -5.
    if (text.starts_with('+')) {
        text.remove_prefix(1);
        if (text.starts_with('-')) return std::nullopt;
    }
    std::int64_t number = 0;
    const auto read = std::from_chars(text.data(), text.data() + text.size(), number);
    if (read.ec != std::errc() || read.ptr != text.data() + text.size()) return std::nullopt;
    return number;
}

std::optional<double> ParseNumber(std::string_view text) {
    constexpr std::string_view kCurrency = "\u00A4";
    text = TrimWhiteSpace(text);
    bool negative = false, isSigned = false;
    // Takes one sign at most. After that, or after parentheses, a further sign stays in the text
    // and makes the parse fail, as in "-5-" and "(-5)".
    const auto takeSign = [&](char sign) {
        if (isSigned || (sign != '+' && sign != '-')) return false;
        negative = sign == '-';
        return isSigned = true;
    };
    if (text.size() > 1 && text.front() == '(' && text.back() == ')') {
        text = text.substr(1, text.size() - 2);
        negative = isSigned = true;
    }
    if (!text.empty() && takeSign(text.front())) text.remove_prefix(1);
    if (!text.empty() && takeSign(text.back())) text.remove_suffix(1);
    // The currency sign is looked for once the signs are off, so "-¤5" reads as -5 but "¤-5"
    // fails.
    if (text.starts_with(kCurrency)) {
        text.remove_prefix(kCurrency.size());
    } else if (text.ends_with(kCurrency)) {
        text.remove_suffix(kCurrency.size());
    }
    // from_chars would also take "inf", "nan" and another minus, so the text must begin with a
    // digit or a point.
    if (text.empty() || !(IsDigit(text[0]) || text[0] == '.')) return std::nullopt;

    // Declared out here because text becomes a view of it and is read further down.
    std::string ungrouped;
    if (text.find(',') != text.npos) {
        const std::size_t point = std::min(text.find('.'), text.size());
        for (std::size_t i = 0; i < text.size(); ++i) {
            // Group sizes aren't checked: "1,23" reads as 123. A comma behind the point is kept,
            // which makes the parse fail.
            if (text[i] != ',' || i > point) ungrouped += text[i];
        }
        text = ungrouped;
    }
    double number = 0;
    const char* end = text.data() + text.size();
    const auto read = std::from_chars(text.data(), end, number);
    if (read.ptr != end || read.ec == std::errc::invalid_argument) return std::nullopt;
    if (read.ec == std::errc::result_out_of_range) {
        // from_chars reports too large and too small alike. A negative exponent or a leading 0 is
        // taken to mean too small, so "1e-400" gives 0 and "1e400" nothing.
        const bool isTooSmall = text.find("e-") != text.npos || text.find("E-") != text.npos || text[0] == '0';
        if (!isTooSmall) return std::nullopt;
        number = 0;
    }
    return negative ? -number : number;
}

}  // namespace QM
