#include "engine/shown/models/shape_mesh.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <numbers>
#include <numeric>
#include <span>

#include "engine/base/process_state.h"
#include "engine/shown/audience.h"

namespace engine {
namespace {

struct Corner {
    Vec3 position;
    Vec3 normal;
    Vec2 uv;
};

// Adds the faces of one body to the mesh, at its place.
class PartBuilder {
public:
    PartBuilder(Mesh& mesh, std::vector<int>& triangles, const ShapePart& part)
        : m_mesh(mesh),
          m_triangles(triangles),
          m_part(part),
          m_placement(Matrix4::TRS(part.position, part.rotation, part.scale) *
                      Matrix4::TRS({0, MiddleOf(part.shape), 0}, {}, {1, 1, 1})) {}

    void Build() {
        switch (m_part.shape) {
            case Shape::Box:
                return BuildBox();
            case Shape::Roof:
                return BuildRoof();
            case Shape::Sphere:
                return BuildBall(0);
            case Shape::Capsule:
                return BuildBall(0.5f);
            case Shape::Drum:
                return BuildDrum(m_part.top);
            case Shape::Cone:
                return BuildDrum(0);
            case Shape::Quad:
                return AddFlat({-0.5f, -0.5f, 0}, {-0.5f, 0.5f, 0}, {0.5f, 0.5f, 0}, {0.5f, -0.5f, 0});
            case Shape::Disc:
                return Turn({0.5f, 0}, {0, 0}, {0, 1}, {0, 1});
        }
    }

    void AddSkin() {
        if (m_part.shape == Shape::Quad || m_part.shape == Shape::Disc) return;  // it would give them a back
        constexpr float c_shade = 0.22f;
        const Color color = m_part.color;
        const Color32 skinColor = ToColor32({color.r * c_shade, color.g * c_shade, color.b * c_shade, color.a});
        m_mesh.uv2.resize(m_mesh.vertices.size());
        const std::vector<int> skin = AddSkinVertices(skinColor);
        for (std::size_t i = m_firstCorner, end = m_triangles.size(); i < end; i += 3) {
            for (const std::size_t corner : {i, i + 2, i + 1}) {
                m_triangles.push_back(skin[static_cast<std::size_t>(m_triangles[corner]) - m_firstVertex]);
            }
        }
    }

private:
    static constexpr int c_smoothSides = 24;

    // One for each place that has vertices, with the mean of their normals. Answers which one each vertex so far has.
    // In the order of their x, those in one place are near each other.
    std::vector<int> AddSkinVertices(Color32 color) {
        constexpr float c_samePlace = 1e-4f;
        const std::vector places(m_mesh.vertices.begin() + static_cast<std::ptrdiff_t>(m_firstVertex),
                                 m_mesh.vertices.end());
        std::vector<std::size_t> order(places.size());
        std::iota(order.begin(), order.end(), 0);
        std::ranges::stable_sort(order, {}, [&](std::size_t i) { return places[i].x; });
        std::vector<int> skin(places.size());
        auto from = order.begin();
        for (const std::size_t i : order) {
            while (places[i].x - places[*from].x >= c_samePlace) ++from;
            const auto isHere = [&](std::size_t other) { return Length(places[other] - places[i]) < c_samePlace; };
            if (const std::size_t first = *std::find_if(from, order.end(), isHere); first != i) {
                skin[i] = skin[first];
                continue;
            }
            Vec3 normal;
            for (auto other = from; other != order.end() && places[*other].x - places[i].x < c_samePlace; ++other) {
                if (isHere(*other)) normal += m_mesh.normals[m_firstVertex + *other];
            }
            skin[i] = static_cast<int>(m_mesh.vertices.size());
            m_mesh.vertices.push_back(places[i]);
            m_mesh.normals.push_back(Normalized(normal));
            m_mesh.uv.push_back({});
            m_mesh.uv2.push_back({1, 0});
            m_mesh.colors.push_back(color);
        }
        return skin;
    }

    // The bodies are built around their middle.
    static float MiddleOf(Shape shape) { return shape == Shape::Disc ? 0 : shape == Shape::Capsule ? 1 : 0.5f; }

    void BuildBox() {
        for (const float degrees : {0, 90, 180, 270}) AddFront(Quat::AngleAxis(degrees, {0, 1, 0}));
        for (const float degrees : {90, 270}) AddFront(Quat::AngleAxis(degrees, {1, 0, 0}));
    }

