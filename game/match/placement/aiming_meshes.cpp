/*
 * Builds the shapes shown while a player aims: a rounded box, a cone, a ring and an arrow. Each
 * kind supplies Build, and RebuildMesh runs it and fills the one mesh that the component owns, so
 * a changed shape shows only after another rebuild. The first three lie flat around the origin,
 * while the arrow runs along +z and rises by a curve. Texture coordinates carry the patterns and
 * vertex alpha the fades. The arrow is not rebuilt to reach a target: Show stretches its transform
 * and corrects the texture to match.
 */
#include "game/match/placement/aiming_meshes.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/objects/scene_object.h"
#include "engine/shown/new_asset.h"
#include "engine/time/clock.h"

using engine::Vec2;
using engine::Vec3;

namespace {

constexpr float c_pi = std::numbers::pi_v<float>;

// On a circle around the origin: angle 0 lies at +z, a quarter turn at +x.
Vec3 OnCircle(float radius, float angle) {
    return {radius * std::sin(angle), 0, radius * std::cos(angle)};
}

void AddVert(MeshBuilder& builder, Vec3 pos, Vec2 uv, float alpha = 1) {
    MeshBuilderVertex vertex;
    vertex.pos = pos;
    vertex.uv = uv;
    // Alpha must lie between 0 and 1 to fit the byte. The fraction is cut off, so 0.5 becomes 127.
    vertex.col.a = static_cast<std::uint8_t>(alpha * 255);
    builder.AddVert(vertex);
}

template <class Component>
Component& FindOrAdd(engine::SceneObject& object) {
    Component* component = object.GetComponent<Component>();
    return component ? *component : object.AddComponent<Component>();
}

}  // namespace

void AimingIndicatorComponent::Describe(engine::TypeBuilder<AimingIndicatorComponent>& type) {
    type.Class<engine::Component>("AimingIndicatorComponent");
}

void AimingIndicatorComponent::RebuildMesh() {
    // The mesh is made once and refilled afterwards, so whoever shares it sees each rebuild.
    if (!m_mesh) m_mesh = engine::Mesh::New(Name());
    MeshBuilder builder;
    Build(builder);
    builder.BuildMesh(*m_mesh);
    FindOrAdd<engine::MeshFilter>(sceneObject()).SetSharedMesh(m_mesh);
    // Called for its side effect: it adds a renderer if the object has none.
    GetRenderer();
}

// The mesh was created by this component, so it has to be destroyed along with it.
void AimingIndicatorComponent::OnDestroyed() {
    engine::Destroy(m_mesh.Get());
}

engine::MeshRenderer& AimingIndicatorComponent::GetRenderer() {
    return FindOrAdd<engine::MeshRenderer>(sceneObject());
}

void AimingIndicatorComponent::SetAlpha(float alpha) {
    engine::Material* material = GetRenderer().OwnMaterial();
    if (!material) return;
    engine::Color color = material->MainColor();
    color.a = alpha;
    material->SetMainColor(color);
}

// --- The box

void AimingBoxMesh::Describe(engine::TypeBuilder<AimingBoxMesh>& type) {
    type.Class<AimingIndicatorComponent>("AimingBoxMesh");
    ENGINE_FIELDS(m_radius, m_width, m_height, m_outerEdgeWidth, m_innerEdgeWidth, m_texVScale);
}

