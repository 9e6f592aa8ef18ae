#pragma once

#include <array>
#include <chrono>
#include <cstdint>
#include <string>
#include <string_view>

// Reads and writes numbers in place, for what runs every frame.
namespace QM::NonAllocUtils {

// From `startIndex` to the end, or to `endIndex` with it: one sign, digits, white space around. False beyond 32 bits.
bool TryParseInt(std::string_view str, int startIndex, std::int32_t& result);
bool TryParseInt(std::string_view input, int startIndex, int endIndex, std::int32_t& result);

bool IsDigit(char c);
int ParseDigit(char c);    // raises an error for anything but 0 to 9
char ParseDigit(int num);  // the same

// The text of a countdown that is shown every frame: allocates only when the format changes.
class CountdownString {
public:
    // Fills in {0} whole hours, {1} minutes and {2} seconds, each at its first place and with its last three digits.
    // The text is as long as the format: NUL characters fill it up. It stays the same object until a second has passed,
    // and is not written to at the next change either.
    const std::string& GetFormattedTime(std::string_view formatString, std::chrono::duration<double> timeSpan);

private:
    const std::string& ActiveBuffer() const { return m_buffers[m_flip]; }

    std::string m_formatString;
    std::array<std::string, 2> m_buffers;
    std::int32_t m_totalSeconds = -1;
    bool m_flip = false;
};

}  // namespace QM::NonAllocUtils
