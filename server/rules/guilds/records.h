#pragma once

#include <string_view>

#include "server/rules/guilds/membership.h"

// What clients are told of guilds and their members.
namespace server {

Json DescribeProfile(const Turn& turn, const Guild& guild);
Json DescribeProfile(const Turn& turn, const Guild& guild, const GuildFigures& figures);
// With the members and the comet's events as that member sees them. Nobody else is told of them.
Json DescribeGuildFor(Turn& turn, const Guild& guild, std::string_view memberId);
// As another player sees him, or as he sees himself. Null for nobody.
Json DescribePlayerFor(Turn& turn, std::string_view viewerId, std::string_view playerId);

void TellProfile(Turn& turn, const Guild& guild);  // as "guildProfileUpdate"
// Once at the end, however much has changed.
void TellGuild(Turn& turn, std::string_view guildId);  // all of it, as "guildUpdate"
// His figures, as "socialPlayerUpdate". That marks him as seen, so it is told only while he is there.
void TellOfMember(Turn& turn, std::string_view memberId);

}  // namespace server