// Three rings (outer edge, middle, inner edge), the bands between them, and the inside.
void AimingBoxMesh::Build(MeshBuilder& builder) const {
    // Points per corner: a radius of 2 gives 16, and 1 or less gives 8. There are never fewer than
    // 8, so dividing by segments - 1 is fine.
    const int segments = m_radius > 1 ? static_cast<int>(m_radius * 4) + 8 : 8;
    // Half the length of the straight sides, which also places the centres of the corner arcs. A
    // width of 6 with a radius of 1 gives 2. The radius should not exceed half the width or
    // height, or this turns negative.
    const float hx = m_width / 2 - m_radius;
    const float hz = m_height / 2 - m_radius;
    // The order follows the angle of OnCircle: the first corner spans 0 to a quarter turn, from +z
    // to +x, and the others go on from there.
    const Vec3 corners[] = {{hx, 0, hz}, {hx, 0, -hz}, {-hx, 0, -hz}, {-hx, 0, hz}};
    const float outer = m_radius + m_outerEdgeWidth;
    const float inner = m_radius - m_innerEdgeWidth;

    // A whole number of texture repeats goes round the box.
    const float length = c_pi * (inner + outer) + 4 * (hx + hz);
    // The length is that of the middle ring. With 10.3 units and a scale of 0.5, 5.15 repeats
    // round to 5, so v grows by about 0.485 per unit. A length of 0 gives 0 instead of a division
    // by zero.
    const float vPerUnit = length > 0 ? std::nearbyint(length * m_texVScale) / length : 0;
    // The step is measured on the middle ring and used for all three, so that v is equal across
    // the bands and the texture isn't slanted.
    const float arcStep = vPerUnit * (c_pi * (inner + outer) / 4) / static_cast<float>(segments - 1);

    // One vertex more than the points of the four arcs, because the last one closes the ring.
    const int ringSize = 4 * segments + 1;
    for (int ring = 0; ring < 3; ++ring) {
        const float across = static_cast<float>(ring) * 0.5f;
        const float radius = engine::Lerp(outer, inner, across);
        const int first = builder.GetNextVertIdx();
        float v = 0;
        for (int corner = 0; corner < 4; ++corner) {
            for (int i = 0; i < segments; ++i) {
                // The first point of an arc takes no step: the side before it has already been
                // added to v.
                if (i > 0) v += arcStep;
                const float part = static_cast<float>(i) / static_cast<float>(segments - 1);
                const float angle = (static_cast<float>(corner) + part) * c_pi / 2;
                AddVert(builder, corners[corner] + OnCircle(radius, angle), {across, v});
            }
            // The straight side after this corner has no vertices of its own; the quad between two
            // arcs spans it. After corners 0 and 2 it runs along z, after the others along x.
            v += vPerUnit * 2 * (corner % 2 == 0 ? hz : hx);
        }
        // The same place as the first vertex but with the full v. Reusing the first one would run
        // the whole texture backwards in the last quad.
        AddVert(builder, builder.GetVert(first).pos, {across, v});
    }
    const int centre = builder.GetNextVertIdx();
    // It shares u = 1 with the inner ring, so u stays constant over the whole inside.
    AddVert(builder, {}, {1, 0.5f});

    for (int ring = 0; ring < 2; ++ring) {
        for (int i = 0; i < ringSize - 1; ++i) {
            const int a = ring * ringSize + i;
            builder.AddQuad(a, a + 1, a + ringSize, a + ringSize + 1);
        }
    }
    for (int i = 0; i < ringSize - 1; ++i) builder.AddTri(2 * ringSize + i, 2 * ringSize + i + 1, centre);
}

// --- The cone

void AimingConeMesh::Describe(engine::TypeBuilder<AimingConeMesh>& type) {
    type.Class<AimingIndicatorComponent>("AimingConeMesh");
    ENGINE_FIELDS(m_innerWidth, m_outerWidth, m_outerDistance, m_innerDistance, m_edgeLineWidth, m_outerFadeDist,
                  m_innerFadeDist);
}

