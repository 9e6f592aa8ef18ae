#include "server/rules/feeds.h"

#include "server/data/day.h"
#include "server/play/feature.h"
#include "server/rules/guilds/membership.h"
#include "server/rules/replays.h"

namespace server {
namespace {

constexpr int64_t kEventStays = 7 * kMillisecondsADay;
constexpr int64_t kMostEvents = 100;  // of a player, and said in a guild
constexpr int64_t kMostNews = 20;     // of a guild: who came, went, or has another name or role

struct StoredEvent {
    Feed feed;
    FeedEvent event;
};

StoredEvent ReadEvent(const Row& row) {
    const auto type = static_cast<Feed::Type>(row.Int(0));
    return {{type, row.Text(1)},
            {.type = row.Text(3),
             .playerId = row.Text(4),
             .playerName = row.Text(5),
             .payload = Json::Parse(row.Text(6)).value_or(Json::Object()),
             .expiresAt = row.Int(8),
             .time = row.Int(7),
             .id = row.Text(2)}};
}

bool MaySee(const GameData& data, GuildRole role, std::string_view eventType) {
    return IsPermitted(data, "feedPermissionMatrix", role, eventType);
}

Json DescribeFeedEvent(const FeedEvent& event) {
    return Json::Object({{"id", event.id},
                         {"type", event.type},
                         {"playerId", event.playerId},
                         {"playerName", event.playerName},
                         {"time", event.time},
                         {"expireAt", event.expiresAt},
                         {"payload", event.payload}});
}

Json DescribeChange(const StoredEvent& stored, bool deleted) {
    return Json::Object({{"feedType", stored.feed.type == Feed::Type::Guild ? "guild" : "player"},
                         {"feedId", stored.feed.ownerId},
                         {"deleted", deleted},
                         {"event", DescribeFeedEvent(stored.event)}});
}

void PushChange(Turn& turn, const StoredEvent& stored, bool deleted) {
    if (stored.feed.type == Feed::Type::Player) {
        return turn.Push(stored.feed.ownerId, "FeedEvent", DescribeChange(stored, deleted));
    }
    for (const GuildMember& member : MembersOf(turn, stored.feed.ownerId)) {
        if (member.isResident || !MaySee(turn.data, member.role, stored.event.type)) continue;
        turn.Push(member.id, "FeedEvent", DescribeChange(stored, deleted));
    }
}

void RemoveStored(Turn& turn, const StoredEvent& stored) {
    turn.database.Run("DELETE FROM feed_events WHERE id = ?", {stored.event.id});
    // Nobody can watch it any more, and of those who never return they would fill the disk.
    if (const Json* const sessionId = stored.event.payload.Find("sessionId")) ForgetReplay(turn, sessionId->AsString());
    PushChange(turn, stored, true);
}

std::optional<StoredEvent> FindStored(const Turn& turn, std::string_view eventId) {
    const std::optional<Row> row = turn.database.First(
        R"(SELECT owner_type, owner, id, type, player, player_name, payload, time, expires_at FROM feed_events
            WHERE id = ?)",
        {eventId});
    return row ? std::optional(ReadEvent(*row)) : std::nullopt;
}

void RemoveEach(Turn& turn, const std::vector<Row>& rows) {
    for (const Row& row : rows) RemoveStored(turn, ReadEvent(row));
}

// Those that wait for an answer never give way, nor do those that stay for good.
void MakeRoomForPlayer(Turn& turn, const std::string& playerId) {
    RemoveEach(turn, turn.database.All(
                         R"(SELECT owner_type, owner, id, type, player, player_name, payload, time, expires_at
                             FROM feed_events WHERE owner_type = 0 AND owner = ? AND expires_at < ?
                                  AND type NOT IN ('membershipInvite', 'cardDonationRequest')
                             ORDER BY rowid DESC LIMIT -1 OFFSET ?)",
                         {playerId, FeedEvent::kStays, kMostEvents}));
}

// Whatever others do, nobody loses his last words: news give way to news alone, and words first those of who has left,
// then those of who has most.
void MakeRoomInGuild(Turn& turn, const std::string& guildId) {
    RemoveEach(turn, turn.database.All(
                         R"(SELECT owner_type, owner, id, type, player, player_name, payload, time, expires_at
                             FROM feed_events WHERE owner_type = 1 AND owner = ? AND expires_at < ?
                                  AND type NOT IN ('membershipInvite', 'cardDonationRequest', 'chat', 'match')
                             ORDER BY rowid DESC LIMIT -1 OFFSET ?)",
                         {guildId, FeedEvent::kStays, kMostNews}));
    RemoveEach(turn, turn.database.All(
                         R"(SELECT owner_type, owner, id, type, player, player_name, payload, time, expires_at
                             FROM feed_events WHERE owner_type = 1 AND owner = ?1 AND type IN ('chat', 'match')
                             ORDER BY player IN (SELECT member FROM guild_members WHERE guild = ?1) DESC,
                                      count(*) OVER (PARTITION BY player), rowid DESC LIMIT -1 OFFSET ?2)",
                         {guildId, kMostEvents}));
}

