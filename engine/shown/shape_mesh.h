#pragma once

#include <vector>

#include "engine/shown/mesh.h"

namespace engine {

// Simple bodies around the origin, one unit wide, high and deep; a capsule is two units high. A roof has its ridge
// along z, a quad looks backwards (to a viewer who looks forward), a disc lies flat and looks up.
enum class Shape { Cube, Roof, Sphere, Capsule, Cylinder, Cone, Quad, Disc };
const EnumTable& EnumTableOf(Shape);

struct ShapePart {
    Shape shape = Shape::Cube;
    Vec3 position;
    Quat rotation;
    Vec3 scale{1, 1, 1};
    Color color;       // times that of the material
    int sides = 0;     // of round bodies: that many flat ones; 0: smooth
    float top = 1;     // of a cylinder: how wide it is there
    int material = 0;  // which one of the renderer's
    static void Describe(TypeBuilder<ShapePart>& type);
};

// A mesh that content puts together from simple bodies: a helmet, a tree, a tower.
class ShapeMesh : public Mesh {
public:
    static void Describe(TypeBuilder<ShapeMesh>& type);

private:
    void Build();
    std::vector<ShapePart> m_parts;
};

}  // namespace engine
