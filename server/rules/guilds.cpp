#include "server/rules/guilds.h"

#include <algorithm>

// So far there are the residents' guilds only, and nobody joins them.
namespace server {
namespace {

const Json& ResidentGuilds(const Turn& turn) {
    return turn.data.File("residents")["guilds"];
}

GuildSummary Summary(const Json& guild) {
    return {.id = guild["id"].AsString(), .name = guild["name"].AsString(), .emblem = guild["emblem"].AsString()};
}

GuildRole RoleOf(std::string_view name) {
    if (name == "Leader") return GuildRole::Leader;
    if (name == "CoLeader") return GuildRole::CoLeader;
    return name == "Officer" ? GuildRole::Officer : GuildRole::Member;
}

std::vector<GuildMember> Members(const Json& guild) {
    std::vector<GuildMember> members;
    for (const auto& [role, residents] : guild["members"].Members()) {
        for (const Json& id : residents.Items()) {
            members.push_back({.id = id.AsString(), .isResident = true, .role = RoleOf(role)});
        }
    }
    return members;
}

}  // namespace

std::optional<GuildMembership> GuildOf(const Turn& turn, std::string_view memberId) {
    for (const Json& guild : ResidentGuilds(turn).Items()) {
        for (const GuildMember& member : Members(guild)) {
            if (member.id == memberId) return GuildMembership{.guild = Summary(guild), .role = member.role};
        }
    }
    return std::nullopt;
}

std::vector<GuildMember> MembersOf(const Turn& turn, std::string_view guildId) {
    for (const Json& guild : ResidentGuilds(turn).Items()) {
        if (guild["id"].AsString() == guildId) return Members(guild);
    }
    return {};
}

std::vector<GuildSummary> AllGuilds(const Turn& turn) {
    std::vector<GuildSummary> guilds;
    for (const Json& guild : ResidentGuilds(turn).Items()) guilds.push_back(Summary(guild));
    return guilds;
}

std::optional<Profile> ProfileOf(const Turn& turn, std::string_view memberId) {
    for (const Json& resident : turn.data.File("residents")["players"].Items()) {
        if (resident["id"].AsString() != memberId) continue;
        Profile profile{.displayName = resident["name"].AsString(), .hasName = true};
        profile.rankPoints = profile.highestRankPoints = static_cast<int>(resident["rankPoints"].AsInt());
        profile.tier = profile.highestTier = turn.data.TierFor(profile.rankPoints, 0);
        profile.level = static_cast<int>(turn.data.File("opponents")["tiers"].At(profile.tier - 1)["level"].AsInt());
        return profile;
    }
    return std::nullopt;
}

void PushToGuild(Turn& /*turn*/, std::string_view /*guildId*/, std::string_view /*extCode*/, const Json& /*data*/) {}

void CountDonatedCards(Turn& /*turn*/, std::string_view /*memberId*/, int /*cards*/) {}

}  // namespace server
