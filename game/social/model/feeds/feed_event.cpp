#include "game/social/model/feeds/feed_event.h"

#include <algorithm>

#include "game/online/providers/game_configuration_provider.h"
#include "game/online/session/game_server_backend.h"
#include "game/social/model/feeds/feed.h"

// --- Records

void FeedEventData::Fields(RecordFields& field) {
    field("id", id)("type", type)("playerId", playerId)("playerName", playerDisplayName);
    field("time", timeStamp)("expireAt", expireAt)("payload", payload);
}

void MatchPayload::Fields(RecordFields& field) {
    field("shared", shared)("sessionId", sessionId)("winnerIndex", winnerIndex)("matchTier", matchTier);
    field("arenaEnvOverride", arenaEnvOverride)("views", views);
    field("players", players)("playerDisplayNames", playerDisplayNames)("playerGuildNames", playerGuildNames);
    field("playerRanks", playerRanks)("scores", scores);
}

void CardDonationRequestPayload::Fields(RecordFields& field) {
    field("unitId", unitId)("endTime", endTime)("requestedCount", requestedCount)("receivedCount", receivedCount);
    field("donators", donators);
}

void PrivateMatchInvitePayload::Fields(RecordFields& field) {
    field("senderId", senderId)("senderDisplayName", senderDisplayName)("matchGroup", matchGroup);
    field("bundleData", bundleData);
}

// --- Any event

namespace {

template <class Kind>
FeedEventPtr MakeEvent() {
    return std::make_shared<Kind>();
}

template <class Kind>
constexpr std::pair<std::string_view, FeedEventPtr (*)()> c_entry{Kind::c_eventType, &MakeEvent<Kind>};

constexpr std::pair<std::string_view, FeedEventPtr (*)()> c_kinds[] = {
    c_entry<FeedEventChat>,
    c_entry<FeedEventMatch>,
    c_entry<FeedEventGuild>,
    c_entry<FeedEventMembershipInvite>,
    c_entry<FeedEventCardDonationRequest>,
    c_entry<FeedEventPrivateMatchInvite>,
    c_entry<FeedEventRename>,
    c_entry<FeedEventRoleChange>,
    c_entry<FeedEventTierChange>,
};

QM::DateTime FromMilliseconds(std::int64_t milliseconds) {
    return QM::DateTimeHelper::FromUnixTime_Milliseconds(static_cast<double>(milliseconds));
}

}  // namespace

FeedEventPtr FeedEvent::Create(std::string_view type) {
    for (const auto& [word, make] : c_kinds)
        if (word == type) return make();
    return nullptr;
}

bool FeedEvent::PopulateFrom(const FeedPtr& feed, const FeedEventData& data) {
    m_feed = feed;
    m_eventId = data.id;
    m_playerId = data.playerId;
    m_playerDisplayName = data.playerDisplayName;
    m_timeStamp = FromMilliseconds(data.timeStamp);
    m_expiresAt = FromMilliseconds(data.expireAt);
    return true;
}

void FeedEvent::LocallyDestroyThisEvent() {
    const FeedPtr feed = m_feed.lock();
    if (feed && feed->ContainsEvent(*this)) feed->LocallyDestroyEvent(m_eventId);
}

bool FeedEvent::IsLocallyDestroyed() const {
    const FeedPtr feed = m_feed.lock();
    return !feed || !feed->ContainsEvent(*this);
}

// --- The kinds

bool FeedEventMatch::PopulateFrom(const FeedPtr& feed, const FeedEventData& data) {
    if (!FeedEventOf::PopulateFrom(feed, data)) return false;
    if (!m_payload.players || !m_payload.playerDisplayNames || !m_payload.playerGuildNames) return false;
    const auto spread = [this](const auto& list, auto Side::*member) {
        if (list.size() != m_sides.size()) return;
        for (std::size_t side = 0; side < m_sides.size(); ++side) m_sides[side].*member = list[side];
    };
    spread(*m_payload.players, &Side::id);
    spread(*m_payload.playerDisplayNames, &Side::displayName);
    spread(*m_payload.playerGuildNames, &Side::guildName);
    spread(m_payload.playerRanks, &Side::rank);
    spread(m_payload.scores, &Side::score);
    return true;
}

std::optional<int> FeedEventMatch::GetPlayerInitialRank(int idx) const {
    const int rank = SideAt(idx).rank;
    return rank < 0 ? std::nullopt : std::optional(rank);
}

const engine::EnumTable& EnumTableOf(FeedEventGuild::EventSubType) {
    static constexpr engine::EnumMember members[] = {{"Invalid", 0},   {"Joined", 1}, {"Left", 2},   {"Created", 3},
                                                     {"Disbanded", 4}, {"Kicked", 5}, {"Renamed", 6}};
    static constexpr engine::EnumTable table{"EventSubType", members};
    return table;
}

FeedEventGuild::EventSubType FeedEventGuild::GuildEventSubType() const {
    constexpr std::string_view c_words[] = {"", "joined", "left", "created", "disbanded", "kicked", "guildRenamed"};
    const auto found = std::ranges::find(c_words, m_payload.type);
    return found == std::end(c_words) ? EventSubType::Invalid : static_cast<EventSubType>(found - c_words);
}

bool FeedEventCardDonationRequest::PopulateFrom(const FeedPtr& feed, const FeedEventData& data) {
    const bool isRead = FeedEventOf::PopulateFrom(feed, data);
    m_receivedCount = std::max(m_receivedCount, m_payload.receivedCount);
    return isRead && UnitDef() && m_payload.endTime > 0 && m_payload.requestedCount >= 1 &&
           m_payload.receivedCount >= 0;
}

const UnitDefinition* FeedEventCardDonationRequest::UnitDef() const {
    return GameConfigurationProvider::GetUnitDefinition(m_payload.unitId);
}

QM::DateTime FeedEventCardDonationRequest::EndTime() const {
    return FromMilliseconds(m_payload.endTime);
}

void FeedEventCardDonationRequest::OverrideReceivedCount(int receivedCount) {
    m_receivedCount = std::max(m_receivedCount, receivedCount);
}

const FeedEventCardDonationRequest::Donator* FeedEventCardDonationRequest::GetDonator(
    const std::string& playerId) const {
    const auto found = m_payload.donators.find(playerId);
    return found == m_payload.donators.end() ? nullptr : &found->second;
}

int FeedEventCardDonationRequest::GetCountDonatedByPlayer(const std::string& playerId) const {
    const Donator* const donator = GetDonator(playerId);
    return donator ? donator->countDonated : 0;
}

int FeedEventCardDonationRequest::GetCountDonatedByLocalPlayer() const {
    return GameServerBackend::IsInstanceValid() ? GetCountDonatedByPlayer(GameServerBackend::Instance()->UserId()) : 0;
}

bool FeedEventTierChange::PopulateFrom(const FeedPtr& feed, const FeedEventData& data) {
    return FeedEventOf::PopulateFrom(feed, data) && TierBefore() != TierAfter();
}

// --- Not there yet

std::string FeedEvent::GetEventAgeString() const {
    return {};
}

void FeedEventMembershipInvite::OnAcknowledged(bool /*approved*/) {}

void FeedEventPrivateMatchInvite::OnSelectionMade(bool /*accepted*/) {}
