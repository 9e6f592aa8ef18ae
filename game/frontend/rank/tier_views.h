#pragma once

#include <string>

#include "game/match/arena/arena_definition_data.h"
#include "game/online/requests/properties/progression_settings.h"
#include "game/player/ui/levels/level_displays.h"
#include "game/ui/text/data_binding.h"

const ProgressionSettings& CurrentLadder();          // one of no tiers until the properties have come
const TieredArenaDefinition* ArenaOfTier(int tier);  // a realm's or a league's, or none

// Offers one tier to bindings: a realm with its arena, or a league with that of the running season.
class TierView : public DataBindingView {
public:
    static void Describe(engine::TypeBuilder<TierView>& type);

    void SetTier(int tier);

    // None for a tier that content or season lack. Looked up each time: a league's ends with its season.
    const TieredArenaDefinition* ArenaDefinition() const;
    const TieredArenaDefinition* TierDefDefinition() const { return ArenaDefinition(); }
    engine::Sprite* HeaderBackground() const;
    int TierNumber() const { return ArenaDefinition() ? ArenaDefinition()->TierNumber() : 0; }
    bool IsLeague() const { return CurrentLadder().NumTiers() > 0 && CurrentLadder().IsLeagueTier(m_tierIndex); }

    void OnEnabled() override;

private:
    static void DescribeArena(engine::TypeBuilder<TierView>& type);
    static void DescribeStanding(engine::TypeBuilder<TierView>& type);

    bool m_showCurrentTier = true;
    bool m_showNextTier = false;
    std::string c_seasonHeaderStringId = "STR_LEAGUES_SEASON_SUBTITLE";
    int m_tierIndex = -1;
};

// Offers a player's way through the present tier to bindings.
class TierProgressView : public PlayerView {
public:
    static void Describe(engine::TypeBuilder<TierProgressView>& type);

    int TotalPoints() const { return Data() ? Data()->RankPoints() : 0; }
    int CurrentTier() const;
    int NextTier() const;
    bool IsAtMaxTier() const { return CurrentLadder().IsMaxTier(CurrentTier()); }
    int PointsWithinTier() const { return TotalPoints() - CurrentLadder().GetMinRankPointsForTier(CurrentTier()); }
    int PointsForNextTier() const;
    int PointsRemainingToNextTier() const { return IsAtMaxTier() ? 0 : PointsForNextTier() - TotalPoints(); }
    float ProgressToNextTier() const;
    int HighestTier() const { return Data() ? Data()->HighestTier() : 1; }
    bool IsInLeagues() const { return Data() && CurrentLadder().IsLeagueTier(Data()->ActualTier()); }
};
