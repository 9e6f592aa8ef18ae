/*
 * Rewrites the vertices of a canvas mesh so that a shader can tell where it is within the whole.
 * ModifyMesh takes the triangles out, measures their bounds and the range of uv0.y, hands each
 * vertex to the subclass's Rewrite, and puts the triangles back. The subclasses differ in what
 * they store in the colour and in uv1.
 */
#include "game/camera/components/meshes/card_uvs.h"

#include <algorithm>

namespace {

// A collapsed mesh gives zero here, and not infinity in its UVs.
float InverseOrZero(float size) {
    return size == 0 ? 0 : 1 / size;
}

}  // namespace

void ExtentsMeshModifier::Describe(engine::TypeBuilder<ExtentsMeshModifier>& type) {
    type.Class<engine::MeshModifier>("ExtentsMeshModifier");
}

void ExtentsMeshModifier::ModifyMesh(engine::VertexStream& stream) {
    m_verts.clear();
    stream.ExportTriangles(m_verts);
    // minmax needs at least one element, so an empty mesh is left alone.
    if (m_verts.empty()) return;
    const auto range = [this](auto value) {
        // Compares by one coordinate but returns whole vertices, hence the second use of value.
        const auto [low, high] = std::ranges::minmax(m_verts, {}, value);
        return engine::Vec2{value(low), value(high)};
    };
    const engine::Vec2 x = range([](const engine::CanvasVertex& vertex) { return vertex.position.x; });
    const engine::Vec2 y = range([](const engine::CanvasVertex& vertex) { return vertex.position.y; });
    const Extents extents{{x.x, y.x, x.y - x.x, y.y - y.x},
                          range([](const engine::CanvasVertex& vertex) { return vertex.uv0.y; })};

    const engine::Rect& bounds = extents.bounds;
    for (engine::CanvasVertex& vertex : m_verts) {
        // With x from 10 to 50, a vertex at 20 gets 0.25. A mesh with no width or height gets 0
        // there.
        const engine::Vec2 place{bounds.width == 0 ? 0 : (vertex.position.x - bounds.x) / bounds.width,
                                 bounds.height == 0 ? 0 : (vertex.position.y - bounds.y) / bounds.height};
        Rewrite(vertex, place, extents);
    }
    stream.SetTriangles(m_verts);
}

void ExtentsMeshModifier::PutIntoColor(engine::CanvasVertex& vertex, engine::Vec2 place) {
    // Clamped first, as a float outside the byte's range must not be converted. The fraction is
    // cut off: 0.5 becomes 127. Blue and alpha keep their values.
    vertex.color.r = static_cast<std::uint8_t>(std::clamp(place.x, 0.0f, 1.0f) * 255);
    vertex.color.g = static_cast<std::uint8_t>(std::clamp(place.y, 0.0f, 1.0f) * 255);
}

void GenerateCardArtUVs::Describe(engine::TypeBuilder<GenerateCardArtUVs>& type) {
    type.Class<ExtentsMeshModifier>("GenerateCardArtUVs");
}

void GenerateCardArtUVs::Rewrite(engine::CanvasVertex& vertex, engine::Vec2 place, const Extents& extents) const {
    PutIntoColor(vertex, place);
    // Changes a range only if it lies wholly above 1 or wholly below 0; 0.2 to 0.8 passes as it
    // is.
    vertex.uv1 = {std::min(extents.vRange.x, 1.0f), std::max(extents.vRange.y, 0.0f)};
}

void GenerateCardRingUVs::Describe(engine::TypeBuilder<GenerateCardRingUVs>& type) {
    type.Class<ExtentsMeshModifier>("GenerateCardRingUVs");
    ENGINE_FIELDS(m_verticalOfs, m_radiusScale);
}

void GenerateCardRingUVs::SetVerticalOffset(float offset) {
    m_verticalOfs = offset;
    // The offset takes effect when the mesh is built again, so the graphic is told that its
    // vertices are out of date.
    if (engine::Graphic* const graphic = GetGraphic()) graphic->MarkVertices();
}

void GenerateCardRingUVs::Rewrite(engine::CanvasVertex& vertex, engine::Vec2 place, const Extents& extents) const {
    PutIntoColor(vertex, place);
    // At the default offset of 1 the middle lies half a height beyond the edge with the highest y.
    const engine::Vec2 centre = extents.bounds.Center() + engine::Vec2{0, extents.bounds.height * m_verticalOfs};
    // Both axes are divided by the radius taken from the width, which keeps the ring round: with
    // width 100 and scale 0.5, a vertex 25 away gets 0.5.
    vertex.uv1 = (engine::Vec2{vertex.position.x, vertex.position.y} - centre) *
                 InverseOrZero(extents.bounds.width * m_radiusScale);
}

void GenerateUV1FromXYExtents::Describe(engine::TypeBuilder<GenerateUV1FromXYExtents>& type) {
    type.Class<ExtentsMeshModifier>("GenerateUV1FromXYExtents");
}
