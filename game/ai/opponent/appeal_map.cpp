/*
 * Rates the arena tile by tile for a computer opponent, with one appeal value per card category,
 * and picks places from it. Rebuild prepares the grid, then lets the other sides' units and the
 * capture points spread appeal outwards in rings of tiles. The FindBestTile methods afterwards sum
 * the wanted categories over walkable tiles and draw one of the best. They see the state of the
 * last Rebuild, so a caller that wants current advice rebuilds first.
 */
#include "game/ai/opponent/appeal_map.h"

#include <algorithm>
#include <cmath>

#include "game/ai/opponent/ai_definition.h"
#include "game/core/utilities/common_extension_methods.h"
#include "game/match/arena/arena.h"
#include "game/match/arena/capture_point.h"
#include "game/match/flow/game_manager.h"
#include "game/match/surroundings/match_units.h"
#include "game/units/attacks/attack_component_base.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/general_unit.h"
#include "game/units/movement/base.h"

namespace {

const UnitAIData* AIDataOf(const LockstepEntity& entity) {
    return GameManager::Instance()->GetUnitLoader()->GetAIData(entity.UnitId());
}

// The form in which a tile's appeal stands in content; the record name there differs from the
// struct's.
struct SavedAppeal {
    static void Describe(engine::TypeBuilder<SavedAppeal>& type) {
        type.Record("SerializableAppealMapping");
        ENGINE_FIELDS(category, appeal);
    }
    AICategory category = AICategory::Melee;
    float appeal = 0;
};

}  // namespace

void engine::FieldKind<AppealMapTile>::Load(const ContentNode& node, AppealMapTile& tile, Loading& loading) {
    std::vector<SavedAppeal> saved;
    FieldKind<std::vector<SavedAppeal>>::Load(node, saved, loading);
    // Only the listed categories are set; the others keep what the tile had.
    for (const SavedAppeal& mapping : saved) tile.SetAppealForCategory(mapping.category, mapping.appeal);
}

void AppealMapTile::AddAppealForCategory(AICategory category, float delta, float overlapAmplification) {
    // What is there grows by the share before the new part is added: 2 with an amplification of
    // 0.5 and a delta of 1 gives 2 * 1.5 + 1 = 4. The order matters, as 1 followed by 2 gives 3.5.
    SetAppealForCategory(category, GetAppealForCategory(category) * (1 + overlapAmplification) + delta);
}

void AppealMap::Describe(engine::TypeBuilder<AppealMap>& type) {
    type.Class<engine::Component>("AppealMap");
    DescribeGrid(type);
    ENGINE_FIELDS(m_categoryConfig);
}

AppealMap& AppealMap::OfCurrentArena() {
    auto* map = dynamic_cast<AppealMap*>(GameManager::Instance()->GetArena()->GetAIAppealMap());
    // The cast also yields null when the arena has no map at all, so one check covers both cases.
    if (!map) throw engine::Error("the arena has no AppealMap, which a computer opponent needs");
    return *map;
}

void AppealMap::InitMap() {
    AbstractGrid::InitMap();
    // A config assigned in content wins over a loaded one. If neither exists the pointer stays
    // null and overlaps just add up.
    if (m_categoryConfig) return;
    const auto loaded = engine::Resources::AllLoaded<AICategoryConfig>();
    if (!loaded.empty()) m_categoryConfig = loaded.front();
}

// --- Spreading

void AppealMap::Rebuild(const AIDefinition& aiDef, const Player& bot) {
    // Has to come before the spreading, which adds to whatever the tiles hold and reads the
    // category config.
    InitMap();
    SpreadFromUnits(bot);
    SpreadFromCapturePoints(aiDef, bot);
}