// A badge counts events of feeds that nobody looks at, so clients are told of each. Never of all at once: after a night
// without a server everybody would wait for half a minute. The latest first: no client has seen what expired meanwhile.
void RemoveExpiredEvents(World& world) {
    if (!world.HasChanged("second of the feeds", std::to_string(world.Now() / 1000))) return;
    if (!world.database.First("SELECT 1 FROM feed_events WHERE expires_at <= ?", {world.Now()})) return;
    Turn turn(world);
    for (const Row& row : turn.database.All(
             R"(SELECT owner_type, owner, id, type, player, player_name, payload, time, expires_at FROM feed_events
                 WHERE expires_at <= ? ORDER BY expires_at DESC LIMIT 20)",
             {turn.now})) {
        RemoveStored(turn, ReadEvent(row));
    }
    turn.Commit();
}

// The player's own feed, or his guild's as far as his role may see it.
Json GetFeed(Call& call) {
    const std::string& type = call.Text("feedType");
    const std::optional<GuildMembership> own = GuildOf(call, call.player.Id());
    const bool isGuilds = type == "guild" && own && own->guild.id == call.Text("feedId");
    if (!isGuilds && (type != "player" || call.Text("feedId") != call.player.Id())) throw Refusal("NOT_ALLOWED");
    Json events = Json::Array();
    for (const FeedEvent& event :
         EventsOf(call, {isGuilds ? Feed::Type::Guild : Feed::Type::Player, call.Text("feedId")})) {
        if (!isGuilds || MaySee(call.data, own->role, event.type)) events.Add(DescribeFeedEvent(event));
    }
    // A challenge lives in the lobby, and the push that told of it may have been lost.
    for (const auto& [id, invitation] : call.world.lobby.invitations) {
        const bool isOpen = !invitation.accepted && invitation.expiresAt > call.now;
        if (!isGuilds && isOpen && invitation.invited == call.player.Id()) events.Add(invitation.event);
    }
    return Json::Object(
        {{"feedData", Json::Object({{"feedType", type}, {"feedId", call.Text("feedId")}, {"events", events}})}});
}

}  // namespace

std::string PostToFeed(Turn& turn, const Feed& feed, FeedEvent event) {
    const bool isResidents = feed.type == Feed::Type::Player && !Player::Exists(turn, feed.ownerId);
    if (isResidents) return {};
    event.id = NewId();
    if (event.time == 0) event.time = turn.now;
    if (event.expiresAt == 0) event.expiresAt = turn.now + kEventStays;
    turn.database.Run("INSERT INTO feed_events VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)",
                      {event.id, static_cast<int>(feed.type), feed.ownerId, event.type, event.playerId,
                       event.playerName, event.payload.ToText(), event.time, event.expiresAt});
    PushChange(turn, {feed, event}, false);
    feed.type == Feed::Type::Guild ? MakeRoomInGuild(turn, feed.ownerId) : MakeRoomForPlayer(turn, feed.ownerId);
    return event.id;
}

void ChangeFeedEvent(Turn& turn, std::string_view eventId, const Json& payload) {
    std::optional<StoredEvent> stored = FindStored(turn, eventId);
    if (!stored) return;
    turn.database.Run("UPDATE feed_events SET payload = ? WHERE id = ?", {payload.ToText(), eventId});
    stored->event.payload = payload;
    PushChange(turn, *stored, false);
}

void RemoveFeedEvent(Turn& turn, std::string_view eventId) {
    if (const std::optional<StoredEvent> stored = FindStored(turn, eventId)) RemoveStored(turn, *stored);
}

std::vector<FeedEvent> EventsOf(const Turn& turn, const Feed& feed) {
    std::vector<FeedEvent> events;
    for (const Row& row : turn.database.All(
             R"(SELECT owner_type, owner, id, type, player, player_name, payload, time, expires_at FROM feed_events
                 WHERE owner_type = ? AND owner = ? AND expires_at > ? ORDER BY time, rowid)",
             {static_cast<int>(feed.type), feed.ownerId, turn.now})) {
        events.push_back(ReadEvent(row).event);
    }
    return events;
}

std::optional<FeedEvent> FindFeedEvent(const Turn& turn, const Feed& feed, std::string_view eventId) {
    const std::optional<StoredEvent> stored = FindStored(turn, eventId);
    const bool isThere = stored && stored->feed.type == feed.type && stored->feed.ownerId == feed.ownerId &&
                         stored->event.expiresAt > turn.now;
    return isThere ? std::optional(stored->event) : std::nullopt;
}

void ShowFeedByRole(Turn& turn, std::string_view guildId, std::string_view memberId, GuildRole before,
                    GuildRole after) {
    const Feed feed{Feed::Type::Guild, std::string(guildId)};
    for (const FeedEvent& event : EventsOf(turn, feed)) {
        const bool may = MaySee(turn.data, after, event.type);
        if (may == MaySee(turn.data, before, event.type)) continue;
        turn.Push(std::string(memberId), "FeedEvent", DescribeChange({feed, event}, !may));
    }
}

Feature FeedsFeature() {
    return {
        .name = "feeds",
        .rules = {{"Feeds_Get", {Attribute::Text("feedId"), Attribute::Text("feedType")}, GetFeed}},
        .tables = {R"(CREATE TABLE feed_events (id TEXT PRIMARY KEY, owner_type INTEGER, owner TEXT, type TEXT,
                       player TEXT, player_name TEXT, payload TEXT, time INTEGER, expires_at INTEGER))",
                   "CREATE INDEX feed_events_by_owner ON feed_events (owner_type, owner)",
                   "CREATE INDEX feed_events_by_expiry ON feed_events (expires_at)",
                   "CREATE INDEX feed_events_by_replay ON feed_events (json_extract(payload, '$.sessionId'))"},
        .onTick = RemoveExpiredEvents,
    };
}

}  // namespace server
