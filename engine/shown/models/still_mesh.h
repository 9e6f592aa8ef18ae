#pragma once

#include <optional>

#include "engine/shown/models/mesh.h"

namespace engine {

// Nobody writes its lists once it is drawn. Those of other meshes may change at any time, so that each frame reads them
// through: that takes as long as drawing them.
class StillMesh : public Mesh {
public:
    static void Describe(TypeBuilder<StillMesh>& type);
    const Bounds& StillBounds() const;

private:
    mutable std::optional<Bounds> m_bounds;
};

}  // namespace engine
