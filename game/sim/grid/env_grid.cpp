/*
 * Loads the baked tiles and answers questions about them for movement, targeting and sight.
 * Blended lookups go through CellAround, which picks four tiles and the fractions between their
 * centres, and Cell4, which mixes one layer at a time. A Sampler remembers its last point and
 * turns to the grid again only when x or z has changed. Lookups of a single tile differ at the
 * border: GetTileAt yields null there, while the clamped form falls back on the nearest edge tile.
 */
#include "game/sim/grid/env_grid.h"

#include <algorithm>

#include "engine/content/loading.h"

void TileDef::Describe(engine::TypeBuilder<TileDef>& type) {
    type.Record("TileDef");
    ENGINE_FIELDS(m_name, m_col);
}

void engine::FieldKind<EnvGridTile>::Load(const ContentNode& node, EnvGridTile& tile, Loading& loading) {
    constexpr std::size_t c_fixedNumbers = 11;
    const auto& numbers = node.Items();
    const bool wholeNumbers = std::all_of(numbers.begin(), numbers.end(), [](const ContentNode& number) {
        return number.GetKind() == ContentNode::Kind::Integer;
    });
    if (!node.IsList() || numbers.size() < c_fixedNumbers || !wholeNumbers) {
        return loading.Fault("a tile is a list of at least 11 whole numbers");
    }
    const auto number = [&](std::size_t i) { return static_cast<std::int32_t>(numbers[i].Integer()); };
    // Layers are stored as raw fixed-point values, so loading them involves no rounding.
    const auto fixed = [&](std::size_t i) { return Fixed::CreateRaw(number(i)); };
    tile.m_tileDefIdx = number(0);
    tile.m_aggroRegion = number(1);
    tile.m_flowVec = FixedVec2(fixed(2), fixed(3));
    tile.m_height = fixed(4);
    tile.m_sdfDistance = fixed(5);
    tile.m_sdfNormal = FixedVec2(fixed(6), fixed(7));
    tile.m_sdfAirDistance = fixed(8);
    tile.m_sdfAirNormal = FixedVec2(fixed(9), fixed(10));
    // A tile that is loaded again must not keep its former neighbours. A list of exactly 11
    // numbers leaves it with none.
    tile.m_aggroNeighbours.clear();
    for (std::size_t i = c_fixedNumbers; i < numbers.size(); ++i) tile.m_aggroNeighbours.push_back(number(i));
}

void EnvGrid::Describe(engine::TypeBuilder<EnvGrid>& type) {
    type.Class<engine::Component>("EnvGrid");
    DescribeGrid(type);
    ENGINE_FIELDS(m_tileDefsNavigation, m_tileDefsAggroRegion, m_playableExtentsMin, m_playableExtentsMax, m_editorView,
                  m_editorShowHeight);
}

const engine::EnumTable& EnumTableOf(EnvGrid::EditorView) {
    static constexpr engine::EnumMember members[] = {
        {"Default", 0}, {"DistanceField", 1}, {"DistanceFieldAir", 2}, {"FlowField", 3}, {"AggroRegions", 4}};
    static constexpr engine::EnumTable table{"EnvGrid.EditorView", members};
    return table;
}

const engine::EnumTable& EnumTableOf(GridEditMode) {
    static constexpr engine::EnumMember members[] = {{"EditGrid", 0}, {"Locked", 1}, {"LockedAndHidden", 2}};
    static constexpr engine::EnumTable table{"AbstractGrid.EditMode", members};
    return table;
}

// A default tile has kind 0, so tiles filled in this way are impassable until someone authors
// them.
EnvGridTile EnvGrid::ConstructTileAtCoords(int, int) const {
    return {};
}

bool EnvGrid::IsCoordInsideGridValidArea(FixedVec3 pos) const {
    int tx, ty;
    GetTileCoords_Fixed(pos.x, pos.z, tx, ty);
    const EnvGridTile* tile = GetTileAt(tx, ty);
    return tile && !tile->Impassible();
}

