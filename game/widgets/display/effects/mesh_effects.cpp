/*
 * Reshapes the vertices of canvas graphics and feeds extra numbers to their shaders. ImageReveal
 * and the mask write the second texture coordinates, the skew moves positions, and BurnReveal sets
 * a number on its own material instead. The setters of ImageReveal only mark the vertices, and the
 * values go in when the mesh is built.
 */
#include "game/widgets/display/effects/mesh_effects.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

namespace {

constexpr float c_radiansPerDegree = 0.017453292f;

}  // namespace

void ImageReveal::Describe(engine::TypeBuilder<ImageReveal>& type) {
    type.Class<engine::Image>("ImageReveal");
    ENGINE_FIELDS(m_revealAmount, m_rotation);
    type.Member("RevealAmount", &ImageReveal::RevealAmount, &ImageReveal::SetRevealAmount);
    type.Member("Rotation", &ImageReveal::Rotation, &ImageReveal::SetRotation);
}

void ImageReveal::SetRevealAmount(float amount) {
    // The exchange hands back the old amount, so setting the same one again marks nothing.
    if (std::exchange(m_revealAmount, amount) != amount) MarkVertices();
}

void ImageReveal::SetRotation(float degrees) {
    if (std::exchange(m_rotation, degrees) != degrees) MarkVertices();
}

void ImageReveal::BuildMesh(engine::VertexStream& stream) {
    Image::BuildMesh(stream);
    for (int i = 0; i < stream.VertexCount(); ++i) {
        engine::CanvasVertex vertex = stream.Vertex(i);
        // Each vertex gets the same pair, so it is constant across the image: 0.5 at 90 degrees
        // becomes {0.5, 1.5708}.
        vertex.uv1 = {m_revealAmount, m_rotation * c_radiansPerDegree};
        stream.SetVertex(i, vertex);
    }
}

void ImageMaskUsingUV1::Describe(engine::TypeBuilder<ImageMaskUsingUV1>& type) {
    type.Class<engine::MeshModifier>("ImageMaskUsingUV1");
    ENGINE_FIELDS(m_uOffset, m_vOffset);
}

void ImageMaskUsingUV1::ModifyMesh(engine::VertexStream& stream) {
    // Relies on six exported vertices to a quad, two triangles that share the corners {0, 0} and
    // {1, 1}. Vertex 8 has 8 % 6 = 2, and so gets {1, 1} in the second quad.
    constexpr engine::Vec2 c_corners[] = {{0, 0}, {0, 1}, {1, 1}, {1, 1}, {1, 0}, {0, 0}};
    m_verts.clear();
    stream.ExportTriangles(m_verts);
    for (std::size_t i = 0; i < m_verts.size(); ++i)
        m_verts[i].uv1 = c_corners[i % 6] + engine::Vec2{m_uOffset, m_vOffset};
    stream.SetTriangles(m_verts);
}

void Skew::Describe(engine::TypeBuilder<Skew>& type) {
    type.Class<engine::MeshModifier>("Skew");
    ENGINE_FIELDS(m_skewAngle);
}

void Skew::ModifyMesh(engine::VertexStream& stream) {
    // Starting from the far ends lets the first vertex set both bounds.
    constexpr float c_far = std::numeric_limits<float>::max();
    engine::Vec2 low{c_far, c_far}, high{-c_far, -c_far};
    for (const engine::CanvasVertex& vertex : stream.Vertices()) {
        low = {std::min(low.x, vertex.position.x), std::min(low.y, vertex.position.y)};
        high = {std::max(high.x, vertex.position.x), std::max(high.y, vertex.position.y)};
    }
    const engine::Vec2 middle = (low + high) / 2;
    const engine::Vec2 slope{std::tan(m_skewAngle.x * c_radiansPerDegree),
                             std::tan(m_skewAngle.y * c_radiansPerDegree)};
    for (int i = 0; i < stream.VertexCount(); ++i) {
        engine::CanvasVertex vertex = stream.Vertex(i);
        // Both shifts are worked out before the position changes, so neither feeds the other. At
        // 45 degrees in x, a vertex 10 above the middle moves by 10 and one 10 below it by -10.
        vertex.position +=
            engine::Vec3{slope.x * (vertex.position.y - middle.y), slope.y * (vertex.position.x - middle.x), 0};
        stream.SetVertex(i, vertex);
    }
}

void BurnReveal::Describe(engine::TypeBuilder<BurnReveal>& type) {
    type.Class<engine::Graphic>("BurnReveal");
    ENGINE_FIELDS(m_recursiveSaturation);
    type.Operation("SetProgress", &BurnReveal::SetProgress);
}

void BurnReveal::SetProgress(float revealProgress) {
    const float progress = std::clamp(revealProgress, 0.0f, 1.0f);
    OwnMaterial().SetFloat("_Reveal", progress);
    // At 0 the cover is off and the saturation beneath is 0. Just above 0 the saturation is 1 at
    // once, while the cover still burns. At 1 the cover is off again.
    SetEnabled(progress > 0 && progress < 1);
    if (!m_recursiveSaturation) return;
    m_recursiveSaturation->SetSaturation(progress == 0 ? 0 : 1);
    m_recursiveSaturation->ForceApply();
}
