/*
 * Works out an arena's ground, territory, region masks and region meshes from its ArenaPlan, as
 * the text of content files. Ground does the geometry: first the distances to walls, then the
 * paths that rest on them. ForEachArenaFile makes every text and hands it to an action.
 * BuildArenas writes with it and OutdatedArenaFiles compares with it, so both work on the same
 * files and the same bytes; the texts must therefore come out alike on every run.
 */
#include "apps/corvane/arena_builder.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <functional>
#include <queue>
#include <sstream>

#include "game/client/arena_plan.h"
#include "game/match/territory/territory_grid.h"

namespace {

using engine::Vec2;

// Everything below is measured in tiles from the arena's corner.
class Ground {
public:
    // The walls come before the paths, since FindPaths reads m_walls. Taking off the corner puts
    // the goal into the grid's own coordinates.
    explicit Ground(const ArenaPlan& plan)
        : m_width(plan.Width()), m_height(plan.Height()), m_goal(plan.EnemyGeneral() - plan.Corner()) {
        const auto isWall = [&](int x, int y) { return !plan.KindAt(x, y).walkable; };
        const auto stopsFlyers = [&](int x, int y) { return plan.KindAt(x, y).blocksFlyers; };
        m_walls = Distances(isWall);
        m_airWalls = Distances(stopsFlyers);
        FindPaths();
    }

    // Measured from the tile's centre to the nearest edge of a tile of the other sort, so it is
    // 0.5 at least: an open tile beside a wall has 0.5, and that wall's tile has -0.5.
    struct Wall {
        float distance = 0;  // negative inside
        Vec2 normal;         // away from the wall
    };
    const Wall& WallNear(int x, int y) const { return m_walls[Index(x, y)]; }
    const Wall& AirWallNear(int x, int y) const { return m_airWalls[Index(x, y)]; }
    Vec2 WayAt(int x, int y) const { return m_ways[Index(x, y)]; }

private:
    // Means not yet measured or not reached; it has to stay above every real distance and path
    // cost.
    static constexpr float c_never = 1e9f;

    // Row by row and without a range check: callers that may step off the grid ask Contains first.
    std::size_t Index(int x, int y) const { return static_cast<std::size_t>(y * m_width + x); }
    bool Contains(int x, int y) const { return x >= 0 && y >= 0 && x < m_width && y < m_height; }
    static Vec2 Centre(int x, int y) { return {static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f}; }
    // Undoes Index: in a grid 18 wide, tile 40 is column 4 of row 2, with its centre at (4.5,
    // 2.5).
    Vec2 Centre(std::size_t tile) const {
        return Centre(static_cast<int>(tile) % m_width, static_cast<int>(tile) / m_width);
    }

    // To the nearest tile of the other sort; beyond the grid all is wall.
    std::vector<Wall> Distances(const std::function<bool(int, int)>& isWall) const {
        std::vector<Wall> walls(static_cast<std::size_t>(m_width * m_height));
        for (int y = 0; y < m_height; ++y) {
            for (int x = 0; x < m_width; ++x) walls[Index(x, y)] = NearestWall(x, y, isWall);
        }
        return walls;
    }

    // Compares the tile with every other one, so the whole grid costs the square of its tile
    // count. The loops also visit a ring of one tile around the grid, which counts as wall; so an
    // open tile finds a wall even in an arena without any.
    Wall NearestWall(int x, int y, const std::function<bool(int, int)>& isWall) const {
        const bool inside = isWall(x, y);
        const Vec2 centre = Centre(x, y);
        float nearest = c_never;
        Vec2 away;
        for (int otherY = -1; otherY <= m_height; ++otherY) {
            for (int otherX = -1; otherX <= m_width; ++otherX) {
                const bool otherIsWall = !Contains(otherX, otherY) || isWall(otherX, otherY);
                if (otherIsWall == inside) continue;
                // The point of the other tile that is nearest to the centre. From (2.5, 2.5) to
                // tile (4, 3) it is (4, 3), about 1.58 away.
                const Vec2 edge{std::clamp(centre.x, static_cast<float>(otherX), static_cast<float>(otherX + 1)),
                                std::clamp(centre.y, static_cast<float>(otherY), static_cast<float>(otherY + 1))};
                const float distance = engine::Length(centre - edge);
                if (distance > nearest) continue;
                // A nearer tile discards the pushes gathered so far, an equally near one adds to
                // them. Walls at the lower x and the lower y give (0.5, 0) + (0, 0.5), a diagonal
                // normal; walls on two opposite sides cancel out.
                if (distance < nearest) away = {};
                nearest = distance;
                away = away + (centre - edge);  // several that are equally near push together
            }
        }
        const Vec2 normal = Unit(away);
        // Within a wall the sum points away from the open tiles, deeper into the wall; it is
        // turned round so that the normal leads out on both sides of an edge.
        return inside ? Wall{-nearest, normal * -1} : Wall{nearest, normal};
    }

