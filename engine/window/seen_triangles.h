#pragma once

#include <vector>

#include "engine/shown/models/mesh.h"

namespace engine {

// From where something comes onto a picture.
struct Sight {
    Matrix4 toClip;
    Vec2 pixels;      // of the picture
    int samples = 1;  // of each of them
    bool operator==(const Sight&) const = default;
};

// The triangles of the part that leave a trace in the picture, as SetTriangles takes them: not those that face away,
// lie beside it, or are so small that they miss the middle of each pixel. Mirrored by that sight, its faces turn the
// other way.
std::vector<int> SeenTriangles(const Mesh& mesh, int part, const Sight& sight, bool mirrored);

}  // namespace engine
