#include "server/rules/guilds/comet.h"

#include <algorithm>
#include <optional>
#include <set>

#include "server/data/day.h"
#include "server/play/feature.h"
#include "server/rules/chests.h"
#include "server/rules/chests/contents.h"
#include "server/rules/guilds/records.h"

namespace server {
namespace {

// --- The calendar. Events count from 1, since a client reads an absent number as 0.

constexpr int64_t kFirstTuesday = 5 * kMillisecondsADay;
constexpr int64_t kWeek = 7 * kMillisecondsADay;

int64_t StartOf(int64_t event) {
    return kFirstTuesday + (event - 1) * kWeek;
}

int64_t EndOf(int64_t event) {
    return StartOf(event) + 6 * kMillisecondsADay;
}

int64_t NewestEvent(int64_t now) {  // the running one, or on a Monday the last
    return (now - kFirstTuesday) / kWeek + 1;
}

bool IsRunning(int64_t event, int64_t now) {
    return StartOf(event) <= now && now < EndOf(event);
}

// --- Points

struct CometPart {
    std::string memberId;
    int64_t points = 0;
    int64_t added = 0;
};

void AddPoints(Turn& turn, std::string_view guildId, int64_t event, std::string_view memberId, int64_t points) {
    turn.database.Run("INSERT INTO guild_points VALUES (?, ?, ?, ?, 0) ON CONFLICT DO UPDATE SET points = points + ?4",
                      {guildId, event, memberId, points});
}

int64_t SumOfPoints(const Turn& turn, std::string_view guildId, int64_t event) {
    return turn.database
        .First("SELECT coalesce(sum(points), 0) FROM guild_points WHERE guild = ? AND event = ?", {guildId, event})
        ->Int(0);
}

// What the residents of a guild bring to an event together, evenly while it runs. It differs by guild and week.
int64_t PointsDueFromResidents(const Turn& turn, std::string_view guildId, int64_t event, int64_t since) {
    const Json& range = turn.data.File("guilds")["comet"]["residents"];
    const int64_t least = range.At(0).AsInt();
    int64_t mixed = event * 31;
    for (const char letter : guildId) mixed = (mixed * 31 + letter) % 1'000'003;
    const int64_t whole = least + mixed % (range.At(1).AsInt() - least + 1);
    const int64_t passed = std::max<int64_t>(std::min(turn.now, EndOf(event)) - std::max(since, StartOf(event)), 0);
    return whole * passed / (EndOf(event) - StartOf(event));
}

// Nobody has to be there for it: the points are added as soon as somebody looks.
void CatchUpWithResidents(Turn& turn, std::string_view guildId, int64_t event) {
    std::vector<CometPart> parts;
    int64_t since = EndOf(event);
    for (const Row& row : turn.database.All(
             R"(SELECT guild_members.member, coalesce(points, 0), joined_at FROM guild_members
                 LEFT JOIN guild_points ON guild_points.guild = guild_members.guild AND event = ?2
                                        AND guild_points.member = guild_members.member
                 WHERE guild_members.guild = ?1 AND is_resident ORDER BY guild_members.rowid)",
             {guildId, event})) {
        parts.push_back({row.Text(0), row.Int(1)});
        since = std::min(since, row.Int(2));
    }
    if (parts.empty()) return;
    // What those brought who have been sent away since counts, too: or the others would bring it once more.
    int64_t brought = turn.database
                          .First(R"(SELECT coalesce(sum(points), 0) FROM guild_points WHERE guild = ? AND event = ?
                                     AND NOT EXISTS (SELECT 1 FROM players WHERE id = member))",
                                 {guildId, event})
                          ->Int(0);
    for (int64_t due = PointsDueFromResidents(turn, guildId, event, since); brought < due; ++brought) {
        CometPart& least =
            *std::ranges::min_element(parts, {}, [](const CometPart& part) { return part.points + part.added; });
        ++least.added;
    }
    for (const CometPart& part : parts) {
        if (part.added > 0) AddPoints(turn, guildId, event, part.memberId, part.added);
    }
}

int64_t ScoreOf(Turn& turn, std::string_view guildId, int64_t event) {
    if (StartOf(event) > turn.now) return 0;
    CatchUpWithResidents(turn, guildId, event);
    return SumOfPoints(turn, guildId, event);
}

