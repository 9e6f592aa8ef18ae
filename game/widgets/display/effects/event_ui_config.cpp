/*
 * Answers lookups by slot name in a theme received as maps of strings, and turns the raw values
 * into colours, gradients and translated text. The getters share one map search and fall back to a
 * default when the slot is absent, so callers needn't check first. Colours in both plain slots and
 * gradients go through the same hex reader.
 */
#include "game/widgets/display/effects/event_ui_config.h"

#include <algorithm>
#include <charconv>

#include "game/core/text/text.h"

namespace {

// Returns null for a missing key. Otherwise the pointer leads into the map itself and holds as
// long as that entry does.
template <class Value>
const Value* Find(const std::map<std::string, Value>& map, const std::string& key) {
    const auto found = map.find(key);
    return found != map.end() ? &found->second : nullptr;
}

}  // namespace

engine::Color GenericEventUIConfig::GetColor(const std::string& key) const {
    const std::string* const color = Find(colors, key);
    return color ? engine::ToColor(HexToColor(*color)) : engine::Color();
}

engine::Gradient GenericEventUIConfig::GetGradientData(const std::string& key) const {
    const std::vector<GradientKeyData>* const received = Find(gradientColors, key);
    engine::Gradient gradient;
    if (!received) return gradient;
    // Times outside 0 to 1 are pulled to the nearer end, and an unreadable colour turns its key
    // white without dropping it.
    for (const GradientKeyData& data : *received)
        gradient.keys.push_back({std::clamp(data.time, 0.0f, 1.0f), engine::ToColor(HexToColor(data.color))});
    // Keys may arrive in any order. The stable sort keeps the received order of keys with equal
    // times, which decides the direction of a hard colour edge.
    std::ranges::stable_sort(gradient.keys, {}, &engine::Gradient::Key::time);
    return gradient;
}

std::string GenericEventUIConfig::GetTexturePath(const std::string& key) const {
    const std::string* const path = Find(textures, key);
    return path ? *path : std::string();
}

std::string GenericEventUIConfig::GetString(const std::string& key) const {
    // No key or no strings at all gives empty text, while a key that is absent from a filled table
    // gives the missing-text marker.
    if (key.empty() || strings.empty()) return {};
    const std::string* const id = Find(strings, key);
    return id ? QM::Text::Get(*id) : QM::Text::c_missing;
}

bool GenericEventUIConfig::IsSpecialEffectEnabled(const std::string& key) const {
    const bool* const isEnabled = Find(specialEffects, key);
    return isEnabled && *isEnabled;
}

std::optional<engine::Color32> GenericEventUIConfig::TryReadColor(std::string_view hex) {
    if (hex.starts_with('#')) hex.remove_prefix(1);
    std::uint32_t digits = 0;
    // The number itself is not used. This parse proves that every character is a hex digit, so the
    // channel reads below cannot fail.
    const auto read = std::from_chars(hex.data(), hex.data() + hex.size(), digits, 16);
    const bool isColor = read.ec == std::errc() && read.ptr == hex.data() + hex.size() && hex.size() >= 3 &&
                         hex.size() <= 8 && hex.size() != 5;
    if (!isColor) return std::nullopt;
    const bool isShort = hex.size() < 6 || hex.size() == 7;  // a digit for each channel
    const auto channel = [&](std::size_t index) {
        const std::size_t width = isShort ? 1 : 2;
        const std::string_view text = hex.substr(index * width, width);
        std::uint8_t value = 0;
        std::from_chars(text.data(), text.data() + text.size(), value, 16);
        // Multiplying by 17 doubles the digit: "F80" gives 15 * 17 = 255, 8 * 17 = 136 and 0, the
        // same as "FF8800".
        return static_cast<std::uint8_t>(isShort ? value * 17 : value);
    };
    const bool hasAlpha = hex.size() == 4 || hex.size() == 8;
    // Without alpha digits the colour is opaque.
    return engine::Color32{channel(0), channel(1), channel(2), hasAlpha ? channel(3) : std::uint8_t{255}};
}
