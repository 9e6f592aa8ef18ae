#pragma once

#include <array>
#include <compare>
#include <cstdint>
#include <map>
#include <vector>

#include "engine/shown/pictures/texture.h"

namespace engine {

// A piece of a rectangle that shows a texture.
struct Patch {
    Vec2 low, high;  // in fractions of the rectangle
    bool isPlain = false;
    std::array<Color32, 4> corners{};  // of a plain one, in the order of a quad's: they look like the texture there
};

// Most of a panel, a glow or a sky is one colour, a gradient or nothing. Where processors draw, such a pixel costs a
// fifth without its texture, and a fifteenth if it also hides what is behind it.
class Patches {
public:
    struct Wish {
        float left, bottom, right, top;  // texture coordinates
        bool repeats;
        int halvingsAcross, halvingsUp;  // at most
        auto operator<=>(const Wish&) const = default;
    };
    // All of the rectangle but where it is transparent. They hold until the next call.
    const std::vector<Patch>& Of(const Texture& texture, const Wish& wish);

private:
    struct Key {
        std::uint64_t texture, version;
        Wish wish;
        auto operator<=>(const Key&) const = default;
    };
    std::map<Key, std::vector<Patch>> m_known;
};

}  // namespace engine
