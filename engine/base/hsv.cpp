/*
 * Converts colours to hue, saturation and value and back; ToHsv drops the alpha, so FromHsv has to
 * be given it.
 */
#include "engine/base/hsv.h"

#include <algorithm>
#include <cmath>

namespace engine {

Hsv ToHsv(Color color) {
    const float value = std::max({color.r, color.g, color.b});
    const float spread = value - std::min({color.r, color.g, color.b});
    // Grey and black would divide by zero below.
    if (spread <= 0 || value <= 0) return {0, 0, value};
    const float sixths = value == color.r   ? (color.g - color.b) / spread
                         : value == color.g ? (color.b - color.r) / spread + 2
                                            : (color.r - color.g) / spread + 4;
    // Red with more blue than green falls below 0: (1, 0, 0.5) gives -0.5, which becomes 5.5
    // sixths.
    return {(sixths < 0 ? sixths + 6 : sixths) / 6, spread / value, value};
}

Color FromHsv(Hsv hsv, float alpha) {
    const auto channel = [&](float start) {
        // Hue 0 gives 5, 3 and 1 here: red keeps the full value, green and blue lose the
        // saturation's share.
        const float sixths = std::fmod(start + hsv.h * 6, 6.0f);
        return hsv.v * (1 - hsv.s * std::clamp(std::min(sixths, 4 - sixths), 0.0f, 1.0f));
    };
    return {channel(5), channel(3), channel(1), alpha};
}

}  // namespace engine
