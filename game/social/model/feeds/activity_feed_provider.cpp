/*
 * Keeps the player's own feed and the guild's in SocialDataStore, and posts chat lines to the
 * guild. PerformOperation fetches a feed that is marked as required and due, while OnServerMessage
 * adds single events pushed in between. m_run changes at the start and end of each run, so that
 * answers to an earlier one can be told apart and dropped. A chat line whose post timed out waits
 * in m_unanswered until a fetched guild feed shows whether it arrived.
 */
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

namespace {

// The events in which the player has said just that.
std::set<std::string> OwnLinesSaying(const std::string& words, const std::string& guildId) {
    std::set<std::string> lines;
    const FeedPtr feed = SocialDataStore::Instance()->GetFeed(FeedType::Guild, guildId);
    if (!feed) return lines;
    for (const FeedEventPtr& event : feed->EventList()) {
        const auto* const line = dynamic_cast<const FeedEventChat*>(event.get());
        const bool isOwn = line && line->PlayerId() == GameServerBackend::Instance()->UserId();
        // The line was posted as typed, so it has to be trimmed here to match the trimmed words.
        if (isOwn && QM::TrimWhiteSpace(line->ChatMessage()) == words) lines.insert(line->EventId());
    }
    return lines;
}

}  // namespace

void ActivityFeedProvider::Describe(engine::TypeBuilder<ActivityFeedProvider>& type) {
    type.Class<QM::Provider<ActivityFeedProvider>>("ActivityFeedProvider");
}

std::chrono::milliseconds ActivityFeedProvider::GetActivityAge(std::int64_t activityTimeStampMillis) {
    const auto age =
        ServerTime::UTCTimeNowOrOfDevice() - QM::DateTimeHelper::FromUnixTime_Milliseconds(activityTimeStampMillis);
    // Never negative: if the clock runs 5 seconds behind an event's time stamp, the age is 0.
    return std::max(std::chrono::duration_cast<std::chrono::milliseconds>(age), std::chrono::milliseconds::zero());
}

// --- Running

bool ActivityFeedProvider::ShouldRun() const {
    return ClientCompatibilityProvider::IsAuthenticatedAndCompatible();
}

void ActivityFeedProvider::BeginPerformOperation() {
    ++m_run;
    SocialDataStore::Instance()->ResetFeeds();
    // An answer from the earlier run no longer clears this, as its number doesn't match. Left
    // raised, it would block all further posts.
    m_isPostingChatMessage = false;
    m_ownFeed = m_guildFeed = {.isRequired = true, .retry = {}};
    ServerMessageProvider::AddServerMessageListener({this, &Self::OnServerMessage});
    m_listening.To(Messages::OnPlayerGuildStateChanged, this, &Self::OnPlayerGuildStateChanged);
}

void ActivityFeedProvider::PerformOperation() {
    // Events are judged as they arrive: card requests by the catalogue, challenges by the deck.
    if (!GameConfigurationProvider::GotUnitDefs() || !PlayerManager::Player().HasReceivedDecks()) return;
    if (m_ownFeed.TakeIfDue()) Fetch(&Self::m_ownFeed, GameServerBackend::Instance()->UserId(), c_feedTypePlayer);
    // The mark is taken even without a guild. OnPlayerGuildStateChanged sets it again when that
    // changes.
    if (m_guildFeed.TakeIfDue() && GuildsProvider::PlayerIsInGuild()) {
        Fetch(&Self::m_guildFeed, SocialDataStore::Instance()->CurrentGuildId(), c_feedTypeGuild);
    }
}

void ActivityFeedProvider::EndPerformOperation() {
    ++m_run;
    ServerMessageProvider::RemoveServerMessageListener({this, &Self::OnServerMessage});
    m_listening.Stop();
    // The store may be gone by now, so it is asked for before it is used.
    if (SocialDataStore::IsInstanceValid()) SocialDataStore::Instance()->ResetFeeds();
}

void ActivityFeedProvider::OnPlayerGuildStateChanged() {
    // The new retry state keeps failures with the former guild from delaying this fetch.
    m_guildFeed = {.isRequired = true, .retry = {}};
}

// --- What comes from the backend

void ActivityFeedProvider::Fetch(RetriedFetch Self::*feed, const std::string& feedId, const char* feedType) {
    // The feed is named by a pointer to member, which is applied only once this object is known to
    // exist and to be in the same run. A reference could dangle by the time of the answer.
    const auto onAnswer = [self = engine::Ref(this), run = m_run, feed](const services::BackendAnswer& answer) {
        if (self && self->m_run == run) self->OnFeed(self.Get()->*feed, answer);
    };
    GSRequestTracker::Send(GetFeedRequest(feedId, feedType), onAnswer, true);
}

