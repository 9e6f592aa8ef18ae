#include "server/rules/guilds/records.h"

#include "server/rules/guilds/comet.h"
#include "server/rules/guilds/list.h"
#include "server/rules/presence.h"

namespace server {
namespace {

Json DescribeMember(Turn& turn, std::string_view viewerId, const GuildMember& member, std::string_view guildId) {
    const std::optional<Profile> profile = ProfileOf(turn, member.id);
    if (!profile) return {};  // a resident whom the data doesn't know any more
    const Sighting sighting = LastSightingOf(turn, member);
    const std::optional<Row> donated =
        turn.database.First("SELECT cards FROM donated_cards WHERE member = ?", {member.id});
    const bool isHimself = viewerId == member.id;
    Json described = Json::Object({{"id", member.id},
                                   {"hasName", profile->hasName || !isHimself},  // others know him as "User..."
                                   {"displayName", profile->displayName},
                                   {"presence", sighting.presence},
                                   {"lastSeen", sighting.time},
                                   {"rankPoints", profile->rankPoints},
                                   {"level", profile->level},
                                   {"totalDonatedCards", donated ? donated->Int(0) : 0},
                                   {"isMatchmakingCompatible", !member.isResident}});
    if (guildId.empty()) return described;
    described["role"] = static_cast<int>(member.role);
    described["guildChest"] = DescribeCometPart(turn, guildId, member.id, isHimself);
    return described;
}

}  // namespace

Json DescribeProfile(const Turn& turn, const Guild& guild) {
    return DescribeProfile(turn, guild, FiguresOf(turn, guild.id));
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

void TellProfile(Turn& turn, const Guild& guild) {
    PushToGuild(turn, guild.id, "guildProfileUpdate",
                Json::Object({{"guildId", guild.id}, {"profile", DescribeProfile(turn, guild)}}));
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
