#include "server/play/feature.h"
#include "server/rules/feeds.h"
#include "server/rules/guilds/membership.h"

// The players' last battles, which can be watched again and shown to the guild.
namespace server {
namespace {

Json DescribeForFeed(const SettledBattle& battle) {
    Json described = Json::Object({{"shared", false},
                                   {"sessionId", battle.sessionId},
                                   {"winnerIndex", -1},
                                   {"matchTier", battle.tier},
                                   {"arenaEnvOverride", battle.specialArena},
                                   {"views", 0}});
    for (size_t place = 0; place < battle.sides.size(); ++place) {
        const SettledBattle::Side& side = battle.sides[place];
        if (side.outcome == Outcome::Win) described["winnerIndex"] = place;
        described["players"].Add(side.id);
        described["playerDisplayNames"].Add(side.name);
        described["playerGuildNames"].Add(side.guild);
        described["playerRanks"].Add(side.rankPoints);
        described["scores"].Add(side.score);
    }
    return described;
}

void PostBattle(Turn& turn, Player& player, const SettledBattle& battle, Json& /*matchResult*/) {
    const bool againstComputer = battle.Other().id == SettledBattle::kComputerId;
    // Who leaves the computer alone has recorded nothing that could be watched.
    if (!battle.counts || (againstComputer && battle.leftEarly)) return;
    PostToFeed(turn, {Feed::Type::Player, player.Id()},
               {.type = "match",
                .playerId = player.Id(),
                .playerName = battle.Own().name,
                .payload = DescribeForFeed(battle)});
    if (!againstComputer) return;
    turn.AfterCommit([&world = turn.world, id = player.Id(), sessionId = battle.sessionId] {
        world.lobby.awaitedReplays[id] = sessionId;
    });
}

FeedEvent BattleIn(const Turn& turn, const Feed& feed, std::string_view eventId) {
    std::optional<FeedEvent> event = FindFeedEvent(turn, feed, eventId);
    if (!event || event->type != "match") throw GuildRefusal("BATTLE_GONE");
    return *std::move(event);
}

Json ShareBattle(Call& call) {
    const std::optional<GuildMembership> own = GuildOf(call, call.player.Id());
    if (!own) throw GuildRefusal("GUILD_NOT_IN_ONE");
    FeedEvent battle = BattleIn(call, {Feed::Type::Player, call.player.Id()}, call.Text("feedEventId"));
    if (battle.payload["shared"].AsBool()) throw GuildRefusal("BATTLE_ALREADY_SHARED");
    RefuseIfTooFast(call);
    battle.payload["shared"] = true;
    ChangeFeedEvent(call, battle.id, battle.payload);
    battle.time = battle.expiresAt = 0;  // from now on, for a week
    PostToFeed(call, {Feed::Type::Guild, own->guild.id}, battle);
    return {};
}

Json CountView(Call& call) {
    const std::optional<GuildMembership> own = GuildOf(call, call.player.Id());
    if (!own || own->guild.id != call.Text("guildFeedId")) throw Refusal("NOT_ALLOWED");
    FeedEvent battle = BattleIn(call, {Feed::Type::Guild, own->guild.id}, call.Text("feedEventId"));
    RefuseIfTooFast(call);
    battle.payload["views"] = battle.payload.Get("views").AsInt() + 1;
    ChangeFeedEvent(call, battle.id, battle.payload);
    return {};
}

}  // namespace

Feature SharedBattlesFeature() {
    return {
        .name = "shared battles",
        .rules = {{"Feeds_ShareReplay", {Attribute::Text("feedEventId")}, ShareBattle},
                  {"Feeds_MarkReplayAsViewed",
                   {Attribute::Text("guildFeedId"), Attribute::Text("feedEventId")},
                   CountView}},
        .onBattleSettled = PostBattle,
    };
}

}  // namespace server