void ActivityFeedProvider::OnFeed(RetriedFetch& feed, const services::BackendAnswer& answer) {
    const std::optional<ReceivedFeed> received = ScriptDataOf<ReceivedFeed>(answer);
    if (!received) return feed.retry.OnFailure();
    // From here on the fetch counts as a success. An empty feed or one of unknown type is passed
    // over, not asked for again.
    feed.retry.Reset();
    if (!received->feedData || received->feedData->events.empty()) return;
    const FeedType type = Feed::ParseFeedType(received->feedData->feedType);
    if (type == FeedType::Unknown) return;
    std::vector<FeedEventData> events;
    for (const services::Json& event : received->feedData->events) {
        // Read one by one, so that a single unreadable event doesn't cost the others.
        if (std::optional<FeedEventData> read = TryReadRecord<FeedEventData>(event)) events.push_back(*std::move(read));
    }
    SocialDataStore::Instance()->UpdateFeedEvents(type, received->feedData->feedId, events);
    // Has to follow the update, because the search reads the events from the store.
    if (type == FeedType::Guild) LookForUnanswered();
}

void ActivityFeedProvider::OnServerMessage(const services::ScriptMessage& message) {
    if (message.ExtCode() != "FeedEvent") return;
    const std::optional<FeedEventMessage> push = TryReadRecord<FeedEventMessage>(message.body);
    if (!push || !push->data || !push->data->event) return;
    const FeedType type = Feed::ParseFeedType(push->data->feedType);
    if (type == FeedType::Unknown) return;
    // Pushed events don't settle unanswered lines; those wait for a fetched feed.
    SocialDataStore::Instance()->UpdateFeedEvent(type, push->data->feedId, *push->data->event, push->data->deleted);
}

// --- What the player writes

bool ActivityFeedProvider::PostGuildChatMessage(const std::string& message,
                                                std::function<void(bool success)> callback) {
    // One post at a time. After false nothing was sent and the callback is never called.
    if (m_isPostingChatMessage || QM::TrimWhiteSpace(message).empty() || !GameServerBackend::IsSignedIn()) return false;
    m_isPostingChatMessage = true;
    const std::string guildId = SocialDataStore::Instance()->CurrentGuildId();
    const std::string words(QM::TrimWhiteSpace(message));
    // The matching lines are noted before sending. Noted later, they might include the new one,
    // which would then pass for an old one.
    const PostedLine line{guildId, words, OwnLinesSaying(words, guildId), PlayerManager::Instance()->PlayerData(),
                          std::move(callback)};
    const auto onAnswer = [self = engine::Ref(this), run = m_run, line](const PlayerDataPtr& asker,
                                                                        const services::BackendAnswer& answer) {
        // Cleared before the asker is looked at, so the next post isn't blocked when the one who
        // sent this has gone.
        if (self && self->m_run == run) self->m_isPostingChatMessage = false;
        if (!asker) return;
        // The callback is put off, as neither success nor failure is known, and the guild's feed
        // is marked to be fetched for the verdict.
        if (self && GSRequestTracker::IsTimeout(answer)) {  // it may have arrived all the same
            self->m_unanswered.push_back(line);
            self->m_guildFeed.isRequired = true;
            return;
        }
        TellWhyNot(answer);
        if (line.callback) line.callback(!answer.HasErrors());
    };
    GSRequestTracker::Send(Feeds_PostGuildChatRequest(message), ForAsker(onAnswer));
    return true;
}

void ActivityFeedProvider::LookForUnanswered() {
    // The list is emptied first, so each line is judged once, and a callback that leads to new
    // entries doesn't disturb this loop.
    for (const PostedLine& line : std::exchange(m_unanswered, {})) {
        const bool isStillThere =
            PlayerManager::IsCurrent(line.player) && line.guildId == SocialDataStore::Instance()->CurrentGuildId();
        // If the player or the guild has changed, the line is dropped without a call.
        if (!isStillThere || !line.callback) continue;
        // Compares ids, not counts, since old events may leave the feed. Earlier {a, b} and now
        // {b, c} are two each, yet c is new, so the line arrived; now {b} alone means it didn't.
        // The search needs sorted ranges, which the sets are.
        const bool hasArrived =
            !std::ranges::includes(line.earlierEvents, OwnLinesSaying(line.words, line.guildId));  // there is one more
        line.callback(hasArrived);
    }
}
