#include "server/play/feature.h"
#include "server/rules/guilds/records.h"

namespace server {
namespace {

Json GetPlayerStats(Call& call) {
    if (call.Text("id") != call.player.Id()) throw Refusal("NOT_ALLOWED");
    const Profile profile = call.player.Load();
    const Json stats = Json::Object({{"level", profile.level},
                                     {"xp", profile.xp},
                                     {"rankPoints", profile.rankPoints},
                                     {"tier", profile.tier},
                                     {"played", profile.won + profile.lost + profile.tied},
                                     {"won", profile.won},
                                     {"lost", profile.lost},
                                     {"tied", profile.tied},
                                     {"desyncs", profile.desyncs},
                                     {"disconnects", profile.disconnects},
                                     {"ownedUnitCount", call.player.Cards().size()}});
    return Json::Object({{"playerStats", stats}});
}

// --- Of others, residents too: what these answers name, and nothing more

Json GetSocialProfile(Call& call) {
    const std::string& id = call.Text("targetPlayerId");
    const Json player = DescribePlayerFor(call, call.player.Id(), id);
    if (player.IsNull()) throw Refusal("UNKNOWN_PLAYER");
    Json answer = Json::Object({{"socialPlayer", player}});
    if (const auto membership = GuildOf(call, id)) {
        answer["guildProfile"] = DescribeProfile(call, *FindGuild(call, membership->guild.id));
    }
    return answer;
}

Json GetPlayerDataOfOther(Call& call) {
    const std::string& id = call.Text("targetPlayerId");
    const std::optional<Profile> profile = ProfileOf(call, id);
    if (!profile) throw Refusal("UNKNOWN_PLAYER");
    const bool isPlayer = Player::Exists(call, id);
    const size_t cardsOfResident =
        call.data.Cards().size() * static_cast<size_t>(profile->tier) / call.data.TierCount();
    const Json data = Json::Object({{"xp", profile->xp},
                                    {"level", profile->level},
                                    {"rankPoints", profile->rankPoints},
                                    {"tier", profile->tier},
                                    {"won", profile->won},
                                    {"lost", profile->lost},
                                    {"tied", profile->tied},
                                    {"winStreak", profile->winStreak},
                                    {"loseStreak", profile->loseStreak},
                                    {"hasName", profile->hasName || id != call.player.Id()},
                                    {"displayName", profile->displayName},
                                    {"highestTier", profile->highestTier},
                                    {"highestRankPoints", profile->highestRankPoints},
                                    {"ownedUnitCount", isPlayer ? Player(call, id).Cards().size() : cardsOfResident}});
    const Json presence = DescribePlayerFor(call, call.player.Id(), id)["presence"];
    return Json::Object({{"playerData", data}, {"currentPresence", presence}});
}

// --- For developers

// The client adds a level-up's reward to its balances itself.
void PushWithoutCurrencies(Player& player) {
    Json playerData = player.PlayerData();
    playerData.Erase("currencies");
    player.Push("playerData", Json::Object({{"playerData", playerData}}));
}

Json AwardXp(Call& call) {
    const Json levelUp = call.player.GrantXp(call.Int("xp"));
    if (!levelUp.IsNull()) TellOfMember(call, call.player.Id());
    PushWithoutCurrencies(call.player);
    return levelUp.IsNull() ? Json() : Json::Object({{"playerLevelUp", levelUp}});
}

Json AwardRankPoints(Call& call) {
    call.player.SetRankPoints(call.player.Load().rankPoints + call.Int("rankPoints"));
    PushWithoutCurrencies(call.player);
    return {};
}

}  // namespace

Feature ProfilesFeature() {
    return {
        .name = "profiles",
        .rules = {{"PlayerStats_Get", {Attribute::Text("id")}, GetPlayerStats},
                  {"Player_GetSocialProfile", {Attribute::Text("targetPlayerId")}, GetSocialProfile},
                  {"PlayerStats_GetPlayerData", {Attribute::Text("targetPlayerId")}, GetPlayerDataOfOther},
                  {"DEV_AwardXP", {Attribute::Int("xp", 0, INT32_MAX)}, AwardXp, Rule::Access::Development},
                  {"DEV_AwardRankPoints",
                   {Attribute::Int("rankPoints", INT32_MIN, INT32_MAX)},
                   AwardRankPoints,
                   Rule::Access::Development}},
        .tables = Player::Tables(),
    };
}

}  // namespace server
