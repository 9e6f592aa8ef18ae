/*
 * Builds the ground as one coloured mesh, and answers what height and paint it has at a place.
 * Build lays a jittered grid of triangles over the hills, cuts the patches out of it from the
 * uppermost down, then cuts the inlays into the result, and finally joins equal corners and bakes
 * shading into their colours. Faces stay convex throughout, which the cutting and the splitting
 * into triangles rely on. Plane coordinates hold the world's z as their y.
 */
#include "game/camera/scenery/ground.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <numbers>
#include <ranges>

#include "engine/objects/scene_object.h"
#include "game/camera/battle/camera_math.h"
#include "game/camera/scenery/props.h"

namespace {

// A convex piece of the ground in one colour; its corners go clockwise as seen from above.
struct GroundFace {
    std::vector<engine::Vec3> corners;
    engine::Vec3 normal;
    engine::Color color;
    // Multiplies the colour at the end, and lets stones of one paint differ.
    float brightness = 1;
};
using GroundFaces = std::vector<GroundFace>;

engine::Vec2 OnPlane(engine::Vec3 point) {
    return {point.x, point.z};
}

// Where the ground is cut along one axis.
std::vector<float> GridLines(float from, float to, float cellSize, float margin) {
    constexpr float c_growth = 1.42f;
    // At least one cell, with the size bent to fit: a length of 10 with cells of 3 gives 3 cells
    // of 3.33.
    const int cells = std::max(1, static_cast<int>(std::round((to - from) / cellSize)));
    std::vector<float> lines;
    for (int i = 0; i <= cells; ++i)
        lines.push_back(engine::Lerp(from, to, static_cast<float>(i) / static_cast<float>(cells)));
    // Cells grow outwards until the margin is covered. With a cell of 2 and a margin of 5, lines
    // lie 2.84 and 6.87 beyond the edge; a margin of 0 adds none.
    for (float step = cellSize * c_growth, out = step; out < margin + step; step *= c_growth, out += step) {
        lines.insert(lines.begin(), from - out);
        lines.push_back(to + out);
    }
    return lines;
}

// Returns the part of the face where `outside` is above 0, and leaves the rest in it. Either may have no corners.
template <class Outside>
GroundFace CutOff(GroundFace& face, const Outside& outside) {
    // The face must have corners, since the first is read unasked. The copy hands on normal,
    // colour and brightness to the part cut off.
    GroundFace off = face;
    const std::vector<engine::Vec3> corners = std::exchange(face.corners, {});
    off.corners.clear();
    float here = outside(OnPlane(corners.front()));
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const engine::Vec3 next = corners[(i + 1) % corners.size()];
        const float there = outside(OnPlane(next));
        (here > 0 ? off : face).corners.push_back(corners[i]);
        // The crossing goes to both parts, so no gap opens between them. With 1 here and -3 there
        // it lies a quarter of the way along; the signs differ, so the divisor isn't 0.
        if ((here > 0) != (there > 0)) {
            const engine::Vec3 crossing = Lerp(corners[i], next, here / (here - there));
            off.corners.push_back(crossing);
            face.corners.push_back(crossing);
        }
        here = there;
    }
    return off;
}

// As triangles: a ragged edge could cross a longer outline more than twice.
void AddAsTriangles(GroundFaces& faces, const GroundFace& face) {
    // A fan around the first corner: four corners give 0 1 2 and 0 2 3, and fewer than three give
    // nothing.
    for (std::size_t i = 2; i < face.corners.size(); ++i) {
        faces.push_back(
            {{face.corners[0], face.corners[i - 1], face.corners[i]}, face.normal, face.color, face.brightness});
    }
}

// Moves what lies inside the shape from the one to the other.
void PaintPatch(GroundFaces& bare, GroundFaces& painted, const GroundShape& shape, engine::Color color) {
    const auto outside = [&](engine::Vec2 place) { return shape.DistanceOutside(place); };
    for (GroundFace& face : std::exchange(bare, {})) {
        // Only corners are tested, so a patch has to reach a corner of the grid to show. Untouched
        // faces move over whole.
        if (std::ranges::all_of(face.corners, [&](engine::Vec3 corner) { return outside(OnPlane(corner)) > 0; })) {
            bare.push_back(std::move(face));
            continue;
        }
        // Has to come before the new colour is set, because the part cut off copies the face's
        // colour.
        AddAsTriangles(bare, CutOff(face, outside));
        face.color = color;
        AddAsTriangles(painted, face);
    }
}

