#pragma once

#include <string_view>

#include "server/play/turn.h"

// All guilds with their figures: `World::guilds`, in the order of their board. To add them up takes long among many, so
// that is done when the server starts. From then on whatever changes one names it here.
namespace server {

GuildFigures FiguresOf(const Turn& turn, std::string_view guildId);  // at this moment

void ListAllGuilds(const Turn& turn);
void ListAnew(Turn& turn, std::string_view guildId);      // founded, changed or ended
void ListGuildOf(Turn& turn, std::string_view memberId);  // who has other points, or was there

}  // namespace server
