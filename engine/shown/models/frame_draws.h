#pragma once

#include <vector>

#include "engine/shown/materials/material.h"
#include "engine/shown/models/mesh.h"

namespace engine {

// Meshes that code shows for one frame at a time, without a scene object: bullets, lightning.
struct FrameDraw {
    Ref<Mesh> mesh;
    Ref<Material> material;
    Matrix4 placement;  // to the world
    int layer = 0;
};

void DrawThisFrame(Ref<Mesh> mesh, Ref<Material> material, const Matrix4& placement, int layer = 0);
const std::vector<FrameDraw>& DrawnThisFrame();

}  // namespace engine
