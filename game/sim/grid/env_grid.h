#pragma once

#include <string>
#include <vector>

#include "game/sim/grid/abstract_grid.h"

// A named kind of tile or region, with its colour in authoring views.
struct TileDef {
    std::string m_name;
    engine::Color m_col;
    static void Describe(engine::TypeBuilder<TileDef>& type);
};

// What the ground is like at one place. Kind 0 is impassable.
struct EnvGridTile {
    int m_tileDefIdx = 0;
    int m_aggroRegion = 0;
    std::vector<int> m_aggroNeighbours;
    FixedVec2 m_flowVec;  // along which player 0's units advance
    Fixed m_height;
    Fixed m_sdfDistance;  // to the nearest wall; negative inside
    FixedVec2 m_sdfNormal;
    Fixed m_sdfAirDistance;
    FixedVec2 m_sdfAirNormal;

    bool Impassible() const { return m_tileDefIdx == 0; }
    EnvGridTile Clone() const { return *this; }
};

// Stored as one list of raw whole numbers: kind, region, flow x y, height, ground wall distance, normal x y, the same
// for air, then the adjacent regions.
template <>
struct engine::FieldKind<EnvGridTile> {
    static void Load(const ContentNode& node, EnvGridTile& tile, Loading& loading);
    static void Copy(const EnvGridTile& from, EnvGridTile& to, const CopyMap&) { to = from; }
};

// The arena's ground for navigation: where one can walk, how far the walls are, which way leads to the enemy. Baked
// with the content, only read during a match, in fixed point.
class EnvGrid : public AbstractGrid<EnvGridTile> {
public:
    static void Describe(engine::TypeBuilder<EnvGrid>& type);

    enum class EditorView { Default, DistanceField, DistanceFieldAir, FlowField, AggroRegions };
    enum class EditPlayer { Player1, Player2 };

    // All layers at one point. Its owner keeps it and updates it each frame; standing still costs nothing.
    class Sampler {
    public:
        explicit Sampler(const EnvGrid* grid);  // without a grid every point is valid, flat and far from any wall

        void Update(FixedVec3 pos);
        bool IsValid() const { return m_isValid; }  // false also when the point is the same as before
        void SetIsValid(bool valid) { m_isValid = valid; }
        bool UseAirCollisions() const { return m_airCollisions; }
        void SetUseAirCollisions(bool air) { m_airCollisions = air; }

        int m_tileDefIdx = 0;
        FixedVec2 m_flowVec;  // of player 0
        Fixed m_height;
        Fixed m_sdfDistance;
        FixedVec2 m_sdfNormal;
        FixedVec3 m_samplePos;

    private:
        bool m_isValid = false;
        bool m_airCollisions = false;
        const EnvGrid* m_grid;
    };

    void GetTileCoords_Fixed(Fixed x, Fixed y, int& tx, int& ty) const { WorldToTileCoords_Fixed(x, y, tx, ty); }
    bool IsCoordInsideGridValidArea(FixedVec3 pos) const;

    // Play direction -1 reads the field mirrored across the arena's middle.
    FixedVec2 SampleFlowField(FixedVec3 pos, int playDirection) const;
    FixedVec2 BilinearSampleFlowfield(FixedVec3 pos) const;
    FixedVec2 GetFlowVector(int tx, int ty) const { return GetTileAtClamped(tx, ty).m_flowVec; }
    FixedVec3 WalkAlongFlowField(FixedVec3 position, Fixed stepDistance, FixedVec3 defaultWalkDirection,
                                 int playDirection, int steps) const;
    engine::Vec3 WalkAlongFlowField(engine::Vec3 position, float stepDistance, engine::Vec3 defaultWalkDirection,
                                    int playDirection, int steps) const;
    void BilinearSample(Sampler& sampler) const;

    bool TargetIsInCurentOrAdjacentAggroRegion(FixedVec3 attackerPos, FixedVec3 targetPos) const;
    // Whether the straight line stays on the grid and out of the walls.
    bool Raycast(FixedVec2 p0, FixedVec2 p1) const;

    bool IsBoxLegalSpawnPos(int x0, int y0, int w, int h) const;
    const EnvGridTile* GetMirroredTile(int x, int y, bool alongY) const;
    void MirrorLayout(int mapIdxModified);
    engine::Vec2 GetPlayableExtentsMin() const { return m_playableExtentsMin; }
    engine::Vec2 GetPlayableExtentsMax() const { return m_playableExtentsMax; }

protected:
    EnvGridTile ConstructTileAtCoords(int tx, int ty) const override;

private:
    // The four tiles around a point and how far it lies between their centres.
    struct Cell4;
    Cell4 CellAround(Fixed x, Fixed z) const;

    std::vector<TileDef> m_tileDefsNavigation;
    std::vector<TileDef> m_tileDefsAggroRegion;
    engine::Vec2 m_playableExtentsMin;
    engine::Vec2 m_playableExtentsMax;
    EditorView m_editorView = EditorView::Default;
    bool m_editorShowHeight = false;
};
const engine::EnumTable& EnumTableOf(EnvGrid::EditorView);
