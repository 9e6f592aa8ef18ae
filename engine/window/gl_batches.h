#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <vector>

#include "engine/window/gl_graphics.h"
#include "engine/window/gl_looks.h"

namespace engine {

// Graphics that wait to be drawn. Panels and their texts take turns in the order of drawing; what touches nothing that
// came since may join those before that look like it, so a screen of many panels is drawn in a few calls.
class GlBatches {
public:
    struct Pixels {
        int left = 0, bottom = 0, right = 0, top = 0;  // the last two are outside
        bool operator==(const Pixels&) const = default;
    };

    void SetCamera(const Matrix4& worldToClip) { m_worldToClip = worldToClip; }
    void SetViewport(const Pixels& viewport);  // nothing is drawn beyond it from here on
    float PixelsPerUnit() const;               // of the world; 0 in perspective

    bool Add(GlLook look, const GlGraphics::Sent& graphic);  // false: it is out of sight
    void Draw(GlLooks& looks, GlGraphics& graphics);

private:
    // A part of the view, on a grid of 64 by 64.
    struct Cells {
        int bottom, top;        // rows, both included
        std::uint64_t columns;  // one bit each
    };
    struct Batch {
        GlLook look;
        Pixels scissors;
        std::array<std::uint64_t, 64> covered{};  // the columns in each row
        std::vector<GlGraphics::Place> places{};

        bool Touches(const Cells& cells) const;
    };

    bool IsInPerspective() const;
    Pixels PixelsOf(Vec2 low, Vec2 high, float margin) const;
    Pixels PixelsOf(const Bounds& bounds) const;
    std::optional<Pixels> ScissorsOf(const GlLook& look) const;
    Cells CellsOf(const Pixels& pixels) const;
    std::size_t LowestPlaceFor(const Cells& cells) const;

    Matrix4 m_worldToClip;
    Pixels m_viewport;
    std::vector<Batch> m_batches;  // in the order of drawing
};

}  // namespace engine
