#include "server/rules/quests.h"

#include <algorithm>

#include "server/data/day.h"
#include "server/play/feature.h"
#include "server/rules/adverts.h"
#include "server/rules/quests/achievements.h"
#include "server/rules/quests/quest_set.h"

namespace server {
namespace {

// --- What a player has beside his quests

struct QuestPlayer {
    int64_t comets = 0;   // bought for quest points
    int64_t battles = 0;  // settled since his client last reported any
    int64_t wins = 0;     // among them
    int64_t advertRerolls = 0;
    int64_t rerolledOn = 0;  // the day of these
    int64_t invitedOn = 0;
    int64_t lastReport = 0;  // its id; a client that missed the answer sends the report again
};

QuestPlayer LoadQuestPlayer(const Turn& turn, const Player& player) {
    const std::optional<Row> row = turn.database.First(
        R"(SELECT comets, battles, wins, advert_rerolls, rerolled_on, invited_on, last_report FROM quest_players
            WHERE player = ?)",
        {player.Id()});
    if (!row) return {};
    return {row->Int(0), row->Int(1), row->Int(2), row->Int(3), row->Int(4), row->Int(5), row->Int(6)};
}

void Save(Turn& turn, const Player& player, const QuestPlayer& one) {
    turn.database.Run("INSERT OR IGNORE INTO quest_players (player) VALUES (?)", {player.Id()});
    turn.database.Run(
        R"(UPDATE quest_players SET comets = ?, battles = ?, wins = ?, advert_rerolls = ?, rerolled_on = ?,
                          invited_on = ?, last_report = ? WHERE player = ?)",
        {one.comets, one.battles, one.wins, one.advertRerolls, one.rerolledOn, one.invitedOn, one.lastReport,
         player.Id()});
}

int64_t AdvertRerollsLeft(const Turn& turn, const QuestPlayer& one) {
    const int64_t today = turn.now / kMillisecondsADay;
    return turn.data.File("quests")["advertRerollsADay"].AsInt() - (one.rerolledOn == today ? one.advertRerolls : 0);
}

// --- How the player hears of it

std::string TellingOf(const Player& player) {
    return "quests of " + player.Id();
}

void TellAtTheEnd(Turn& turn, const Player& player) {
    turn.BeforeCommit(TellingOf(player), [&turn, id = player.Id()] {
        Player told(turn, id);
        const Json quests = QuestSet(turn, told).ToJson();
        if (turn.AddToAnswer(id, "updatedQuestsState", quests)) return;
        Json scores = Json::Array();
        for (const Json& quest : quests.Items()) {
            scores.Add(Json::Object(
                {{"questId", quest["questId"]}, {"slot", quest["slot"]}, {"score", quest["currentScore"]}}));
        }
        told.Push("questsUpdated", Json::Object({{"quests", scores}}));
    });
}

// The answer to a request about quests has them all, so nothing more is told.
Json ToldQuests(Call& call, const QuestSet& quests) {
    call.CancelBeforeCommit(TellingOf(call.player));
    return Json::Object({{"quests", quests.ToJson()}});
}

void CountDeeds(Turn& turn, Player& player, const std::vector<Deed>& deeds) {
    if (deeds.empty()) return;
    CountForAchievements(turn, player, deeds);
    if (!QuestSet::HasAny(turn, player)) return;  // a client asks for them before it can do anything
    QuestSet quests(turn, player);
    bool hasRisen = false;
    for (const Deed& deed : deeds) hasRisen |= quests.Count(deed);
    if (hasRisen) TellAtTheEnd(turn, player);
}

// --- What clients report

// A battle's counts, as far as one of those that nobody has reported yet can have brought them.
void AddBattle(const GameData& data, QuestPlayer& since, const Json& progress, std::vector<Deed>& deeds) {
    bool tellsOfWin = false;
    for (const auto& [tracker, limits] : data.File("quests")["reports"].Members()) {
        int64_t room = since.wins > 0 ? limits["mostInWin"].AsInt() : 0;
        if (since.battles > 0) room += limits["mostInBattle"].AsInt();
        for (const auto& [unitId, count] : progress[tracker].Members()) {
            const int64_t amount = std::min(count.AsInt(), room);
            const bool counts = std::ranges::count(limits["units"].Items(), data.Definition(unitId)["category"]) > 0;
            if (amount < 1 || !counts) continue;
            room -= amount;
            tellsOfWin |= limits.Has("mostInWin");
            deeds.push_back({tracker, amount, unitId});
        }
    }
    since.battles = std::max<int64_t>(since.battles - 1, 0);
    since.wins -= tellsOfWin;
}

