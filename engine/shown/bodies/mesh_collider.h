#pragma once

#include "engine/shown/bodies/collider.h"
#include "engine/shown/models/mesh.h"

namespace engine {

// The triangles of a mesh, from either side. Each ray tries them all: for meshes of few.
class MeshCollider : public Collider {
public:
    static void Describe(TypeBuilder<MeshCollider>& type);
    std::optional<float> Meets(const Ray& ray) const override;

    Ref<Mesh> mesh;
};

}  // namespace engine
