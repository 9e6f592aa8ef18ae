/*
 * Collects places from fixed points, rows and random strewing, gives each a kind, height, turn and
 * size, and writes all the props as loose flat-shaded triangles into one mesh. Place() settles the
 * whole layout, and both Build and AddShades run it afresh. They agree without shared state
 * because each random number is SceneryNoise::At of a fixed seed and a running count. So the order
 * of draws matters: one more draw, or one more strewn area, shifts whatever is drawn after it.
 */
#include "game/camera/scenery/props.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <numeric>

#include "engine/objects/scene_object.h"
#include "game/camera/battle/camera_math.h"
#include "game/camera/scenery/ground.h"

namespace {

// x, z and the turn of each prop of the row.
void AddRowPlaces(std::vector<engine::Vec3>& places, const SceneryProps::Row& row) {
    // Each stretch between two points is filled by itself; a path of fewer than two points adds
    // nothing.
    for (std::size_t i = 1; i < row.path.size(); ++i) {
        const engine::Vec2 along = row.path[i] - row.path[i - 1];
        // Measured from the z axis, as the rotation about y needs it: a stretch along z gives 0,
        // one along x gives 90.
        const float turn = std::atan2(along.x, along.y) * 180 / std::numbers::pi_v<float>;
        // Spacing is only aimed at, so that the stretch is filled evenly. Length 10 at spacing 3
        // gives 3 props, at 1.67, 5 and 8.33. The lower bound of 0.1 keeps a spacing of 0 from
        // dividing by zero.
        const float count = std::max(1.0f, std::round(Length(along) / std::max(row.spacing, 0.1f)));
        for (float step = 0.5f; step < count; ++step) {
            // The count of places so far is the seed, so adding a fixed place or an earlier row
            // changes the jitter of later ones.
            const int seed = static_cast<int>(places.size());
            const engine::Vec2 aside{SceneryNoise::At(seed, 0, 6), SceneryNoise::At(seed, 1, 6)};
            const engine::Vec2 place = row.path[i - 1] + along * (step / count) + aside * row.jitter;
            places.push_back({place.x, place.y, turn});
        }
    }
}

}  // namespace

void SceneryProps::Kind::Describe(engine::TypeBuilder<Kind>& type) {
    type.Record("SceneryProps.Kind");
    ENGINE_FIELDS(mesh, paints, size);
}

void SceneryProps::Row::Describe(engine::TypeBuilder<Row>& type) {
    type.Record("SceneryProps.Row");
    ENGINE_FIELDS(path, spacing, jitter);
}

void SceneryProps::Strewn::Describe(engine::TypeBuilder<Strewn>& type) {
    type.Record("SceneryProps.Strewn");
    ENGINE_FIELDS(area, count);
}

void SceneryProps::Describe(engine::TypeBuilder<SceneryProps>& type) {
    type.Class<SceneryPart>("SceneryProps");
    ENGINE_FIELDS(m_kinds, m_places, m_rows, m_strewn, m_strewnOn, m_apart, m_mirrored, m_height, m_turn, m_roughness,
                  m_variety, m_shade, m_seed);
}

std::vector<std::string> SceneryProps::PaintsUsed() const {
    // Ground paints count as used too, as Place() compares them by name. Names may occur twice.
    std::vector<std::string> used = m_strewnOn;
    for (const Kind& kind : m_kinds) used.insert(used.end(), kind.paints.begin(), kind.paints.end());
    return used;
}

std::vector<SceneryProps::Placed> SceneryProps::Place() const {
    // Without kinds the modulo below would divide by zero.
    if (m_kinds.empty()) return {};
    // Needs a Scenery above this part; OnCreated calls Build only when there is one.
    const SceneryGround* const ground = Root()->sceneObject().GetComponentBelow<SceneryGround>();
    int draws = 0;
    // Brings the noise from -1..1 to 0..1, with 1 itself left out.
    const auto draw = [&] { return (SceneryNoise::At(m_seed, ++draws, 7) + 1) / 2; };

    std::vector<engine::Vec3> places = m_places;
    for (const Row& row : m_rows) AddRowPlaces(places, row);
    // The count is taken before the loop adds to the list, so copies are not mirrored again.
    // Strewing comes later and is not mirrored, but keeps clear of the copies. A turn of 0 becomes
    // 180, while 90 stays 90.
    for (std::size_t i = 0, count = m_mirrored ? places.size() : 0; i < count; ++i) {
        places.push_back({places[i].x, -places[i].y, 180 - places[i].z});
    }
    // Looks at the places found so far, strewn ones included, so earlier areas take room from
    // later ones.
    const auto hasRoom = [&](engine::Vec2 place) {
        const auto isNear = [&](engine::Vec3 other) {
            return Length(place - engine::Vec2{other.x, other.y}) < m_apart;
        };
        if (m_apart > 0 && std::ranges::any_of(places, isNear)) return false;
        return !ground || m_strewnOn.empty() || std::ranges::count(m_strewnOn, ground->PaintAt(place)) > 0;
    };
    constexpr int c_triesEach = 8;
    for (const auto& [area, count] : m_strewn) {
        // The limit ends the search in a crowded area: for 10 props at most 80 places are tried. A
        // rejected try has used its two draws all the same.
        for (int tries = 0, left = count; left > 0 && tries < count * c_triesEach; ++tries) {
            // Braces evaluate from left to right, so x gets the first draw and z the second. The
            // same holds for the list that fills Placed below.
            const engine::Vec2 place{area.x + draw() * area.width, area.y + draw() * area.height};
            if (!hasRoom(place)) continue;
            places.push_back({place.x, place.y, 0});
            --left;
        }
    }

    std::vector<Placed> placed;
    for (const auto& [x, z, turn] : places) {
        // The modulo is needed although draw() stays below 1: with 3 kinds, the largest draw times
        // 3 rounds up to 3 as a float.
        const Kind& kind =
            m_kinds[static_cast<std::size_t>(draw() * static_cast<float>(m_kinds.size())) % m_kinds.size()];
        const float height = m_height.value_or(ground ? ground->HeightAt({x, z}) : 0);
        // The seed is read after this prop's three draws, so it differs from prop to prop. With
        // m_seed 2 and nothing strewn, the first gets 2 * 1009 + 3 = 2021.
        placed.push_back({{x, height, z},
                          turn + m_turn * (2 * draw() - 1),
                          engine::Lerp(kind.size.x, kind.size.y, draw()),
                          &kind,
                          m_seed * 1009 + draws});
    }
    return placed;
}

