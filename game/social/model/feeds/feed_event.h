#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/messages/listening.h"
#include "game/core/text/date_time_helper.h"
#include "game/online/requests/record.h"
#include "game/player/catalogue/unit_definition.h"
#include "game/social/model/guilds/guild_role.h"

class Feed;
class FeedEventPrivateMatchInvite;
enum class MatchmakingState;

namespace Messages {
// One that the player can accept, as this device has the content.
inline constexpr QM::Message<std::shared_ptr<FeedEventPrivateMatchInvite>> OnPrivateUnrankedMatchInviteReceived{
    "OnPrivateUnrankedMatchInviteReceived"};
}  // namespace Messages

// One event of any kind, as the backend sends it.
struct FeedEventData {
    void Fields(RecordFields& field);

    std::string id;
    std::string type;
    std::string playerId;
    std::string playerDisplayName;
    std::int64_t timeStamp = 0;  // in Unix milliseconds
    std::int64_t expireAt = 0;
    services::Json payload;
};

// Something that has happened to a player, or in a guild. A new kind derives from FeedEventOf, and stands in the table
// of feed_event.cpp.
class FeedEvent : public std::enable_shared_from_this<FeedEvent> {
public:
    static std::shared_ptr<FeedEvent> Create(std::string_view type);  // none for an unknown word
    virtual ~FeedEvent() = default;

    virtual std::string_view EventType() const = 0;  // the backend's word
    bool IsOfType(std::string_view eventType) const { return EventType() == eventType; }
    virtual std::string_view ClassName() const = 0;  // by which a feed's panel finds its template

    const std::string& EventId() const { return m_eventId; }
    const std::string& PlayerId() const { return m_playerId; }  // whom it is about, or who has posted it
    const std::string& PlayerDisplayName() const { return m_playerDisplayName; }
    QM::DateTime TimeStamp() const { return m_timeStamp; }
    QM::DateTime ExpiryTime() const { return m_expiresAt; }
    std::string GetEventAgeString() const;

    void LocallyDestroyThisEvent();   // takes it out of its feed
    bool IsLocallyDestroyed() const;  // its feed has it no more, or has gone itself

    // --- For its feed
    // False: the feed must not keep it.
    virtual bool PopulateFrom(const std::shared_ptr<Feed>& feed, const FeedEventData& data);
    virtual void OnAddedToFeed() {}  // once

protected:
    std::shared_ptr<Feed> OwnFeed() const { return m_feed.lock(); }  // none once that was reset

private:
    std::weak_ptr<Feed> m_feed;
    std::string m_eventId;
    std::string m_playerId;
    std::string m_playerDisplayName;
    QM::DateTime m_timeStamp;
    QM::DateTime m_expiresAt;
};
using FeedEventPtr = std::shared_ptr<FeedEvent>;

// Base of the kinds. Each names its payload, its word and its class.
template <class Kind, class Payload>
class FeedEventOf : public FeedEvent {
public:
    std::string_view EventType() const final { return Kind::c_eventType; }
    std::string_view ClassName() const final { return Kind::c_className; }

    bool PopulateFrom(const std::shared_ptr<Feed>& feed, const FeedEventData& data) override {
        FeedEvent::PopulateFrom(feed, data);
        std::optional<Payload> read = TryReadRecord<Payload>(data.payload);
        if (!read) return false;  // one that is shown keeps what it had
        m_payload = *std::move(read);
        return true;
    }

protected:
    Payload m_payload;
};

// --- The kinds

struct ChatPayload {
    void Fields(RecordFields& field) { field("msg", msg); }
    std::string msg;
};
class FeedEventChat : public FeedEventOf<FeedEventChat, ChatPayload> {
public:
    static constexpr std::string_view c_eventType = "chat", c_className = "FeedEventChat";

    const std::string& ChatMessage() const { return m_payload.msg; }
};

struct MatchPayload {
    void Fields(RecordFields& field);

