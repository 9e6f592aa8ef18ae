/*
 * Two modifiers that rewrite the vertices of a finished mesh: one squeezes the vertical texture
 * coordinates so that a sprite is cropped instead of stretched, the other multiplies vertex
 * colours by a gradient. Their setters mark the graphic's vertices, so that the mesh is built
 * again and passes through ModifyMesh with the new values.
 */
#include "game/ui/images/mesh_effects.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "game/core/components/auto_component.h"

void ClippedImageEffect::Describe(engine::TypeBuilder<ClippedImageEffect>& type) {
    type.Class<engine::MeshModifier>("ClippedImageEffect");
    type.Wire("m_image", &ClippedImageEffect::m_image);
    ENGINE_FIELDS(m_offsetScale);
    type.Member("OffsetScale", &ClippedImageEffect::OffsetScale, &ClippedImageEffect::SetOffsetScale);
}

void ClippedImageEffect::OnStarted() {
    QM::AutoComponent::Setup(*this);
    if (m_image) m_image->MarkVertices();  // it may have been drawn once already
}

void ClippedImageEffect::SetOffsetScale(float scale) {
    m_offsetScale = scale;
    if (m_image) m_image->MarkVertices();
}

void ClippedImageEffect::ModifyMesh(engine::VertexStream& stream) {
    const engine::Sprite* const sprite = m_image ? m_image->GetSprite() : nullptr;
    if (!sprite || !sprite->GetTexture()) return;
    const engine::Rect rect = m_image->rectTransform().GetRect(), pixels = sprite->TextureRect();
    const auto textureHeight = static_cast<float>(sprite->GetTexture()->Height());
    // These three are divisors below.
    if (rect.width == 0 || pixels.height == 0 || textureHeight == 0) return;

    // The sprite's ratio over that of the rectangle: a sprite of 100 by 100 in a rectangle of 200
    // by 100 shows 0.5 of its height.
    const float shown = pixels.width / pixels.height * rect.height / rect.width;
    const float bottom = pixels.y / textureHeight, range = pixels.height / textureHeight;
    for (int i = 0; i < stream.VertexCount(); ++i) {
        engine::CanvasVertex vertex = stream.Vertex(i);
        // Scales around the sprite's lower edge, then shifts by a share of the hidden rest. With
        // shown 0.5 and a sprite that fills its texture, 0 to 1 becomes 0 to 0.5 at offset 0, and
        // 0.5 to 1 at offset 1.
        vertex.uv0.y = bottom + shown * (vertex.uv0.y - bottom) + (1 - shown) * range * m_offsetScale;
        stream.SetVertex(i, vertex);
    }
}

void UIVertexGradient::Describe(engine::TypeBuilder<UIVertexGradient>& type) {
    type.Class<engine::MeshModifier>("UIVertexGradient");
    ENGINE_FIELDS(m_gradient, m_angle);
}

void UIVertexGradient::SetGradient(const engine::Gradient& gradient) {
    if (gradient == m_gradient) return;
    m_gradient = gradient;
    if (engine::Graphic* const graphic = GetGraphic()) graphic->MarkVertices();
}

void UIVertexGradient::ModifyMesh(engine::VertexStream& stream) {
    // The search for the two ends below needs at least one vertex.
    if (stream.VertexCount() == 0 || !Enabled()) return;
    const float radians = m_angle * std::numbers::pi_v<float> / 180;
    const engine::Vec3 axis{std::sin(radians), std::cos(radians), 0};
    const auto distance = [&](const engine::CanvasVertex& vertex) { return Dot(vertex.position, axis); };
    // The ends come from the vertices themselves, so the gradient spans the mesh as it is: at
    // angle 0, with heights from -50 to 50, a vertex at 0 gets the colour at 0.5.
    const auto [first, last] = std::ranges::minmax(stream.Vertices(), {}, distance);
    const float start = distance(first), length = distance(last) - start;

    for (int i = 0; i < stream.VertexCount(); ++i) {
        engine::CanvasVertex vertex = stream.Vertex(i);
        const engine::Color own = engine::ToColor(vertex.color);
        // If the mesh has no extent along the axis, each vertex takes the gradient's first colour
        // instead of a division by zero.
        const engine::Color tint = m_gradient.Evaluate(length > 0 ? (distance(vertex) - start) / length : 0);
        vertex.color = engine::ToColor32({own.r * tint.r, own.g * tint.g, own.b * tint.b, own.a * tint.a});
        stream.SetVertex(i, vertex);
    }
}
