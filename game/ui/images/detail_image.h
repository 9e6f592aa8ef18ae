#pragma once

#include "engine/canvas/image.h"

// An image whose sliced mesh also carries detail coordinates: its material can lay a second, repeated texture
// ("_DetailTex") over it, which keeps its scale however far the slices are stretched.
class DetailImage : public engine::Image {
public:
    static void Describe(engine::TypeBuilder<DetailImage>& type);

    // How transparent the sprite may be where a press still counts: the complement of the hit threshold.
    float EventAlphaThreshold() const { return 1 - AlphaHitThreshold(); }
    void SetEventAlphaThreshold(float threshold) { SetAlphaHitThreshold(1 - threshold); }

protected:
    void BuildMesh(engine::VertexStream& stream) override;
};
