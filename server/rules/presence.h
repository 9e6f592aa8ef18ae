#pragma once

#include <string>

#include "server/rules/guilds.h"

// What the members of a guild are doing, for those who look at them.
namespace server {

struct Sighting {
    std::string presence;  // "FE", "MP", ...; "OFFLINE" for who is away
    int64_t time = 0;
};
Sighting LastSightingOf(const Turn& turn, const GuildMember& member);

}  // namespace server
