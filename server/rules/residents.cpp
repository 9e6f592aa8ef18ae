#include "server/rules/residents.h"

#include <algorithm>
#include <set>

#include "server/play/feature.h"
#include "server/rules/accounts.h"
#include "server/rules/guilds/names.h"

namespace server {
namespace {

void CheckPlayers(const DataCheck& players, const GameData& data) {
    std::set<std::string> ids;
    for (const DataCheck& player : players.Items()) {
        player["id"].Require(ids.insert(player["id"].Text()).second, "two residents have this id");
        player["name"].Require(IsPlayerName(data, player["name"].Text()), "no player can have this name");
        player["rankPoints"].Int(data.Tier(1)["rankPointsMin"].AsInt(), data.MaxRankPoints());
    }
    for (int tier = 1; tier <= data.TierCount(); ++tier) {
        players.Require(!ResidentsOfTier(data, tier).empty(), "tier " + std::to_string(tier) + " has no residents");
    }
}

void CheckGuilds(const DataCheck& guilds, const DataCheck& players, const GameData& data) {
    std::set<std::string> ids, members;
    const auto isResident = [&](const std::string& id) {
        return std::ranges::any_of(players.Value().Items(),
                                   [&](const Json& one) { return one["id"].AsString() == id; });
    };
    for (const DataCheck& guild : guilds.Items()) {
        guild["id"].Require(ids.insert(guild["id"].Text()).second, "two guilds have this id");
        guild["name"].Require(IsGuildName(data, guild["name"].Text()), "no guild can have this name");
        guild["description"].Require(IsGuildDescription(data, guild["description"].Text()), "can't stand there");
        guild["emblem"].Require(IsGuildEmblem(guild["emblem"].Text(), guild["emblem"].Text()), "no emblem");
        guild["rankPointsMin"].Int();
        guild["isPrivate"].Bool();
        for (const auto& [role, residents] : guild["members"].Members()) {
            residents.Require(role == "Leader" || role == "CoLeader" || role == "Officer" || role == "Member",
                              "no such role");
            for (const DataCheck& member : residents.Items()) {
                member.Require(isResident(member.Text()), "no such resident");
                member.Require(members.insert(member.Text()).second, "is in a guild already");
            }
        }
        guild["members"]["Leader"].Items(1, 1);
    }
}

void CheckResidents(const DataCheck& file, const GameData& data) {
    CheckPlayers(file["players"], data);
    CheckGuilds(file["guilds"], file["players"], data);
}

}  // namespace

std::vector<const Json*> ResidentsOfTier(const GameData& data, int tier) {
    std::vector<const Json*> residents;
    for (const Json& resident : data.File("residents")["players"].Items()) {
        if (data.TierFor(static_cast<int>(resident["rankPoints"].AsInt()), 0) == tier) residents.push_back(&resident);
    }
    return residents;
}

Feature ResidentsFeature() {
    return {.name = "residents", .dataFile = "residents", .checkData = CheckResidents};
}

}  // namespace server