// --- Sampling. A tile's value stands at its centre.

struct EnvGrid::Cell4 {
    const EnvGridTile* tiles[4];  // (x, z), (x + 1, z), (x, z + 1), (x + 1, z + 1)
    Fixed alongX;
    Fixed alongZ;

    Fixed Blend(Fixed EnvGridTile::*layer) const {
        return Fixed::BilinearLerp(tiles[0]->*layer, tiles[1]->*layer, tiles[2]->*layer, tiles[3]->*layer, alongX,
                                   alongZ);
    }
    // Blending shortens directions: halfway between (1, 0) and (0, 1) lies (0.5, 0.5), whose
    // length is about 0.71. Normalizing makes the result a pure direction again.
    FixedVec2 Blend(FixedVec2 EnvGridTile::*layer) const {
        return FixedVec2::BilinearLerp(tiles[0]->*layer, tiles[1]->*layer, tiles[2]->*layer, tiles[3]->*layer, alongX,
                                       alongZ)
            .Normalized();
    }
};

// Half a cell is subtracted because values stand at tile centres. With cell size 1 and origin 0, x
// = 2.75 becomes 2.25, which means tiles 2 and 3 with a fraction of 0.25: the point lies a quarter
// of the way from centre 2.5 to centre 3.5. Past the last centre both tiles of a pair are clamped
// to the same one, so the value stays constant there.
EnvGrid::Cell4 EnvGrid::CellAround(Fixed x, Fixed z) const {
    const std::int32_t cell = m_cellSize.RawValue;
    const std::int32_t half = cell >> 1;
    const std::int32_t lx = wrapping::Subtract(wrapping::Subtract(x.RawValue, m_origin.x.RawValue), half);
    const std::int32_t lz = wrapping::Subtract(wrapping::Subtract(z.RawValue, m_origin.y.RawValue), half);
    const int tx = wrapping::Divide(lx, cell);
    const int tz = wrapping::Divide(lz, cell);
    return {{&GetTileAtClamped(tx, tz), &GetTileAtClamped(tx + 1, tz), &GetTileAtClamped(tx, tz + 1),
             &GetTileAtClamped(tx + 1, tz + 1)},
            Fixed::CreateRaw(wrapping::Remainder(lx, cell)) / m_cellSize,
            Fixed::CreateRaw(wrapping::Remainder(lz, cell)) / m_cellSize};
}

FixedVec2 EnvGrid::BilinearSampleFlowfield(FixedVec3 pos) const {
    return CellAround(pos.x, pos.z).Blend(&EnvGridTile::m_flowVec);
}

FixedVec2 EnvGrid::SampleFlowField(FixedVec3 pos, int playDirection) const {
    if (playDirection >= 0) return BilinearSampleFlowfield(pos);
    const Fixed originZ = m_origin.y;
    // Reflects z about the middle of the grid: with origin -10 and a depth of 20, z = 7 is read at
    // -7. The flow's second component must then be negated as well, or the unit would be sent back
    // towards its own side.
    const Fixed mirroredZ = (m_cellSize * m_height + originZ) - (pos.z - originZ);
    const FixedVec2 flow = BilinearSampleFlowfield(FixedVec3(pos.x, pos.y, mirroredZ));
    return FixedVec2(flow.x, -flow.y);
}

FixedVec3 EnvGrid::WalkAlongFlowField(FixedVec3 position, Fixed stepDistance, FixedVec3 defaultWalkDirection,
                                      int playDirection, int steps) const {
    // The field is sampled anew at each step, so the path follows its bends; smaller steps follow
    // them more closely. Height is left as it was, and with no steps the position comes back
    // unchanged.
    for (int step = 0; step < steps; ++step) {
        FixedVec2 direction = SampleFlowField(position, playDirection);
        if (direction.MagnitudeSquared() == Fixed::Zero) {
            // Where the field gives no direction the default one keeps the walk going. It isn't
            // normalized here, so its length scales the step.
            direction = FixedVec2(defaultWalkDirection.x, defaultWalkDirection.z);
        }
        position =
            FixedVec3(position.x + direction.x * stepDistance, position.y, position.z + direction.y * stepDistance);
    }
    return position;
}