    bool shared = false;
    std::string sessionId;
    int winnerIndex = 0;
    int matchTier = 0;
    std::string arenaEnvOverride;
    int views = 0;
    // By side, two each.
    std::optional<std::vector<std::string>> players, playerDisplayNames, playerGuildNames;
    std::vector<int> playerRanks, scores;
};
// A match of the player whose id it has, which can be watched again.
class FeedEventMatch : public FeedEventOf<FeedEventMatch, MatchPayload> {
public:
    static constexpr std::string_view c_eventType = "match", c_className = "FeedEventMatch";

    bool Shared() const { return m_payload.shared; }  // to the guild
    const std::string& SessionId() const { return m_payload.sessionId; }
    int WinnerIdx() const { return m_payload.winnerIndex; }
    int MatchTier() const { return m_payload.matchTier; }
    const std::string& EnvOverride() const { return m_payload.arenaEnvOverride; }  // a special arena's; may be empty
    int Views() const { return m_payload.views; }

    // By side, 0 or 1.
    const std::string& GetPlayerId(int idx) const { return SideAt(idx).id; }
    const std::string& GetPlayerDisplayName(int idx) const { return SideAt(idx).displayName; }
    const std::string& GetPlayerGuildName(int idx) const { return SideAt(idx).guildName; }  // may be empty
    std::optional<int> GetPlayerInitialRank(int idx) const;
    int GetPlayerScore(int idx) const { return SideAt(idx).score; }

    bool PopulateFrom(const std::shared_ptr<Feed>& feed, const FeedEventData& data) override;

private:
    struct Side {
        std::string id, displayName, guildName;
        int rank = -1;
        int score = 0;
    };
    const Side& SideAt(int idx) const { return m_sides.at(static_cast<std::size_t>(idx)); }

    std::array<Side, 2> m_sides;
};

struct GuildEventPayload {
    void Fields(RecordFields& field) { field("guildId", guildId)("guildName", guildName)("guildEventType", type); }
    std::string guildId, guildName, type;
};
class FeedEventGuild : public FeedEventOf<FeedEventGuild, GuildEventPayload> {
public:
    static constexpr std::string_view c_eventType = "guild", c_className = "FeedEventGuild";
    enum class EventSubType { Invalid, Joined, Left, Created, Disbanded, Kicked, Renamed };
    friend const engine::EnumTable& EnumTableOf(EventSubType);

    const std::string& GuildId() const { return m_payload.guildId; }
    const std::string& GuildName() const { return m_payload.guildName; }
    EventSubType GuildEventSubType() const;
};
const engine::EnumTable& EnumTableOf(FeedEventGuild::EventSubType);

struct MembershipInvitePayload {
    void Fields(RecordFields& field) { field("guildId", guildId)("guildName", guildName); }
    std::string guildId, guildName;
};
// In a player's feed a guild invites him; in a guild's, somebody wants to join or was invited.
class FeedEventMembershipInvite : public FeedEventOf<FeedEventMembershipInvite, MembershipInvitePayload> {
public:
    static constexpr std::string_view c_eventType = "membershipInvite", c_className = "FeedEventMembershipInvite";

    const std::string& GuildId() const { return m_payload.guildId; }
    const std::string& GuildName() const { return m_payload.guildName; }

    void OnAcknowledged(bool approved);  // the backend then takes it out of the feed

private:
    bool m_isAnswered = false;
};

struct CardDonationRequestPayload {
    struct Donator {
        void Fields(RecordFields& field) { field("displayName", displayName)("countDonated", countDonated); }
        std::string displayName;
        int countDonated = 0;
    };
    void Fields(RecordFields& field);

    std::string unitId;
    std::int64_t endTime = 0;  // in Unix milliseconds
    int requestedCount = 0;
    int receivedCount = 0;
    std::map<std::string, Donator> donators;  // by player
};
class FeedEventCardDonationRequest : public FeedEventOf<FeedEventCardDonationRequest, CardDonationRequestPayload> {
public:
    static constexpr std::string_view c_eventType = "cardDonationRequest", c_className = "FeedEventCardDonationRequest";
    using Donator = CardDonationRequestPayload::Donator;

