#pragma once

#include <vector>

#include "engine/canvas/graphic.h"

// Tells the shader of the graphic beside it where each vertex lies within the whole mesh.
class ExtentsMeshModifier : public engine::MeshModifier {
public:
    static void Describe(engine::TypeBuilder<ExtentsMeshModifier>& type);

    void ModifyMesh(engine::VertexStream& stream) override;

protected:
    struct Extents {
        engine::Rect bounds;
        engine::Vec2 vRange;  // the lowest and highest uv0.y
    };
    // `place` goes from 0 to 1 over the bounds.
    virtual void Rewrite(engine::CanvasVertex& vertex, engine::Vec2 place, const Extents& extents) const = 0;
    static void PutIntoColor(engine::CanvasVertex& vertex, engine::Vec2 place);  // as red and green

private:
    std::vector<engine::CanvasVertex> m_verts;
};

// The place as colour; uv1 is the range of the picture's heights.
class GenerateCardArtUVs : public ExtentsMeshModifier {
public:
    static void Describe(engine::TypeBuilder<GenerateCardArtUVs>& type);

private:
    void Rewrite(engine::CanvasVertex& vertex, engine::Vec2 place, const Extents& extents) const override;
};

// The place as colour; uv1 is the way from the middle of a ring, in its radii.
class GenerateCardRingUVs : public ExtentsMeshModifier {
public:
    static void Describe(engine::TypeBuilder<GenerateCardRingUVs>& type);

    float VerticalOffset() const { return m_verticalOfs; }  // of that middle, in heights
    void SetVerticalOffset(float offset);

private:
    void Rewrite(engine::CanvasVertex& vertex, engine::Vec2 place, const Extents& extents) const override;

    float m_verticalOfs = 1;
    float m_radiusScale = 1;
};

// The place as uv1.
class GenerateUV1FromXYExtents : public ExtentsMeshModifier {
public:
    static void Describe(engine::TypeBuilder<GenerateUV1FromXYExtents>& type);

private:
    void Rewrite(engine::CanvasVertex& vertex, engine::Vec2 place, const Extents&) const override {
        vertex.uv1 = place;
    }
};
