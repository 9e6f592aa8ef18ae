#pragma once

#include <string_view>
#include <vector>

#include "server/play/turn.h"

// All guilds with their figures. To add them up takes long among many, so one list serves whoever asks.
namespace server {

GuildFigures FiguresOf(const Turn& turn, std::string_view guildId);  // at this moment

// The best first, as their board has them. At most ten seconds old; but a guild that `ListAnew` has named since is as
// it is now.
const std::vector<ListedGuild>& AllGuilds(const Turn& turn);
void ListAnew(Turn& turn, std::string_view guildId);  // founded, changed or ended

}  // namespace server
