#include "server/rules/match_results.h"

#include <algorithm>

#include "server/play/feature.h"
#include "server/rules/adverts.h"
#include "server/rules/feeds.h"
#include "server/rules/guilds.h"
#include "server/rules/replays.h"

namespace server {
namespace {

constexpr std::string_view kPlayedReward = "MatchPlayed";
constexpr int64_t kResultAwaitedFor = 10'000;  // then clients show the battle's end without it

std::string_view OutcomeName(Outcome outcome) {
    constexpr std::string_view kNames[] = {"Loss", "Win", "Tie"};
    return kNames[static_cast<int>(outcome)];
}

void CountRankedMatch(Turn& turn, Player& player, Outcome outcome) {
    Profile profile = player.Load();
    ++(outcome == Outcome::Win ? profile.won : outcome == Outcome::Loss ? profile.lost : profile.tied);
    profile.winStreak = outcome == Outcome::Win ? profile.winStreak + 1 : 0;
    profile.loseStreak = outcome == Outcome::Loss ? profile.loseStreak + 1 : 0;
    player.Save(profile);
    player.SetRankPoints(profile.rankPoints + RankPointsFor(turn.data, outcome));
}

void RememberResult(World& world, const std::string& userId, Json result) {
    const int64_t now = world.SteadyNow();
    auto& results = world.lobby.lastResults;
    std::erase_if(results, [=](const auto& entry) { return now - entry.second.toldAt >= kResultAwaitedFor; });
    const std::vector<ConnectionId> connections = world.callers.ConnectionsOf(userId);
    results[userId] = {std::move(result), now, connections.empty() ? 0 : std::ranges::max(connections)};
}

void CountIn(Player& player, int Profile::*counter) {
    Profile profile = player.Load();
    ++(profile.*counter);
    player.Save(profile);
}

// What the last match paid grows for an advert, once.
Json GiveMatchBonus(Call& call) {
    if (!AdvertsPay(call)) throw Refusal("ADVERTS_PAY_NOTHING");
    const std::optional<Row> last =
        call.database.First("DELETE FROM match_bonuses WHERE player = ? RETURNING paid", {call.player.Id()});
    const Json& multipliers = call.data.Property("AdvertSettings")["periodicMultiplierSettings"];
    const int64_t amount = last ? last->Int(0) * (multipliers[kSoftCurrency].AsInt() - 1) : 0;
    if (amount <= 0) throw Refusal("NO_BONUS");
    call.player.Grant(kSoftCurrency, amount);
    return Json::Object({{"rewardItem", Json::Object({{"currencyType", kSoftCurrency}, {"amountToGive", amount}})},
                         {"playerInventory", call.player.Inventory()}});
}

void CheckMatches(const DataCheck& file, const GameData& data) {
    file["rankPoints"][OutcomeName(Outcome::Win)].Int(0, 1000);
    // Without its minus, defeats would lead up the ladder.
    file["rankPoints"][OutcomeName(Outcome::Loss)].Int(-1000, 0);
    file["rankPoints"][OutcomeName(Outcome::Tie)].Int(-1000, 1000);
    file["gameSpeedMultiplier"].Number(0.1, 10);
    const size_t arenaTiers = data.FirstLeagueTier() - 1;
    for (const DataCheck& tier : file["gateCards"].Items(arenaTiers, arenaTiers)) {
        for (const DataCheck& card : tier.Items(1)) {
            data.CheckCard(card["unitId"], false);
            card["level"].Int(1);
        }
    }
}

}  // namespace

Json NewGameSettings(Turn& turn, int playerTier, const Json& changes) {
    const Json& matches = turn.data.File("matches");
    const int tier = std::min(playerTier, turn.data.FirstLeagueTier() - 1);
    Json settings = Json::Object({{"matchTier", tier},
                                  {"rngSeed", turn.world.Random(0, INT32_MAX)},
                                  {"gameSpeedMultiplier", matches["gameSpeedMultiplier"]},
                                  {"riftdoorUnits", Json::Object({{"units", matches["gateCards"].At(tier - 1)}})}});
    for (const auto& [name, value] : changes.Members()) settings[name] = value;
    return settings;
}

int64_t RankPointsFor(const GameData& data, Outcome outcome) {
    return data.File("matches")["rankPoints"][OutcomeName(outcome)].AsInt();
}

SettledBattle::Side SideOf(const Turn& turn, const Player& player) {
    const Profile profile = player.Load();
    const std::optional<GuildMembership> membership = GuildOf(turn, player.Id());
    return {.id = player.Id(),
            .name = profile.displayName,
            .guild = membership ? membership->guild.name : "",
            .rankPoints = profile.rankPoints};
}

void SettleBattle(Turn& turn, Player& player, const SettledBattle& battle) {
    const Profile before = player.Load();
    const Outcome outcome = battle.Own().outcome;
    const bool countsAsRanked = battle.counts && battle.kind == MatchKind::Ranked;
    if (countsAsRanked) CountRankedMatch(turn, player, outcome);
    if (battle.leftEarly) CountIn(player, &Profile::disconnects);
    const bool isPaid = battle.counts && battle.kind != MatchKind::Unranked && !battle.leftEarly;
    // Currency only: the results panel would add cards twice.
    if (isPaid) {
        const int64_t paid = turn.data.Tier(before.tier)["softCurrencyMatchPlayed"].AsInt();
        player.HoldReward(kPlayedReward, kSoftCurrency, paid);
        if (AdvertsPay(turn))
            turn.database.Run("INSERT OR REPLACE INTO match_bonuses VALUES (?, ?)", {player.Id(), paid});
    }
    Json result = Json::Object({{"rewardPlayedId", isPaid ? kPlayedReward : ""}, {"rewardWonId", ""}});
    for (const Feature& feature : Features()) {
        if (feature.onBattleSettled) feature.onBattleSettled(turn, player, battle, result);
    }
    const Profile after = player.Load();
    if (after.tier != before.tier) {
        PostToFeed(
            turn, {Feed::Type::Player, player.Id()},
            {.type = "tierChange",
             .playerId = player.Id(),
             .playerName = after.displayName,
             .payload = Json::Object(
                 {{"tierBefore", before.tier}, {"tierAfter", after.tier}, {"tierDiff", after.tier - before.tier}})});
    }
    if (battle.leftEarly) {
        Json told = Json::Object({{"playerData", player.PlayerData()}});
        const std::string_view payloads = "contextAgnosticPayloads";  // such as the life that it cost in an event
        if (result.Has(payloads)) told[payloads] = result[payloads];
        return player.Push("playerData", std::move(told));
    }

    result["result"] = OutcomeName(outcome);
    result["rankPointsBefore"] = before.rankPoints;
    result["rankPointsAfter"] = after.rankPoints;
    result["tierChange"] = after.tier - before.tier;
    result["isNewTier"] = after.highestTier > before.highestTier;
    result["sessionId"] = battle.sessionId;
    turn.AfterCommit([&world = turn.world, id = player.Id(), result] { RememberResult(world, id, result); });
    result["playerData"] = player.PlayerData();
    player.Push("matchResult", std::move(result));
}

void TellResultAgain(Call& call) {
    const auto& results = call.world.lobby.lastResults;
    const auto last = results.find(call.player.Id());
    if (last == results.end() || call.caller.id <= last->second.toldOn) return;
    if (call.world.SteadyNow() - last->second.toldAt < kResultAwaitedFor)
        call.player.Push("matchResult", last->second.data);
}

void SettleRoom(Turn& turn, const Lobby::Match& match, const RoomOutcome& outcome) {
    const bool decided = outcome.kind == RoomOutcome::Kind::Decided;
    const bool hasWinner = decided && (outcome.winnerPeerId == 1 || outcome.winnerPeerId == 2);
    const std::optional<Json> recording =
        outcome.recording.size() <= kMaxReplayBytes ? Json::Parse(outcome.recording) : std::nullopt;
    SettledBattle battle{match.battle};
    for (int side = 0; side < 2; ++side) {
        battle.sides[side] = SideOf(turn, Player(turn, match.userIds[side]));
        battle.sides[side].score = std::clamp(outcome.scores[side], 0, kMostScore);
        if (hasWinner) battle.sides[side].outcome = outcome.winnerPeerId == side + 1 ? Outcome::Win : Outcome::Loss;
    }
    for (int side = 0; side < 2; ++side) {
        Player player(turn, match.userIds[side]);
        battle.place = side;
        battle.eventEntry = match.eventEntries[side];
        battle.counts = decided && outcome.countsFor[side];
        battle.leftEarly = outcome.leftEarly[side];
        if (!decided && !battle.leftEarly) CountIn(player, &Profile::desyncs);
        SettleBattle(turn, player, battle);
        if (recording) KeepReplay(turn, player, match.battle.sessionId, *recording);
    }
}

Feature MatchResultsFeature() {
    return {.name = "match results",
            .rules = {{"Advert_GiveBonusMatchReward", {}, GiveMatchBonus}},
            .tables = {"CREATE TABLE match_bonuses (player TEXT PRIMARY KEY, paid INTEGER)"},
            .dataFile = "matches",
            .checkData = CheckMatches};
}

}  // namespace server
