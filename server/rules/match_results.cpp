#include "server/rules/match_results.h"

#include <algorithm>

#include "server/play/feature.h"
#include "server/rules/replays.h"

namespace server {
namespace {

constexpr std::string_view kPlayedReward = "MatchPlayed";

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
    player.SetRankPoints(profile.rankPoints + turn.data.File("matches")["rankPoints"][OutcomeName(outcome)].AsInt());
}

void CountIn(Player& player, int Profile::*counter) {
    Profile profile = player.Load();
    ++(profile.*counter);
    player.Save(profile);
}

void CheckMatches(const DataCheck& file, const GameData& data) {
    for (const Outcome outcome : {Outcome::Loss, Outcome::Win, Outcome::Tie}) {
        file["rankPoints"][OutcomeName(outcome)].Int(-1000, 1000);
    }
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

Json NewGameSettings(Turn& turn, int playerTier) {
    const Json& matches = turn.data.File("matches");
    const int tier = std::min(playerTier, turn.data.FirstLeagueTier() - 1);
    return Json::Object({{"matchTier", tier},
                         {"rngSeed", turn.world.Random(0, INT32_MAX)},
                         {"gameSpeedMultiplier", matches["gameSpeedMultiplier"]},
                         {"riftdoorUnits", Json::Object({{"units", matches["gateCards"].At(tier - 1)}})}});
}

void SettleMatch(Turn& turn, Player& player, const MatchEnd& end) {
    const Profile before = player.Load();
    if (end.counts) CountRankedMatch(turn, player, end.outcome);
    if (end.leftEarly) {
        CountIn(player, &Profile::disconnects);
        return player.PushPlayerData();
    }
    // Currency only: the results panel would add cards twice.
    if (end.counts) {
        player.HoldReward(kPlayedReward, kSoftCurrency, turn.data.Tier(before.tier)["softCurrencyMatchPlayed"].AsInt());
    }
    const Profile after = player.Load();
    player.Push("matchResult", Json::Object({{"result", OutcomeName(end.outcome)},
                                             {"rankPointsBefore", before.rankPoints},
                                             {"rankPointsAfter", after.rankPoints},
                                             {"tierChange", after.tier - before.tier},
                                             {"isNewTier", after.highestTier > before.highestTier},
                                             {"sessionId", end.sessionId},
                                             {"rewardPlayedId", end.counts ? kPlayedReward : ""},
                                             {"rewardWonId", ""},
                                             {"playerData", player.PlayerData()}}));
}

void SettleRoom(Turn& turn, const Lobby::Match& match, const RoomOutcome& outcome) {
    const bool decided = outcome.kind == RoomOutcome::Kind::Decided;
    const bool hasWinner = decided && (outcome.winnerPeerId == 1 || outcome.winnerPeerId == 2);
    const std::optional<Json> recording =
        outcome.recording.size() <= kMaxReplayBytes ? Json::Parse(outcome.recording) : std::nullopt;
    for (int side = 0; side < 2; ++side) {
        Player player(turn, match.userIds[side]);
        MatchEnd end{match.sessionId, Outcome::Tie, match.ranked && decided, outcome.leftEarly[side]};
        if (hasWinner) end.outcome = outcome.winnerPeerId == side + 1 ? Outcome::Win : Outcome::Loss;
        if (!decided && !end.leftEarly) CountIn(player, &Profile::desyncs);
        SettleMatch(turn, player, end);
        if (recording) KeepReplay(turn, player, match.sessionId, *recording);
    }
}

Feature MatchResultsFeature() {
    return {.name = "match results", .dataFile = "matches", .checkData = CheckMatches};
}

}  // namespace server
