/*
 * Builds the mesh of a ribbon that winds around a centre line. GetCentrePos gives the line,
 * GetSpiralPos steps away from it by the radius at the twist's angle, and Evaluate adds the
 * cross-section's rotation, width and alpha. CreateMesh joins such stations into quads, once for
 * each crossed plane, and moves the points from the strip's space into this object's. It does not
 * show the result: that takes a call to SetMesh.
 */
#include "game/camera/components/meshes/spiral.h"

#include <algorithm>
#include <numbers>

#include "engine/objects/scene_object.h"
#include "engine/shown/models/renderer.h"

namespace {
constexpr engine::Vec3 c_stripRight{1, 0, 0};
constexpr float c_tangentStep = 0.01f;
}  // namespace

void SpiralStrip::Describe(engine::TypeBuilder<SpiralStrip>& type) {
    type.Class<engine::Component>("SpiralStrip");
    ENGINE_FIELDS(m_length, m_subdivsPerMetre, m_numCrossedPlanes, m_u0, m_u1, m_twistedMesh, m_twist, m_width, m_alpha,
                  m_radius, m_height);
}

void SpiralMeshGen::Describe(engine::TypeBuilder<SpiralMeshGen>& type) {
    type.Class<engine::Component>("SpiralMeshGen");
    ENGINE_FIELDS(m_meshAsset);
}

// With a length of 10, t = 0.25 lies at z = 2.5. A t outside 0 to 1 gives the nearer end, which
// lets callers step past the ends.
engine::Vec3 SpiralMeshGen::GetCentrePos(const SpiralStrip& strip, float t) {
    t = std::clamp(t, 0.0f, 1.0f);
    return {0, strip.m_height.Evaluate(t), t * strip.m_length};
}

SpiralMeshGen::Station SpiralMeshGen::GetSpiralPos(const SpiralStrip& strip, float t) {
    // Points towards the strip's start. At an end one of the two samples is clamped, so the
    // difference spans half as much but keeps its direction.
    const engine::Vec3 back =
        Normalized(GetCentrePos(strip, t - c_tangentStep) - GetCentrePos(strip, t + c_tangentStep));
    const float along = std::clamp(t, 0.0f, 1.0f);
    // The line stays at x = 0, so its direction is at right angles to c_stripRight and the cross
    // product cannot vanish while the line has any length. The twist turns about the line itself:
    // 0.25 is 90 degrees.
    const engine::Quat turn = engine::Quat::LookRotation(back, Normalized(Cross(back, c_stripRight))) *
                              engine::Quat::AngleAxis(strip.m_twist.Evaluate(along) * 360, {0, 0, 1});
    return {.pos = GetCentrePos(strip, t) + turn * (c_stripRight * strip.m_radius.Evaluate(along)), .rot = turn};
}

// The tangent here is that of the wound path, not of the centre line. A twisted mesh faces along
// it, with the way out from the line setting its roll; otherwise the rotation is the identity and
// the cross-section keeps to the strip's own axes.
SpiralMeshGen::Station SpiralMeshGen::Evaluate(const SpiralStrip& strip, float t, bool twistedMesh) {
    const auto near = [&](float step) { return GetSpiralPos(strip, std::clamp(t + step, 0.0f, 1.0f)).pos; };
    const engine::Vec3 tangent = Normalized(near(c_tangentStep) - near(-c_tangentStep));
    Station station = GetSpiralPos(strip, t);
    station.rot = twistedMesh
                      ? engine::Quat::LookRotation(tangent, Normalized(Cross(tangent, station.rot * c_stripRight)))
                      : engine::Quat();
    station.width = strip.m_width.Evaluate(t);
    station.alpha = strip.m_alpha.Evaluate(t);
    return station;
}

engine::Mesh& SpiralMeshGen::CreateMesh(const SpiralStrip& strip) const {
    engine::Mesh& mesh = engine::Mesh::New(strip.Name());
    // Rounds down: 10 metres at 10 per metre make 100 segments and 101 stations, while a product
    // below 1 yields an empty mesh, which the caller still owns.
    const int segments = static_cast<int>(strip.m_length * strip.m_subdivsPerMetre);
    if (segments < 1) return mesh;

    std::vector<int> triangles;
    for (int plane = 0; plane < strip.m_numCrossedPlanes; ++plane) {
        // Half a turn is shared out, since each plane reaches to both sides: two planes stand at 0
        // and 90 degrees, three at 0, 60 and 120.
        const float angle = std::numbers::pi_v<float> * plane / strip.m_numCrossedPlanes;
        for (int i = 0; i <= segments; ++i) {
            const float t = static_cast<float>(i) / segments;
            const Station station = Evaluate(strip, t, strip.m_twistedMesh);
            const engine::Vec3 side =
                station.rot * engine::Vec3{std::cos(angle), -std::sin(angle), 0} * (station.width / 2);
            // Each station adds two vertices, so the next one's pair will be first + 2 and first +
            // 3.
            const int first = static_cast<int>(mesh.vertices.size());
            for (const float v : {0.0f, 1.0f}) {
                // v = 0 gives the edge at +side and v = 1 the one at -side, half the width from
                // the middle each.
                mesh.vertices.push_back(PointToMeshSpace(station.pos + side * (1 - 2 * v), strip));
                mesh.uv.push_back({engine::Lerp(strip.m_u0, strip.m_u1, t), v});
                mesh.colors.push_back(engine::ToColor32({1, 1, 1, station.alpha}));
            }
            // The last station has no successor; a quad from there would reach into the next plane
            // or past the end.
            if (i < segments)
                triangles.insert(triangles.end(), {first, first + 1, first + 3, first, first + 3, first + 2});
        }
    }
    // The triangles have to be in place first, because the normals are worked out from them.
    mesh.SetTriangles(std::move(triangles));
    mesh.RecalculateNormals();
    return mesh;
}

// Adds a filter if the object has none. The mesh held before is only let go, not destroyed.
void SpiralMeshGen::SetMesh(engine::Ref<engine::Mesh> mesh) {
    auto* filter = GetComponent<engine::MeshFilter>();
    if (!filter) filter = &sceneObject().AddComponent<engine::MeshFilter>();
    m_meshAsset = mesh;
    filter->SetSharedMesh(mesh);
}

engine::Vec3 SpiralMeshGen::PointToMeshSpace(engine::Vec3 point, const SpiralStrip& strip) const {
    return transform().InverseTransformPoint(strip.transform().TransformPoint(point));
}

// Undoes only this object's rotation, so its position and scale have no effect on the direction.
engine::Vec3 SpiralMeshGen::DirectionToMeshSpace(engine::Vec3 direction, const SpiralStrip& strip) const {
    return transform().Rotation().Inverse() * strip.transform().TransformDirection(direction);
}
