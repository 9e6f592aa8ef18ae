#include "server/rules/guilds/list.h"

#include <algorithm>
#include <map>

#include "server/rules/guilds/membership.h"

namespace server {
namespace {

using FiguresById = std::map<std::string, GuildFigures, std::less<>>;

// Of the guilds whose id lies between these two.
FiguresById FiguresBetween(const Turn& turn, std::string_view first, std::string_view last) {
    FiguresById all;
    for (const Row& row : turn.database.All(
             R"(SELECT guild, count(*), sum(rank_points), sum(won), sum(lost), sum(tied),
                 max(max(joined_at, coalesce(time, 0))) FROM guild_members JOIN players ON players.id = member
                 LEFT JOIN last_seen ON player = member WHERE guild BETWEEN ? AND ? GROUP BY guild)",
             {first, last})) {
        const auto at = [&](size_t column) { return static_cast<int>(row.Int(column)); };
        all[row.Text(0)] = {at(1), row.Int(6), row.Int(2), at(3), at(4), at(5)};
    }
    // There are few of these, and only the data file knows their figures.
    for (const Row& row : turn.database.All(
             "SELECT guild, member FROM guild_members WHERE guild BETWEEN ? AND ? AND is_resident", {first, last})) {
        const std::optional<Profile> profile = ProfileOf(turn, row.Text(1));
        if (!profile) continue;
        GuildFigures& figures = all[row.Text(0)];
        ++figures.members;
        figures.rankPoints += profile->rankPoints;
        figures.won += profile->won;
        figures.lost += profile->lost;
        figures.tied += profile->tied;
    }
    return all;
}

bool IsListedBefore(const ListedGuild& one, const ListedGuild& other) {
    const int64_t points = one.figures.rankPoints, others = other.figures.rankPoints;
    return points != others ? points > others : one.id < other.id;
}

}  // namespace

GuildFigures FiguresOf(const Turn& turn, std::string_view guildId) {
    return FiguresBetween(turn, guildId, guildId)[std::string(guildId)];
}

void ListAllGuilds(const Turn& turn) {
    FiguresById figures = FiguresBetween(turn, "", "\x7f");
    std::vector<ListedGuild>& guilds = turn.world.guilds;
    for (const Row& row : turn.database.All("SELECT id, least_points FROM guilds")) {
        guilds.push_back({row.Text(0), static_cast<int>(row.Int(1)), figures[row.Text(0)]});
    }
    std::ranges::sort(guilds, IsListedBefore);
}

void ListAnew(Turn& turn, std::string_view guildId) {
    turn.BeforeCommit("listed guild " + std::string(guildId), [&turn, id = std::string(guildId)] {
        const std::optional<Guild> guild = FindGuild(turn, id);
        ListedGuild listed{id, guild ? guild->leastPoints : 0, FiguresOf(turn, id)};
        turn.AfterCommit([&guilds = turn.world.guilds, listed = std::move(listed), isThere = guild.has_value()] {
            std::erase_if(guilds, [&](const ListedGuild& one) { return one.id == listed.id; });
            if (isThere) guilds.insert(std::ranges::upper_bound(guilds, listed, IsListedBefore), listed);
        });
    });
}

void ListGuildOf(Turn& turn, std::string_view memberId) {
    if (const std::optional<GuildMembership> own = GuildOf(turn, memberId)) ListAnew(turn, own->guild.id);
}

}  // namespace server
