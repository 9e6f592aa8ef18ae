#include "server/rules/seasons.h"

#include <algorithm>
#include <cmath>

#include "server/data/day.h"
#include "server/play/feature.h"
#include "server/rules/rank_track.h"
#include "server/rules/victory_rewards.h"

namespace server {
namespace {

int64_t EndOfSeason(const GameData& data, int season) {
    const Json& seasons = data.File("seasons");
    return MidnightOf(seasons["firstDay"].AsString()).value() + season * seasons["days"].AsInt() * kMillisecondsADay;
}

// Decay works towards the points at which the leagues begin.
int64_t DecayThreshold(const GameData& data) {
    return data.Tier(data.FirstLeagueTier())["rankPointsMin"].AsInt();
}

Json DescribeSeason(const GameData& data, int season, std::string_view status) {
    Json leagues = Json::Array();
    for (Json league : data.File("seasons")["leagues"].Items()) {
        const auto place = static_cast<int>(leagues.Size());
        league["threshold"] = data.Tier(data.FirstLeagueTier() + place)["rankPointsMin"];
        league["gachaLeagueTier"] = place;  // among a chest's contents by league
        leagues.Add(std::move(league));
    }
    return Json::Object({{"seasonIndex", season},
                         {"templateId", data.File("seasons")["templateId"]},
                         {"status", status},
                         {"endDate", IsoTime(EndOfSeason(data, season))},
                         {"config", Json::Object({{"leagues", leagues}})}});
}

Json SeasonEntry(Call& call, int season) {
    const std::optional<Row> row =
        call.database.First(R"(SELECT enrolled_at, highest_tier, highest_rank_points FROM season_entries
                                WHERE player = ? AND season = ? AND highest_tier > 0)",
                            {call.player.Id(), season});
    if (!row) return {};
    const Json state = Json::Object({{"claimedRewards", ClaimedLeagueRewards(call, call.player, season)},
                                     {"highestTier", row->Int(1)},
                                     {"highestRankPoints", row->Int(2)}});
    return Json::Object({{"seasonIndex", season},
                         {"status", season == RunningSeason(call) ? "active" : "ended"},
                         {"timeEnrolled", IsoTime(row->Int(0))},
                         {"state", state}});
}

// Once, however many seasons the player was away. Who was there without entering has an entry without a tier: or else
// staying out would keep all points.
void DecayAfterEndedSeason(Call& call) {
    call.database.Run("INSERT OR IGNORE INTO season_entries VALUES (?, ?, 0, 0, 0, 0)",
                      {call.player.Id(), RunningSeason(call)});
    const int ended =
        call.database.Run("UPDATE season_entries SET decayed = 1 WHERE player = ? AND season < ? AND NOT decayed",
                          {call.player.Id(), RunningSeason(call)});
    if (ended == 0) return;
    const auto points = static_cast<float>(std::min(call.player.Load().rankPoints, call.data.MaxRankPoints()));
    const auto threshold = static_cast<float>(DecayThreshold(call.data));
    if (call.player.Load().tier < call.data.FirstLeagueTier()) return;
    // In single precision, as the client predicts it.
    const auto share = static_cast<float>(call.data.File("seasons")["pointsMultiplier"].AsDouble());
    const float left = std::max(threshold, std::floor(points - share * (points - threshold)));
    call.player.SetRankPoints(static_cast<int64_t>(left));
    call.player.PushPlayerData();
}

Json GetCurrentSeason(Call& call) {
    DecayAfterEndedSeason(call);
    const int season = RunningSeason(call);
    Json answer = Json::Object({{"currentSeason", DescribeSeason(call.data, season, "active")}});
    // The last one that the player was in a league for: a break makes nobody a newcomer.
    const std::optional<Row> last =
        call.database.First(R"(SELECT season FROM season_entries WHERE player = ? AND season < ? AND highest_tier > 0
                                ORDER BY season DESC)",
                            {call.player.Id(), season});
    const int previous = last ? static_cast<int>(last->Int(0)) : season - 1;
    if (season > 1) answer["previousSeason"] = DescribeSeason(call.data, previous, "ended");
    if (Json entry = SeasonEntry(call, season); !entry.IsNull()) answer["currentSeasonEntryRecord"] = entry;
    if (Json entry = SeasonEntry(call, previous); !entry.IsNull()) answer["previousSeasonEntryRecord"] = entry;
    answer["seasonsPointDecaySettings"] =
        Json::Object({{"pointsMultiplier", call.data.File("seasons")["pointsMultiplier"]},
                      {"decayThreshold", DecayThreshold(call.data)}});
    answer["victoryRewardsSlots"] = VictoryRewardsSlots(call, call.player);
    return answer;
}

