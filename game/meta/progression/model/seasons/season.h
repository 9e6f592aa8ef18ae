#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/core/text/date_time_helper.h"
#include "game/match/arena/arena_definition_data.h"
#include "game/online/requests/base_request.h"
#include "game/player/model/rewards/victory_rewards_slot.h"

// The look of a league's arena, as the backend describes it.
struct LeagueArenaDefinition {
    void Fields(RecordFields& field);
    TieredArenaDefinition ToArena(int tierNumber) const;

    std::string arenaEnvironment, arenaEnvironmentGroup;
    std::string headerBackgroundSpriteName, dialogBackgroundAssetPath, spireImageName, badgeImageName;
    std::string color, secondaryColor;  // "#RGB", "#RRGGBB" or "#RRGGBBAA"
    std::string nameId, shortNameId, subtitleId, RealmNumberTitle;
    bool playable = true;
};

struct League {
    void Fields(RecordFields& field);

    TieredArenaDefinition tier;  // made from the definition when the season is set up
    int threshold = 0;
    int gachaLeagueTier = 0;
    std::string rewardSetId;
    LeagueArenaDefinition definition;
};

struct SeasonConfig {
    void Fields(RecordFields& field) { field("leagues", leagues); }

    std::vector<League> leagues;
};

struct Season {
    void Fields(RecordFields& field);

    std::string Name() const;
    std::optional<QM::DateTime> EndDate() const { return QM::DateTimeHelper::ParseISOString(endDate); }
    void BuildLeagueArenas(int leaguesTierThreshold);

    int seasonIndex = 0;
    std::string templateId;
    std::string status;
    std::string endDate;
    SeasonConfig config;
};

struct PlayerRovorodRewardsProgressData {
    void Fields(RecordFields& field) {
        field("rewardId", rewardId)("claimed", claimed)("tierIndex", tierIndex)("rankPointsRequired",
                                                                                rankPointsRequired);
    }

    std::string rewardId;
    bool claimed = false;
    int tierIndex = 0;  // these two not of a league's reward
    int rankPointsRequired = 0;
};

// A player's part in one season.
struct SeasonEntryRecord {
    struct State {
        void Fields(RecordFields& field);

        std::vector<PlayerRovorodRewardsProgressData> claimedRewards;
        int highestTier = 0;
        int highestRankPoints = 0;
    };
    void Fields(RecordFields& field);

    int HighestRankPoints() const { return state.highestRankPoints; }
    void SetHighestRankPoints(int rankPoints) { state.highestRankPoints = rankPoints; }
    void MarkLeagueRewardClaimed(const std::string& rewardId) { state.claimedRewards.push_back({rewardId, true}); }

    int seasonIndex = 0;
    std::string status;
    std::string timeEnrolled;
    State state;
};

struct SeasonsPointDecaySettings {
    void Fields(RecordFields& field) { field("pointsMultiplier", pointsMultiplier)("decayThreshold", decayThreshold); }
    int Decayed(int rankPoints) const;

    float pointsMultiplier = 0;  // the share of the points above the threshold that a new season takes
    int decayThreshold = 0;
};

// The answer to "Seasons_GetCurrentSeason".
struct ReceivedSeasons {
    void Fields(RecordFields& field);

    std::optional<Season> currentSeason, previousSeason;
    std::optional<SeasonEntryRecord> currentSeasonEntryRecord, previousSeasonEntryRecord;
    std::optional<SeasonsPointDecaySettings> seasonsPointDecaySettings;
    std::vector<VictoryRewardsSlot> victoryRewardsSlots;
};

struct Seasons_EnrollPlayerRequest : BaseRequest {
    explicit Seasons_EnrollPlayerRequest(int seasonIndex) : BaseRequest("Seasons_EnrollPlayer") {
        SetEventAttribute("seasonIndex", seasonIndex);
    }
};
struct ReceivedEnrollment {
    void Fields(RecordFields& field) { field("newEnrollment", newEnrollment); }

    std::optional<SeasonEntryRecord> newEnrollment;
};
