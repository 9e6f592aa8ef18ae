#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "game/core/messages/listening.h"
#include "game/core/services/provider.h"
#include "game/online/requests/base_request.h"
#include "game/online/requests/retried_fetch.h"
#include "game/player/model/player_manager.h"
#include "game/social/model/feeds/feed.h"
#include "services/backend/messages.h"

// --- Requests and pushes

struct GetFeedRequest : BaseRequest {
    GetFeedRequest(const std::string& feedId, const std::string& feedType) : BaseRequest("Feeds_Get") {
        SetEventAttribute("feedId", feedId);
        SetEventAttribute("feedType", feedType);
    }
};
struct ReceivedFeed {
    struct FeedData {
        void Fields(RecordFields& field) { field("feedType", feedType)("feedId", feedId)("events", events); }

        std::string feedType, feedId;
        std::vector<services::Json> events;  // read one by one: a broken one must not hide the others
    };
    void Fields(RecordFields& field) { field("feedData", feedData); }

    std::optional<FeedData> feedData;
};
using GetFeedResponse = ResponseOf<ReceivedFeed>;

struct Feeds_PostGuildChatRequest : BaseRequest {
    explicit Feeds_PostGuildChatRequest(const std::string& message) : BaseRequest("Feeds_PostGuildChat") {
        SetEventAttribute("message", message);
    }
};
struct Feeds_MarkReplayAsViewedRequest : BaseRequest {
    Feeds_MarkReplayAsViewedRequest(const std::string& guildFeedId, const std::string& feedEventId)
        : BaseRequest("Feeds_MarkReplayAsViewed") {
        SetEventAttribute("guildFeedId", guildFeedId);
        SetEventAttribute("feedEventId", feedEventId);
    }
};
struct Feeds_ShareReplayRequest : BaseRequest {
    explicit Feeds_ShareReplayRequest(const std::string& feedEventId) : BaseRequest("Feeds_ShareReplay") {
        SetEventAttribute("feedEventId", feedEventId);
    }
};

struct ChangedFeedEvent {
    void Fields(RecordFields& field) {
        field("feedType", feedType)("feedId", feedId)("deleted", deleted)("event", event);
    }

    std::string feedType, feedId;
    bool deleted = false;
    std::optional<FeedEventData> event;
};
using FeedEventMessage = BaseMessage<ChangedFeedEvent>;  // "FeedEvent"

// Keeps the feeds of the player and his guild as the backend has them, and posts what he writes.
class ActivityFeedProvider : public QM::Provider<ActivityFeedProvider> {
public:
    static void Describe(engine::TypeBuilder<ActivityFeedProvider>& type);

    static constexpr const char* c_feedTypePlayer = "player";
    static constexpr const char* c_feedTypeGuild = "guild";

    // The line comes back as an event of the guild's feed. False: it isn't sent, and the callback never runs, as also
    // for a player who logs out meanwhile.
    bool PostGuildChatMessage(const std::string& message, std::function<void(bool success)> callback);
    static std::chrono::milliseconds GetActivityAge(std::int64_t activityTimeStampMillis);

    bool ShouldRun() const override;
    void BeginPerformOperation() override;
    void PerformOperation() override;
    void EndPerformOperation() override;

private:
    using Self = ActivityFeedProvider;

    void Fetch(RetriedFetch Self::*feed, const std::string& feedId, const char* feedType);
    void OnFeed(RetriedFetch& feed, const services::BackendAnswer& answer);
    void OnServerMessage(const services::ScriptMessage& message);
    void OnPlayerGuildStateChanged();

    struct PostedLine {
        std::string guildId;
        std::string words;
        std::set<std::string> earlierEvents;  // in which the player has said the same before
        std::weak_ptr<PlayerData> player;
        std::function<void(bool success)> callback;
    };
    void LookForUnanswered();

    RetriedFetch m_ownFeed, m_guildFeed;
    bool m_isPostingChatMessage = false;
    std::vector<PostedLine> m_unanswered;  // the guild's next feed tells whether they have arrived
    int m_run = 0;                         // tells the answers of an earlier run from this one's
    QM::Listening m_listening;
};
