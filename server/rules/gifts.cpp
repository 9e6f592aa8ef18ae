#include "server/rules/gifts.h"

#include <algorithm>
#include <array>
#include <set>

#include "server/data/day.h"
#include "server/play/feature.h"
#include "server/rules/rank_track.h"
#include "server/rules/reward_items.h"
#include "server/rules/tutorial.h"

namespace server {
namespace {

bool IsFor(const Turn& turn, const Player& player, const Json& gift) {
    const bool isTheTime = turn.now >= MidnightOf(gift["from"].AsString()).value() &&
                           turn.now < MidnightOf(gift["until"].AsString()).value();
    return isTheTime && (!gift.Has("players") || std::ranges::count(gift["players"].Items(), Json(player.Id())) > 0);
}

bool IsId(std::string_view text) {
    return text.size() == NewId().size() && text.find_first_not_of("0123456789abcdef") == std::string_view::npos;
}

void CheckGifts(const DataCheck& file, const GameData& data) {
    constexpr std::array kMembers{"id", "from", "until", "message", "rewards", "players"};
    std::set<std::string> seen;
    for (const DataCheck& gift : file["gifts"].Items()) {
        for (const auto& [member, value] : gift.Members()) {  // a misspelt "players" would give it to everybody
            value.Require(std::ranges::count(kMembers, member) > 0, "a gift has no such member");
        }
        gift["id"].Require(seen.insert(gift["id"].Text()).second, "two gifts have this id");
        const int64_t from = gift["from"].Day();
        gift["until"].Require(gift["until"].Day() > from, "is over before it begins");
        for (const DataCheck& reward : gift["rewards"].Items(1)) CheckReward(reward, data);
        if (!gift.Value().Has("players")) continue;
        for (const DataCheck& player : gift["players"].Items(1)) {
            player.Require(IsId(player.Text()), "expected a player's id, as in the table \"players\"");
        }
    }
}

}  // namespace

Json TakeGifts(Turn& turn, Player& player) {
    Json results = Json::Array();
    // Before the training is complete their dialog would cut into a lesson.
    if (!turn.world.settings.givesGifts || !HasCompletedTraining(turn, player)) return results;
    for (const Json& gift : turn.data.File("gifts")["gifts"].Items()) {
        if (!IsFor(turn, player, gift)) continue;
        const int taken =
            turn.database.Run("INSERT OR IGNORE INTO taken_gifts VALUES (?, ?)", {player.Id(), gift["id"].AsString()});
        if (taken == 0) continue;
        results.Add(Json::Object({{"customMessage", gift["message"].AsString()},
                                  {"rewardItems", GrantRewards(turn, player, gift["rewards"])}}));
    }
    if (const Json unclaimed = TakeUnclaimedLeagueRewards(turn, player); unclaimed.Size() > 0) {
        results.Add(Json::Object(
            {{"customMessage", "STR_GIFT_LEAGUE_REWARDS"}, {"rewardItems", GrantRewards(turn, player, unclaimed)}}));
    }
    return results;
}

Feature GiftsFeature() {
    return {.name = "gifts",
            .tables = {"CREATE TABLE taken_gifts (player TEXT, gift TEXT, PRIMARY KEY (player, gift))"},
            .dataFile = "gifts",
            .checkData = CheckGifts};
}

}  // namespace server
