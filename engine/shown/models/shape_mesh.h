#pragma once

#include <optional>
#include <vector>

#include "engine/shown/models/still_mesh.h"

namespace engine {

// Simple bodies, one metre wide, high and deep, standing on their origin; a capsule is two metres high. A roof has its
// ridge along z, a quad looks backwards (to a viewer who looks forward), a disc lies flat.
enum class Shape { Box, Roof, Sphere, Capsule, Drum, Cone, Quad, Disc };
const EnumTable& EnumTableOf(Shape);

struct ShapePart {
    Shape shape = Shape::Box;
    Vec3 position;
    Quat rotation;
    Vec3 scale{1, 1, 1};
    Color color;             // times that of the material
    int sides = 0;           // of round bodies: that many flat ones; 0: smooth
    float top = 1;           // of a drum: how wide it is there
    int material = 0;        // which one of the renderer's
    std::optional<Vec3> to;  // where its top is, in place of its height; the rotation then turns it about that line
    bool mirror = false;     // once more on the other side of x = 0
    int around = 1;          // so many of it, evenly around the y axis
    static void Describe(TypeBuilder<ShapePart>& type);
};

// A mesh that content puts together from simple bodies: a helmet, a tree, a tower. With "lined", each of them also
// wears a dark skin that is inside out, and so unseen until a shader widens it: then it is a line around the body. Its
// vertices are those whose uv2.x is 1, and their normals are smooth.
class ShapeMesh : public StillMesh {
public:
    static void Describe(TypeBuilder<ShapeMesh>& type);

private:
    void Build();
    std::vector<ShapePart> m_parts;
    bool m_lined = false;
};

}  // namespace engine
