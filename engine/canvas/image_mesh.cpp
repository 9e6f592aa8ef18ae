#include "engine/canvas/image_mesh.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "engine/base/log.h"

namespace engine {
namespace {

using Corners = std::array<Vec2, 4>;  // in the order of a quad

float ClampedLerp(float a, float b, float t) {
    return Lerp(a, b, std::clamp(t, 0.0f, 1.0f));
}

void BuildSimple(VertexStream& stream, const ImageShape& shape, bool keepsAspect) {
    const Edges at = shape.DrawnRect(keepsAspect);
    const Edges uv = shape.sprite->OuterUv();
    stream.AddQuad({at.left, at.bottom}, {at.right, at.top}, shape.color, {uv.left, uv.bottom}, {uv.right, uv.top});
}

// --- Sliced

struct GridLine {
    Vec2 position, uv, detail;
};

std::array<GridLine, 4> GridOf(const ImageShape& shape) {
    const Edges border = shape.Borders(), padding = shape.sprite->Padding();
    const Edges outer = shape.sprite->OuterUv(), inner = shape.sprite->InnerUv();
    const Rect& rect = shape.rect;
    const Rect sprite = shape.sprite->Rect();
    const Vec2 corner{rect.x, rect.y}, size{rect.width, rect.height};
    const auto inSprites = [&](Vec2 v) { return Vec2{v.x / sprite.width, v.y / sprite.height}; };
    const Vec2 low{border.left, border.bottom}, high = size - Vec2{border.right, border.top};
    return {{{corner + Vec2{padding.left, padding.bottom} / shape.pixelsPerUnit, {outer.left, outer.bottom}, {}},
             {corner + low, {inner.left, inner.bottom}, inSprites(low)},
             {corner + high, {inner.right, inner.top}, inSprites(high)},
             {corner + size - Vec2{padding.right, padding.top} / shape.pixelsPerUnit,
              {outer.right, outer.top},
              inSprites(size)}}};
}

void AddDetailQuad(VertexStream& stream, const GridLine& low, const GridLine& high, Color32 color) {
    const auto corner = [&](const GridLine& x, const GridLine& y) {
        return CanvasVertex{{x.position.x, y.position.y, 0}, color,     {x.uv.x, y.uv.y},
                            {x.detail.x, y.detail.y},        {0, 0, 0}, {0, 0, 0, 0}};
    };
    stream.AddQuad({corner(low, low), corner(low, high), corner(high, high), corner(high, low)});
}

void BuildSliced(VertexStream& stream, const ImageShape& shape, DetailCoordinates detail) {
    if (!shape.HasBorder()) return BuildSimple(stream, shape, false);
    const std::array<GridLine, 4> grid = GridOf(shape);
    for (int x = 0; x < 3; ++x) {
        for (int y = 0; y < 3; ++y) {
            if (x == 1 && y == 1 && !shape.fillCenter) continue;
            const GridLine low{{grid[x].position.x, grid[y].position.y},
                               {grid[x].uv.x, grid[y].uv.y},
                               {grid[x].detail.x, grid[y].detail.y}};
            const GridLine high{{grid[x + 1].position.x, grid[y + 1].position.y},
                                {grid[x + 1].uv.x, grid[y + 1].uv.y},
                                {grid[x + 1].detail.x, grid[y + 1].detail.y}};
            if (detail == DetailCoordinates::Yes) {
                AddDetailQuad(stream, low, high, shape.color);
            } else {
                stream.AddQuad(low.position, high.position, shape.color, low.uv, high.uv);
            }
        }
    }
}

// --- Tiled

constexpr double c_mostQuads = VertexStream::MaxVertices / 4;

struct Tiles {
    std::int64_t columns = 0, rows = 0;
};

// As many tiles as a mesh can hold, in about the same proportion.
Tiles FewerTiles(Tiles wanted, bool hasBorder, bool fillCenter) {
    const auto columns = static_cast<double>(wanted.columns), rows = static_cast<double>(wanted.rows);
    const auto atLeastOne = [](double count) { return std::max<std::int64_t>(1, std::llround(std::floor(count))); };
    if (!fillCenter) {
        const double most = c_mostQuads - 4, ratio = columns / rows;
        const double columnsThatFit = std::min(most * ratio / (2 * (1 + ratio)), most / 2 - 1);
        return {atLeastOne(columnsThatFit), atLeastOne(std::min(columnsThatFit / ratio, most / 2 - 1))};
    }
    const double around = hasBorder ? 2 : 0;
    const double ratio = (columns + around) / (rows + around);
    const double width = std::sqrt(c_mostQuads * ratio);
    Tiles fewer{atLeastOne(width - around), atLeastOne(width / ratio - around)};
    // One tile is the least, even where the proportion asks for less: then the other side has to give way.
    const auto roomBeside = [&](std::int64_t count) {
        return atLeastOne(c_mostQuads / (static_cast<double>(count) + around) - around);
    };
    fewer.rows = std::min(fewer.rows, roomBeside(fewer.columns));
    fewer.columns = std::min(fewer.columns, roomBeside(fewer.rows));
    return fewer;
}

class TiledMesh {
public:
    TiledMesh(VertexStream& stream, const ImageShape& shape) : m_stream(stream), m_shape(shape) {
        const Edges border = shape.sprite->Border(), drawn = shape.Borders();
        const Rect sprite = shape.sprite->Rect();
        m_low = {drawn.left, drawn.bottom};
        m_high = {shape.rect.width - drawn.right, shape.rect.height - drawn.top};
        m_tile = Vec2{sprite.width - border.left - border.right, sprite.height - border.bottom - border.top} /
                 shape.pixelsPerUnit;
        if (m_tile.x <= 0) m_tile.x = m_high.x - m_low.x;
        if (m_tile.y <= 0) m_tile.y = m_high.y - m_low.y;
        m_outer = shape.sprite->OuterUv();
        const Edges inner = shape.sprite->InnerUv();
        m_uvLow = {inner.left, inner.bottom};
        m_uvHigh = {inner.right, inner.top};
    }