// Rows from the far end to the near one, which both fade out. The two outermost columns on each side are the edges of a
// thin line along the flank.
void AimingConeMesh::Build(MeshBuilder& builder) const {
    constexpr int c_rows = 8;
    const int extraColumns = std::max(0, static_cast<int>(m_outerWidth));
    // An outer width of 5.8 gives 5 extra columns and 12 in all; below 1 there are just the 7.
    const int columns = extraColumns + 7;
    const Vec3 nearLeft{-m_innerWidth / 2, 0, m_innerDistance};
    const Vec3 nearRight{m_innerWidth / 2, 0, m_innerDistance};
    const Vec3 left = engine::Normalized(Vec3{-m_outerWidth / 2, 0, m_outerDistance} - nearLeft);
    const Vec3 right{-left.x, left.y, left.z};
    // At right angles to the flank, pointing inwards on the left and outwards on the right. The
    // edge columns lie at plus and minus this, so the line is twice m_edgeLineWidth wide.
    const Vec3 leftEdge = Vec3{left.z, 0, -left.x} * m_edgeLineWidth;
    const Vec3 rightEdge = Vec3{right.z, 0, -right.x} * m_edgeLineWidth;

    const auto distanceOf = [&](int row) {
        if (row == 0) return m_outerDistance;
        if (row == c_rows - 1) return m_innerDistance;
        // Rows 1 to 6 share the opaque part evenly, which leaves the fades to the first and last
        // bands. With distances 10 and 1 and fades of 2 and 1, the rows lie at 10, then from 8
        // down to 2, then 1.
        return engine::Lerp(m_outerDistance - m_outerFadeDist, m_innerDistance + m_innerFadeDist,
                            static_cast<float>(row - 1) / 5);
    };
    const auto edgeOf = [&](int column) {
        if (column == 0) return -leftEdge;
        if (column == 1) return leftEdge;
        if (column == columns - 2) return -rightEdge;
        if (column == columns - 1) return rightEdge;
        return Vec3{};
    };
    for (int row = 0; row < c_rows; ++row) {
        const bool isEnd = row == 0 || row == c_rows - 1;
        const float v = 1 - static_cast<float>(row) / (c_rows - 1);
        for (int column = 0; column < columns; ++column) {
            // The clamp puts both columns of an edge on the same flank, for edgeOf to move apart.
            // Seven columns give 0, 0, 0.25, 0.5, 0.75, 1, 1.
            const float across =
                std::clamp(static_cast<float>(column - 1) / static_cast<float>(extraColumns + 4), 0.0f, 1.0f);
            const Vec3 pos = engine::Lerp(nearLeft, nearRight, across) +
                             engine::Lerp(left, right, across) * distanceOf(row) + edgeOf(column);
            const bool isOutermost = column == 0 || column == columns - 1;
            AddVert(builder, pos, {isOutermost ? 0.0f : 1.0f, v}, isEnd ? 0.0f : 1.0f);
        }
    }
    for (int row = 0; row < c_rows - 1; ++row) {
        for (int column = 0; column < columns - 1; ++column) {
            const int a = row * columns + column;
            const int s = a + columns;
            // Both branches describe the same cell with the same facing, but start from another
            // corner, so the diagonal that splits it alternates from column to column.
            if (column % 2 == 0) {
                builder.AddQuad(a + 1, s + 1, a, s);
            } else {
                builder.AddQuad(a, a + 1, s, s + 1);
            }
        }
    }
}

// --- The ring

void AimingRangeMesh::Describe(engine::TypeBuilder<AimingRangeMesh>& type) {
    type.Class<AimingIndicatorComponent>("AimingRangeMesh");
    ENGINE_FIELDS(m_radius, m_outerEdgeWidth, m_innerEdgeWidth, m_texVScale);
}

void AimingRangeMesh::Build(MeshBuilder& builder) const {
    constexpr int c_segments = 64;
    // Rounded up to whole repeats so that the texture meets itself. A radius of 3 with a scale of
    // 0.1 gives about 1.9, hence 2 repeats, or 2/64 for each segment.
    const float vStep = std::ceil(m_radius * 2 * c_pi * m_texVScale) / c_segments;
    const float radii[] = {m_radius + m_outerEdgeWidth, m_radius - m_innerEdgeWidth};
    for (int ring = 0; ring < 2; ++ring) {
        // The last point lies on the first but carries the full v, so each ring has 65 vertices
        // and the inner one begins at index 65.
        for (int i = 0; i <= c_segments; ++i) {
            const float angle = static_cast<float>(i) * 2 * c_pi / c_segments;
            AddVert(builder, OnCircle(radii[ring], angle), {static_cast<float>(ring), static_cast<float>(i) * vStep});
        }
    }
    for (int i = 0; i < c_segments; ++i) {
        const int inner = i + c_segments + 1;
        if (i % 2 == 0) {
            builder.AddQuad(i + 1, inner + 1, i, inner);
        } else {
            builder.AddQuad(i, i + 1, inner, inner + 1);
        }
    }
}

// --- The arrow

void AimingArrowMesh::Describe(engine::TypeBuilder<AimingArrowMesh>& type) {
    type.Class<AimingIndicatorComponent>("AimingArrowMesh");
    ENGINE_FIELDS(m_width, m_subdivs, m_fadePercent, m_baseLength, m_minHeight, m_maxHeight, m_uScale, m_shadowOpacity,
                  m_scrollRate, m_yCurve, m_shadowMeshFilter, m_shadowMeshRenderer);
}