engine::Vec3 EnvGrid::WalkAlongFlowField(engine::Vec3 position, float stepDistance, engine::Vec3 defaultWalkDirection,
                                         int playDirection, int steps) const {
    // Runs the fixed-point walk, so both overloads follow the same path apart from the conversion
    // of the arguments.
    return WalkAlongFlowField(FixedVec3::CreateFromFloat(position), Fixed::CreateFromFloat(stepDistance),
                              FixedVec3::CreateFromFloat(defaultWalkDirection), playDirection, steps)
        .ToVector3();
}

void EnvGrid::BilinearSample(Sampler& sampler) const {
    const FixedVec3 pos = sampler.m_samplePos;
    const Cell4 around = CellAround(pos.x, pos.z);
    const bool air = sampler.UseAirCollisions();
    // Only the wall layers have a variant for air; height and flow are shared.
    sampler.m_sdfDistance = around.Blend(air ? &EnvGridTile::m_sdfAirDistance : &EnvGridTile::m_sdfDistance);
    sampler.m_sdfNormal = around.Blend(air ? &EnvGridTile::m_sdfAirNormal : &EnvGridTile::m_sdfNormal);
    sampler.m_height = around.Blend(&EnvGridTile::m_height);
    sampler.m_flowVec = around.Blend(&EnvGridTile::m_flowVec);
    int tx, ty;
    // A kind is an index and can't be blended, so it comes from the tile that contains the point.
    GetTileCoords_Fixed(pos.x, pos.z, tx, ty);
    sampler.m_tileDefIdx = GetTileAtClamped(tx, ty).m_tileDefIdx;
}

// The first sample always differs from this point, far outside any arena.
EnvGrid::Sampler::Sampler(const EnvGrid* grid)
    : m_samplePos(Fixed::CreateFromInt(-5000), Fixed(), Fixed()), m_grid(grid) {}

void EnvGrid::Sampler::Update(FixedVec3 pos) {
    if (!m_grid) {
        m_isValid = true;
        m_samplePos = pos;
        // Far from any wall, yet its square still fits a Fixed.
        m_sdfDistance = Fixed::CreateFromInt(500);
        return;
    }
    // Only x and z are compared, so a change in height alone counts as standing still. The layers
    // keep their earlier values, and IsValid turns false.
    if (pos.x.RawValue == m_samplePos.x.RawValue && pos.z.RawValue == m_samplePos.z.RawValue) {
        m_isValid = false;
        return;
    }
    m_isValid = m_grid->IsCoordInsideGridValidArea(pos);
    // Has to be set before BilinearSample, which reads the point from the sampler. The layers are
    // filled even when the point is invalid, using clamped tiles if it lies off the grid.
    m_samplePos = pos;
    m_grid->BilinearSample(*this);
}

// --- Regions and sight

bool EnvGrid::TargetIsInCurentOrAdjacentAggroRegion(FixedVec3 attackerPos, FixedVec3 targetPos) const {
    int tx, ty;
    GetTileCoords_Fixed(attackerPos.x, attackerPos.z, tx, ty);
    const EnvGridTile* attacker = GetTileAt(tx, ty);
    GetTileCoords_Fixed(targetPos.x, targetPos.z, tx, ty);
    const EnvGridTile* target = GetTileAt(tx, ty);
    // A point off the grid never rules out a target.
    if (!attacker || !target || attacker->m_aggroRegion == target->m_aggroRegion) return true;
    // Only the attacker's list is consulted, so adjacency works both ways only if the baked lists
    // name each other.
    const auto& neighbours = attacker->m_aggroNeighbours;
    return std::find(neighbours.begin(), neighbours.end(), target->m_aggroRegion) != neighbours.end();
}

