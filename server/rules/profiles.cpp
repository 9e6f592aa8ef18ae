#include "server/play/feature.h"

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

// The client adds a level-up's reward to its balances itself.
void PushWithoutCurrencies(Player& player) {
    Json playerData = player.PlayerData();
    playerData.Erase("currencies");
    player.Push("playerData", Json::Object({{"playerData", playerData}}));
}

Json AwardXp(Call& call) {
    const Json levelUp = call.player.GrantXp(call.Int("xp"));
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
                  {"DEV_AwardXP", {Attribute::Int("xp", 0, INT32_MAX)}, AwardXp, Rule::Access::Development},
                  {"DEV_AwardRankPoints",
                   {Attribute::Int("rankPoints", INT32_MIN, INT32_MAX)},
                   AwardRankPoints,
                   Rule::Access::Development}},
        .tables = Player::Tables(),
    };
}

}  // namespace server
