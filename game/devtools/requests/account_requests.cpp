/*
 * Sends one guild chest request per win for the current user; a count of zero or less sends
 * nothing.
 */
#include "game/devtools/requests/account_requests.h"

#include <algorithm>

#include "game/online/requests/request_tracker.h"
#include "game/online/session/game_server_backend.h"

void ContributeToGuildChest(int numWins) {
    constexpr int c_most = 10;
    for (int win = 0; win < std::min(numWins, c_most); ++win) {
        GSRequestTracker::Send(Dev_ContributeToGuildChestRequest(GameServerBackend::Instance()->UserId()), {});
    }
}
