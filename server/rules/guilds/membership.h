#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "server/data/guild_words.h"
#include "server/play/feature.h"
#include "server/rules/guilds.h"

// Guilds as the database has them, and all that changes who is in one. Each change tells the members, and stands in the
// feeds.
namespace server {

struct GuildSettings {
    std::string name;
    std::string description;
    std::string emblem;
    int leastPoints = 0;  // which one needs to join
    bool isPrivate = false;
};

struct Guild : GuildSettings {
    std::string id;
    int64_t created = 0;

    GuildSummary Summary() const { return {id, name, emblem}; }
};

// Why somebody is refused, in words that clients show: "STR_USER_ERROR_GUILD_FULL".
Refusal GuildRefusal(std::string_view code);

// Whoever changes something that all members are told of: some at once, then one a second.
void RefuseIfTooFast(Call& call);

std::optional<Guild> FindGuild(const Turn& turn, std::string_view guildId);
Guild GuildThatExists(const Turn& turn, std::string_view guildId);  // or refuses
bool IsFull(const Turn& turn, std::string_view guildId);

// By one of the matrices that clients are sent.
bool IsPermitted(const GameData& data, std::string_view matrix, GuildRole role, std::string_view what);
GuildMembership MembershipAllowedTo(Call& call, GuildAction action);  // the caller's, or refuses
// A member of the caller's guild whom he may treat so: of a lower role. Or refuses.
GuildMember MemberBelow(Call& call, const GuildMembership& own, std::string_view memberId);

Guild Found(Turn& turn, std::string_view founderId, const GuildSettings& settings);
void SaveSettings(Turn& turn, const Guild& guild, std::string_view byWhom);
void Enter(Turn& turn, const Guild& guild, std::string_view memberId);

enum class Departure { Left, Kicked };
// Who follows a leader is a person before any resident, the next in role, then who has been a member longest. The guild
// ends with its last member.
void Depart(Turn& turn, const GuildMembership& membership, std::string_view memberId, Departure how);
void Disband(Turn& turn, const GuildSummary& guild, std::string_view byWhom);

// There is one leader and one co-leader: the one before goes a step down.
void GiveRole(Turn& turn, std::string_view guildId, const GuildMember& member, GuildRole role,
              std::string_view actingId);

std::vector<Sql> GuildTables();
void AddGuildsOfResidents(World& world);  // those that are missing, unless players have taken the name

}  // namespace server