    // Zero stays zero instead of being divided by its length. That happens where opposite walls
    // cancel out, or where the goal is its own tile's centre.
    static Vec2 Unit(Vec2 vector) {
        const float length = engine::Length(vector);
        return length < 1e-6f ? Vec2{} : vector / length;
    }

    // --- The shortest way to the goal from everywhere, cutting corners as far as one can see.
    void FindPaths() {
        const std::size_t goal = Index(static_cast<int>(m_goal.x), static_cast<int>(m_goal.y));
        const std::vector<std::size_t> next = NextSteps(goal);
        m_ways.resize(next.size());
        for (std::size_t tile = 0; tile < next.size(); ++tile) {
            if (m_walls[tile].distance < 0) continue;
            // Starts with the next step and moves the aim along the path while the straight line
            // to the step after it is free. A tile that no path reaches has the goal as its next
            // step, so it points straight there.
            std::size_t aim = next[tile];
            while (aim != goal && CanWalk(Centre(tile), Centre(next[aim]))) aim = next[aim];
            // The last stretch leads to the exact goal, not to the centre of its tile.
            m_ways[tile] = Unit((aim == goal ? m_goal : Centre(aim)) - Centre(tile));
        }
        // Between tiles the ways are blended: at a wall's edge, with the way along it.
        for (int y = 0; y < m_height; ++y) {
            for (int x = 0; x < m_width; ++x) {
                // Only the ways of open tiles are copied, and only wall tiles are written, so the
                // order of the loop makes no difference.
                if (WallNear(x, y).distance < 0) m_ways[Index(x, y)] = m_ways[NearestOpenTile(x, y)];
            }
        }
    }

    // Dijkstra's search, run outwards from the goal: the tile from which a neighbour is reached
    // most cheaply is that neighbour's next step towards the goal. A straight step costs 1, a
    // diagonal one about 1.41. Tiles never reached keep the goal itself as their next step.
    std::vector<std::size_t> NextSteps(std::size_t goal) const {
        std::vector<float> costs(m_walls.size(), c_never);
        std::vector<std::size_t> next(m_walls.size(), goal);
        using Reached = std::pair<float, std::size_t>;
        // std::greater puts the lowest cost on top. Equal costs are ordered by tile number, which
        // keeps the result the same on every run.
        std::priority_queue<Reached, std::vector<Reached>, std::greater<>> open;
        costs[goal] = 0;
        open.push({0, goal});
        while (!open.empty()) {
            const auto [cost, tile] = open.top();
            open.pop();
            // A cost inside the queue cannot be lowered, so a tile is pushed again when a cheaper
            // way turns up; its older entries are dropped here.
            if (cost > costs[tile]) continue;
            const int x = static_cast<int>(tile) % m_width;
            const int y = static_cast<int>(tile) / m_width;
            for (const auto& [dx, dy] :
                 {std::pair{1, 0}, {-1, 0}, {0, 1}, {0, -1}, {1, 1}, {1, -1}, {-1, 1}, {-1, -1}}) {
                if (!Contains(x + dx, y + dy) || WallNear(x + dx, y + dy).distance < 0) continue;
                // A diagonal step needs both tiles beside it open, or paths would cut through the
                // corners of walls. If the diagonal tile is in the grid, these two are as well, so
                // they need no check of their own.
                if (WallNear(x + dx, y).distance < 0 || WallNear(x, y + dy).distance < 0) continue;
                const std::size_t neighbour = Index(x + dx, y + dy);
                const float reached = cost + std::hypot(static_cast<float>(dx), static_cast<float>(dy));
                if (reached >= costs[neighbour]) continue;
                costs[neighbour] = reached;
                next[neighbour] = tile;
                open.push({reached, neighbour});
            }
        }
        return next;
    }

