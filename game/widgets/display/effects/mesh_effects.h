#pragma once

#include <vector>

#include "engine/base/math.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/image.h"
#include "engine/canvas/vertex_stream.h"
#include "engine/types/type_info.h"
#include "game/widgets/display/rarity/recursive_saturation.h"

// An image that tells its shader how much of it to show, and from which side: see "ui/materials/reveal".
class ImageReveal : public engine::Image {
public:
    static void Describe(engine::TypeBuilder<ImageReveal>& type);

    float RevealAmount() const { return m_revealAmount; }
    void SetRevealAmount(float amount);
    float Rotation() const { return m_rotation; }  // degrees
    void SetRotation(float degrees);

protected:
    void BuildMesh(engine::VertexStream& stream) override;

private:
    float m_revealAmount = 0;
    float m_rotation = 0;
};

// Lays a mask texture over each quad of the graphic, by the second coordinates: see "ui/materials/masked".
class ImageMaskUsingUV1 : public engine::MeshModifier {
public:
    static void Describe(engine::TypeBuilder<ImageMaskUsingUV1>& type);

    // Who sets them marks the graphic's vertices.
    float UOffset() const { return m_uOffset; }
    void SetUOffset(float offset) { m_uOffset = offset; }
    float VOffset() const { return m_vOffset; }
    void SetVOffset(float offset) { m_vOffset = offset; }

    void ModifyMesh(engine::VertexStream& stream) override;

private:
    float m_uOffset = 0;
    float m_vOffset = 0;
    std::vector<engine::CanvasVertex> m_verts;
};

// Shears the graphic about its middle.
class Skew : public engine::MeshModifier {
public:
    static void Describe(engine::TypeBuilder<Skew>& type);

    void ModifyMesh(engine::VertexStream& stream) override;

private:
    engine::Vec2 m_skewAngle;  // degrees
};

// A cover that burns away, and gives what lies under it its colour back: see "ui/materials/burn".
class BurnReveal : public engine::Graphic {
public:
    static void Describe(engine::TypeBuilder<BurnReveal>& type);

    void SetProgress(float revealProgress);  // it is drawn only between 0 and 1

private:
    engine::Ref<RecursiveSaturation> m_recursiveSaturation;
};