void AimingArrowMesh::OnEnabled() {
    AimingIndicatorComponent::OnEnabled();
    // The shadow draws the arrow's own mesh, and as rebuilds refill that one, this need not be
    // repeated after them.
    if (m_shadowMeshFilter) m_shadowMeshFilter->SetSharedMesh(GetMesh());
}

void AimingArrowMesh::Build(MeshBuilder& builder) const {
    // At least one step, since the position along the arrow is divided by it.
    const int steps = std::max(1, m_subdivs);
    std::vector<Vec3> points;
    for (int i = 0; i <= steps; ++i) {
        const float along = static_cast<float>(i) / static_cast<float>(steps);
        points.push_back({0, engine::Lerp(m_minHeight, m_maxHeight, m_yCurve.Evaluate(along)), m_baseLength * along});
    }
    std::vector<float> remaining(points.size(), 0.0f);
    // Summed from the tip backwards: each entry is the length of curve still ahead of its point,
    // with 0 at the tip.
    for (std::size_t i = points.size() - 1; i > 0; --i) {
        remaining[i - 1] = remaining[i] + engine::Length(points[i] - points[i - 1]);
    }
    for (int i = 0; i <= steps; ++i) {
        const auto at = static_cast<std::size_t>(i);
        // From 1 at the base to 0 at the tip, measured along the curve so that steep parts don't
        // stretch the texture. The lower bound avoids dividing by zero when the arrow has no
        // length.
        const float u = remaining[at] / std::max(remaining[0], 1e-5f);
        // The arrow fades in from its base. With a fade of 0.25, u = 0.9 gives an alpha of 0.4,
        // and from 0.75 down it is opaque.
        const float alpha = m_fadePercent > 0 ? std::clamp((1 - u) / m_fadePercent, 0.0f, 1.0f) : 1.0f;
        AddVert(builder, points[at] - Vec3{m_width / 2, 0, 0}, {u, 0}, alpha);
        AddVert(builder, points[at] + Vec3{m_width / 2, 0, 0}, {u, 1}, alpha);
        if (i > 0) builder.AddQuad(2 * i, 2 * i + 1, 2 * i - 2, 2 * i - 1);
    }
}

void AimingArrowMesh::Show(Vec3 src, Vec3 dst, engine::Color col, float alpha) {
    SetVisible(alpha > 0);
    // A hidden arrow keeps its last place, and its texture stops scrolling.
    if (alpha <= 0) return;
    // The mesh is m_baseLength long, which must not be 0. A distance of 6 on a base of 4 gives
    // 1.5, applied along z only, so width and height stay as built.
    const float stretch = engine::Length(dst - src) / m_baseLength;
    transform().SetPosition(src);
    transform().LookAt(dst);
    transform().SetLocalScale({1, 1, stretch});
    // The repeats grow with the length, so the pattern keeps its proportions: a stretch of 1.5
    // with a scale of 2 and a width of 1 gives 3.
    m_uvControl.x = stretch * m_uScale / m_width;
    col.a *= alpha;
    UpdateShader(col);
}

void AimingArrowMesh::UpdateShader(engine::Color color) {
    static const engine::NameHash property("_UVControl");
    const auto draw = [this](engine::Renderer& renderer, engine::Color tint) {
        engine::Material* material = renderer.OwnMaterial();
        if (!material) return;
        material->SetVector(property, m_uvControl);
        material->SetMainColor(tint);
    };
    draw(GetRenderer(), color);
    // Unscaled time keeps the texture moving when the game's clock is slowed or stopped.
    m_uvControl.y += engine::Clock::UnscaledDeltaTime() * m_scrollRate;
    if (m_uvControl.y > 1) m_uvControl.y -= 1;
    // Black, with the arrow's alpha multiplied in, so that the shadow fades together with the
    // arrow.
    if (m_shadowMeshRenderer) draw(*m_shadowMeshRenderer, {0, 0, 0, m_shadowOpacity * color.a});
}

void AimingArrowMesh::SetVisible(bool visible) {
    GetRenderer().SetEnabled(visible);
    if (m_shadowMeshRenderer) m_shadowMeshRenderer->SetEnabled(visible);
}
