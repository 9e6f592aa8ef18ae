#include "game/meta/progression/model/seasons/season.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/base/color_text.h"
#include "game/core/text/text.h"
#include "game/core/utilities/saturated.h"

void LeagueArenaDefinition::Fields(RecordFields& field) {
    field("arenaEnvironment", arenaEnvironment)("arenaEnvironmentGroup", arenaEnvironmentGroup);
    field("headerBackgroundSpriteName", headerBackgroundSpriteName);
    field("dialogBackgroundAssetPath", dialogBackgroundAssetPath);
    field("spireImageName", spireImageName)("badgeImageName", badgeImageName);
    field("color", color)("secondaryColor", secondaryColor);
    field("nameId", nameId)("shortNameId", shortNameId)("subtitleId", subtitleId);
    field("RealmNumberTitle", RealmNumberTitle)("playable", playable);
}

TieredArenaDefinition LeagueArenaDefinition::ToArena(int tierNumber) const {
    const engine::Color32 white;
    const std::optional<engine::Color32> first = engine::ColorFromText(color);
    const engine::Color32 second = first ? engine::ColorFromText(secondaryColor).value_or(white) : white;
    TieredArenaDefinition arena;
    arena.SetData(arenaEnvironment, arenaEnvironmentGroup, headerBackgroundSpriteName, dialogBackgroundAssetPath,
                  spireImageName, badgeImageName, engine::ToColor(first.value_or(white)), engine::ToColor(second),
                  nameId, shortNameId, subtitleId, RealmNumberTitle, playable);
    arena.SetTierNumber(tierNumber);
    return arena;
}

void League::Fields(RecordFields& field) {
    field("threshold", threshold)("gachaLeagueTier", gachaLeagueTier);
    field("rewardSetId", rewardSetId)("definition", definition);
}

void Season::Fields(RecordFields& field) {
    field("seasonIndex", seasonIndex)("templateId", templateId)("status", status)("endDate", endDate);
    field("config", config);
}

std::string Season::Name() const {
    return QM::Text::GetFormatted("STR_SEASON", seasonIndex);
}

void Season::BuildLeagueArenas(int leaguesTierThreshold) {
    int place = 0;
    for (League& league : config.leagues) {
        league.tier = league.definition.ToArena(QM::SaturatedSum(leaguesTierThreshold, place++));
    }
}

void SeasonEntryRecord::State::Fields(RecordFields& field) {
    field("claimedRewards", claimedRewards)("highestTier", highestTier)("highestRankPoints", highestRankPoints);
}

void SeasonEntryRecord::Fields(RecordFields& field) {
    field("seasonIndex", seasonIndex)("status", status)("timeEnrolled", timeEnrolled)("state", state);
}

// In single precision, as the server does it.
int SeasonsPointDecaySettings::Decayed(int rankPoints) const {
    const auto points = static_cast<float>(rankPoints), threshold = static_cast<float>(decayThreshold);
    const double left = std::floor(points - pointsMultiplier * (points - threshold));
    return static_cast<int>(std::clamp<double>(left, decayThreshold, std::numeric_limits<int>::max()));
}

void ReceivedSeasons::Fields(RecordFields& field) {
    field("currentSeason", currentSeason)("currentSeasonEntryRecord", currentSeasonEntryRecord);
    field("previousSeason", previousSeason)("previousSeasonEntryRecord", previousSeasonEntryRecord);
    field("seasonsPointDecaySettings", seasonsPointDecaySettings)("victoryRewardsSlots", victoryRewardsSlots);
}