    // Tests points along the line, a quarter of a tile apart at most: a length of 3 gives 12 steps
    // and 13 points. The two ends must differ, as the step count is a divisor; a path never
    // returns to its start, so FindPaths keeps to that.
    bool CanWalk(Vec2 from, Vec2 to) const {
        constexpr float c_stepLength = 0.25f;
        // An open tile has a distance of 0.5 or more, so with this value only wall tiles stop the
        // walk. A larger one would bar the tiles beside walls too.
        constexpr float c_room = 0.5f;
        const int steps = static_cast<int>(std::ceil(engine::Length(to - from) / c_stepLength));
        for (int step = 0; step <= steps; ++step) {
            const Vec2 place = from + (to - from) * (static_cast<float>(step) / static_cast<float>(steps));
            if (WallNear(static_cast<int>(place.x), static_cast<int>(place.y)).distance < c_room) return false;
        }
        return true;
    }

    // Of several equally near tiles the first in index order wins. Without any open tile the
    // answer is 0.
    std::size_t NearestOpenTile(int x, int y) const {
        std::size_t nearest = 0;
        float best = c_never;
        for (std::size_t tile = 0; tile < m_walls.size(); ++tile) {
            const float distance = engine::Length(Centre(tile) - Centre(x, y));
            if (m_walls[tile].distance < 0 || distance >= best) continue;
            best = distance;
            nearest = tile;
        }
        return nearest;
    }

    int m_width;
    int m_height;
    Vec2 m_goal;
    std::vector<Wall> m_walls;
    std::vector<Wall> m_airWalls;
    std::vector<Vec2> m_ways;
};

// --- Content files

int Raw(float number) {
    // The raw integer keeps the fixed-point value exactly, which a float printed as decimals might
    // not.
    return Fixed::CreateFromFloat(number).RawValue;
}

// The exchange yields nothing before the first item and the separator before each later one, so no
// separator trails and an empty list writes nothing.
template <class Items, class Write>
void WriteList(std::ostream& out, const Items& items, const char* separator, Write&& write) {
    const char* before = "";
    for (const auto& item : items) {
        out << std::exchange(before, separator);
        write(item);
    }
}

// Serves any type with a name and a color: kinds, regions and layers. Names are written as they
// stand, so they must be free of quotes and backslashes. The text ends in a comma, so another
// field has to follow.
template <class Named>
void WriteKinds(std::ostream& out, const char* field, const std::vector<Named>& kinds) {
    out << "\"" << field << "\": [";
    WriteList(out, kinds, ", ", [&](const Named& kind) {
        out << "{ \"m_name\": \"" << kind.name << "\", \"m_col\": [" << kind.color.r << ", " << kind.color.g << ", "
            << kind.color.b << "] }";
    });
    out << "],\n";
}

// Row by row, a line each.
template <class WriteTile>
void WriteTiles(std::ostream& out, const ArenaPlan& plan, WriteTile&& writeTile) {
    out << "\"m_internalGridSerialised\": [\n";
    for (int y = 0; y < plan.Height(); ++y) {
        for (int x = 0; x < plan.Width(); ++x) {
            writeTile(x, y);
            // A comma within the row, a comma and a new line after it, and the closing bracket
            // after the very last tile. The field ends without a comma; the caller adds one if
            // more follows.
            out << (x + 1 < plan.Width() ? "," : y + 1 < plan.Height() ? ",\n" : "\n]");
        }
    }
}

// Leaves the component, the list and the outer object open; the caller closes them with "}] }".
// The grid's y becomes the third coordinate of m_originFloat.
void WriteStart(std::ostream& out, const ArenaPlan& plan, const char* gridClass) {
    const Vec2 corner = plan.Corner();
    out << "// Made from plan.json by `corvane build-arenas`.\n{ \"components\": [{\n\"class\": \"" << gridClass
        << "\",\n\"m_width\": " << plan.Width() << ", \"m_height\": " << plan.Height()
        << ", \"m_cellSize\": 1, \"m_origin\": [" << corner.x << ", " << corner.y << "], \"m_originFloat\": ["
        << corner.x << ", 0, " << corner.y << "],\n";
}

}  // namespace