    const UnitDefinition* UnitDef() const;
    QM::DateTime EndTime() const;
    int RequestedCount() const { return m_payload.requestedCount; }
    int ReceivedCount() const { return m_receivedCount; }  // never goes down
    void OverrideReceivedCount(int receivedCount);

    const Donator* GetDonator(const std::string& playerId) const;  // may be none
    int GetCountDonatedByPlayer(const std::string& playerId) const;
    int GetCountDonatedByLocalPlayer() const;

    bool PopulateFrom(const std::shared_ptr<Feed>& feed, const FeedEventData& data) override;

private:
    int m_receivedCount = 0;
};

struct PrivateMatchInvitePayload {
    struct Bundles {
        void Fields(RecordFields& field) {
            field("playerBundles", playerBundles)("playerDeckBundles", playerDeckBundles);
        }
        std::vector<int> playerBundles, playerDeckBundles;  // 1 where the sender has one, or his deck needs it
    };
    void Fields(RecordFields& field);

    std::string senderId, senderDisplayName;
    std::string matchGroup;
    std::optional<Bundles> bundleData;
};
// Somebody invites the player to an unranked match. Whoever enters another one meanwhile declines.
class FeedEventPrivateMatchInvite : public FeedEventOf<FeedEventPrivateMatchInvite, PrivateMatchInvitePayload>,
                                    public QM::MessageTarget {
public:
    static constexpr std::string_view c_eventType = "privateMatchInvite", c_className = "FeedEventPrivateMatchInvite";

    const std::string& SenderId() const { return m_payload.senderId; }
    const std::string& SenderDisplayName() const { return m_payload.senderDisplayName; }
    const std::string& MatchGroup() const { return m_payload.matchGroup; }

    void OnSelectionMade(bool accepted);  // the first answer counts

    // False: a device lacks content for the match. Then this has declined, and told the player.
    bool PopulateFrom(const std::shared_ptr<Feed>& feed, const FeedEventData& data) override;
    void OnAddedToFeed() override;

private:
    void OnMatchmakingStateUpdate(MatchmakingState state);
    void OnAutoRejectAllPrivateMatchInvites() { OnSelectionMade(false); }

    QM::Listening m_listening;
};

struct RenamePayload {
    void Fields(RecordFields& field) { field("nameBefore", nameBefore)("nameAfter", nameAfter); }
    std::string nameBefore, nameAfter;
};
class FeedEventRename : public FeedEventOf<FeedEventRename, RenamePayload> {
public:
    static constexpr std::string_view c_eventType = "rename", c_className = "FeedEventRename";

    const std::string& NameBefore() const { return m_payload.nameBefore; }
    const std::string& NameAfter() const { return m_payload.nameAfter; }
};

struct RoleChangePayload {
    void Fields(RecordFields& field) {
        field("isPromoted", isPromoted)("newRole", newRole)("actingPlayerName", actingPlayerName);
    }
    bool isPromoted = false;
    GuildRole newRole = GuildRole::Member;
    std::string actingPlayerName;
};
class FeedEventRoleChange : public FeedEventOf<FeedEventRoleChange, RoleChangePayload> {
public:
    static constexpr std::string_view c_eventType = "roleChange", c_className = "FeedEventRoleChange";

    bool Promotion() const { return m_payload.isPromoted; }
    GuildRole NewRole() const { return m_payload.newRole; }
    const std::string& ActingPlayerName() const { return m_payload.actingPlayerName; }
};

struct TierChangePayload {
    void Fields(RecordFields& field) { field("tierBefore", tierBefore)("tierAfter", tierAfter)("tierDiff", tierDiff); }
    int tierBefore = 0, tierAfter = 0, tierDiff = 0;
};
class FeedEventTierChange : public FeedEventOf<FeedEventTierChange, TierChangePayload> {
public:
    static constexpr std::string_view c_eventType = "tierChange", c_className = "FeedEventTierChange";

    int TierBefore() const { return m_payload.tierBefore; }
    int TierAfter() const { return m_payload.tierAfter; }
    int TierDiff() const { return m_payload.tierDiff; }

    bool PopulateFrom(const std::shared_ptr<Feed>& feed, const FeedEventData& data) override;
};
