/*
 * Records shapes in a list shared by the whole process, together with a current color and a
 * current matrix. The basic draw calls read both at the moment of the call and append a finished
 * shape. Everything further down, from the marked place to the arrow, sets the color or matrix and
 * is built from these calls. Nothing here empties the list; Drawn gives out a reference through
 * which a caller can.
 */
#include "game/devtools/scenery/gizmos.h"

#include <cmath>
#include <numbers>
#include <utility>

#include "engine/base/process_state.h"
#include "engine/objects/transform.h"

namespace {

struct GizmoState {
    std::vector<Gizmos::Shape> drawn;
    engine::Color color{1, 1, 1, 1};
    engine::Matrix4 place;
};
GizmoState& State() {
    return engine::ProcessState<GizmoState>();
}

// Puts a value back when the drawing is over.
template <class T>
class Kept {
public:
    // Holds a reference to the live value beside a copy of it, so the value must outlive this
    // object.
    explicit Kept(T& value) : m_value(value), m_before(value) {}
    ~Kept() { m_value = m_before; }
    // A copy would write the old value back a second time, at its own end.
    Kept(const Kept&) = delete;

private:
    T& m_value;
    T m_before;
};

}  // namespace

std::vector<Gizmos::Shape>& Gizmos::Drawn() {
    return State().drawn;
}
engine::Color& Gizmos::Color() {
    return State().color;
}
engine::Matrix4& Gizmos::Place() {
    return State().place;
}

void Gizmos::DrawLine(engine::Vec3 from, engine::Vec3 to) {
    // Both ends are transformed now, so a later change of the matrix doesn't move a shape already
    // in the list.
    Drawn().push_back({Shape::Kind::Line, Place().Point(from), Place().Point(to), Color(), false});
}
void Gizmos::DrawCube(engine::Vec3 center, float edge, bool isWire) {
    Drawn().push_back(
        {Shape::Kind::Cube, Place().Point(center), Place().Direction({edge, edge, edge}), Color(), isWire});
}
void Gizmos::DrawSphere(engine::Vec3 center, float radius, bool isWire) {
    Drawn().push_back(
        {Shape::Kind::Sphere, Place().Point(center), Place().Direction({radius, radius, radius}), Color(), isWire});
}

// --- A marked place

const engine::EnumTable& EnumTableOf(GizmoDrawer::GizmoType) {
    static constexpr engine::EnumMember members[] = {{"Cube", 0}, {"Sphere", 1}, {"Quad", 2}};
    static constexpr engine::EnumTable table{"GizmoDrawer.GizmoType", members};
    return table;
}

void GizmoDrawer::Describe(engine::TypeBuilder<GizmoDrawer>& type) {
    type.Class<Component>("GizmoDrawer");
    ENGINE_FIELDS(m_gizmoType, m_color, m_radius, m_offset, m_wireframe);
}

void GizmoDrawer::OnDrawGizmos() const {
    const engine::Vec3 center = transform().Position() + m_offset;
    Gizmos::Color() = m_color;
    if (m_gizmoType == GizmoType::Cube) return Gizmos::DrawCube(center, m_radius, m_wireframe);
    if (m_gizmoType == GizmoType::Sphere) return Gizmos::DrawSphere(center, m_radius, m_wireframe);
    // Any other type draws a diamond lying flat, its corners m_radius from the center along X and
    // Z. With a radius of 2 each side is about 2.83 long. It consists of lines, so m_wireframe
    // plays no part.
    const engine::Vec3 right{m_radius, 0, 0}, forward{0, 0, m_radius};
    Gizmos::DrawLine(center + right, center + forward);
    Gizmos::DrawLine(center - right, center + forward);
    Gizmos::DrawLine(center - right, center - forward);
    Gizmos::DrawLine(center - forward, center + right);
}

// --- Shapes

void CustomGizmos::DrawSolidDisk(engine::Vec3 position, float radius, engine::Color color) {
    constexpr float c_flat = 0.01f;
    // Restores the shared matrix on return; otherwise later shapes would be flattened and moved
    // too.
    const Kept place(Gizmos::Place());
    Gizmos::Place() = engine::Matrix4::TRS(position, {}, {1, c_flat, 1});
    Gizmos::Color() = color;
    // Drawn at the origin, because the matrix already carries the position. Its Y scale turns a
    // radius of 2 into a height of 0.02 above the middle.
    Gizmos::DrawSphere({}, radius, false);
}

void CustomGizmos::DrawCircle(engine::Vec3 position, float radius, engine::Color col, int iterations) {
    // The caller's color comes back afterwards, whereas the disk and the arrow leave theirs set.
    const Kept color(Gizmos::Color());
    Gizmos::Color() = col;
    const auto pointAt = [&](int i) {
        // Point `iterations` completes the turn and closes the circle: with 4, the points lie at
        // 0, 90, 180, 270 and 360 degrees. With zero or less the loop never gets here, so nothing
        // is divided by zero.
        const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / static_cast<float>(iterations);
        return position + engine::Vec3{std::cos(angle), 0, std::sin(angle)} * radius;
    };
    for (int i = 0; i < iterations; ++i) Gizmos::DrawLine(pointAt(i), pointAt(i + 1));
}

void QM::EditorUtil::DrawArcArrow(engine::Vec3 vP0, engine::Vec3 vP1, engine::Color col) {
    constexpr int c_segments = 12;
    constexpr float c_height = 0.2f, c_headLength = 0.3f;
    Gizmos::Color() = col;
    const float distance = engine::Length(vP1 - vP0);
    const auto pointAt = [&](int i) {
        const float t = static_cast<float>(i) / c_segments;
        // Half a sine wave: zero at both ends and highest in the middle, where an arrow over a
        // distance of 10 rises by 2.
        const float raised = c_height * distance * std::sin(t * std::numbers::pi_v<float>);
        return engine::Lerp(vP0, vP1, t) + engine::Vec3{0, raised, 0};
    };
    for (int i = 1; i <= c_segments; ++i) Gizmos::DrawLine(pointAt(i - 1), pointAt(i));
    // Follows the last segment and not the straight line between the ends, so the head points the
    // way the arc arrives.
    const engine::Vec3 along = engine::Normalized(pointAt(c_segments) - pointAt(c_segments - 1));
    const engine::Vec3 side = engine::Cross(along, {0, 1, 0});
    // Halfway between along and side, which are at right angles, so each stroke is at most about
    // 0.21 long and not the full c_headLength.
    Gizmos::DrawLine(vP1, vP1 - engine::Lerp(along, side, 0.5f) * c_headLength);
    Gizmos::DrawLine(vP1, vP1 - engine::Lerp(along, -side, 0.5f) * c_headLength);
}
