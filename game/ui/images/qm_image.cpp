/*
 * Builds a sliced image whose middle is repeated a whole number of times along the chosen axes.
 * BuildMesh hands the cases without repetition or border to the base class. For the others, the
 * two axes are described separately as Slices, and each pair of a column and a row becomes one
 * quad.
 */
#include "game/ui/images/qm_image.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {

// A sliced sprite along one axis: a border, the repeated middle, a border.
struct Slices {
    // From low to high: outer edge, inner edge, inner edge, outer edge. The entries of uvs belong
    // to the same four places.
    std::array<float, 4> positions;
    std::array<float, 4> uvs;
    // One tile is the plain sliced look, with the middle stretched; an axis that doesn't repeat
    // keeps it.
    int tiles = 1;

    struct Cell {
        float low, high, uvLow, uvHigh;
    };

    // At most so many that both axes together still fit into one mesh.
    void RepeatEvery(float tile) {
        // With the two borders that makes 127 cells an axis, so at most 127 * 127 = 16129 quads
        // with 64516 corners.
        constexpr float c_mostTiles = 125;
        // Borders that take up the whole sprite leave no middle to repeat, and nothing to divide
        // by.
        if (tile <= 0) return;
        // Rounded to the nearest count: a middle of 260 with tiles of 100 gets 3. A middle shorter
        // than half a tile still gets one.
        tiles = static_cast<int>(std::clamp(std::nearbyint((positions[2] - positions[1]) / tile), 1.0f, c_mostTiles));
    }

    bool IsMiddle(int index) const { return index > 0 && index <= tiles; }

    // Index 0 is the low border, 1 to tiles are the middle, and tiles + 1 is the high border.
    Cell At(int index) const {
        if (index == 0) return {positions[0], positions[1], uvs[0], uvs[1]};
        if (index > tiles) return {positions[2], positions[3], uvs[2], uvs[3]};
        // The tiles share the middle evenly and so differ a little from their natural size, 260 /
        // 3 instead of 100, but leave no gap or cut tile.
        const float tile = (positions[2] - positions[1]) / static_cast<float>(tiles);
        return {positions[1] + tile * static_cast<float>(index - 1), positions[1] + tile * static_cast<float>(index),
                uvs[1], uvs[2]};
    }
};

}  // namespace

const engine::EnumTable& EnumTableOf(QMImage::TileDirection) {
    static constexpr engine::EnumMember members[] = {{"None", 0}, {"Horizontal", 1}, {"Vertical", 2}, {"Both", 3}};
    static constexpr engine::EnumTable table{"TileDirection", members};
    return table;
}

void QMImage::Describe(engine::TypeBuilder<QMImage>& type) {
    type.Class<engine::Image>("QMImage");
    ENGINE_FIELDS(m_tileDirection);
}

void QMImage::SetTileDirection(TileDirection direction) {
    if (direction == m_tileDirection) return;
    m_tileDirection = direction;
    MarkVertices();
}

void QMImage::BuildMesh(engine::VertexStream& stream) {
    const bool repeats = GetType() == engine::ImageType::Sliced && m_tileDirection != TileDirection::None;
    if (!repeats || !HasBorder()) return Image::BuildMesh(stream);
    GenerateSlicedSpriteCustom(stream);
}

void QMImage::GenerateSlicedSpriteCustom(engine::VertexStream& stream) const {
    const engine::ImageShape shape = Shape();
    const engine::Rect& rect = shape.rect;
    const engine::Edges border = shape.Borders(), padding = shape.sprite->Padding();
    const engine::Edges outer = shape.sprite->OuterUv(), inner = shape.sprite->InnerUv();
    const float pixels = shape.pixelsPerUnit;

    Slices columns{{rect.x + padding.left / pixels, rect.x + border.left, rect.XMax() - border.right,
                    rect.XMax() - padding.right / pixels},
                   {outer.left, inner.left, inner.right, outer.right}};
    Slices rows{{rect.y + padding.bottom / pixels, rect.y + border.bottom, rect.YMax() - border.top,
                 rect.YMax() - padding.top / pixels},
                {outer.bottom, inner.bottom, inner.top, outer.top}};
    // The tile size follows the image's own sprite where it has one, while positions and UVs come
    // from the sprite of the shape.
    const engine::Rect own = (GetSprite() ? GetSprite() : shape.sprite)->Rect();
    if (Repeats(TileDirection::Horizontal)) columns.RepeatEvery(own.width - border.left - border.right);
    if (Repeats(TileDirection::Vertical)) rows.RepeatEvery(own.height - border.bottom - border.top);

    stream.Clear();
    for (int i = 0; i <= columns.tiles + 1; ++i) {
        for (int j = 0; j <= rows.tiles + 1; ++j) {
            // Only cells in the middle of both axes belong to the centre; the repeated parts of
            // the four edges are still drawn.
            if (!shape.fillCenter && columns.IsMiddle(i) && rows.IsMiddle(j)) continue;
            const Slices::Cell x = columns.At(i), y = rows.At(j);
            stream.AddQuad({x.low, y.low}, {x.high, y.high}, shape.color, {x.uvLow, y.uvLow}, {x.uvHigh, y.uvHigh});
        }
    }
}