// The outline goes counter-clockwise.
void PaintPolygon(GroundFaces& faces, const std::vector<engine::Vec2>& outline, engine::Color color, float brightness) {
    // Above 0 to the right of a side, which is outside for a counter-clockwise outline. For a side
    // along (1, 0), a point below it counts as beyond.
    const auto beyondSide = [&](std::size_t side) {
        const engine::Vec2 from = outline[side], along = outline[(side + 1) % outline.size()] - from;
        return [=](engine::Vec2 place) { return Dot(place - from, {along.y, -along.x}); };
    };
    // The count is taken before pieces are added: those lie outside the outline and needn't be cut
    // again.
    for (std::size_t i = 0, count = faces.size(); i < count; ++i) {
        const auto isBeyond = [&](std::size_t side) {
            return std::ranges::all_of(faces[i].corners,
                                       [&](engine::Vec3 c) { return beyondSide(side)(OnPlane(c)) > 0; });
        };
        // A face wholly beyond one side can't meet the polygon, so it is spared the cutting.
        if (std::ranges::any_of(std::views::iota(std::size_t{0}, outline.size()), isBeyond)) continue;

        GroundFace inside = faces[i];
        GroundFaces around;
        // Each side takes off what lies beyond it and passes on the rest, so what is left after
        // the last side is inside.
        for (std::size_t side = 0; side < outline.size() && !inside.corners.empty(); ++side) {
            GroundFace off = CutOff(inside, beyondSide(side));
            if (!off.corners.empty()) around.push_back(std::move(off));
        }
        // The cutting was done on a copy; dropping the pieces here leaves the face whole.
        if (inside.corners.empty()) continue;
        // The old normal stays, so the inlay is lit like the ground under it.
        faces[i] = {std::move(inside.corners), inside.normal, color, brightness};
        std::ranges::move(around, std::back_inserter(faces));
    }
}

// Its flat sides touch the area's; `wobble` moves its corners about.
std::vector<engine::Vec2> PolygonIn(engine::Rect area, int sides, float wobble, int seed) {
    // With 4 sides the reach is 0.5 / cos 45° = 0.707 and the corners stand at 45°, so they fall
    // on the corners of the area.
    const float step = 2 * std::numbers::pi_v<float> / static_cast<float>(sides), reach = 0.5f / std::cos(step / 2);
    std::vector<engine::Vec2> outline;
    for (int i = 0; i < sides; ++i) {
        const float angle = (static_cast<float>(i) + 0.5f + wobble * SceneryNoise::At(seed, i, 1)) * step;
        outline.push_back(area.Center() +
                          engine::Vec2{std::cos(angle) * area.width, std::sin(angle) * area.height} * reach);
    }
    return outline;
}

void PaintInlay(GroundFaces& faces, const SceneryGround::Inlay& inlay, engine::Rect area, engine::Color color) {
    const int sides = std::max(inlay.sides, 3);
    // Without a stone size the inlay is a single polygon that fills the area.
    if (inlay.stoneSize <= 0) return PaintPolygon(faces, PolygonIn(area, sides, 0, 0), color, 1);

    constexpr float c_filled = 0.84f, c_wobble = 0.1f, c_variety = 0.06f;
    // Whole stones only: a length of 7 with stones of 2.2 gives 3 cells of 2.33.
    const auto count = [&](float length) { return std::max(1.0f, std::round(length / inlay.stoneSize)); };
    const engine::Vec2 cell{area.width / count(area.width), area.height / count(area.height)};
    // Taken from the area's place, so each build lays the same stones.
    int seed = static_cast<int>(area.x * 31 + area.y * 977);
    for (float row = 0; row < count(area.height); ++row) {
        for (float column = 0; column < count(area.width); ++column) {
            // Noise of -0.6 becomes 0.2, so with `missing` at 0.25 that stone is left out. The
            // seed counts up first, so a gap doesn't change the stones after it.
            if ((SceneryNoise::At(++seed, 0, 2) + 1) / 2 < inlay.missing) continue;
            const engine::Vec2 size = cell * (c_filled + c_variety * SceneryNoise::At(seed, 1, 2));
            const engine::Rect stone{area.x + (column + 0.5f) * cell.x - size.x / 2,
                                     area.y + (row + 0.5f) * cell.y - size.y / 2, size.x, size.y};
            PaintPolygon(faces, PolygonIn(stone, sides, c_wobble, seed), color,
                         1 + c_variety * SceneryNoise::At(seed, 2, 2));
        }
    }
}

