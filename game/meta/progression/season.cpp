#include "game/meta/progression/season.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/base/color_text.h"
#include "game/core/text/text.h"

void LeagueArenaDefinition::Fields(RecordFields& field) {
    field("arenaEnvironment", look.m_arenaEnvironment)("arenaEnvironmentGroup", look.m_arenaEnvironmentGroup);
    field("headerBackgroundSpriteName", look.m_headerBackgroundSpriteName);
    field("dialogBackgroundAssetPath", look.m_dialogBackgroundAssetPath);
    field("spireImageName", look.m_spireImageName)("badgeImageName", look.m_badgeImageName);
    field("color", color)("secondaryColor", secondaryColor);
    field("nameId", look.m_nameId)("shortNameId", look.m_shortNameId)("subtitleId", look.m_subtitleId);
    field("RealmNumberTitle", look.m_RealmNumberTitle)("playable", look.m_playable);
}

TieredArenaDefinition LeagueArenaDefinition::ToArena(int tierNumber) const {
    TieredArenaDefinition arena{look, tierNumber};
    if (const std::optional<engine::Color32> first = engine::ColorFromText(color)) {
        arena.m_color = engine::ToColor(*first);
        arena.m_secondaryColor = engine::ToColor(engine::ColorFromText(secondaryColor).value_or(engine::Color32()));
    }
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
