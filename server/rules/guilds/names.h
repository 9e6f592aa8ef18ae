#pragma once

#include <string>
#include <string_view>

#include "server/play/turn.h"

// The words that players choose for a guild.
namespace server {

std::string NameKey(std::string_view name);  // alike for names that count as the same
bool IsGuildName(const GameData& data, std::string_view name);
bool IsGuildDescription(const GameData& data, std::string_view description);
// Of a guild that has that emblem now; empty for a new one. A special effect can be kept, but not chosen.
bool IsGuildEmblem(std::string_view code, std::string_view emblemBefore);

}  // namespace server