GroundFaces BareGround(const SceneryGround& ground, const std::vector<float>& xs, const std::vector<float>& zs,
                       float jitter, engine::Color color) {
    // Depends on nothing but the grid indexes, so neighbouring cells get the same corner and the
    // jitter tears no cracks.
    const auto corner = [&](std::size_t column, std::size_t row) {
        const int i = static_cast<int>(column), j = static_cast<int>(row);
        const engine::Vec2 place{xs[column] + jitter * SceneryNoise::At(i, j, 3),
                                 zs[row] + jitter * SceneryNoise::At(i, j, 4)};
        return engine::Vec3{place.x, ground.HeightAt(place), place.y};
    };
    GroundFaces faces;
    const auto add = [&](engine::Vec3 a, engine::Vec3 b, engine::Vec3 c) {
        faces.push_back({{a, b, c}, Normalized(Cross(b - a, c - a)), color});
    };
    for (std::size_t row = 0; row + 1 < zs.size(); ++row) {
        for (std::size_t column = 0; column + 1 < xs.size(); ++column) {
            std::array around{corner(column, row), corner(column, row + 1), corner(column + 1, row + 1),
                              corner(column + 1, row)};
            // Turns every other cell by one corner, as on a chessboard, so the diagonals
            // alternate. The order stays clockwise and the normals still point up.
            if ((row + column) % 2 == 1) std::ranges::rotate(around, around.begin() + 1);
            add(around[0], around[1], around[2]);
            add(around[0], around[2], around[3]);
        }
    }
    return faces;
}

// Clouds of lighter and darker ground, and the dark at the foot of props: that is there without a shadow map, too.
float GroundBrightness(engine::Vec2 place, const std::vector<SceneryProps::Shade>& shades) {
    constexpr float c_darkest = 0.34f;
    float dark = 0;
    for (const auto& [centre, radius] : shades) {
        const engine::Vec2 away = place - centre;
        // Comparing squares saves the root for distant props, and a radius of 0 never gets as far
        // as the division.
        if (Dot(away, away) < radius * radius)
            dark = std::max(dark, CameraMath::SmoothStep(1.4f * (1 - Length(away) / radius)));
    }
    // Overlapping shades don't add up, as the darkest one counts: at a `dark` of 1, 0.66 of the
    // brightness is left.
    return (1 + 0.05f * SceneryNoise::Rolling(place, 9) + 0.025f * SceneryNoise::Rolling(place, 3.1f)) *
           (1 - c_darkest * dark);
}

// Level faces of one colour share their corners: without a graphics card, each vertex is lit on one core.
void JoinFaces(const GroundFaces& faces, const std::vector<SceneryProps::Shade>& shades, engine::Mesh& mesh) {
    constexpr float c_steps = 1024;
    const auto rounded = [](float value) { return std::round(value * c_steps); };
    std::map<std::array<float, 8>, int> known;
    const auto vertexAt = [&](engine::Vec3 corner, const GroundFace& face) {
        // Places and normals are rounded to 1/1024, so corners that differ by tiny errors of
        // calculation still meet. Colour and brightness are compared exactly, which keeps the
        // borders between paints sharp.
        const std::array key{rounded(corner.x), rounded(corner.z), rounded(face.normal.x), rounded(face.normal.z),
                             face.color.r,      face.color.g,      face.color.b,           face.brightness};
        // The size before the push is the index of the new vertex.
        const auto [vertex, isNew] = known.try_emplace(key, static_cast<int>(mesh.vertices.size()));
        if (!isNew) return vertex->second;
        mesh.vertices.push_back(corner);
        mesh.normals.push_back(face.normal);
        mesh.colors.push_back(
            SceneryNoise::Shaded(face.color, face.brightness * GroundBrightness(OnPlane(corner), shades)));
        return vertex->second;
    };
    std::vector<int> triangles;
    for (const GroundFace& face : faces) {
        for (std::size_t i = 2; i < face.corners.size(); ++i) {
            for (const std::size_t corner : {std::size_t{0}, i - 1, i})
                triangles.push_back(vertexAt(face.corners[corner], face));
        }
    }
    mesh.SetTriangles(std::move(triangles));
}

}  // namespace

void GroundShape::Describe(engine::TypeBuilder<GroundShape>& type) {
    type.Record("GroundShape");
    ENGINE_FIELDS(area, round, path, width, ragged, mirrored);
}

