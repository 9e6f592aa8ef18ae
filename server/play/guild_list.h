#pragma once

#include <cstdint>
#include <string>

namespace server {

// What a guild's members have reached together.
struct GuildFigures {
    int members = 0;
    int64_t seenAt = 0;  // when one who is no resident joined or was last there
    int64_t rankPoints = 0;
    int won = 0, lost = 0, tied = 0;  // ranked matches
    int AverageRankPoints() const { return members == 0 ? 0 : static_cast<int>(rankPoints / members); }
};

struct ListedGuild {
    std::string id;
    int leastPoints = 0;  // which one needs to join
    GuildFigures figures;
};

}  // namespace server