int LevelsReached(const GameData& data, int64_t score) {
    int reached = 0;
    for (const Json& level : data.File("guilds")["comet"]["levels"].Items()) {
        score -= level.AsInt();
        if (score < 0) break;
        ++reached;
    }
    return reached;
}

// Who has scored for another guild takes part from the next event on.
int64_t FirstEventFor(const Turn& turn, std::string_view guildId, std::string_view memberId) {
    return turn.database
        .First("SELECT coalesce(max(event) + 1, 0) FROM guild_points WHERE member = ? AND guild != ? AND points > 0",
               {memberId, guildId})
        ->Int(0);
}

struct WaitingComet {
    int64_t event = 0;
    int level = 0;
};

std::optional<WaitingComet> OldestWaitingComet(Turn& turn, std::string_view guildId, std::string_view memberId) {
    for (const Row& row : turn.database.All(
             R"(SELECT event FROM guild_points WHERE member = ? AND guild = ? AND points > 0 AND NOT claimed
                 ORDER BY event)",
             {memberId, guildId})) {
        const int64_t event = row.Int(0);
        if (turn.now < EndOf(event)) break;
        if (const int level = LevelsReached(turn.data, ScoreOf(turn, guildId, event)))
            return WaitingComet{event, level};
    }
    return std::nullopt;
}

// --- What clients are told

Json DescribeCometEvent(Turn& turn, std::string_view guildId, int64_t event) {
    const Json& comet = turn.data.File("guilds")["comet"];
    return Json::Object({{"chestIdx", event},
                         {"score", ScoreOf(turn, guildId, event)},
                         {"startTimeStamp", StartOf(event)},
                         {"endTimeStamp", EndOf(event)},
                         {"levels", comet["levels"]},
                         {"rewardGachaIdBase", comet["chest"]}});
}

void TellCometEvent(Turn& turn, std::string_view guildId, int64_t event) {
    PushToGuild(turn, guildId, "guildChestUpdate",
                Json::Object({{"guildId", guildId}, {"chestEvent", DescribeCometEvent(turn, guildId, event)}}));
}

// --- Rules

void Contribute(Turn& turn, std::string_view memberId, int64_t points) {
    const std::optional<GuildMembership> membership = GuildOf(turn, memberId);
    const int64_t event = NewestEvent(turn.now);
    if (!membership || !IsRunning(event, turn.now)) return;
    if (event < FirstEventFor(turn, membership->guild.id, memberId)) return;
    AddPoints(turn, membership->guild.id, event, memberId, points);
    TellCometEvent(turn, membership->guild.id, event);
}

void CountForTheComet(Turn& turn, Player& player, const SettledBattle& battle, Json& /*matchResult*/) {
    if (battle.kind != MatchKind::Ranked || !battle.counts) return;
    const Json& comet = turn.data.File("guilds")["comet"];
    if (!battle.leftEarly) {
        Contribute(turn, player.Id(), comet[battle.Own().outcome == Outcome::Win ? "won" : "fought"].AsInt());
    }
    TellOfMember(turn, player.Id());
}

// The oldest one, whatever the client thinks.
std::string TakeComet(Call& call) {
    const std::optional<GuildMembership> membership = GuildOf(call, call.player.Id());
    if (!membership) throw GuildRefusal("GUILD_NOT_IN_ONE");
    const std::string& guildId = membership->guild.id;
    const std::optional<WaitingComet> comet = OldestWaitingComet(call, guildId, call.player.Id());
    if (!comet) throw Refusal("NO_CHEST_IS_DUE");
    call.database.Run("UPDATE guild_points SET claimed = 1 WHERE guild = ? AND event = ? AND member = ?",
                      {guildId, comet->event, call.player.Id()});
    if (const auto next = OldestWaitingComet(call, guildId, call.player.Id())) {  // it wasn't listed so far
        call.player.Push(
            "guildChestUpdate",
            Json::Object({{"guildId", guildId}, {"chestEvent", DescribeCometEvent(call, guildId, next->event)}}));
    }
    call.player.Push("socialPlayerUpdate",
                     Json::Object({{"player", DescribePlayerFor(call, call.player.Id(), call.player.Id())}}));
    return call.data.File("guilds")["comet"]["chest"].AsString() + std::to_string(comet->level);
}

