#pragma once

#include "server/play/feature.h"

namespace server {

Json SignIn(Call& call, const Player& player, bool isNew);  // the answer of every sign-in
// Not too long, and without control characters. A name that a player chose must be long enough, too.
bool IsShowableName(const GameData& data, std::string_view name);

}  // namespace server
