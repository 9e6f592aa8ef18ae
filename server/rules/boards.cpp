#include "server/rules/boards.h"

#include <algorithm>

#include "server/play/feature.h"
#include "server/rules/boards/rows.h"
#include "server/rules/guilds.h"
#include "server/rules/guilds/membership.h"

namespace server {
namespace {

constexpr int64_t kMostRows = 100;

// --- Players. The index finds a rank and its neighbours among any number of them; residents are few.

BoardRow RowOf(const Row& player) {
    return {
        .id = player.Text(0), .name = player.Text(1), .score = player.Int(2), .level = static_cast<int>(player.Int(3))};
}

std::vector<BoardRow> ResidentRows(const GameData& data) {
    std::vector<BoardRow> rows;
    for (const Json& resident : data.File("residents")["players"].Items()) {
        rows.push_back(RowOfResident(data, resident, resident["rankPoints"].AsInt()));
    }
    return rows;
}

BoardRow RowOf(const Player& player) {
    const Profile profile = player.Load();
    return {.id = player.Id(), .name = profile.displayName, .score = profile.rankPoints, .level = profile.level};
}

int RankAmongPlayers(Turn& turn, const BoardRow& row) {
    const int64_t better = turn.database
                               .First(R"(SELECT (SELECT count(*) FROM players WHERE rank_points > ?1) +
                                          (SELECT count(*) FROM players WHERE rank_points = ?1 AND id < ?2))",
                                      {row.score, row.id})
                               ->Int(0);
    const auto residents = std::ranges::count_if(ResidentRows(turn.data),
                                                 [&](const BoardRow& resident) { return StandsBefore(resident, row); });
    return static_cast<int>(better + residents) + 1;
}

// At least that many on each side of the row, and itself. Who has as many points is asked for apart: there may be a
// million newcomers.
std::vector<BoardRow> NeighboursOf(Turn& turn, const BoardRow& row, int64_t count) {
    std::vector<BoardRow> rows = ResidentRows(turn.data);
    const auto add = [&](const std::vector<Row>& players) {
        for (const Row& player : players) rows.push_back(RowOf(player));
    };
    add(turn.database.All(R"(SELECT id, display_name, rank_points, level FROM players
                              WHERE rank_points > ? ORDER BY rank_points, id DESC LIMIT ?)",
                          {row.score, count}));
    add(turn.database.All(R"(SELECT id, display_name, rank_points, level FROM players
                              WHERE rank_points = ? AND id < ? ORDER BY id DESC LIMIT ?)",
                          {row.score, row.id, count}));
    add(turn.database.All(R"(SELECT id, display_name, rank_points, level FROM players
                              WHERE rank_points = ? AND id >= ? ORDER BY id LIMIT ?)",
                          {row.score, row.id, count + 1}));
    add(turn.database.All(R"(SELECT id, display_name, rank_points, level FROM players
                              WHERE rank_points < ? ORDER BY rank_points DESC, id LIMIT ?)",
                          {row.score, count}));
    std::ranges::sort(rows, StandsBefore);
    return rows;
}

std::vector<BoardRow> TopPlayers(Turn& turn, int64_t count) {
    std::vector<BoardRow> rows = ResidentRows(turn.data);
    for (const Row& player : turn.database.All(
             "SELECT id, display_name, rank_points, level FROM players ORDER BY rank_points DESC, id LIMIT ?",
             {count})) {
        rows.push_back(RowOf(player));
    }
    std::ranges::sort(rows, StandsBefore);
    return rows;
}

// The rows from there on, numbered.
std::vector<BoardRow> Numbered(std::vector<BoardRow> rows, std::ptrdiff_t first, int rankOfFirst, int64_t count) {
    rows.erase(rows.begin(), rows.begin() + first);
    if (std::ssize(rows) > count) rows.resize(static_cast<size_t>(count));
    for (BoardRow& row : rows) row.rank = rankOfFirst++;
    return rows;
}

// The row in their middle, or nearer to an end where there are no more.
std::vector<BoardRow> RowsAround(std::vector<BoardRow> rows, const BoardRow& local, int64_t count) {
    const std::ptrdiff_t place = std::ranges::find(rows, local.id, &BoardRow::id) - rows.begin();
    const std::ptrdiff_t below = std::ssize(rows) - place;
    const std::ptrdiff_t above = std::min<std::ptrdiff_t>(place, std::max(count / 2, count - below));
    return Numbered(std::move(rows), place - above, local.rank - static_cast<int>(above), count);
}