    void Build() {
        const bool hasBorder = m_shape.HasBorder();
        if (!hasBorder && !m_shape.fillCenter) return;
        if (m_tile.x <= 0 || m_tile.y <= 0) return;  // the borders leave no room for any
        if (!hasBorder && !m_shape.sprite->IsPacked() && m_shape.sprite->TextureRepeats()) return AddRepeatedTexture();
        CountTiles(hasBorder);
        if (m_shape.fillCenter) AddCenter();
        if (hasBorder) AddBorder();
    }

private:
    // One tile along an axis, the last one cut off.
    struct Span {
        float low, high;
        float uvHigh;
    };
    static Span SpanOf(std::int64_t index, float tile, float low, float high, float uvLow, float uvHigh) {
        Span span{low + static_cast<float>(index) * tile, low + static_cast<float>(index + 1) * tile, uvHigh};
        if (span.high <= high) return span;
        span.uvHigh = uvLow + (uvHigh - uvLow) * (high - span.low) / (span.high - span.low);
        span.high = high;
        return span;
    }
    Span Column(std::int64_t i) const { return SpanOf(i, m_tile.x, m_low.x, m_high.x, m_uvLow.x, m_uvHigh.x); }
    Span Row(std::int64_t i) const { return SpanOf(i, m_tile.y, m_low.y, m_high.y, m_uvLow.y, m_uvHigh.y); }

    void Add(Vec2 low, Vec2 high, Vec2 uvLow, Vec2 uvHigh) {
        const Vec2 corner{m_shape.rect.x, m_shape.rect.y};
        m_stream.AddQuad(corner + low, corner + high, m_shape.color, uvLow, uvHigh);
    }

    void AddRepeatedTexture() {
        const Vec2 times{(m_high.x - m_low.x) / m_tile.x, (m_high.y - m_low.y) / m_tile.y};
        Add(m_low, m_high, {m_uvLow.x * times.x, m_uvLow.y * times.y}, {m_uvHigh.x * times.x, m_uvHigh.y * times.y});
    }

    void CountTiles(bool hasBorder) {
        const Vec2 room = m_high - m_low;
        const auto count = [](float length, float tile) {
            return static_cast<std::int64_t>(std::ceil(std::max(0.0, static_cast<double>(length) / tile)));
        };
        m_tiles = {count(room.x, m_tile.x), count(room.y, m_tile.y)};
        const auto columns = static_cast<double>(m_tiles.columns), rows = static_cast<double>(m_tiles.rows);
        const double quads = !m_shape.fillCenter ? (columns + rows + 2) * 2
                             : hasBorder         ? (columns + 2) * (rows + 2)
                                                 : columns * rows;
        if (quads <= c_mostQuads) return;
        Log(LogLevel::Error, "Too many tiles on image \"" + m_shape.owner + "\". The tile size is increased.");
        m_tiles = FewerTiles(m_tiles, hasBorder, m_shape.fillCenter);
        m_tile = {room.x / static_cast<float>(m_tiles.columns), room.y / static_cast<float>(m_tiles.rows)};
    }

