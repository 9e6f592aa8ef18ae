#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace server {

// What a guild's members have reached together.
struct GuildFigures {
    int members = 0;
    int people = 0;  // who are no residents, and joined or were last there within two weeks
    int64_t rankPoints = 0;
    int won = 0, lost = 0, tied = 0;  // ranked matches
    int AverageRankPoints() const { return members == 0 ? 0 : static_cast<int>(rankPoints / members); }
};

struct ListedGuild {
    std::string id;
    int leastPoints = 0;  // which one needs to join
    GuildFigures figures;
};

// All guilds, in memory: ask by `AllGuilds`, in server/rules/guilds/list.h.
struct GuildList {
    std::vector<ListedGuild> guilds;
    std::optional<int64_t> reckonedAt;  // on the steady clock
};

}  // namespace server
