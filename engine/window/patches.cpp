#include "engine/window/patches.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

constexpr float c_unseenDifference = 2;  // of 255

struct Texel {
    float r, g, b, a;

    Texel Towards(const Texel& to, float share) const {
        return {r + (to.r - r) * share, g + (to.g - g) * share, b + (to.b - b) * share, a + (to.a - a) * share};
    }
    bool LooksLike(const Texel& other) const {
        const float inColor = std::max({std::abs(r - other.r), std::abs(g - other.g), std::abs(b - other.b)});
        return std::abs(a - other.a) <= c_unseenDifference && inColor * a <= c_unseenDifference * 255;
    }
};

class PatchCutter {
public:
    PatchCutter(const Texture& texture, const Patches::Wish& wish)
        : m_drawn(texture.DrawnPixels()), m_wish(wish), m_stride(std::max(m_drawn.width / texture.Width(), 1)) {}

    void Cut(Vec2 low, Vec2 high, int across, int up, std::vector<Patch>& patches) const {
        const Lines xs = LinesOf(low.x, high.x, m_wish.left, m_wish.right, m_drawn.width),
                    ys = LinesOf(low.y, high.y, m_wish.bottom, m_wish.top, m_drawn.height);
        const bool evenAcross = IsEven(xs, ys, [&](int x, int y) { return At(x, y); });
        const bool evenUp = IsEven(ys, xs, [&](int y, int x) { return At(x, y); });
        const std::array corners{At(xs.front(), ys.front()), At(xs.front(), ys.back()), At(xs.back(), ys.back()),
                                 At(xs.back(), ys.front())};
        // Two triangles only show a gradient whose diagonals meet.
        const bool isFlat = corners[0].Towards(corners[2], 0.5f).LooksLike(corners[1].Towards(corners[3], 0.5f));
        if (evenAcross && evenUp && isFlat) return AddPlain(low, high, corners, patches);

        const bool eitherHelps = evenAcross == evenUp;
        const bool mayAcross = across > 0 && (eitherHelps || evenUp), mayUp = up > 0 && (eitherHelps || evenAcross);
        if (!mayAcross && !mayUp) return patches.push_back({low, high});
        const std::size_t before = patches.size();
        const Vec2 middle = (low + high) / 2;
        if (mayAcross && (!mayUp || across >= up)) {
            Cut(low, {middle.x, high.y}, across - 1, up, patches);
            Cut({middle.x, low.y}, high, across - 1, up, patches);
        } else {
            Cut(low, {high.x, middle.y}, across, up - 1, patches);
            Cut({low.x, middle.y}, high, across, up - 1, patches);
        }
        if (patches.size() == before + 2) JoinLastTwo(low, high, patches);
    }

private:
    using Lines = std::vector<int>;  // the columns or rows that are looked at, evenly apart

    Lines LinesOf(float low, float high, float from, float to, int size) const {
        const auto side = static_cast<float>(size);
        const float first = std::lerp(from, to, low) * side, last = std::lerp(from, to, high) * side;
        const float inwards = std::copysign(std::min(0.5f, std::abs(last - first) / 2), last - first);
        const int steps = static_cast<int>(std::abs(last - first)) / m_stride + 1;
        Lines lines;
        for (int step = 0; step <= steps; ++step) {
            const float share = static_cast<float>(step) / static_cast<float>(steps);
            const int line = static_cast<int>(std::floor(std::lerp(first + inwards, last - inwards, share)));
            lines.push_back(m_wish.repeats ? (line % size + size) % size : std::clamp(line, 0, size - 1));
        }
        return lines;
    }

    Texel At(int x, int y) const {
        const Color32 pixel = m_drawn.pixels[static_cast<std::size_t>(y) * m_drawn.width + x];
        return {1.0f * pixel.r, 1.0f * pixel.g, 1.0f * pixel.b, 1.0f * pixel.a};
    }

    // Whether each line goes evenly from its first colour to its last.
    template <class Read>
    static bool IsEven(const Lines& along, const Lines& lines, const Read& read) {
        const float step = 1 / static_cast<float>(along.size() - 1);
        return std::ranges::all_of(lines, [&](int line) {
            const Texel first = read(along.front(), line), last = read(along.back(), line);
            for (std::size_t i = 1; i + 1 < along.size(); ++i) {
                if (!read(along[i], line).LooksLike(first.Towards(last, step * static_cast<float>(i)))) return false;
            }
            return true;
        });
    }

    static void AddPlain(Vec2 low, Vec2 high, const std::array<Texel, 4>& corners, std::vector<Patch>& patches) {
        if (std::ranges::all_of(corners, [](const Texel& corner) { return corner.a == 0; })) return;
        Patch& patch = patches.emplace_back(Patch{low, high, true});
        std::ranges::transform(corners, patch.corners.begin(), [](const Texel& corner) {
            return ToColor32({corner.r / 255, corner.g / 255, corner.b / 255, corner.a / 255});
        });
    }

    // Where cutting has gained nothing.
    static void JoinLastTwo(Vec2 low, Vec2 high, std::vector<Patch>& patches) {
        const auto area = [](Vec2 size) { return size.x * size.y; };
        const Patch &first = patches[patches.size() - 2], &second = patches.back();
        if (first.isPlain || second.isPlain) return;
        if (area(first.high - first.low) + area(second.high - second.low) < area(high - low)) return;
        patches.pop_back();
        patches.back() = {low, high};
    }

    Texture::Drawn m_drawn;
    Patches::Wish m_wish;
    int m_stride;
};

}  // namespace

const std::vector<Patch>& Patches::Of(const Texture& texture, const Wish& wish) {
    constexpr std::size_t c_mostKnown = 4000;  // a bar that fills asks for another in each frame
    if (m_known.size() > c_mostKnown) m_known.clear();
    const auto [known, isNew] = m_known.try_emplace({texture.InstanceId(), texture.Version(), wish});
    if (isNew) PatchCutter(texture, wish).Cut({0, 0}, {1, 1}, wish.halvingsAcross, wish.halvingsUp, known->second);
    return known->second;
}

}  // namespace engine
