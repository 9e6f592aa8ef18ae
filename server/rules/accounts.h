#pragma once

#include "server/play/feature.h"

namespace server {

bool IsInvisible(char32_t character);  // spaces, marks without a picture of their own, letters drawn as nothing

Json SignIn(Call& call, const Player& player, bool isNew);  // the answer of every sign-in
bool IsShowableName(const GameData& data,
                    std::string_view name);  // short enough, no control characters; seen, if not empty
bool IsPlayerName(const GameData& data, std::string_view name);  // long enough, too, as those that players choose

}  // namespace server
