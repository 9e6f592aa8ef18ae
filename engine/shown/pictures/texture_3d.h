#pragma once

#include "engine/shown/pictures/texture.h"

namespace engine {

// A cube of colours, for a sampler3D. As a picture it is its square slices, one above the other.
class Texture3D : public Texture {
public:
    static void Describe(TypeBuilder<Texture3D>& type) { type.Class<Texture>("Texture3D"); }
    int Slices() const { return Height() / Width(); }
};

}  // namespace engine