    void AddFront(Quat turned) {
        const auto at = [&](float x, float y) { return turned * Vec3{x, y, -0.5f}; };
        AddFlat(at(-0.5f, -0.5f), at(-0.5f, 0.5f), at(0.5f, 0.5f), at(0.5f, -0.5f));
    }

    void BuildRoof() {
        const Vec3 ridgeBack{0, 0.5f, -0.5f}, ridgeFront{0, 0.5f, 0.5f};
        const Vec3 leftBack{-0.5f, -0.5f, -0.5f}, leftFront{-0.5f, -0.5f, 0.5f};
        const Vec3 rightBack{0.5f, -0.5f, -0.5f}, rightFront{0.5f, -0.5f, 0.5f};
        AddFlat(leftFront, ridgeFront, ridgeBack, leftBack);
        AddFlat(rightBack, ridgeBack, ridgeFront, rightFront);
        AddFlat(leftBack, rightBack, rightFront, leftFront);
        AddFlat(leftBack, ridgeBack, ridgeBack, rightBack);
        AddFlat(rightFront, ridgeFront, ridgeFront, leftFront);
    }

    void BuildDrum(float top) {
        const Vec2 slope = Normalized(Vec2{1, (1 - top) / 2});
        Turn({0, -0.5f}, {0.5f, -0.5f}, {0, -1}, {0, -1});
        Turn({0.5f, -0.5f}, {top / 2, 0.5f}, slope, slope);
        if (top > 0) Turn({top / 2, 0.5f}, {0, 0.5f}, {0, 1}, {0, 1});
    }

    // A sphere whose halves lie apart, with a straight wall between them.
    void BuildBall(float halfWall) {
        const int sides = m_part.sides > 0 ? m_part.sides : c_smoothSides;
        const int rings = std::max(2, (sides + 2) / 4 * 2);  // even: one ends at the middle
        const auto onCircle = [&](int ring) {
            if (ring == 0 || ring == rings) return Vec2{0, ring == 0 ? -1.0f : 1.0f};
            const float angle = std::numbers::pi_v<float> * static_cast<float>(ring) / static_cast<float>(rings);
            return Vec2{std::sin(angle), -std::cos(angle)};
        };
        for (int ring = 0; ring < rings; ++ring) {
            const Vec2 from = onCircle(ring), to = onCircle(ring + 1);
            const Vec2 lift{0, ring < rings / 2 ? -halfWall : halfWall};
            if (ring == rings / 2 && halfWall > 0) Turn(from / 2 - lift, from / 2 + lift, from, from);
            Turn(from / 2 + lift, to / 2 + lift, from, to);
        }
    }

    // What a line from one point (distance from the axis, height) to another sweeps over when it turns about y.
    void Turn(Vec2 from, Vec2 to, Vec2 fromNormal, Vec2 toNormal) {
        const bool flat = m_part.sides > 0;
        const int sides = flat ? std::max(3, m_part.sides) : c_smoothSides;
        const float step = 2 * std::numbers::pi_v<float> / static_cast<float>(sides);
        // Flat sides lie where the round one would be, and one of them looks along each axis if their number allows.
        const float reach = flat ? 1 / std::cos(step / 2) : 1;
        const auto at = [&](Vec2 point, Vec2 normal, int side) {
            const float turned = static_cast<float>(side % sides) * step + (flat ? step / 2 : 0);
            const float x = std::cos(turned), z = std::sin(turned);
            return Corner{{point.x * reach * x, point.y, point.x * reach * z},
                          {normal.x * x, normal.y, normal.x * z},
                          {static_cast<float>(side) / static_cast<float>(sides), point.y + 0.5f}};
        };
        for (int side = 0; side < sides; ++side) {
            const Corner a = at(from, fromNormal, side), b = at(to, toNormal, side);
            const Corner c = at(to, toNormal, side + 1), d = at(from, fromNormal, side + 1);
            if (flat) {
                AddFlat(a.position, b.position, c.position, d.position);
            } else {
                AddFace({a, b, c, d});
            }
        }
    }

    // Corners clockwise as seen from outside. Two neighbours may be one point.
    void AddFlat(Vec3 a, Vec3 b, Vec3 c, Vec3 d) {
        const Vec3 normal = Normalized(Cross(c - a, d - b));
        AddFace({Corner{a, normal, {0, 0}}, {b, normal, {0, 1}}, {c, normal, {1, 1}}, {d, normal, {1, 0}}});
    }

