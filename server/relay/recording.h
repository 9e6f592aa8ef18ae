#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "server/match_rooms.h"
#include "services/json.h"
#include "services/net_data.h"

namespace server {

// The replay of an online match: the same document that a client writes of a match against the computer.
class Recording {
public:
    struct Ending {
        int winnerPeerId = -1;
        int frames = 0;
        std::array<int, 2> scores{};
        bool desynced = false;
    };

    Recording(const RoomOrder& order, std::int64_t utcMilliseconds);
    void AddCommand(const services::NetData& command);
    void AddHashes(int frame, const std::array<std::int32_t, 2>& hashes);
    std::string Finish(const Ending& ending);

private:
    services::Json m_document;
    std::array<services::Json, 2> m_players;
};

}  // namespace server
