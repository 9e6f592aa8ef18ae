#include "server/rules/feeds.h"

// There are no feeds yet.
namespace server {

std::string PostToFeed(Turn& /*turn*/, const Feed& /*feed*/, FeedEvent /*event*/) {
    return {};
}

void ChangeFeedEvent(Turn& /*turn*/, std::string_view /*eventId*/, const Json& /*payload*/) {}

void RemoveFeedEvent(Turn& /*turn*/, std::string_view /*eventId*/) {}

std::vector<FeedEvent> EventsOf(const Turn& /*turn*/, const Feed& /*feed*/) {
    return {};
}

std::optional<FeedEvent> FindFeedEvent(const Turn& /*turn*/, const Feed& /*feed*/, std::string_view /*eventId*/) {
    return std::nullopt;
}

}  // namespace server