    void AddFace(const std::array<Corner, 4>& corners) {
        const int first = static_cast<int>(m_mesh.vertices.size());
        for (const Corner& corner : corners) {
            m_mesh.vertices.push_back(m_placement.Point(corner.position));
            m_mesh.normals.push_back(NormalInMesh(corner.normal));
            m_mesh.uv.push_back(corner.uv);
            m_mesh.colors.push_back(m_color);
        }
        const auto add = [&](int a, int b, int c) {
            const bool hasArea = corners[a].position != corners[b].position &&
                                 corners[b].position != corners[c].position &&
                                 corners[c].position != corners[a].position;
            if (hasArea) m_triangles.insert(m_triangles.end(), {first + a, first + b, first + c});
        };
        add(0, 1, 2);
        add(0, 2, 3);
    }

    Vec3 NormalInMesh(Vec3 normal) const {
        const auto shrunk = [](float part, float scale) { return scale != 0 ? part / scale : 0; };
        const Vec3 scale = m_part.scale;
        return Normalized(m_part.rotation *
                          Vec3{shrunk(normal.x, scale.x), shrunk(normal.y, scale.y), shrunk(normal.z, scale.z)});
    }

    Mesh& m_mesh;
    std::vector<int>& m_triangles;
    const ShapePart& m_part;
    const Color32 m_color = ToColor32(m_part.color);
    const Matrix4 m_placement;
    const std::size_t m_firstVertex = m_mesh.vertices.size();
    const std::size_t m_firstCorner = m_triangles.size();
};

ShapePart Aimed(ShapePart part) {
    if (!part.to) return part;
    const Vec3 up{0, 1, 0}, way = *part.to - part.position;
    const Vec3 axis = Cross(up, way);
    const float degrees = std::atan2(Length(axis), way.y) * 180 / std::numbers::pi_v<float>;
    part.rotation = Quat::AngleAxis(degrees, Length(axis) > 0 ? Normalized(axis) : Vec3{1, 0, 0}) * part.rotation;
    part.scale.y = Length(way) / (part.shape == Shape::Capsule ? 2 : 1);
    return part;
}

// Every body is its own mirror image, so that turning it the other way is enough.
ShapePart MirroredPart(ShapePart part) {
    part.position.x = -part.position.x;
    part.rotation.y = -part.rotation.y;
    part.rotation.z = -part.rotation.z;
    return part;
}

std::vector<ShapePart> CopiesOf(const ShapePart& written) {
    std::vector<ShapePart> copies;
    for (int i = 0; i < written.around; ++i) {
        ShapePart part = Aimed(written);
        if (i > 0) {
            const Quat turn =
                Quat::AngleAxis(360.0f * static_cast<float>(i) / static_cast<float>(written.around), {0, 1, 0});
            part.position = turn * part.position;
            part.rotation = turn * part.rotation;
        }
        copies.push_back(part);
        if (written.mirror) copies.push_back(MirroredPart(part));
    }
    return copies;
}

}  // namespace

const EnumTable& EnumTableOf(Shape) {
    static constexpr EnumMember members[] = {{"Box", 0},  {"Roof", 1}, {"Sphere", 2}, {"Capsule", 3},
                                             {"Drum", 4}, {"Cone", 5}, {"Quad", 6},   {"Disc", 7}};
    static constexpr EnumTable table{"Shape", members};
    return table;
}

void ShapePart::Describe(TypeBuilder<ShapePart>& type) {
    type.Record("ShapePart");
    ENGINE_FIELDS(shape, position, rotation, scale, color, sides, top, material, to, mirror, around);
}

void ShapeMesh::Describe(TypeBuilder<ShapeMesh>& type) {
    type.Class<StillMesh>("ShapeMesh");
    type.Field("parts", &ShapeMesh::m_parts);
    type.Field("lined", &ShapeMesh::m_lined);
    type.AfterLoad(&ShapeMesh::Build);
}

void ShapeMesh::Build() {
    if (ProcessState<Audience>().isAbsent) return;
    std::map<int, std::vector<int>> triangles;
    for (const ShapePart& written : m_parts) {
        for (const ShapePart& part : CopiesOf(written)) {
            PartBuilder builder(*this, triangles[part.material], part);
            builder.Build();
            if (m_lined) builder.AddSkin();
        }
    }
    for (auto& [material, corners] : triangles) SetTriangles(std::move(corners), material);
}

}  // namespace engine