Json ContributeForTests(Call& call) {
    const std::string& player = call.Text("player").empty() ? call.player.Id() : call.Text("player");
    if (!ProfileOf(call, player)) throw Refusal("UNKNOWN_PLAYER");
    Contribute(call, player, call.Int("points"));
    TellOfMember(call, player);
    return {};
}

void LetResidentsFight(World& world) {
    if (!world.HasChanged("minute of the guilds' comets", std::to_string(world.Now() / 60'000))) return;
    Turn turn(world);
    const int64_t event = NewestEvent(turn.now);
    std::set<std::string> guilds;
    for (const auto& [id, caller] : world.callers.All()) {
        const std::optional<GuildMembership> membership = GuildOf(turn, caller.userId);
        if (membership && IsRunning(event, turn.now)) guilds.insert(membership->guild.id);
    }
    for (const std::string& guild : guilds) {
        const int64_t before = SumOfPoints(turn, guild, event);
        if (ScoreOf(turn, guild, event) != before) TellCometEvent(turn, guild, event);
    }
    turn.Commit();
}

void CheckComet(const DataCheck& file, const GameData& data) {
    const DataCheck comet = file["comet"];
    comet["won"].Int(1, 1000);
    comet["fought"].Int(0, 1000);
    comet["residents"].Items(2, 2)[1].Int(comet["residents"].Items(2, 2)[0].Int(0, 100'000), 100'000);
    int level = 0;
    for (const DataCheck& points : comet["levels"].Items(1, 10)) {
        points.Int(1, 1'000'000);
        const std::string kind = comet["chest"].Text() + std::to_string(++level);
        comet["chest"].Require(!KindOfChest(data, kind).IsNull(), "no such chest: " + kind);
    }
}

}  // namespace

Json DescribeCometEvents(Turn& turn, std::string_view guildId, std::string_view memberId) {
    const int64_t newest = NewestEvent(turn.now);
    std::set<int64_t> events = {newest, newest + 1};
    if (newest > 1) events.insert(newest - 1);
    if (const auto waiting = OldestWaitingComet(turn, guildId, memberId)) events.insert(waiting->event);
    Json described = Json::Array();
    for (const int64_t event : events) described.Add(DescribeCometEvent(turn, guildId, event));
    return described;
}

Json DescribeCometPart(Turn& turn, std::string_view guildId, std::string_view memberId, bool toHimself) {
    const std::optional<WaitingComet> waiting = toHimself ? OldestWaitingComet(turn, guildId, memberId) : std::nullopt;
    const int64_t event = waiting ? waiting->event : NewestEvent(turn.now);
    const std::optional<Row> part = turn.database.First(
        "SELECT points FROM guild_points WHERE guild = ? AND event = ? AND member = ?", {guildId, event, memberId});
    const std::optional<Row> claimed = turn.database.First(
        "SELECT coalesce(max(event), 0) FROM guild_points WHERE guild = ? AND member = ? AND claimed",
        {guildId, memberId});
    return Json::Object({{"idx", event},
                         {"points", part ? part->Int(0) : 0},
                         {"lastClaimed", claimed->Int(0)},
                         {"eligibleFromIdx", FirstEventFor(turn, guildId, memberId)}});
}

Feature GuildCometFeature() {
    AnswerChestClaims("GuildChest", TakeComet);
    return {
        .name = "guild comet",
        .rules = {{"DEV_ContributeToGuildChest",
                   {Attribute::Text("player"), Attribute::Int("points", 0, 100'000)},
                   ContributeForTests,
                   Rule::Access::Development}},
        .tables = {R"(CREATE TABLE guild_points (guild TEXT, event INTEGER, member TEXT, points INTEGER,
                       claimed INTEGER, PRIMARY KEY (guild, event, member)))",
                   "CREATE INDEX guild_points_by_member ON guild_points (member, event)"},
        .dataFile = "guilds",
        .checkData = CheckComet,
        .onBattleSettled = CountForTheComet,
        .onTick = LetResidentsFight,
    };
}

}  // namespace server
