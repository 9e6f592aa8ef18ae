/*
 * Finds a colour by name and applies the changes written after it. Find cuts the name off at the
 * first sign and works through the rest from left to right, each change on the result of the one
 * before.
 */
#include "engine/content/palette.h"

#include <charconv>

namespace engine {

void Palette::Describe(TypeBuilder<Palette>& type) {
    type.Class<Asset>("Palette");
    type.Field("colors", &Palette::m_colors);
}

std::optional<Color32> Palette::Find(std::string_view text) {
    const auto* const palette = dynamic_cast<const Palette*>(Content::Load("ui/palette"));
    if (!palette) return std::nullopt;
    const std::string_view name = text.substr(0, text.find_first_of("+-/"));
    const auto found = palette->m_colors.find(std::string(name));
    if (found == palette->m_colors.end()) return std::nullopt;

    Color color = ToColor(found->second);
    const char* const end = text.data() + text.size();
    // "Gold-50/60" takes Gold halfway to black, then multiplies its alpha by 0.6.
    for (const char* at = text.data() + name.size(); at != end;) {
        const char sign = *at;
        unsigned perCent = 0;
        const auto [rest, error] = std::from_chars(at + 1, end, perCent);
        // "Gold+" and "Gold+120" both end here: a sign needs a number from 0 to 100.
        if (error != std::errc() || perCent > 100) return std::nullopt;
        const float share = static_cast<float>(perCent) / 100;
        if (sign == '/') {
            color.a *= share;
        } else if (sign == '+' || sign == '-') {
            const float towards = sign == '+' ? 1 : 0;
            // The target has the colour's own alpha, so + and - leave the opacity alone.
            color = Lerp(color, {towards, towards, towards, color.a}, share);
        } else {
            return std::nullopt;
        }
        at = rest;
    }
    return ToColor32(color);
}

}  // namespace engine
