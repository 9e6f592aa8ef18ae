#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "server/play/player.h"

// Who is in which guild. Members are players and residents alike.
namespace server {

enum class GuildRole { Member, Officer, CoLeader, Leader };  // the numbers that clients know

struct GuildSummary {
    std::string id;
    std::string name;
    std::string emblem;
};

struct GuildMembership {
    GuildSummary guild;
    GuildRole role = GuildRole::Member;
    int64_t joinedAt = 0;
};

struct GuildMember {
    std::string id;
    bool isResident = false;
    GuildRole role = GuildRole::Member;
    int64_t joinedAt = 0;
};

std::optional<GuildMembership> GuildOf(const Turn& turn, std::string_view memberId);
std::vector<GuildMember> MembersOf(const Turn& turn, std::string_view guildId);  // as the clients list them

// Name, level and figures of a player or a resident; nothing for nobody.
std::optional<Profile> ProfileOf(const Turn& turn, std::string_view memberId);

void PushToGuild(Turn& turn, std::string_view guildId, std::string_view extCode, const Json& data);
void CountDonatedCards(Turn& turn, std::string_view memberId, int cards);  // in the guild's list of members

}  // namespace server