// Below 0 inside, above 0 outside. In an area 10 wide and 6 high with `round` at 1, the centre
// gives -3 and a point 7 to the side of it gives 2.
float GroundShape::DistanceOutside(engine::Vec2 place) const {
    const auto plain = [this](engine::Vec2 point) {
        if (path.empty()) {
            const engine::Vec2 fromCentre = point - area.Center();
            const float x = std::abs(fromCentre.x) - area.width / 2 + round,
                        y = std::abs(fromCentre.y) - area.height / 2 + round;
            return Length(engine::Vec2{std::max(x, 0.0f), std::max(y, 0.0f)}) + std::min(std::max(x, y), 0.0f) - round;
        }
        float nearest = Length(point - path.front());
        for (std::size_t i = 1; i < path.size(); ++i) {
            // Measures to the nearest place on each stretch: for a stretch (4, 0) and a point at
            // (1, 3) from its start, the share is 4 / 16, and the distance 3.
            const engine::Vec2 along = path[i] - path[i - 1], away = point - path[i - 1];
            nearest = std::min(nearest,
                               Length(away - along * CameraMath::InverseLerp(0, Dot(along, along), Dot(away, along))));
        }
        return nearest - width / 2;
    };
    // The shape and its mirror image across y = 0 count as one, so the nearer decides.
    const float distance = mirrored ? std::min(plain(place), plain({place.x, -place.y})) : plain(place);
    if (std::abs(distance) > ragged + 4) return distance;  // too far from the edge to matter
    // The shift gives each shape its own stretch of noise. It starts from the real place, so
    // mirrored edges aren't ragged alike.
    const engine::Vec2 own = place + engine::Vec2{area.x + width, area.y} * 7;
    return distance + ragged * (0.6f * SceneryNoise::Rolling(own, 3.3f) + 0.5f * SceneryNoise::Rolling(own, 1.1f));
}

void SceneryGround::Hill::Describe(engine::TypeBuilder<Hill>& type) {
    type.Record<GroundShape>("SceneryGround.Hill");
    ENGINE_FIELDS(height, slope);
}

void SceneryGround::Patch::Describe(engine::TypeBuilder<Patch>& type) {
    type.Record<GroundShape>("SceneryGround.Patch");
    ENGINE_FIELDS(paint);
}

void SceneryGround::Inlay::Describe(engine::TypeBuilder<Inlay>& type) {
    type.Record("SceneryGround.Inlay");
    ENGINE_FIELDS(paint, area, sides, stoneSize, missing, mirrored);
}

void SceneryGround::Describe(engine::TypeBuilder<SceneryGround>& type) {
    type.Class<SceneryPart>("SceneryGround");
    ENGINE_FIELDS(m_fineArea, m_cellSize, m_margin, m_paint, m_hills, m_patches, m_inlays);
}

float SceneryGround::HeightAt(engine::Vec2 place) const {
    float height = 0;
    for (const Hill& hill : m_hills) {
        // Rises from the edge inwards: with a height of 2 and a slope of 4, a place 1 inside is
        // 0.5 high. Hills that overlap don't add up; the highest counts.
        height = std::max(height, hill.height * CameraMath::InverseLerp(0, -hill.slope, hill.DistanceOutside(place)));
    }
    return height;
}

const std::string& SceneryGround::PaintAt(engine::Vec2 place) const {
    // The last patch lies on top, in the same order as Build cuts them. Inlays aren't looked at.
    for (const Patch& patch : std::views::reverse(m_patches)) {
        if (patch.DistanceOutside(place) <= 0) return patch.paint;
    }
    return m_paint;
}

// May name a paint more than once.
std::vector<std::string> SceneryGround::PaintsUsed() const {
    std::vector<std::string> used{m_paint};
    for (const Patch& patch : m_patches) used.push_back(patch.paint);
    for (const Inlay& inlay : m_inlays) used.push_back(inlay.paint);
    return used;
}

void SceneryGround::Build(const Scenery& scenery, engine::Mesh& mesh) const {
    // The lower limit also keeps GridLines from dividing by 0 and from stepping outwards without
    // end.
    const float cell = std::max(m_cellSize, 0.5f);
    GroundFaces bare =
        BareGround(*this, GridLines(m_fineArea.x, m_fineArea.XMax(), cell, m_margin),
                   GridLines(m_fineArea.y, m_fineArea.YMax(), cell, m_margin), cell / 5, scenery.Paint(m_paint));
    // The uppermost first: what it covers isn't cut by those below.
    GroundFaces faces;
    for (const Patch& patch : std::views::reverse(m_patches))
        PaintPatch(bare, faces, patch, scenery.Paint(patch.paint));
    std::ranges::move(bare, std::back_inserter(faces));
    // Comes after the patches are joined with the bare ground, so inlays cut into both, and later
    // inlays into earlier ones.
    for (const Inlay& inlay : m_inlays) {
        const engine::Rect& area = inlay.area;
        PaintInlay(faces, inlay, area, scenery.Paint(inlay.paint));
        // An area from 2 to 5 is mirrored to -5 to -2, so the new start is the old end negated.
        const engine::Rect across{area.x, -area.YMax(), area.width, area.height};
        if (inlay.mirrored) PaintInlay(faces, inlay, across, scenery.Paint(inlay.paint));
    }

    std::vector<SceneryProps::Shade> shades;
    // Gathered before the faces are joined, as the shade goes straight into the vertex colours.
    for (const SceneryProps* props : scenery.sceneObject().GetComponentsBelow<SceneryProps>()) props->AddShades(shades);
    JoinFaces(faces, shades, mesh);
}