    void AddCenter() {
        for (std::int64_t j = 0; j < m_tiles.rows; ++j) {
            const Span row = Row(j);
            for (std::int64_t i = 0; i < m_tiles.columns; ++i) {
                const Span column = Column(i);
                Add({column.low, row.low}, {column.high, row.high}, m_uvLow, {column.uvHigh, row.uvHigh});
            }
        }
    }

    void AddBorder() {
        const float width = m_shape.rect.width, height = m_shape.rect.height;
        for (std::int64_t j = 0; j < m_tiles.rows; ++j) {
            const Span row = Row(j);
            Add({0, row.low}, {m_low.x, row.high}, {m_outer.left, m_uvLow.y}, {m_uvLow.x, row.uvHigh});
            Add({m_high.x, row.low}, {width, row.high}, {m_uvHigh.x, m_uvLow.y}, {m_outer.right, row.uvHigh});
        }
        for (std::int64_t i = 0; i < m_tiles.columns; ++i) {
            const Span column = Column(i);
            Add({column.low, 0}, {column.high, m_low.y}, {m_uvLow.x, m_outer.bottom}, {column.uvHigh, m_uvLow.y});
            Add({column.low, m_high.y}, {column.high, height}, {m_uvLow.x, m_uvHigh.y}, {column.uvHigh, m_outer.top});
        }
        Add({0, 0}, m_low, {m_outer.left, m_outer.bottom}, m_uvLow);
        Add({m_high.x, 0}, {width, m_low.y}, {m_uvHigh.x, m_outer.bottom}, {m_outer.right, m_uvLow.y});
        Add({0, m_high.y}, {m_low.x, height}, {m_outer.left, m_uvHigh.y}, {m_uvLow.x, m_outer.top});
        Add(m_high, {width, height}, m_uvHigh, {m_outer.right, m_outer.top});
    }

