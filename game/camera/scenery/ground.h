#pragma once

#include <string>
#include <vector>

#include "game/camera/scenery/scenery.h"

// A piece of the ground plane; y stands for z. A rectangle with round corners, or all that lies near a path.
struct GroundShape {
    static void Describe(engine::TypeBuilder<GroundShape>& type);
    engine::Rect area;
    float round = 0;
    std::vector<engine::Vec2> path;
    float width = 1;
    float ragged = 0;       // how far its edge wanders
    bool mirrored = false;  // on the other half of the arena, too

    float DistanceOutside(engine::Vec2 place) const;  // negative inside
};

// The ground as one layer, at height 0 but for its hills: each patch is cut out of what was there before, so nothing
// is drawn twice and nothing flickers under a blob or a decal.
class SceneryGround : public SceneryPart {
public:
    static void Describe(engine::TypeBuilder<SceneryGround>& type);

    struct Hill : GroundShape {
        static void Describe(engine::TypeBuilder<Hill>& type);
        float height = 1;
        float slope = 1;  // how far inside its edge it has that height
    };
    struct Patch : GroundShape {  // no narrower than two cells
        static void Describe(engine::TypeBuilder<Patch>& type);
        std::string paint;
    };
    // Straight-edged, and as small as it likes: a polygon that fills the area, or the area laid with many.
    struct Inlay {
        static void Describe(engine::TypeBuilder<Inlay>& type);
        std::string paint;
        engine::Rect area;
        int sides = 4;
        float stoneSize = 0;  // 0: one
        float missing = 0;    // the share of stones that is left out
        bool mirrored = false;
    };

    float HeightAt(engine::Vec2 place) const;
    const std::string& PaintAt(engine::Vec2 place) const;  // of the patches
    std::vector<std::string> PaintsUsed() const override;

private:
    void Build(const Scenery& scenery, engine::Mesh& mesh) const override;

    engine::Rect m_fineArea;  // cut into cells; outside they grow
    float m_cellSize = 2;
    float m_margin = 50;  // how far the ground goes on around that
    std::string m_paint;
    std::vector<Hill> m_hills;
    std::vector<Patch> m_patches;  // later ones over earlier ones
    std::vector<Inlay> m_inlays;   // over all patches
};