void AppealMap::SpreadFromUnits(const Player& bot) {
    const auto others = EntityFactionSet::EverythingExcept(bot.Faction());
    for (const LockstepEntity* entity : LockstepManager::Instance()->EntityManager()->GetAllAttackables(others)) {
        const UnitAIData* data = AIDataOf(*entity);
        if (!data || data->AppealSettings().empty()) continue;

        FixedVec3 origin = entity->Position.Current();
        float amplifier = 1;
        if (const UnitBase* unit = entity->AsUnit()) {
            const MoveComponentBase* movement = unit->MoveComponent();
            if (movement && movement->IsMoving()) {
                // Counts a moving unit where it will soon be: at speed 2 and a look-ahead of 1.5
                // seconds, 3 units further along its facing.
                origin += FixedVec3::FromXZAngle(unit->Orientation.Current()) * movement->GetMovementSpeed() *
                          c_secondsAheadToPredictMovement;
            }
            const LockstepEntity* victim =
                unit->AttackComponent() ? unit->AttackComponent()->GetUnitUnderAttack() : nullptr;
            const UnitAIData* victimData = victim ? AIDataOf(*victim) : nullptr;
            // The victim's data sets the factor, so an attacker draws more or less appeal
            // depending on whom it is hitting.
            if (victimData) amplifier = victimData->AttackedAppealAmplifier();
        }
        const float health = std::clamp(LockstepAttackable::Of(*entity)->GetHealthBarPercentage(), 0.0f, 1.0f);
        // Full health gives the whole amplifier, and lost health lowers it towards the minimum
        // ratio, not to zero.
        SpreadFrom(origin, data->AppealSettings(), amplifier * engine::Lerp(c_minUnitAppealDecayRatio, 1, health));
    }
}

// From a little way back towards the bot's own side, and the more the nearer the bot is to claiming the gate.
void AppealMap::SpreadFromCapturePoints(const AIDefinition& aiDef, const Player& bot) {
    const std::vector<Player*> opponents = bot.GetOpponentPlayers();
    const GeneralUnit* general = bot.GetGeneralUnit();
    for (const SpawnZone* zone : GameManager::Instance()->GetArena()->GetSpawnZones()) {
        // The check for opponents guards the front() below, whose play direction steers the walk.
        if (!zone->IsCapturePoint() || opponents.empty()) continue;
        const CapturePoint& gate = *zone->Capture();
        const FixedVec3 start = FixedVec3::CreateFromFloat(gate.transform().Position());
        // Without a general there is no side to walk back to, and the direction is zero.
        const FixedVec3 home = general ? (general->Position.Current() - start).Normalized() : FixedVec3();
        const FixedVec3 origin = MatchHost::Get().GetEnvGrid()->WalkAlongFlowField(
            start, Fixed(c_capturePointAppealWalkbackStepDistance), home, opponents.front()->PlayDirection(),
            c_capturePointAppealWalkbackStepCount);
        const float progress = std::clamp(gate.GetCurrentCaptureProgressAbsPercent(bot.PlayerIdx()), 0.0f, 1.0f);
        SpreadFrom(origin, aiDef.CapturePointAppeal(), engine::Lerp(c_minCapturePointAppealDecayRatio, 1, progress));
    }
}

void AppealMap::SpreadFrom(FixedVec3 origin, std::span<const UnitAIData::AppealSetting> settings, float scaleFactor) {
    int tx, ty;
    WorldToTileCoords(origin.x.FloatValue(), origin.z.FloatValue(), tx, ty);
    PropagateAppealInfluence(tx, ty, settings, scaleFactor);
}

void AppealMap::PropagateAppealInfluence(int originTileX, int originTileY,
                                         std::span<const UnitAIData::AppealSetting> settings, float scaleFactor) {
    // Turns a world distance into a number of tiles.
    const Fixed reach = Fixed(c_maxDistance) / m_cellSize;
    for (const UnitAIData::AppealSetting& setting : settings) {
        const float amplification =
            m_categoryConfig ? m_categoryConfig->GetAppealOverlapAmplification(setting.m_category) : 0;
        for (int distance = 0; Fixed(distance) < reach; ++distance) {
            // Zero at the origin tile, and for a positive constant ever further below zero, so it
            // is subtracted rather than multiplied. With a constant of 0.5, a score of 3 leaves
            // 1.28 at distance 2 and ends at 3. Scaled by 0.5 it ends at 2 already: a weak source
            // reaches less far as well.
            const float decay = 1 - std::exp(c_influenceDecayConstant * static_cast<float>(distance));
            // Worked out on the magnitude, because the decay pulls downwards; a negative score
            // gets its sign back when it is added.
            const float value = std::abs(setting.m_appealScore) * scaleFactor + decay;
            if (value <= 0) break;
            for (AppealMapTile* tile : GetNeighbouringTilesAtDistance(originTileX, originTileY, distance)) {
                tile->AddAppealForCategory(setting.m_category, setting.m_appealScore < 0 ? -value : value,
                                           amplification);
            }
        }
    }
}

