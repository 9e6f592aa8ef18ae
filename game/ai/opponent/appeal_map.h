#pragma once

#include <array>
#include <optional>
#include <span>
#include <vector>

#include "game/ai/opponent/ai_category_config.h"
#include "game/ai/opponent/ai_combo.h"
#include "game/sim/grid/abstract_grid.h"

class AIDefinition;
class Player;

// How attractive one place is, for each category of card. In content: the list of its categories with their appeal.
class AppealMapTile {
public:
    AppealMapTile Clone() const { return *this; }

    float GetAppealForCategory(AICategory category) const { return m_appeal.at(AICategoryIndex(category)); }
    void SetAppealForCategory(AICategory category, float appeal) { m_appeal.at(AICategoryIndex(category)) = appeal; }
    // What is there already grows by `overlapAmplification` first, so the order of contributions matters.
    void AddAppealForCategory(AICategory category, float delta, float overlapAmplification);

private:
    std::array<float, c_aiCategoryCount> m_appeal{};
};

template <>
struct engine::FieldKind<AppealMapTile> : PlainField<AppealMapTile> {
    static void Load(const ContentNode& node, AppealMapTile& tile, Loading& loading);
};

// The computer opponent's picture of the arena: enemies and capture points spread appeal around themselves, which draws
// some categories of cards near and keeps others away. Made anew for each decision.
class AppealMap : public AbstractGrid<AppealMapTile> {
public:
    static void Describe(engine::TypeBuilder<AppealMap>& type);
    static AppealMap& OfCurrentArena();  // raises an error when the arena has none

    static constexpr int c_maxDistance = 16;
    static constexpr float c_influenceDecayConstant = 0.5f;
    static constexpr int c_secondsAheadToPredictMovement = 3;
    static constexpr float c_minUnitAppealDecayRatio = 0.4f;          // of a unit without health
    static constexpr float c_minCapturePointAppealDecayRatio = 0.4f;  // of a gate without progress
    static constexpr int c_capturePointAppealWalkbackStepCount = 5;
    static constexpr int c_capturePointAppealWalkbackStepDistance = 2;

    struct BestTile {
        FixedVec3 position;  // its centre
        float appeal = 0;
    };

    void InitMap() override;
    void Rebuild(const AIDefinition& aiDef, const Player& bot);  // as that player sees the field

    // The walkable tile with the highest sum, one at random among equals; any tile when none is walkable. Nothing only
    // for a map without tiles.
    std::optional<BestTile> FindBestTileForCategories(std::span<const AICategory> categories) const;
    std::optional<BestTile> FindBestTileForCombo(const AICombo& combo) const;

    void PropagateAppealInfluence(int originTileX, int originTileY, std::span<const UnitAIData::AppealSetting> settings,
                                  float scaleFactor);
    std::vector<AppealMapTile*> GetNeighbouringTilesAtDistance(int tx, int ty, int distance);  // in steps, not diagonal

protected:
    AppealMapTile ConstructTileAtCoords(int, int) const override { return {}; }

private:
    struct WalkableTile {
        int tx, ty;
        FixedVec3 centre;
    };

    void SpreadFromUnits(const Player& bot);
    void SpreadFromCapturePoints(const AIDefinition& aiDef, const Player& bot);
    void SpreadFrom(FixedVec3 origin, std::span<const UnitAIData::AppealSetting> settings, float scaleFactor);
    FixedVec3 TileCentre(int tx, int ty) const;
    const std::vector<WalkableTile>& WalkableTiles() const;

    engine::Ref<AICategoryConfig> m_categoryConfig;               // else the first that is loaded
    mutable std::optional<std::vector<WalkableTile>> m_walkable;  // an arena's ground never changes
};