// Visits the tiles along the line one by one, stepping in x or y according to which border comes
// next. The sign of err tells which: it compares the distances to the next borders, each
// multiplied by the other axis's length to avoid a division. From (0.5, 0.5) to (2.5, 1.5) in tile
// units, err starts at 0.5 * 1 - 0.5 * 2 = -0.5 and the four tiles are (0, 0), (1, 0), (1, 1) and
// (2, 1).
bool EnvGrid::Raycast(FixedVec2 p0, FixedVec2 p1) const {
    constexpr std::int32_t c_never = 2147483647;
    const FixedVec2 a = (p0 - m_origin) / m_cellSize;
    const FixedVec2 b = (p1 - m_origin) / m_cellSize;
    const Fixed dx = Fixed::Abs(b.x - a.x);
    const Fixed dy = Fixed::Abs(b.y - a.y);
    int x = a.x.IntValue();
    int y = a.y.IntValue();
    int tiles = 1;
    int stepX = 0;
    int stepY = 0;
    // Stands for a border that is never reached. Without movement in x, err stays positive and
    // only y steps; without movement in y, it is subtracted instead and only x steps.
    Fixed err = Fixed::CreateRaw(c_never);
    if (dx != Fixed::Zero) {
        const bool forward = b.x > a.x;
        stepX = forward ? 1 : -1;
        tiles += forward ? b.x.IntValue() - x : x - b.x.IntValue();
        err = (forward ? Fixed::CreateFromInt(x + 1) - a.x : a.x - Fixed::CreateFromInt(x)) * dy;
    }
    if (dy == Fixed::Zero) {
        err = err - Fixed::CreateRaw(c_never);
    } else {
        const bool forward = b.y > a.y;
        stepY = forward ? 1 : -1;
        tiles += forward ? b.y.IntValue() - y : y - b.y.IntValue();
        err = err - (forward ? Fixed::CreateFromInt(y + 1) - a.y : a.y - Fixed::CreateFromInt(y)) * dx;
    }
    for (; tiles > 0; --tiles) {
        const EnvGridTile* tile = GetTileAt(x, y);
        if (!tile || tile->m_sdfDistance < Fixed::Zero) return false;
        // At an exact corner err is zero and x steps first, so the tile beside the corner is
        // tested too.
        if (err > Fixed::Zero) {
            err = err - dx;
            y += stepY;
        } else {
            err = err + dy;
            x += stepX;
        }
    }
    return true;
}

// --- Placement and authoring

bool EnvGrid::IsBoxLegalSpawnPos(int x0, int y0, int w, int h) const {
    for (int x = x0; x < x0 + w; ++x) {
        for (int y = y0; y < y0 + h; ++y) {
            if (GetTileAtClamped(x, y).m_tileDefIdx < 0) return false;
        }
    }
    return true;
}

const EnvGridTile* EnvGrid::GetMirroredTile(int x, int y, bool alongY) const {
    // In a grid 20 tiles deep, row 3 is paired with row 16. Coordinates outside the grid give
    // null.
    return alongY ? GetTileAt(x, m_height - 1 - y) : GetTileAt(m_width - 1 - x, y);
}

// Copies kinds in place between mirrored rows of the live tiles, leaving the other layers alone.
// Low rows are handled first, so they overwrite the high ones. The modified tile is the exception:
// it is never written to, so its own kind reaches its counterpart whichever half it lies in.
void EnvGrid::MirrorLayout(int mapIdxModified) {
    for (int y = 0; y < m_height; ++y) {
        for (int x = 0; x < m_width; ++x) {
            const std::size_t mirrored = Index(x, m_height - 1 - y);
            if (static_cast<int>(mirrored) == mapIdxModified) continue;
            m_internalGrid[mirrored].m_tileDefIdx = m_internalGrid[Index(x, y)].m_tileDefIdx;
        }
    }
}