std::string BuildGround(const ArenaPlan& plan) {
    const Ground ground(plan);
    std::ostringstream out;
    WriteStart(out, plan, "EnvGrid");
    const engine::Rect playable = plan.Playable();
    out << "\"m_playableExtentsMin\": [" << playable.x << ", " << playable.y << "], \"m_playableExtentsMax\": ["
        << playable.XMax() << ", " << playable.YMax() << "],\n";
    WriteKinds(out, "m_tileDefsNavigation", plan.Kinds());
    WriteKinds(out, "m_tileDefsAggroRegion", plan.Regions());
    WriteTiles(out, plan, [&](int x, int y) {
        const ArenaPlan::Kind& kind = plan.KindAt(x, y);
        const Vec2 way = ground.WayAt(x, y);
        const Ground::Wall& wall = ground.WallNear(x, y);
        const Ground::Wall& airWall = ground.AirWallNear(x, y);
        const int region = plan.RegionAt(x, y);
        constexpr int c_height = 0;
        // The place in the list is all that tells these numbers apart, so the order is part of the
        // format. Any kind that cannot be walked on is written as 0.
        std::vector<int> numbers = {kind.walkable ? plan.KindIndex(kind) : 0,
                                    region,
                                    Raw(way.x),
                                    Raw(way.y),
                                    c_height,
                                    Raw(wall.distance),
                                    Raw(wall.normal.x),
                                    Raw(wall.normal.y),
                                    Raw(airWall.distance),
                                    Raw(airWall.normal.x),
                                    Raw(airWall.normal.y)};
        // The neighbours go last because their number varies from region to region; the eleven
        // numbers before them keep their places.
        std::ranges::copy(plan.NeighboursOf(region), std::back_inserter(numbers));
        out << "[";
        WriteList(out, numbers, ",", [&](int number) { out << number; });
        out << "]";
    });
    out << "\n}] }\n";
    return out.str();
}

std::string BuildTerritory(const ArenaPlan& plan) {
    TerritoryGrid grid;
    std::vector<TileDef> layers;
    for (const ArenaPlan::Layer& layer : plan.Layers()) layers.push_back({layer.name, layer.color});
    grid.Clear(plan.Width(), plan.Height(), std::move(layers));
    for (int y = 0; y < plan.Height(); ++y) {
        for (int x = 0; x < plan.Width(); ++x) {
            if (!plan.KindAt(x, y).walkable) continue;
            int& bits = grid.GetTileAt(x, y)->m_territory;
            for (int layer = 0; layer < grid.LayerCount(); ++layer) {
                // One bit for each layer, set in the rows below its reach. With reaches of 3 and
                // 5, row 2 gets both bits, 3, and row 4 only the second, 2. Tiles that cannot be
                // walked on were skipped above.
                if (y < plan.Layers()[static_cast<std::size_t>(layer)].reach) bits |= 1 << layer;
            }
        }
    }
    // Both calls need the bits of the whole grid, so they come after the loops and before anything
    // is written.
    grid.MirrorTerritory();
    grid.BakeTerritoryInfo();

    std::ostringstream out;
    WriteStart(out, plan, "TerritoryGrid");
    WriteKinds(out, "m_tileDefsTerritory", plan.Layers());
    WriteTiles(out, plan, [&](int x, int y) { out << grid.GetTileAt(x, y)->m_territory; });
    out << ",\n\"m_territoryInfo\": [\n";
    WriteList(out, grid.TerritoryInfos(), ",\n", [&](const TerritoryGrid::TerritoryInfo& info) {
        out << "{ \"m_bitMask\": " << info.m_bitMask << ", \"m_xMin\": " << info.m_xMin
            << ", \"m_yMin\": " << info.m_yMin << ", \"m_xMax\": " << info.m_xMax << ", \"m_yMax\": " << info.m_yMax
            << ", \"m_nearestTileIdxMap\": [";
        WriteList(out, info.m_nearestTileIdxMap, ",", [&](int tile) { out << tile; });
        out << "] }";
    });
    out << "\n]\n}] }\n";
    return out.str();
}

