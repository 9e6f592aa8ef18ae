/*
 * Gathers graphics into batches that share look and scissors, and draws them in order later. Add
 * works out which pixels a graphic may cover, marks them on a coarse grid and looks for an earlier
 * batch that it can join without slipping under something it overlaps. Camera and viewport have to
 * be set before Add, and waiting batches drawn before either changes, because the stored cells and
 * scissors depend on both.
 */
#include "engine/window/gl_batches.h"

#include <algorithm>
#include <cmath>

#include "engine/window/bounds.h"

namespace engine {
namespace {

void CutTo(const GlBatches::Pixels& pixels) {
    glScissor(pixels.left, pixels.bottom, pixels.right - pixels.left, pixels.top - pixels.bottom);
}

GlBatches::Pixels Shared(const GlBatches::Pixels& a, const GlBatches::Pixels& b) {
    return {std::max(a.left, b.left), std::max(a.bottom, b.bottom), std::min(a.right, b.right), std::min(a.top, b.top)};
}

}  // namespace

void GlBatches::SetViewport(const Pixels& viewport) {
    m_viewport = viewport;
    glEnable(GL_SCISSOR_TEST);
    CutTo(viewport);
}

bool GlBatches::IsInPerspective() const {
    // A last row other than 0, 0, 0, 1 makes w vary with the point, and boxes can't be mapped
    // without dividing by it.
    return m_worldToClip.m[3] != std::array<float, 4>{0, 0, 0, 1};
}

float GlBatches::PixelsPerUnit() const {
    if (IsInPerspective()) return 0;
    // Clip space is 2 wide: a factor of 0.1 on 800 pixels gives 40 per unit.
    return std::abs(m_worldToClip.m[0][0]) * static_cast<float>(m_viewport.right - m_viewport.left) / 2;
}

// Those whose middles lie between two corners in clip space, or within the margin.
GlBatches::Pixels GlBatches::PixelsOf(Vec2 low, Vec2 high, float margin) const {
    const auto edge = [](float clip, int from, int to, float offset) {
        // The clamp keeps far values within the range of an int, yet beyond the viewport, where
        // Shared cuts them off.
        const float pixel = (std::clamp(clip, -2.0f, 2.0f) + 1) / 2 * static_cast<float>(to - from);
        return from + static_cast<int>(std::lround(pixel + offset));
    };
    const auto [left, bottom, right, top] = m_viewport;
    return Shared(m_viewport, {edge(low.x, left, right, -margin), edge(low.y, bottom, top, -margin),
                               edge(high.x, left, right, margin), edge(high.y, bottom, top, margin)});
}

GlBatches::Pixels GlBatches::PixelsOf(const Bounds& bounds) const {
    if (IsInPerspective()) return m_viewport;  // it could be anywhere
    const auto [center, half] = Transformed(bounds, m_worldToClip);
    return PixelsOf({center.x - half.x, center.y - half.y}, {center.x + half.x, center.y + half.y}, 0.49f);
}

// None unless its rectangle stands upright on the screen.
std::optional<GlBatches::Pixels> GlBatches::ScissorsOf(const GlLook& look) const {
    if (!look.clip || IsInPerspective()) return {};
    const Matrix4 toClip = m_worldToClip * look.clipPlacement;
    const auto& m = toClip.m;
    // Turned, sheared or flipped rectangles get no scissors, and Add then leaves the clip in the
    // look.
    if (m[0][0] <= 0 || m[1][1] <= 0 || m[0][1] != 0 || m[1][0] != 0 || m[0][2] != 0 || m[1][2] != 0) return {};
    const Vec3 low = toClip.Point({look.clip->x, look.clip->y, 0});
    const Vec3 high = toClip.Point({look.clip->XMax(), look.clip->YMax(), 0});
    return PixelsOf({low.x, low.y}, {high.x, high.y}, 0);
}

// Needs a non-empty area inside the viewport, which Add checks first. In a width of 800, pixels
// 100 to 300 cover columns 8 to 23, as the last pixel is 299; the two shifts cut off the bits on
// either side.
GlBatches::Cells GlBatches::CellsOf(const Pixels& pixels) const {
    const auto [left, bottom, right, top] = m_viewport;
    const auto cell = [](int pixel, int from, int to) { return (pixel - from) * 64 / (to - from); };
    return {cell(pixels.bottom, bottom, top), cell(pixels.top - 1, bottom, top),
            ~0ull << cell(pixels.left, left, right) & ~0ull >> (63 - cell(pixels.right - 1, left, right))};
}

bool GlBatches::Batch::Touches(const Cells& cells) const {
    for (int row = cells.bottom; row <= cells.top; ++row) {
        if (covered[row] & cells.columns) return true;
    }
    return false;
}

// Walks back from the newest batch to the first one touched. That one may still be joined, as its
// places are drawn in order, but going below it would hide the graphic. The search limit costs at
// most a missed merge.
std::size_t GlBatches::LowestPlaceFor(const Cells& cells) const {
    constexpr std::size_t c_mostSearched = 64;
    std::size_t lowest = m_batches.size();
    while (lowest > 0 && m_batches.size() - lowest < c_mostSearched) {
        if (m_batches[--lowest].Touches(cells)) break;
    }
    return lowest;
}

bool GlBatches::Add(GlLook look, const GlGraphics::Sent& graphic) {
    const std::optional<Pixels> ownScissors = ScissorsOf(look);
    if (ownScissors) look = look.Unclipped();
    const Pixels scissors = ownScissors.value_or(m_viewport);
    // With a vertex text in the shader the bounds prove nothing, so the whole scissor area counts
    // as covered.
    const Pixels seen = look.shader->vertexText.empty() ? Shared(scissors, PixelsOf(graphic.bounds)) : scissors;
    if (seen.left >= seen.right || seen.bottom >= seen.top) return false;

    const Cells cells = CellsOf(seen);
    const auto lowest = static_cast<std::ptrdiff_t>(LowestPlaceFor(cells));
    for (const auto kind : {GraphicMesh::Opaque, GraphicMesh::Plain, GraphicMesh::Textured}) {
        if (graphic.places[kind].indexCount == 0) continue;
        const GlLook own = kind == GraphicMesh::Textured ? look : look.Untextured(kind == GraphicMesh::Opaque);
        auto batch = std::find_if(m_batches.begin() + lowest, m_batches.end(), [&](const Batch& other) {
            return other.look.texture == own.texture && other.scissors == scissors && other.look == own;
        });
        // Without a match the search ended at the end, so the new batch is drawn last.
        if (batch == m_batches.end()) batch = m_batches.insert(batch, {own, scissors});
        batch->places.push_back(graphic.places[kind]);
        for (int row = cells.bottom; row <= cells.top; ++row) batch->covered[row] |= cells.columns;
    }
    return true;
}

void GlBatches::Draw(GlLooks& looks, GlGraphics& graphics) {
    if (m_batches.empty()) return;
    for (const Batch& batch : m_batches) {
        CutTo(batch.scissors);
        looks.Use(batch.look);
        graphics.Draw(batch.places);
    }
    m_batches.clear();
    // The last batch may have left narrower scissors, which would cut whatever is drawn next.
    CutTo(m_viewport);
}

}  // namespace engine
