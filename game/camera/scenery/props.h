#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/camera/scenery/scenery.h"

// Things that stand on the scenery's ground, all in one mesh: at given places, in rows, and strewn over areas. Places
// are x and z.
class SceneryProps : public SceneryPart {
public:
    static void Describe(engine::TypeBuilder<SceneryProps>& type);

    // One is drawn for each place.
    struct Kind {
        static void Describe(engine::TypeBuilder<Kind>& type);
        engine::Ref<engine::Mesh> mesh;
        std::vector<std::string> paints;  // for the mesh's materials; they multiply its own colours
        engine::Vec2 size{1, 1};          // from, to
    };
    struct Row {
        static void Describe(engine::TypeBuilder<Row>& type);
        std::vector<engine::Vec2> path;  // props look along it
        float spacing = 1;
        float jitter = 0;
    };
    struct Strewn {
        static void Describe(engine::TypeBuilder<Strewn>& type);
        engine::Rect area;
        int count = 0;  // fewer where there is no room
    };
    struct Shade {
        engine::Vec2 centre;
        float radius;
    };

    void AddShades(std::vector<Shade>& shades) const;  // where the ground is darker
    std::vector<std::string> PaintsUsed() const override;

private:
    struct Placed {
        engine::Vec3 position;
        float turn = 0;  // degrees
        float size = 1;
        const Kind* kind = nullptr;
        int seed = 0;
    };
    std::vector<Placed> Place() const;
    void Build(const Scenery& scenery, engine::Mesh& mesh) const override;
    void AddProp(const Placed& placed, const Scenery& scenery, engine::Mesh& mesh) const;

    std::vector<Kind> m_kinds;
    std::vector<engine::Vec3> m_places;  // x, z and the turn
    std::vector<Row> m_rows;
    std::vector<Strewn> m_strewn;
    std::vector<std::string> m_strewnOn;  // paints of the ground; none: anywhere
    float m_apart = 0;                    // how near strewn ones may come to others
    bool m_mirrored = false;              // places and rows are on the other half of the arena, too
    std::optional<float> m_height;        // none: the ground's
    float m_turn = 0;                     // degrees by which each may be turned either way
    float m_roughness = 0;                // how far corners are moved, so that no two are alike
    float m_variety = 0.06f;              // of their brightness
    float m_shade = 0;                    // the radius of the dark around one of size 1
    int m_seed = 0;
};
