#pragma once

#include <string>
#include <string_view>

#include "server/rules/guilds.h"

// The comet that a guild fills together: each week from Tuesday to Sunday, by ranked battles.
namespace server {

// The events that a member must know of: the oldest whose comet waits for him, the last, the running and the next one.
Json DescribeCometEvents(Turn& turn, std::string_view guildId, std::string_view memberId);
// What he has brought. Of himself a player hears of the comet that waits for him, and of others of the newest event.
Json DescribeCometPart(Turn& turn, std::string_view guildId, std::string_view memberId, bool toHimself);

}  // namespace server
