#include "engine/shown/models/still_mesh.h"

namespace engine {

void StillMesh::Describe(TypeBuilder<StillMesh>& type) {
    type.Class<Mesh>("StillMesh");
}

const Bounds& StillMesh::StillBounds() const {
    if (!m_bounds) m_bounds = GetBounds();
    return *m_bounds;
}

}  // namespace engine