Json EnrollPlayer(Call& call) {
    const int season = RunningSeason(call);
    if (call.Int("seasonIndex") != season) throw Refusal("SEASON_NOT_RUNNING");
    DecayAfterEndedSeason(call);  // skipping the fetch keeps no points
    if (SeasonEntry(call, season).IsNull()) {
        const Profile profile = call.player.Load();
        if (profile.tier < call.data.FirstLeagueTier()) throw Refusal("NOT_IN_A_LEAGUE");
        call.database.Run("INSERT OR REPLACE INTO season_entries VALUES (?, ?, ?, ?, ?, 0)",
                          {call.player.Id(), season, call.now, profile.tier, profile.rankPoints});
    }
    return Json::Object({{"newEnrollment", SeasonEntry(call, season)}});
}

void RaiseSeasonEntry(Turn& turn, Player& player) {
    const Profile profile = player.Load();
    turn.database.Run(R"(UPDATE season_entries SET highest_tier = max(highest_tier, ?),
                          highest_rank_points = max(highest_rank_points, ?)
                          WHERE player = ? AND season = ? AND highest_tier > 0)",
                      {profile.tier, profile.rankPoints, player.Id(), RunningSeason(turn)});
}

void CheckSeasons(const DataCheck& file, const GameData& data) {
    file["firstDay"].Day();
    file["days"].Int(1, 3660);
    file["templateId"].Text();
    file["pointsMultiplier"].Number(0, 1);
    const size_t leagueCount = data.TierCount() - data.FirstLeagueTier() + 1;
    for (const DataCheck& league : file["leagues"].Items(leagueCount, leagueCount)) {
        league["rewardSetId"].Text();
        for (const char* field : {"arenaEnvironment", "arenaEnvironmentGroup", "color", "secondaryColor", "nameId"}) {
            league["definition"][field].Text();
        }
    }
}

}  // namespace

int RunningSeason(const Turn& turn) {
    const int64_t start = EndOfSeason(turn.data, 0);
    return static_cast<int>(std::max<int64_t>(0, turn.now - start) / (EndOfSeason(turn.data, 1) - start)) + 1;
}

std::optional<int> HighestRankPointsOfSeason(Turn& turn, const Player& player, int season) {
    const std::optional<Row> entry = turn.database.First(R"(SELECT highest_rank_points FROM season_entries
                                WHERE player = ? AND season = ? AND highest_tier > 0)",
                                                         {player.Id(), season});
    return entry ? std::optional(static_cast<int>(entry->Int(0))) : std::nullopt;
}

Feature SeasonsFeature() {
    return {
        .name = "seasons",
        .rules = {{"Seasons_GetCurrentSeason", {}, GetCurrentSeason},
                  {"Seasons_EnrollPlayer", {Attribute::Int("seasonIndex", 1, INT32_MAX)}, EnrollPlayer}},
        .tables = {R"(CREATE TABLE season_entries (player TEXT, season INTEGER, enrolled_at INTEGER,
                       highest_tier INTEGER, highest_rank_points INTEGER, decayed INTEGER,
                       PRIMARY KEY (player, season)))",
                   // When the ladder moved up, to leave room for the training below it.
                   "UPDATE season_entries SET highest_rank_points = highest_rank_points + 200"},
        .dataFile = "seasons",
        .checkData = CheckSeasons,
        .onRankChanged = RaiseSeasonEntry,
    };
}

}  // namespace server