std::vector<AppealMapTile*> AppealMap::GetNeighbouringTilesAtDistance(int tx, int ty, int distance) {
    std::vector<AppealMapTile*> tiles;
    const auto add = [&](int x, int y) {
        if (AppealMapTile* tile = GetTileAt(x, y)) tiles.push_back(tile);
    };
    for (int x = tx - distance; x <= tx + distance; ++x) {
        // The ring is a diamond, with steps counted along x and y together: 1 tile at distance 0,
        // 4 at distance 1. At its left and right tips the rest is 0, and the check below keeps
        // those tiles from being added twice, which would count the appeal double.
        const int rest = distance - std::abs(x - tx);
        add(x, ty - rest);
        if (rest > 0) add(x, ty + rest);
    }
    return tiles;
}

// --- Choosing

FixedVec3 AppealMap::TileCentre(int tx, int ty) const {
    float x, z;
    TileToWorldCoords(tx, ty, x, z);
    return FixedVec3::CreateFromFloat(engine::Vec3{x, 0, z});
}

const std::vector<AppealMap::WalkableTile>& AppealMap::WalkableTiles() const {
    // Worked out on first use and kept, since the search asks for it on every call.
    if (m_walkable) return *m_walkable;
    const EnvGrid& ground = *MatchHost::Get().GetEnvGrid();
    std::vector<WalkableTile>& tiles = m_walkable.emplace();
    for (int tx = 0; tx < m_width; ++tx) {
        for (int ty = 0; ty < m_height; ++ty) {
            const FixedVec3 centre = TileCentre(tx, ty);
            int groundX, groundY;
            // The ground grid has its own tile coordinates, so the way from one grid to the other
            // goes through world coordinates.
            ground.WorldToTileCoords(centre.x.FloatValue(), centre.z.FloatValue(), groundX, groundY);
            const EnvGridTile* below = ground.GetTileAt(groundX, groundY);
            if (below && !below->Impassible()) tiles.push_back({tx, ty, centre});
        }
    }
    return tiles;
}

std::optional<AppealMap::BestTile> AppealMap::FindBestTileForCategories(std::span<const AICategory> categories) const {
    if (m_internalGrid.empty()) return std::nullopt;
    std::vector<FixedVec3> best;
    float bestAppeal = 0;
    for (const auto& [tx, ty, centre] : WalkableTiles()) {
        float appeal = 0;
        for (const AICategory category : categories) appeal += GetTileAt(tx, ty)->GetAppealForCategory(category);
        // The first tile is taken whatever its appeal, even a negative one. Appeals of -2, 1, 1
        // and 0 leave the two tiles with 1, and chance decides between them.
        if (!best.empty() && appeal < bestAppeal) continue;
        if (appeal > bestAppeal) best.clear();
        best.push_back(centre);
        bestAppeal = appeal;
    }
    if (!best.empty()) return BestTile{QM::CommonExtensionMethods::Random(best), bestAppeal};
    // Without a walkable tile a random one stands in, with appeal 0. In a grid 10 wide, 23 means
    // column 3, row 2.
    const int any = QM::PresentationRandom().Range(0, m_width * m_height);
    return BestTile{TileCentre(any % m_width, any / m_width), 0};
}

std::optional<AppealMap::BestTile> AppealMap::FindBestTileForCombo(const AICombo& combo) const {
    std::vector<AICategory> categories;
    // Only the categories count here; the members' relative positions play no part in the choice.
    for (const AICombo::CategoryWithPlacement& member : combo.m_comboMembers) categories.push_back(member.m_category);
    return FindBestTileForCategories(categories);
}
