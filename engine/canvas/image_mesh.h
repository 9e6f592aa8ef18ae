#pragma once

#include <string>

#include "engine/canvas/sprite.h"
#include "engine/canvas/vertex_stream.h"
#include "engine/types/enum_table.h"

namespace engine {

enum class ImageType { Simple, Sliced, Tiled, Filled };
const EnumTable& EnumTableOf(ImageType);
enum class FillMethod { Horizontal, Vertical, Radial90, Radial180, Radial360 };
const EnumTable& EnumTableOf(FillMethod);

// How a sprite fills a rectangle. Every image builds its mesh with it, whatever its class.
struct ImageShape {
    const Sprite* sprite = nullptr;
    Rect rect;                // as it is drawn
    Vec2 size;                // of the rectangle before it was snapped to pixels
    Vec2 pivot;               // a fraction of it
    float pixelsPerUnit = 1;  // of the sprite for one unit of the canvas
    Color32 color;
    ImageType type = ImageType::Simple;
    bool preserveAspect = false;
    bool fillCenter = true;
    FillMethod fillMethod = FillMethod::Radial360;
    float fillAmount = 1;
    bool fillClockwise = true;
    int fillOrigin = 0;
    std::string owner;  // for the log

    bool HasBorder() const { return sprite && sprite->Border() != Edges{}; }
    Edges DrawnRect(bool keepsAspect) const;  // without the padding
    Edges Borders() const;                    // of the sprite in canvas units, smaller where they would overlap
    Vec2 InSprite(Vec2 point) const;          // from the lower left of the rectangle, to pixels of the sprite
    // Whether the sprite there has at least that alpha. A texture that can't be read counts as hit, with an error.
    bool IsHit(Vec2 point, float minimumAlpha) const;
};

// With detail coordinates each vertex of a sliced image also says how many sprites wide and high its place is, so that
// a second, repeated texture keeps its scale.
enum class DetailCoordinates { No, Yes };

// Clears the stream and fills it as the type says.
void BuildImageMesh(VertexStream& stream, const ImageShape& shape, DetailCoordinates detail = DetailCoordinates::No);

}  // namespace engine