namespace {

// The first half of the layers holds while the own tower stands, the second after it has fallen.
int RegionCount(const ArenaPlan& plan) {
    // Six layers make three regions: region 1 is layer 1 while the tower stands and layer 4
    // afterwards.
    return static_cast<int>(plan.Layers().size()) / 2;
}

// A pixel a tile, and a colour for each region.
std::string BuildRegionMask(const ArenaPlan& plan, int firstLayer) {
    constexpr int c_colours = 3;
    if (RegionCount(plan) > c_colours) throw engine::Error("a territory can be shown in three regions at most");
    std::ostringstream out;
    out << "// Made from plan.json by `corvane build-arenas`.\n{ \"asset\": \"Texture\", \"width\": " << plan.Width()
        << ", \"height\": " << plan.Height() << ", \"pixels\": [\n";
    for (int y = 0; y < plan.Height(); ++y) {
        for (int x = 0; x < plan.Width(); ++x) {
            out << "\"#";
            for (int region = 0; region < c_colours; ++region) {
                // Each region has one colour channel, red first: a tile within regions 0 and 1
                // alone is #ffff00. The count is tested before the layer is read, so with fewer
                // regions the spare channels stay 00.
                const bool reaches = region < RegionCount(plan) && y < plan.Layers().at(firstLayer + region).reach;
                out << (reaches && plan.KindAt(x, y).walkable ? "ff" : "00");
            }
            out << (x + 1 < plan.Width() ? "\"," : "\",\n");
        }
    }
    out << "] }\n";
    return out.str();
}

// A sheet over all that the region may hold; the masks cut it out. See shaders/Territory.
std::string BuildRegionMesh(const ArenaPlan& plan, int region) {
    // One sheet serves both states of the tower, so it takes the longer reach. Reaches of 15 and
    // 19 in a grid 32 high give 20 rows, one of them spare, and the sheet ends at 20 / 32 = 0.625
    // of the mask's height.
    const int reach = std::max(plan.Layers().at(region).reach, plan.Layers().at(RegionCount(plan) + region).reach);
    const Vec2 grid{static_cast<float>(plan.Width()), static_cast<float>(plan.Height())};
    const float rows = std::min(static_cast<float>(reach + 1), grid.y);
    const Vec2 tiles[] = {{0, 0}, {0, rows}, {grid.x, rows}, {grid.x, 0}};
    std::ostringstream out;
    out << "// Made from plan.json by `corvane build-arenas`.\n{ \"asset\": \"Mesh\",\n  \"vertices\": [";
    const Vec2 corner = plan.Corner();
    WriteList(out, tiles, ", ", [&](Vec2 at) { out << "[" << corner.x + at.x << ", 0, " << corner.y + at.y << "]"; });
    out << "],\n  \"uv\": [";
    WriteList(out, tiles, ", ", [&](Vec2 at) { out << "[" << at.x / grid.x << ", " << at.y / grid.y << "]"; });
    out << "],\n  \"uv2\": [";
    // Regions 0, 1 and 2 get the pairs (0, 0), (1, 0) and (2, 1).
    WriteList(out, tiles, ", ", [&](Vec2) { out << "[" << region << ", " << std::max(region - 1, 0) << "]"; });
    out << "],\n  \"triangles\": [[0, 1, 2, 0, 2, 3]] }\n";
    return out.str();
}

void ForEachArenaFile(const std::function<void(const std::filesystem::path&, const std::string&)>& act) {
    std::vector<std::filesystem::path> folders;
    for (const auto& entry : std::filesystem::directory_iterator(engine::Content::Folder() / "arenas")) {
        if (exists(entry.path() / "plan.json")) folders.push_back(entry.path());
    }
    // A directory is listed in no particular order; sorting gives the same sequence of files and
    // messages everywhere.
    std::ranges::sort(folders);
    for (const std::filesystem::path& folder : folders) {
        const std::string path = "arenas/" + folder.filename().string() + "/plan";
        // Null both when nothing was loaded and when the file holds another sort of asset.
        const auto* plan = dynamic_cast<const ArenaPlan*>(engine::Content::Load(path));
        if (!plan) continue;  // the check of all content names its fault
        act(folder / "ground.json", BuildGround(*plan));
        act(folder / "territory.json", BuildTerritory(*plan));
        act(folder / "regions_with_tower.json", BuildRegionMask(*plan, 0));
        act(folder / "regions_without_tower.json", BuildRegionMask(*plan, RegionCount(*plan)));
        for (int region = 0; region < RegionCount(*plan); ++region) {
            act(folder / ("region_" + std::to_string(region) + ".json"), BuildRegionMesh(*plan, region));
        }
    }
}

}  // namespace

void BuildArenas() {
    ForEachArenaFile([](const std::filesystem::path& file, const std::string& text) {
        // Binary, so that line ends reach the disk unchanged, as the comparison below expects. The
        // stream is a temporary and closes the file at the end of the statement.
        std::ofstream(file, std::ios::binary) << text;
    });
}

std::vector<std::string> OutdatedArenaFiles() {
    std::vector<std::string> outdated;
    ForEachArenaFile([&](const std::filesystem::path& file, const std::string& text) {
        std::ostringstream present;
        // A file that is absent adds nothing to the text, so it differs and is reported like an
        // outdated one.
        present << std::ifstream(file, std::ios::binary).rdbuf();
        if (present.str() == text) return;
        outdated.push_back(file.string() + ": differs from its plan: run `corvane build-arenas`");
    });
    return outdated;
}
