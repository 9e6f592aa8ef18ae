#pragma once

#include <string_view>

#include "server/play/turn.h"

// Who has asked to join a guild, and whom one has invited. The events that show it go with each of these.
namespace server {

void WithdrawRequestsOf(Turn& turn, std::string_view memberId);  // also what he is invited to
void WithdrawRequestsTo(Turn& turn, std::string_view guildId);
void RememberSentAway(Turn& turn, std::string_view memberId, std::string_view guildId);  // for a day he has to ask

}  // namespace server
