#include "server/rules/rank_track.h"

#include <map>
#include <set>

#include "server/play/feature.h"
#include "server/rules/reward_items.h"
#include "server/rules/seasons.h"

// The rewards along the ladder. Those of a realm are there once, those of a league in each season anew. What was
// reached is never lost: what a season leaves unclaimed comes as a gift.
namespace server {
namespace {

constexpr int kForAllTime = 0;  // the season under which a realm's rewards are booked

const Json& RealmRewards(const GameData& data, int tier) {
    return data.File("rank_track")["realms"].At(tier - 1);
}

const Json& LeagueRewards(const GameData& data, const Json& league) {
    return data.File("rank_track")["leagues"][league["rewardSetId"].AsString()];
}

const Json& FindReward(const Json& rewards, std::string_view rewardId) {
    static const Json none;
    for (const Json& reward : rewards.Items()) {
        if (reward["rewardId"].AsString() == rewardId) return reward;
    }
    return none;
}

const Json& FindRealmReward(const GameData& data, std::string_view rewardId) {
    for (const Json& realm : data.File("rank_track")["realms"].Items()) {
        if (const Json& reward = FindReward(realm, rewardId); !reward.IsNull()) return reward;
    }
    return FindReward({}, rewardId);
}

// --- What is there to be had

Json GetTrackRewards(Call& call) {
    Json sets = Json::Array();
    for (int tier = 1; tier < call.data.FirstLeagueTier(); ++tier) {
        sets.Add(Json::Object({{"tierIndex", tier}, {"rewards", RealmRewards(call.data, tier)}}));
    }
    int tier = call.data.FirstLeagueTier();
    for (const Json& league : call.data.File("seasons")["leagues"].Items()) {
        sets.Add(Json::Object({{"tierIndex", tier++},
                               {"rewardSetId", league["rewardSetId"]},
                               {"rewards", LeagueRewards(call.data, league)}}));
    }
    return Json::Object({{"results", sets}, {"seasonIndex", RunningSeason(call)}});
}

std::set<std::string> ClaimedRewards(Turn& turn, const Player& player, int season) {
    std::set<std::string> claimed;
    for (const Row& row :
         turn.database.All("SELECT reward FROM track_claims WHERE player = ? AND season = ?", {player.Id(), season})) {
        claimed.insert(row.Text(0));
    }
    return claimed;
}

Json DescribeProgress(Call& call) {
    const std::set<std::string> claimed = ClaimedRewards(call, call.player, kForAllTime);
    Json progress = Json::Array();
    for (int tier = 1; tier < call.data.FirstLeagueTier(); ++tier) {
        for (const Json& reward : RealmRewards(call.data, tier).Items()) {
            progress.Add(Json::Object({{"rewardId", reward["rewardId"]},
                                       {"claimed", claimed.contains(reward["rewardId"].AsString())},
                                       {"tierIndex", tier},
                                       {"rankPointsRequired", reward["rankPointsRequired"]}}));
        }
    }
    return Json::Object({{"rovorodRewardProgress", progress}});
}

Json GetTrackProgress(Call& call) {
    return Json::Object({{"playerRovorodProgressData", DescribeProgress(call)}});
}

// --- Claims

bool NoteClaim(Turn& turn, const Player& player, const Json& reward, int season) {
    return turn.database.Run("INSERT OR IGNORE INTO track_claims VALUES (?, ?, ?)",
                             {player.Id(), season, reward["rewardId"].AsString()}) > 0;
}

void ClaimTrackReward(Call& call, const Json& reward, int season, int64_t highestRankPoints) {
    if (reward.IsNull()) throw Refusal("UNKNOWN_REWARD");
    if (highestRankPoints < reward["rankPointsRequired"].AsInt()) throw Refusal("NOT_REACHED");
    if (!NoteClaim(call, call.player, reward, season)) throw Refusal("ALREADY_CLAIMED");
    GrantReward(call, call.player, reward);
}

Json ClaimRealmReward(Call& call) {
    const Json& reward = FindRealmReward(call.data, call.Text("rewardId"));
    ClaimTrackReward(call, reward, kForAllTime, call.player.Load().highestRankPoints);
    Json answer =
        Json::Object({{"playerRovorodProgress", DescribeProgress(call)}, {"claimedRewards", Json::Array({reward})}});
    if (call.Int("useResponseTracking")) call.player.Track("rovorodRewards", answer);
    return answer;
}

Json ClaimLeagueReward(Call& call) {
    const int season = RunningSeason(call);
    if (call.Int("seasonIndex") != season) throw Refusal("SEASON_NOT_RUNNING");
    const std::optional<int> highest = HighestRankPointsOfSeason(call, call.player, season);
    if (!highest) throw Refusal("NOT_ENROLLED");
    const Json& rewards = call.data.File("rank_track")["leagues"][call.Text("rewardSetId")];
    const Json& reward = FindReward(rewards, call.Text("rewardId"));
    ClaimTrackReward(call, reward, season, *highest);
    Json answer = Json::Object({{"awardedReward", reward}});
    if (call.data.AnswersAreTracked()) call.player.Track("seasonRovorodRewards", answer);
    return answer;
}

// --- The data's check

void CheckTrackRewards(const DataCheck& rewards, const GameData& data, int tier, std::set<std::string>& ids) {
    int64_t before = data.Tier(tier)["rankPointsMin"].AsInt();
    const int64_t end = tier == data.TierCount() ? data.MaxRankPoints() : data.Tier(tier + 1)["rankPointsMin"].AsInt();
    for (const DataCheck& reward : rewards.Items()) {
        reward["rewardId"].Require(ids.insert(reward["rewardId"].Text()).second, "two rewards have this id");
        // On the border stands the pip with which a tier ends.
        before = reward["rankPointsRequired"].Int(before + 1, end - 1);
        CheckReward(reward, data, tier);
        reward.Require(reward.Value().Has("currencyType") || reward.Value().Has("unitId"),
                       "along the ladder lie only currencies and named cards");
    }
}

void CheckTrack(const DataCheck& file, const GameData& data) {
    std::set<std::string> ids;
    const size_t realmCount = data.FirstLeagueTier() - 1;
    int tier = 1;
    for (const DataCheck& realm : file["realms"].Items(realmCount, realmCount))
        CheckTrackRewards(realm, data, tier++, ids);
    for (const Json& league : data.File("seasons")["leagues"].Items()) {
        CheckTrackRewards(file["leagues"][league["rewardSetId"].AsString()], data, tier++, ids);
    }
}

}  // namespace

Json ClaimedLeagueRewards(Turn& turn, const Player& player, int season) {
    Json claimed = Json::Array();
    for (const std::string& reward : ClaimedRewards(turn, player, season)) {
        claimed.Add(Json::Object({{"rewardId", reward}, {"claimed", true}}));
    }
    return claimed;
}

Json TakeUnclaimedLeagueRewards(Turn& turn, const Player& player) {
    std::map<std::pair<std::string, std::string>, int64_t> amounts;  // by kind and name
    for (int season = 1; season < RunningSeason(turn); ++season) {
        const std::optional<int> highest = HighestRankPointsOfSeason(turn, player, season);
        static const Json settled = Json::Object({{"rewardId", "settled"}});  // what is added later doesn't count
        if (!highest || !NoteClaim(turn, player, settled, season)) continue;
        for (const Json& league : turn.data.File("seasons")["leagues"].Items()) {
            for (const Json& reward : LeagueRewards(turn.data, league).Items()) {
                const bool isReached = *highest >= reward["rankPointsRequired"].AsInt();
                if (!isReached || !NoteClaim(turn, player, reward, season)) continue;
                const std::string kind = reward.Has("unitId") ? "unitId" : "currencyType";
                amounts[{kind, reward[kind].AsString()}] += reward["amountToGive"].AsInt();
            }
        }
    }
    Json rewards = Json::Array();
    for (const auto& [what, amount] : amounts) {
        rewards.Add(Json::Object({{what.first, what.second}, {"amountToGive", amount}}));
    }
    return rewards;
}

Feature RankTrackFeature() {
    return {
        .name = "rank track",
        .rules = {{"GetCombinedRovorodRewardDefinitions", {}, GetTrackRewards},
                  {"Player_GetRovorodRewardProgress", {}, GetTrackProgress},
                  {"Player_ClaimRovorodReward",
                   {Attribute::Text("rewardId"), Attribute::Flag("useResponseTracking")},
                   ClaimRealmReward},
                  {"Seasons_ClaimLeagueReward",
                   {Attribute::Text("rewardId"), Attribute::Text("rewardSetId"),
                    Attribute::Int("seasonIndex", 1, INT32_MAX)},
                   ClaimLeagueReward}},
        .tables = {"CREATE TABLE track_claims (player TEXT, season INTEGER, reward TEXT, PRIMARY KEY (player, season, "
                   "reward))"},
        .dataFile = "rank_track",
        .checkData = CheckTrack,
    };
}

}  // namespace server