bool ReportsBattle(const GameData& data, const Json& progress) {
    return std::ranges::any_of(progress.Members(),
                               [&](const auto& one) { return data.File("quests")["reports"].Has(one.first); });
}

Json SignalProgress(Call& call) {
    const Json& progress = call.attributes["progress"];
    QuestPlayer since = LoadQuestPlayer(call, call.player);
    std::vector<Deed> deeds;
    const int64_t report = call.Int("reportId");
    const bool isKnown = report != 0 && report == since.lastReport;
    if (!isKnown && ReportsBattle(call.data, progress)) AddBattle(call.data, since, progress, deeds);
    since.lastReport = report;
    const int64_t today = call.now / kMillisecondsADay;
    if (progress[deeds::kInvitedFriend]["count"].AsInt() > 0 && since.invitedOn < today) {
        since.invitedOn = today;
        deeds.push_back({deeds::kInvitedFriend});
    }
    Save(call, call.player, since);
    CountDeeds(call, call.player, deeds);
    return ToldQuests(call, QuestSet(call, call.player));
}

void CountForQuests(Turn& turn, Player& player, const SettledBattle& battle, Json&) {
    if (!battle.counts || battle.leftEarly || battle.kind == MatchKind::Unranked) return;
    const bool isWon = battle.Own().outcome == Outcome::Win;
    QuestPlayer since = LoadQuestPlayer(turn, player);
    ++since.battles;
    since.wins += isWon;
    Save(turn, player, since);
    if (isWon) CountDeed(turn, player, deeds::kBattleWon);
    CountDeed(turn, player, deeds::kTrophiesEarned, player.Load().rankPoints - battle.Own().rankPoints);
}

void CountTier(Turn& turn, Player& player) {
    CountDeed(turn, player, deeds::kTierReached, player.Load().highestTier);
}

void CountNewCard(Turn& turn, Player& player, const CardDefinition& card) {
    CountDeed(turn, player, deeds::kCardOwned, 1, card.unitId);
}

// --- Requests

Json GetQuests(Call& call) {
    const QuestSet quests(call, call.player);
    Json answer = ToldQuests(call, quests);
    answer["cycledCometDetail"]["cometType"] = CometForQuestPoints(call, call.player);
    answer["rerolls"] = AdvertRerollsLeft(call, LoadQuestPlayer(call, call.player));
    answer["lastRerollEndTime"] = (call.now / kMillisecondsADay + 1) * kMillisecondsADay;
    answer["nextJourneyQuestLevel"] = quests.NextJourneyLevel();
    return answer;
}

Json ClaimQuest(Call& call) {
    QuestSet quests(call, call.player);
    const Json rewards = quests.Claim(call.Text("questId"), call.Text("slot"));
    CountDeed(call, call.player, deeds::kQuestClaimed, 1, call.Text("questId"));
    Json answer = ToldQuests(call, QuestSet(call, call.player));
    answer["claimedRewards"] = rewards;
    call.player.Track("claim_quest", answer);
    return answer;
}

void PayForReroll(Call& call) {
    if (call.Text("rerollRequestType") == "HardCurrency") {
        return call.player.Spend(kHardCurrency, call.data.Property("DailyQuestRerollCost")["hardCurrencyCost"].AsInt());
    }
    QuestPlayer one = LoadQuestPlayer(call, call.player);
    const int64_t left = AdvertRerollsLeft(call, one);
    if (call.Text("rerollRequestType") != "Advert" || !AdvertsPay(call)) throw Refusal("ADVERTS_PAY_NOTHING");
    if (left < 1) throw Refusal("NO_REROLLS_LEFT");
    one.advertRerolls = call.data.File("quests")["advertRerollsADay"].AsInt() - left + 1;
    one.rerolledOn = call.now / kMillisecondsADay;
    Save(call, call.player, one);
}

Json RerollQuest(Call& call) {
    QuestSet quests(call, call.player);
    quests.Reroll(call.Text("questId"), call.Text("slot"));
    PayForReroll(call);
    Json answer = ToldQuests(call, quests);
    answer["rerolls"] = AdvertRerollsLeft(call, LoadQuestPlayer(call, call.player));
    answer["currencies"] = call.player.PlayerData()["currencies"];
    return answer;
}

// The purchase has moved the cycle on already: this only tells where it stands.
Json AdvanceCometCycle(Call& call) {
    return Json::Object({{"cycledCometDetail", Json::Object({{"cometType", CometForQuestPoints(call, call.player)}})}});
}