Json GetPlayers(Call& call, bool aroundMe, int64_t count) {
    BoardRow local = RowOf(call.player);
    local.rank = RankAmongPlayers(call, local);
    Json entries = Json::Array();
    for (const BoardRow& row : aroundMe ? RowsAround(NeighboursOf(call, local, count), local, count)
                                        : Numbered(TopPlayers(call, count), 0, 1, count)) {
        entries.Add(DescribePlayerRow(call, row, local.id));
    }
    return Json::Object({{"entries", entries}, {"localEntry", DescribePlayerRow(call, local, local.id)}});
}

// --- Guilds

Json DescribeGuildRow(const Turn& turn, const ListedGuild& listed, std::ptrdiff_t rank, std::string_view localId) {
    const Guild guild = GuildThatExists(turn, listed.id);
    const std::vector<GuildMember> members = MembersOf(turn, guild.id);
    const auto leader = std::ranges::find(members, GuildRole::Leader, &GuildMember::role);
    const std::optional<Profile> leading = leader == members.end() ? std::nullopt : ProfileOf(turn, leader->id);
    return Json::Object({{"emblemConfig", guild.emblem},
                         {"leaderDisplayName", leading ? leading->displayName : ""},
                         {"numMembers", std::ssize(members)},
                         {"id", guild.id},
                         {"displayName", guild.name},
                         {"score", listed.figures.rankPoints},
                         {"rank", rank},
                         {"isLocal", guild.id == localId}});
}

Json GetGuilds(Call& call, bool aroundMe, int64_t count) {
    const std::vector<ListedGuild>& all = call.world.guilds;
    const std::optional<GuildMembership> membership = GuildOf(call, call.player.Id());
    const std::string localId = membership ? membership->guild.id : "";
    const std::ptrdiff_t place = std::ranges::find(all, localId, &ListedGuild::id) - all.begin();
    const bool isListed = place < std::ssize(all);
    const auto describe = [&](std::ptrdiff_t at) {
        return DescribeGuildRow(call, all[static_cast<size_t>(at)], at + 1, localId);
    };
    const std::ptrdiff_t lastFirst = std::max<std::ptrdiff_t>(0, std::ssize(all) - count);
    const std::ptrdiff_t first = aroundMe && isListed ? std::clamp<std::ptrdiff_t>(place - count / 2, 0, lastFirst) : 0;
    Json answer = Json::Object({{"entries", Json::Array()}});
    for (std::ptrdiff_t at = first; at < std::min<std::ptrdiff_t>(std::ssize(all), first + count); ++at) {
        answer["entries"].Add(describe(at));
    }
    if (isListed) answer["localEntry"] = describe(place);
    return answer;
}

Json GetLeaderboard(Call& call) {
    const std::string& board = call.Text("leaderboardType");
    const bool aroundMe = call.Int("aroundMe") != 0;
    const int64_t count = call.Int("entryListSize");
    if (board == "player") return GetPlayers(call, aroundMe, count);
    if (board == "guild") return GetGuilds(call, aroundMe, count);
    if (board == "playerTournament") return DescribeTournament(call, call.player, static_cast<size_t>(count));
    throw Refusal("UNKNOWN_BOARD");
}

}  // namespace

bool StandsBefore(const BoardRow& one, const BoardRow& other) {
    return one.score != other.score ? one.score > other.score : one.id < other.id;
}

BoardRow RowOfResident(const GameData& data, const Json& resident, int64_t score) {
    const int tier = data.TierFor(static_cast<int>(resident["rankPoints"].AsInt()), 0);
    return {.id = resident["id"].AsString(),
            .name = resident["name"].AsString(),
            .score = score,
            .level = static_cast<int>(data.File("opponents")["tiers"].At(tier - 1)["level"].AsInt())};
}

Json DescribePlayerRow(Turn& turn, const BoardRow& row, std::string_view localId) {
    const std::optional<GuildMembership> membership = GuildOf(turn, row.id);
    const bool isNamelessSelf = row.id == localId && !Player(turn, row.id).Load().hasName;
    return Json::Object({{"guildEmblemConfig", membership ? membership->guild.emblem : ""},
                         {"guildName", membership ? membership->guild.name : ""},
                         {"level", row.level},
                         {"id", row.id},
                         {"displayName", isNamelessSelf ? "" : row.name},
                         {"score", row.score},
                         {"rank", row.rank},
                         {"isLocal", row.id == localId}});
}

Feature BoardsFeature() {
    return {
        .name = "boards",
        .rules = {{"Leaderboard_Get",
                   {Attribute::Text("leaderboardType"), Attribute::Flag("aroundMe"),
                    Attribute::Int("entryListSize", 1, kMostRows)},
                   GetLeaderboard}},
        .tables = {"CREATE INDEX players_by_rank ON players (rank_points, id)",
                   // In the board's order. With the other one all who have as many points were sorted for each look.
                   "DROP INDEX players_by_rank", "CREATE INDEX players_by_place ON players (rank_points DESC, id)"},
    };
}

}  // namespace server