void SceneryProps::AddShades(std::vector<Shade>& shades) const {
    if (m_shade <= 0) return;
    for (const Placed& placed : Place())
        shades.push_back({{placed.position.x, placed.position.z}, m_shade * placed.size});
}

void SceneryProps::Build(const Scenery& scenery, engine::Mesh& mesh) const {
    for (const Placed& placed : Place()) {
        // A kind without a mesh still takes up its place and its draws, so it leaves gaps in a row
        // or a strewn area.
        if (placed.kind->mesh) AddProp(placed, scenery, mesh);
    }
    // No two triangles share a vertex, since each corner carries its face's normal; the indices
    // just count up.
    std::vector<int> triangles(mesh.vertices.size());
    std::iota(triangles.begin(), triangles.end(), 0);
    mesh.SetTriangles(std::move(triangles));
}

void SceneryProps::AddProp(const Placed& placed, const Scenery& scenery, engine::Mesh& mesh) const {
    constexpr float c_darkFoot = 0.78f, c_footHeight = 2.5f;
    const engine::Mesh& prop = *placed.kind->mesh;
    const auto placement = engine::Matrix4::TRS(placed.position, engine::Quat::AngleAxis(placed.turn, {0, 1, 0}),
                                                {placed.size, placed.size, placed.size});
    const engine::Bounds bounds = prop.GetBounds();
    // The foot reaches halfway up the prop, but no more than 2.5, in the mesh's units before
    // scaling: a top at 3 gives 1.5, a top at 10 gives 2.5.
    const float foot = std::min(c_footHeight, (bounds.center.y + bounds.extents.y) / 2);
    const float brightness = 1 + m_variety * SceneryNoise::At(placed.seed, 0, 8);
    // By the corner's place, so that faces which share it stay joined.
    const auto roughened = [&](engine::Vec3 corner) {
        // Rounded to whole numbers, because the noise takes integers and corners at the same
        // position must get the same ones.
        const auto whole = [](float value) { return static_cast<int>(std::lround(value * 37)); };
        const auto noise = [&](int axis) {
            return SceneryNoise::At(whole(corner.x) + placed.seed, whole(corner.y) + axis * 503, whole(corner.z));
        };
        // The shift is added before the placement, so it grows with the prop's size.
        return placement.Point(corner + engine::Vec3{noise(0), noise(1) / 2, noise(2)} * m_roughness);
    };

    for (int part = 0; part < prop.PartCount(); ++part) {
        const std::vector<std::string>& paints = placed.kind->paints;
        const engine::Color paint =
            part < std::ssize(paints) ? scenery.Paint(paints[static_cast<std::size_t>(part)]) : engine::Color();
        const std::vector<int>& triangles = prop.Triangles(part);
        for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
            const auto index = [&](std::size_t corner) { return static_cast<std::size_t>(triangles[i + corner]); };
            const std::array corners{roughened(prop.vertices[index(0)]), roughened(prop.vertices[index(1)]),
                                     roughened(prop.vertices[index(2)])};
            // Taken from the moved corners, so that the light fits the roughened face.
            const engine::Vec3 normal = Normalized(Cross(corners[1] - corners[0], corners[2] - corners[0]));
            if (normal.y < -0.9f) continue;  // no camera looks from below
            for (std::size_t corner = 0; corner < 3; ++corner) {
                const engine::Color own = prop.colors.empty() ? engine::Color() : ToColor(prop.colors[index(corner)]);
                // Uses the height before roughening. Brightness rises from 0.78 at height 0 to
                // 0.89 halfway up the foot and 1 at its top.
                const float up = CameraMath::InverseLerp(0, foot, prop.vertices[index(corner)].y);
                mesh.vertices.push_back(corners[corner]);
                mesh.normals.push_back(normal);
                mesh.colors.push_back(SceneryNoise::Shaded({paint.r * own.r, paint.g * own.g, paint.b * own.b},
                                                           brightness * engine::Lerp(c_darkFoot, 1, up)));
            }
        }
    }
}
