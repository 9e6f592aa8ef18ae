/*
 * Reads a written hex colour through one number laid out as RRGGBBAA.
 */
#pragma once

#include <charconv>
#include <cstdint>
#include <optional>
#include <string_view>

#include "engine/base/math.h"

namespace engine {

// "#RGB", "#RRGGBB" or "#RRGGBBAA". Nothing for any other text.
inline std::optional<Color32> ColorFromText(std::string_view text) {
    if ((text.size() != 4 && text.size() != 7 && text.size() != 9) || text[0] != '#') return std::nullopt;
    std::uint32_t digits = 0;
    const auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), digits, 16);
    // Every character must be a hex digit: "#12g" stops early and is refused.
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    // Doubles each digit: 0x1af spreads to 0x010a0f, and times 0x11 that is 0x11aaff.
    if (text.size() == 4) digits = ((digits & 0xf00) << 8 | (digits & 0xf0) << 4 | (digits & 0xf)) * 0x11;
    // Without alpha digits the colour is opaque.
    if (text.size() != 9) digits = digits << 8 | 0xff;
    const auto byte = [digits](int shift) { return static_cast<std::uint8_t>(digits >> shift); };
    return Color32{byte(24), byte(16), byte(8), byte(0)};
}

}  // namespace engine
