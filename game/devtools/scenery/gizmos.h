#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/math.h"
#include "engine/objects/component.h"
#include "engine/types/enum_table.h"

// What helpers draw into a scene while it is made. Nothing shows it in the running game: it is a list to be read.
class Gizmos {
public:
    struct Shape {
        enum class Kind { Line, Cube, Sphere };
        Kind kind = Kind::Line;
        engine::Vec3 from, to;  // of a line; else its middle and its size
        engine::Color color;
        bool isWire = false;
        bool operator==(const Shape&) const = default;
    };

    static std::vector<Shape>& Drawn();
    static engine::Color& Color();    // of what is drawn next
    static engine::Matrix4& Place();  // where it is drawn
    static void DrawLine(engine::Vec3 from, engine::Vec3 to);
    static void DrawCube(engine::Vec3 center, float edge, bool isWire);
    static void DrawSphere(engine::Vec3 center, float radius, bool isWire);
};

// Marks a place by a shape.
class GizmoDrawer : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GizmoDrawer>& type);

    enum class GizmoType { Cube, Sphere, Quad };
    friend const engine::EnumTable& EnumTableOf(GizmoType);

    void OnDrawGizmos() const;

private:
    GizmoType m_gizmoType = GizmoType::Cube;
    engine::Color m_color{1, 0, 0, 1};
    float m_radius = 1;
    engine::Vec3 m_offset;
    bool m_wireframe = false;
};

class CustomGizmos {
public:
    static void DrawSolidDisk(engine::Vec3 position, float radius, engine::Color color);
    static void DrawCircle(engine::Vec3 position, float radius, engine::Color col, int iterations);
};

namespace QM {

class EditorUtil {
public:
    static constexpr engine::Color NoTint{1, 1, 1, 1}, RedTint{1, 0.65f, 0.65f, 1}, GreenTint{0.65f, 1, 0.65f, 1},
        BlueTint{0.45f, 0.65f, 1, 1}, YellowTint{1, 1, 0.65f, 1}, OrangeTint{1, 0.825f, 0.65f, 1},
        PurpleTint{0.75f, 0, 0.75f, 1};

    static void DrawArcArrow(engine::Vec3 vP0, engine::Vec3 vP1, engine::Color col);

    // Panels and labels are the editor's: in the running game nothing is drawn, and each panel is unfolded.
    static void LabelObject(engine::Vec3 /*vWorldPos*/, const std::string& /*strText*/, engine::Color /*col*/) {}
    static bool DrawPanelHeader(const std::string& /*text*/, const std::string& /*key*/, bool /*forceUnfolded*/ = false,
                                std::optional<engine::Color> /*colOverride*/ = {}, int /*textSize*/ = 0,
                                bool /*forceFolded*/ = false, int /*width*/ = 0) {
        return true;
    }
    static bool DrawPanelHeader(engine::Rect /*rect*/, const std::string& /*text*/, const std::string& /*key*/,
                                bool /*forceUnfolded*/ = false, std::optional<engine::Color> /*colOverride*/ = {},
                                int /*textSize*/ = 0, bool /*forceFolded*/ = false, int /*width*/ = 0) {
        return true;
    }
    static void SetPanelFoldedState(const std::string& /*key*/, bool /*folded*/) {}
    static void BeginPanelContents(int /*width*/ = 0) {}
    static void EndPanelContents() {}
};

}  // namespace QM
