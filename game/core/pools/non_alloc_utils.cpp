/*
 * Parses integers straight from a text view and formats a countdown into two strings that are kept
 * between calls. Both parsers end in one loop, which moves from leading blanks to digits to
 * trailing blanks and never back. The countdown rewrites its text only when the whole second or
 * the format changes. A new second goes into the other buffer, so the text returned before it
 * stays intact until the change after.
 */
#include "game/core/pools/non_alloc_utils.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/base/error.h"
#include "game/core/text/unicode.h"

namespace QM::NonAllocUtils {

namespace {

constexpr std::size_t kPlaceholderSize = 3;
constexpr std::string_view kZeroWidthSpace = "\u200B";

// The last three digits. Zeros in front go when the whole number fits; returns how many went.
std::size_t AppendNumber(std::string& text, std::int32_t number) {
    // 1234 gives "234" and 1005 gives "005", while 7 gives "7" with two zeros dropped.
    const char digits[] = {ParseDigit(number / 100 % 10), ParseDigit(number / 10 % 10), ParseDigit(number % 10)};
    const std::size_t dropped = number > 99 ? 0 : number > 9 ? 1 : 2;
    text.append(digits + dropped, kPlaceholderSize - dropped);
    return dropped;
}

}  // namespace

bool TryParseInt(std::string_view str, int startIndex, std::int32_t& result) {
    // The end index is inclusive. Empty text gives -1, which the range check refuses.
    return TryParseInt(str, startIndex, static_cast<int>(str.size()) - 1, result);
}

bool TryParseInt(std::string_view input, int startIndex, int endIndex, std::int32_t& result) {
    result = 0;
    if (startIndex < 0 || endIndex < startIndex || endIndex >= static_cast<int>(input.size())) return false;
    enum { Leading, Digits, Trailing } state = Leading;
    std::int64_t number = 0;
    bool isNegative = false, hasDigit = false;
    for (int i = startIndex; i <= endIndex; ++i) {
        const char c = input[static_cast<std::size_t>(i)];
        const bool isBlank = IsWhiteSpace(static_cast<unsigned char>(c));
        if (state == Leading) {
            if (isBlank) continue;
            state = Digits;
            isNegative = c == '-';
            // A sign ends the leading blanks, so "--5" and "- 5" are both refused.
            if (c == '-' || c == '+') continue;
        }
        if (state == Digits && IsDigit(c)) {
            number = number * 10 + ParseDigit(c);
            hasDigit = true;
            // A minus allows one more: -2147483648 fits, 2147483648 does not. Checking after each
            // digit also keeps the 64-bit number from overflowing on long input.
            if (number > std::int64_t{std::numeric_limits<std::int32_t>::max()} + isNegative) return false;
        } else if (isBlank) {
            state = Trailing;
        } else {
            result = static_cast<std::int32_t>(number);
            return false;
        }
    }
    // A lone sign or nothing but blanks leaves 0 and fails.
    if (hasDigit) result = static_cast<std::int32_t>(isNegative ? -number : number);
    return hasDigit;
}

bool IsDigit(char c) {
    return c >= '0' && c <= '9';
}

int ParseDigit(char c) {
    if (!IsDigit(c)) throw engine::Error("no digit: '" + std::string(1, c) + "'");
    return c - '0';
}

char ParseDigit(int num) {
    if (num < 0 || num > 9) throw engine::Error("no digit: " + std::to_string(num));
    return static_cast<char>('0' + num);
}

const std::string& CountdownString::GetFormattedTime(std::string_view formatString,
                                                     std::chrono::duration<double> timeSpan) {
    if (formatString != m_formatString) {
        m_formatString = formatString;
        // Makes room for later texts, none of which is longer than the format. Both buffers are
        // wiped, the one returned last included.
        for (std::string& buffer : m_buffers) buffer.assign(m_formatString.size(), '\0');
        // No real count of seconds is -1, so the text is written anew below.
        m_totalSeconds = -1;
    }
    constexpr double kLongest = std::numeric_limits<std::int32_t>::max();
    // Negative spans and NaN count as 0. The cap must come before the cast, since converting a
    // double beyond the integer's range is undefined.
    const double span = timeSpan.count() > 0 ? std::min(timeSpan.count(), kLongest) : 0;
    const auto seconds = static_cast<std::int32_t>(span);
    if (seconds == m_totalSeconds) return ActiveBuffer();

    m_totalSeconds = seconds;
    m_flip = !m_flip;
    std::string& text = m_buffers[m_flip];
    text.clear();
    const std::int32_t parts[] = {seconds / 3600, seconds / 60 % 60, seconds % 60};
    bool isFilled[] = {false, false, false};
    std::size_t dropped = 0;
    for (std::string_view left = m_formatString; !left.empty();) {
        // A character below '0' wraps to a huge unsigned value, so the one comparison with 3
        // rejects it too. Unknown and repeated placeholders are copied as plain text.
        const std::size_t part =
            left.size() >= kPlaceholderSize && left[0] == '{' && left[2] == '}' ? left[1] - '0' : 3;
        if (part < 3 && !isFilled[part]) {
            isFilled[part] = true;
            dropped += AppendNumber(text, parts[part]);
            left.remove_prefix(kPlaceholderSize);
        } else if (left.starts_with(kZeroWidthSpace)) {
            ++dropped;
            left.remove_prefix(kZeroWidthSpace.size());
        } else {
            text += left[0];
            left.remove_prefix(1);
        }
    }
    // With "{1}:{2}", 65 seconds write "1:5", and the four dropped zeros return as NULs to make
    // seven characters.
    text.append(dropped, '\0');
    return text;
}

}  // namespace QM::NonAllocUtils
