#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "server/rules/guilds.h"

// What has happened to a player, or in a guild: lists of events, which clients show. Whoever may see an event gets each
// change of it as a push "FeedEvent".
namespace server {

struct Feed {
    enum class Type { Player, Guild };

    Type type = Type::Player;
    std::string ownerId;
};

struct FeedEvent {
    static constexpr int64_t kStays = 9'000'000'000'000;  // as `expiresAt`: neither time nor newer events remove it

    std::string type = {};      // "guild", "membershipInvite", ...
    std::string playerId = {};  // whom it is about
    std::string playerName = {};
    Json payload = Json::Object();
    int64_t expiresAt = 0;  // 0: after a week
    int64_t time = 0;       // 0: now
    std::string id = {};    // set by posting it; no event of any feed has the same
};

std::string PostToFeed(Turn& turn, const Feed& feed, FeedEvent event);  // its id
// These do nothing once it is gone.
void ChangeFeedEvent(Turn& turn, std::string_view eventId, const Json& payload);
void RemoveFeedEvent(Turn& turn, std::string_view eventId);

std::vector<FeedEvent> EventsOf(const Turn& turn, const Feed& feed);  // oldest first, of all kinds
std::optional<FeedEvent> FindFeedEvent(const Turn& turn, const Feed& feed, std::string_view eventId);

// Who gets another role sees other kinds in the guild's feed.
void ShowFeedByRole(Turn& turn, std::string_view guildId, std::string_view memberId, GuildRole before, GuildRole after);

}  // namespace server
