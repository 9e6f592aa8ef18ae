#include "server/rules/guilds/records.h"

#include "server/rules/guilds/comet.h"
#include "server/rules/presence.h"

namespace server {
namespace {

// Of the guilds whose id lies between these two.
std::map<std::string, GuildFigures, std::less<>> FiguresBetween(const Turn& turn, std::string_view first,
                                                                std::string_view last) {
    std::map<std::string, GuildFigures, std::less<>> all;
    for (const Row& row : turn.database.All(
             R"(SELECT guild, count(*), sum(rank_points), sum(won), sum(lost), sum(tied) FROM guild_members
                 JOIN players ON players.id = member WHERE guild BETWEEN ? AND ? GROUP BY guild)",
             {first, last})) {
        const auto at = [&](size_t column) { return static_cast<int>(row.Int(column)); };
        all[row.Text(0)] = {at(1), at(1), row.Int(2), at(3), at(4), at(5)};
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

Json DescribeMember(Turn& turn, std::string_view viewerId, const GuildMember& member, std::string_view guildId) {
    const std::optional<Profile> profile = ProfileOf(turn, member.id);
    if (!profile) return {};  // a resident whom the data doesn't know any more
    const Sighting sighting = LastSightingOf(turn, member);
    const std::optional<Row> donated =
        turn.database.First("SELECT cards FROM donated_cards WHERE member = ?", {member.id});
    Json described = Json::Object({{"id", member.id},
                                   {"hasName", profile->hasName},
                                   {"displayName", profile->displayName},
                                   {"presence", sighting.presence},
                                   {"lastSeen", sighting.time},
                                   {"rankPoints", profile->rankPoints},
                                   {"level", profile->level},
                                   {"totalDonatedCards", donated ? donated->Int(0) : 0},
                                   {"isMatchmakingCompatible", !member.isResident}});
    if (guildId.empty()) return described;
    described["role"] = static_cast<int>(member.role);
    described["guildChest"] = DescribeCometPart(turn, guildId, member.id, viewerId == member.id);
    return described;
}

}  // namespace

std::map<std::string, GuildFigures, std::less<>> FiguresOfAllGuilds(const Turn& turn) {
    return FiguresBetween(turn, "", "\x7f");
}

Json DescribeProfile(const Turn& turn, const Guild& guild) {
    return DescribeProfile(turn, guild, FiguresBetween(turn, guild.id, guild.id)[guild.id]);
}

Json DescribeProfile(const Turn& turn, const Guild& guild, const GuildFigures& figures) {
    const std::optional<Row> leader =
        turn.database.First("SELECT member FROM guild_members WHERE guild = ? AND role = ?",
                            {guild.id, static_cast<int>(GuildRole::Leader)});
    const std::optional<Profile> leading = leader ? ProfileOf(turn, leader->Text(0)) : std::nullopt;
    return Json::Object({{"teamId", guild.id},
                         {"displayName", guild.name},
                         {"emblemConfig", guild.emblem},
                         {"infoText", guild.description},
                         {"minRankPoints", guild.leastPoints},
                         {"isPrivate", guild.isPrivate},
                         {"leaderDisplayName", leading ? leading->displayName : ""},
                         {"rankPointsWeighted", figures.rankPoints},
                         {"rankPointsAvg", figures.AverageRankPoints()},
                         {"numMembers", figures.members},
                         {"created", guild.created},
                         {"won", figures.won},
                         {"lost", figures.lost},
                         {"tied", figures.tied}});
}

Json DescribeGuildFor(Turn& turn, const Guild& guild, std::string_view memberId) {
    Json members = Json::Array();
    for (const GuildMember& member : MembersOf(turn, guild.id)) {
        if (Json described = DescribeMember(turn, memberId, member, guild.id); !described.IsNull()) {
            members.Add(std::move(described));
        }
    }
    return Json::Object({{"teamId", guild.id},
                         {"profile", DescribeProfile(turn, guild)},
                         {"members", members},
                         {"chestEvents", DescribeCometEvents(turn, guild.id, memberId)}});
}

Json DescribePlayerFor(Turn& turn, std::string_view viewerId, std::string_view playerId) {
    const std::optional<GuildMembership> membership = GuildOf(turn, playerId);
    const bool isResident = !Player::Exists(turn, playerId);
    GuildMember member{.id = std::string(playerId), .isResident = isResident};
    if (membership) member.role = membership->role;
    return DescribeMember(turn, viewerId, member, membership ? membership->guild.id : "");
}

void TellGuild(Turn& turn, std::string_view guildId) {
    turn.BeforeCommit("guild " + std::string(guildId), [&turn, id = std::string(guildId)] {
        const std::optional<Guild> guild = FindGuild(turn, id);
        if (!guild) return;
        for (const GuildMember& member : MembersOf(turn, id)) {
            if (!turn.world.callers.IsConnected(member.id)) continue;
            turn.Push(member.id, "guildUpdate", Json::Object({{"guild", DescribeGuildFor(turn, *guild, member.id)}}));
        }
    });
}

void TellOfMember(Turn& turn, std::string_view memberId) {
    if (!turn.world.callers.IsConnected(memberId)) return;
    turn.BeforeCommit("member " + std::string(memberId), [&turn, id = std::string(memberId)] {
        const std::optional<GuildMembership> membership = GuildOf(turn, id);
        if (!membership) return;
        for (const GuildMember& member : MembersOf(turn, membership->guild.id)) {
            if (!turn.world.callers.IsConnected(member.id)) continue;
            turn.Push(member.id, "socialPlayerUpdate",
                      Json::Object({{"player", DescribePlayerFor(turn, member.id, id)}}));
        }
    });
}

}  // namespace server