// --- For developers

Json LogRandomQuests(Call& call) {
    return Json::Object({{"quests", QuestSet(call, call.player).DrawUnkept()}});
}

Json RerollDailyQuests(Call& call) {
    QuestSet quests(call, call.player);
    quests.RerollAll();
    return ToldQuests(call, quests);
}

// All that is counted by the day begins anew.
Json AdvanceRerollTimer(Call& call) {
    QuestPlayer one = LoadQuestPlayer(call, call.player);
    one.rerolledOn = 0;
    Save(call, call.player, one);
    return Json::Object({{"rerollTime", call.now}});
}

Json GainRerollPoint(Call& call) {
    QuestPlayer one = LoadQuestPlayer(call, call.player);
    one.advertRerolls = call.data.File("quests")["advertRerollsADay"].AsInt() - AdvertRerollsLeft(call, one) - 1;
    one.rerolledOn = call.now / kMillisecondsADay;
    Save(call, call.player, one);
    return Json::Object({{"rerolls", AdvertRerollsLeft(call, one)}});
}

}  // namespace

void CountDeed(Turn& turn, Player& player, std::string_view deed, int64_t amount, std::string_view with) {
    if (amount > 0) CountDeeds(turn, player, {{deed, amount, with}});
}

std::string CometForQuestPoints(Turn& turn, const Player& player) {
    const Json& cycle = turn.data.File("quests")["comets"];
    return cycle.At(static_cast<size_t>(LoadQuestPlayer(turn, player).comets) % cycle.Size()).AsString();
}

void OnCometBoughtForQuestPoints(Turn& turn, Player& player) {
    QuestPlayer one = LoadQuestPlayer(turn, player);
    ++one.comets;
    Save(turn, player, one);
    CountDeed(turn, player, deeds::kQuestCometOpened);
}

Feature QuestsFeature() {
    const Attribute questId = Attribute::Text("questId", 1), slot = Attribute::Text("slot");
    return {
        .name = "quests",
        .rules = {{"Quests_GetDailyQuests", {}, GetQuests},
                  {"Quests_SignalProgress",
                   {Attribute::Object("progress", 16 * 1024), Attribute::Text("eventInstanceId").Optional(),
                    Attribute::Int("reportId", 0, INT64_MAX).Optional()},
                   SignalProgress},
                  {"Quests_ClaimCompletedQuest",
                   {questId, slot, Attribute::Int("rewardId", -1, INT32_MAX), Attribute::Flag("claimAllRewards")},
                   ClaimQuest},
                  {"Quests_Reroll", {questId, slot, Attribute::Text("rerollRequestType")}, RerollQuest},
                  {"Quests_AdvanceCometCycle", {}, AdvanceCometCycle},
                  {"DEV_LogRandomQuests", {}, LogRandomQuests, Rule::Access::Development},
                  {"DEV_RerollDailyQuests", {}, RerollDailyQuests, Rule::Access::Development},
                  {"Dev_QuestsAdvanceRerollTimer", {}, AdvanceRerollTimer, Rule::Access::Development},
                  {"Dev_QuestsRequestGainRerollPoint", {}, GainRerollPoint, Rule::Access::Development}},
        .tables =
            {R"(CREATE TABLE quests (player TEXT, slot INTEGER, quest TEXT, score INTEGER, claimed INTEGER,
                       given_on INTEGER, claimed_on INTEGER, claims INTEGER, PRIMARY KEY (player, slot)))",
             "CREATE TABLE quest_subjects (player TEXT, subject TEXT, day INTEGER, PRIMARY KEY (player, subject))",
             "CREATE TABLE claimed_journey_quests (player TEXT, quest TEXT, PRIMARY KEY (player, quest))",
             R"(CREATE TABLE quest_players (player TEXT PRIMARY KEY, last_number INTEGER DEFAULT 0,
                       comets INTEGER DEFAULT 0, battles INTEGER DEFAULT 0, wins INTEGER DEFAULT 0,
                       advert_rerolls INTEGER DEFAULT 0, rerolled_on INTEGER DEFAULT 0,
                       invited_on INTEGER DEFAULT 0))",
             "ALTER TABLE quest_players ADD COLUMN last_report INTEGER DEFAULT 0",
             "UPDATE quests SET quest = replace(quest, 'Store/deals', 'Store/dailyDeals')"},
        .dataFile = "quests",
        .checkData = CheckQuests,
        .onRankChanged = CountTier,
        .onNewCard = CountNewCard,
        .onBattleSettled = CountForQuests,
    };
}

}  // namespace server
