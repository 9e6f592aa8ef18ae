#include "game/social/model/feeds/activity_feed_provider.h"

#include <algorithm>
#include <utility>

#include "game/core/text/unicode.h"
#include "game/online/providers/client_compatibility_provider.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/online/requests/server_time.h"
#include "game/online/session/game_server_backend.h"
#include "game/online/session/server_message_provider.h"
#include "game/player/model/for_asker.h"
#include "game/social/model/guilds/guilds_provider.h"
#include "game/social/model/players/social_data_store.h"
#include "game/social/model/refusal.h"

void ActivityFeedProvider::Describe(engine::TypeBuilder<ActivityFeedProvider>& type) {
    type.Class<QM::Provider<ActivityFeedProvider>>("ActivityFeedProvider");
}

std::chrono::milliseconds ActivityFeedProvider::GetActivityAge(std::int64_t activityTimeStampMillis) {
    const auto age =
        ServerTime::UTCTimeNowOrOfDevice() - QM::DateTimeHelper::FromUnixTime_Milliseconds(activityTimeStampMillis);
    return std::max(std::chrono::duration_cast<std::chrono::milliseconds>(age), std::chrono::milliseconds::zero());
}

// --- Running

bool ActivityFeedProvider::ShouldRun() const {
    return ClientCompatibilityProvider::IsAuthenticatedAndCompatible();
}

void ActivityFeedProvider::BeginPerformOperation() {
    ++m_run;
    SocialDataStore::Instance()->ResetFeeds();
    m_isPostingChatMessage = false;
    m_ownFeed = m_guildFeed = {.isRequired = true, .retry = {}};
    ServerMessageProvider::AddServerMessageListener({this, &Self::OnServerMessage});
    Messaging::AddListener(Messages::OnPlayerGuildStateChanged, this, &Self::OnPlayerGuildStateChanged);
}

void ActivityFeedProvider::PerformOperation() {
    // Events are judged as they arrive: card requests by the catalogue, challenges by the deck.
    if (!GameConfigurationProvider::GotUnitDefs() || !PlayerManager::Player().HasReceivedDecks()) return;
    if (m_ownFeed.TakeIfDue()) Fetch(&Self::m_ownFeed, GameServerBackend::Instance()->UserId(), c_feedTypePlayer);
    if (m_guildFeed.TakeIfDue() && GuildsProvider::PlayerIsInGuild()) {
        Fetch(&Self::m_guildFeed, SocialDataStore::Instance()->CurrentGuildId(), c_feedTypeGuild);
    }
}

void ActivityFeedProvider::EndPerformOperation() {
    ++m_run;
    ServerMessageProvider::RemoveServerMessageListener({this, &Self::OnServerMessage});
    Messaging::RemoveListener(Messages::OnPlayerGuildStateChanged, this, &Self::OnPlayerGuildStateChanged);
    if (SocialDataStore::IsInstanceValid()) SocialDataStore::Instance()->ResetFeeds();
}

void ActivityFeedProvider::OnPlayerGuildStateChanged() {
    m_guildFeed = {.isRequired = true, .retry = {}};
}

// --- What comes from the backend

void ActivityFeedProvider::Fetch(RetriedFetch Self::*feed, const std::string& feedId, const char* feedType) {
    const auto onAnswer = [self = engine::Ref(this), run = m_run, feed](const services::BackendAnswer& answer) {
        if (self && self->m_run == run) self->OnFeed(self.Get()->*feed, answer);
    };
    GSRequestTracker::Send(GetFeedRequest(feedId, feedType), onAnswer, true);
}

void ActivityFeedProvider::OnFeed(RetriedFetch& feed, const services::BackendAnswer& answer) {
    const std::optional<ReceivedFeed> received = ScriptDataOf<ReceivedFeed>(answer);
    if (!received) return feed.retry.OnFailure();
    feed.retry.Reset();
    if (!received->feedData || received->feedData->events.empty()) return;
    const FeedType type = Feed::ParseFeedType(received->feedData->feedType);
    if (type == FeedType::Unknown) return;
    std::vector<FeedEventData> events;
    for (const services::Json& event : received->feedData->events) {
        if (std::optional<FeedEventData> read = TryReadRecord<FeedEventData>(event)) events.push_back(*std::move(read));
    }
    SocialDataStore::Instance()->UpdateFeedEvents(type, received->feedData->feedId, events);
}

void ActivityFeedProvider::OnServerMessage(const services::ScriptMessage& message) {
    if (message.ExtCode() != "FeedEvent") return;
    const std::optional<FeedEventMessage> push = TryReadRecord<FeedEventMessage>(message.body);
    if (!push || !push->data || !push->data->event) return;
    const FeedType type = Feed::ParseFeedType(push->data->feedType);
    if (type == FeedType::Unknown) return;
    SocialDataStore::Instance()->UpdateFeedEvent(type, push->data->feedId, *push->data->event, push->data->deleted);
}

// --- What the player writes

bool ActivityFeedProvider::PostGuildChatMessage(const std::string& message,
                                                std::function<void(bool success)> callback) {
    if (m_isPostingChatMessage || QM::TrimWhiteSpace(message).empty() || !GameServerBackend::IsSignedIn()) return false;
    m_isPostingChatMessage = true;
    const auto onAnswer = [self = engine::Ref(this), run = m_run, callback = std::move(callback)](
                              const PlayerDataPtr& asker, const services::BackendAnswer& answer) {
        if (self && self->m_run == run) self->m_isPostingChatMessage = false;
        if (!asker) return;
        TellWhyNot(answer);
        if (callback) callback(!answer.HasErrors());
    };
    GSRequestTracker::Send(Feeds_PostGuildChatRequest(message), ForAsker(onAnswer));
    return true;
}