    VertexStream& m_stream;
    const ImageShape& m_shape;
    Vec2 m_low, m_high;  // the room inside the border, from the lower left of the rectangle
    Vec2 m_tile;
    Vec2 m_uvLow, m_uvHigh;
    Edges m_outer;
    Tiles m_tiles;
};

// --- Filled

constexpr float c_least = 0.001f;  // less of it is not drawn

// Moves the corners so that what lies beyond the angle from the given corner is cut off.
void CutCorners(Corners& at, float cosine, float sine, bool invert, int corner) {
    const int i0 = corner, i1 = (corner + 1) % 4, i2 = (corner + 2) % 4, i3 = (corner + 3) % 4;
    const bool isOdd = corner % 2 == 1;
    // Odd corners swap the part of the axes: what is true of x there is true of y for the others.
    const auto cutX = [&](int corner1, float t) { at[corner1].x = ClampedLerp(at[i0].x, at[i2].x, t); };
    const auto cutY = [&](int corner1, float t) { at[corner1].y = ClampedLerp(at[i0].y, at[i2].y, t); };
    if (sine > cosine) {
        cosine /= sine;
        sine = 1;
        if (invert) {
            cutX(isOdd ? i1 : i2, cosine);
            at[isOdd ? i2 : i3].x = at[isOdd ? i1 : i2].x;
        }
    } else if (cosine > sine) {
        sine /= cosine;
        cosine = 1;
        if (!invert) {
            cutY(isOdd ? i2 : i1, sine);
            at[isOdd ? i3 : i2].y = at[isOdd ? i2 : i1].y;
        }
    } else {
        cosine = sine = 1;
    }
    if (invert) {
        cutY(isOdd ? i1 : i3, sine);
    } else {
        cutX(isOdd ? i3 : i1, cosine);
    }
}

// False when nothing of the quad is left.
bool CutRadially(Corners& position, Corners& uv, float fill, bool clockwise, int corner) {
    if (fill < c_least) return false;
    const bool invert = clockwise != (corner % 2 == 1);
    if (!invert && fill > 0.999f) return true;
    const float share = std::clamp(fill, 0.0f, 1.0f);
    const float angle = (invert ? 1 - share : share) * std::numbers::pi_v<float> / 2;
    CutCorners(position, std::cos(angle), std::sin(angle), invert, corner);
    CutCorners(uv, std::cos(angle), std::sin(angle), invert, corner);
    return true;
}

Corners CornersOf(const Edges& edges) {
    return {
        {{edges.left, edges.bottom}, {edges.left, edges.top}, {edges.right, edges.top}, {edges.right, edges.bottom}}};
}

// A part of a rectangle, in fractions of it.
Corners PartOf(const Edges& edges, const Edges& part) {
    return CornersOf({Lerp(edges.left, edges.right, part.left), Lerp(edges.bottom, edges.top, part.bottom),
                      Lerp(edges.left, edges.right, part.right), Lerp(edges.bottom, edges.top, part.top)});
}

void Add(VertexStream& stream, const ImageShape& shape, const Corners& position, const Corners& uv) {
    std::array<CanvasVertex, 4> corners;
    for (int i = 0; i < 4; ++i) {
        corners[i].position = {position[i].x, position[i].y, 0};
        corners[i].color = shape.color;
        corners[i].uv0 = uv[i];
    }
    stream.AddQuad(corners);
}

// The half or quarter `index` of a sweep, in the order in which the clock goes through them from the origin.
struct Sector {
    Edges part;
    int turn;    // which of them the sweep reaches first, clockwise
    int corner;  // around which it sweeps
};

Sector HalfOf(int side, int origin) {
    const bool isFirst = side == (origin > 1 ? 1 : 0);
    const Edges part = origin % 2 == 0 ? Edges{isFirst ? 0 : 0.5f, 0, isFirst ? 0.5f : 1, 1}
                                       : Edges{0, isFirst ? 0.5f : 0, 1, isFirst ? 1 : 0.5f};
    return {part, side, (side + origin + 3) % 4};
}

Sector QuarterOf(int corner, int origin) {
    const bool isLeft = corner < 2, isBottom = corner == 0 || corner == 3;
    const Edges part{isLeft ? 0 : 0.5f, isBottom ? 0 : 0.5f, isLeft ? 0.5f : 1, isBottom ? 0.5f : 1};
    return {part, (corner + origin) % 4, (corner + 2) % 4};
}

void AddSectors(VertexStream& stream, const ImageShape& shape, const Edges& at, const Edges& uv, int count) {
    for (int i = 0; i < count; ++i) {
        const Sector sector = count == 2 ? HalfOf(i, shape.fillOrigin) : QuarterOf(i, shape.fillOrigin);
        const int turn = shape.fillClockwise ? sector.turn : count - 1 - sector.turn;
        const float fill = shape.fillAmount * static_cast<float>(count) - static_cast<float>(turn);
        Corners position = PartOf(at, sector.part), coordinates = PartOf(uv, sector.part);
        if (CutRadially(position, coordinates, std::clamp(fill, 0.0f, 1.0f), shape.fillClockwise, sector.corner)) {
            Add(stream, shape, position, coordinates);
        }
    }
}

void BuildFilled(VertexStream& stream, const ImageShape& shape) {
    const float amount = shape.fillAmount;
    if (amount < c_least) return;
    Edges at = shape.DrawnRect(shape.preserveAspect);
    Edges uv = shape.sprite->OuterUv();
    const auto keep = [&](float& low, float& high) {
        const float length = (high - low) * amount;
        if (shape.fillOrigin == 1) {
            low = high - length;
        } else {
            high = low + length;
        }
    };
    switch (amount < 1 ? shape.fillMethod : FillMethod::Horizontal) {
        case FillMethod::Horizontal:
            keep(at.left, at.right);
            keep(uv.left, uv.right);
            break;
        case FillMethod::Vertical:
            keep(at.bottom, at.top);
            keep(uv.bottom, uv.top);
            break;
        case FillMethod::Radial90: {
            Corners position = CornersOf(at), coordinates = CornersOf(uv);
            if (CutRadially(position, coordinates, amount, shape.fillClockwise, shape.fillOrigin)) {
                Add(stream, shape, position, coordinates);
            }
            return;
        }
        case FillMethod::Radial180:
            return AddSectors(stream, shape, at, uv, 2);
        case FillMethod::Radial360:
            return AddSectors(stream, shape, at, uv, 4);
    }
    Add(stream, shape, CornersOf(at), CornersOf(uv));
}

}  // namespace

const EnumTable& EnumTableOf(ImageType) {
    static constexpr EnumMember members[] = {{"Simple", 0}, {"Sliced", 1}, {"Tiled", 2}, {"Filled", 3}};
    static constexpr EnumTable table{"ImageType", members};
    return table;
}

const EnumTable& EnumTableOf(FillMethod) {
    static constexpr EnumMember members[] = {
        {"Horizontal", 0}, {"Vertical", 1}, {"Radial90", 2}, {"Radial180", 3}, {"Radial360", 4}};
    static constexpr EnumTable table{"FillMethod", members};
    return table;
}

// --- Where the sprite lies

Edges ImageShape::DrawnRect(bool keepsAspect) const {
    const Rect own = sprite->Rect();
    const Edges padding = sprite->Padding();
    Rect at = rect;
    if (keepsAspect && own.width > 0 && own.height > 0 && rect.width > 0 && rect.height > 0) {
        const float ratio = own.width / own.height;
        if (ratio > at.width / at.height) {
            at.height = at.width / ratio;
            at.y += (rect.height - at.height) * pivot.y;
        } else {
            at.width = at.height * ratio;
            at.x += (rect.width - at.width) * pivot.x;
        }
    }
    const float width = std::max(1.0f, std::nearbyint(own.width)), height = std::max(1.0f, std::nearbyint(own.height));
    return {at.x + at.width * padding.left / width, at.y + at.height * padding.bottom / height,
            at.x + at.width * (width - padding.right) / width, at.y + at.height * (height - padding.top) / height};
}

Edges ImageShape::Borders() const {
    const Edges border = sprite->Border();
    Edges drawn{border.left / pixelsPerUnit, border.bottom / pixelsPerUnit, border.right / pixelsPerUnit,
                border.top / pixelsPerUnit};
    const auto fit = [](float& low, float& high, float room, float unsnapped) {
        const float snapping = unsnapped != 0 ? room / unsnapped : 1;
        low *= snapping;
        high *= snapping;
        const float sum = low + high;
        if (sum == 0 || room >= sum) return;
        low *= room / sum;
        high *= room / sum;
    };
    fit(drawn.left, drawn.right, rect.width, size.x);
    fit(drawn.bottom, drawn.top, rect.height, size.y);
    return drawn;
}

Vec2 ImageShape::InSprite(Vec2 point) const {
    const Rect own = sprite->Rect();
    if (type == ImageType::Simple || type == ImageType::Filled) {
        return {point.x * own.width / rect.width, point.y * own.height / rect.height};
    }
    const Edges border = sprite->Border(), drawn = Borders();
    const auto along = [&](float at, float drawnLow, float drawnHigh, float low, float high, float room, float whole) {
        if (at <= drawnLow) return at;
        if (room - at <= drawnHigh) return at - (room - whole);
        const float inner = whole - low - high;
        if (type == ImageType::Sliced) {
            return ClampedLerp(low, whole - high, (at - drawnLow) / (room - drawnHigh - drawnLow));
        }
        const float past = at - drawnLow;
        return inner > 0 ? past - std::floor(past / inner) * inner + low : low;
    };
    return {along(point.x, drawn.left, drawn.right, border.left, border.right, rect.width, own.width),
            along(point.y, drawn.bottom, drawn.top, border.bottom, border.top, rect.height, own.height)};
}

bool ImageShape::IsHit(Vec2 point, float minimumAlpha) const {
    if (minimumAlpha <= 0) return true;
    if (minimumAlpha > 1) return false;
    if (!sprite || !sprite->GetTexture()) return true;
    const Vec2 pixel = InSprite(point);
    const Rect part = sprite->TextureRect();
    const Texture& texture = *sprite->GetTexture();
    const Vec2 uv{ClampedLerp(part.x, part.XMax(), pixel.x / part.width) / static_cast<float>(texture.Width()),
                  ClampedLerp(part.y, part.YMax(), pixel.y / part.height) / static_cast<float>(texture.Height())};
    try {
        return sprite->AlphaAt(uv) >= minimumAlpha;
    } catch (const UnreadableTexture& error) {
        Log(LogLevel::Error, std::string("The alpha hit test threshold of an image needs a sprite texture that can be "
                                         "read. ") +
                                 error.what() + " Sprite packing must be off for this sprite too.");
        return true;
    }
}

void BuildImageMesh(VertexStream& stream, const ImageShape& shape, DetailCoordinates detail) {
    stream.Clear();
    switch (shape.type) {
        case ImageType::Simple:
            return BuildSimple(stream, shape, shape.preserveAspect);
        case ImageType::Sliced:
            return BuildSliced(stream, shape, detail);
        case ImageType::Tiled:
            return TiledMesh(stream, shape).Build();
        case ImageType::Filled:
            return BuildFilled(stream, shape);
    }
}

}  // namespace engine
