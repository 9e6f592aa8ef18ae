#include "game/social/model/feeds/feed_event.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/base/process_state.h"
#include "engine/time/clock.h"
#include "game/appflow/bundles/bundles_set.h"
#include "game/core/text/text.h"
#include "game/online/matchmaking/matchmaking_manager.h"
#include "game/online/matchmaking/matchmaking_requests.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/online/requests/server_time.h"
#include "game/online/session/blocking_spinner.h"
#include "game/online/session/game_server_backend.h"
#include "game/player/model/for_asker.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/player_messages.h"
#include "game/social/model/feeds/feed.h"
#include "game/social/model/guilds/guild_requests.h"
#include "game/social/model/refusal.h"
#include "game/social/presence/social_messages.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/standard_dialogs/ask.h"
#include "game/widgets/dialogs/match_dialogs.h"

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

// The backend makes up a name for whoever has none, which he himself never sees.
std::string NameOf(const std::string& playerId, const std::string& told) {
    const bool isOwn = GameServerBackend::IsInstanceValid() && PlayerManager::IsInstanceValid() && !playerId.empty() &&
                       playerId == GameServerBackend::Instance()->UserId();
    return isOwn ? PlayerManager::Player().DisplayName() : told;
}

void AnswerChallenge(const FeedEventPrivateMatchInvite& challenge, bool accepted, BundleCompatibility compatibility,
                     const std::optional<BundleBits>& required) {
    GSRequestTracker::Send(
        Matchmaking_AcknowledgePrivateUnrankedMatchRequest(challenge.EventId(), accepted, compatibility, required));
}

// Not while he looks for a match, since any dialog ends that, and once a minute: others decide how often they ask.
void TellOfMissingContent(BundleCompatibility compatibility, const std::string& sender, const BundleBits& required) {
    constexpr double c_pause = 60;  // seconds
    struct Told {
        OpenDialog<DialogInstance_General> dialog;
        double notBefore = 0;
    };
    auto& [told, notBefore] = engine::ProcessState<Told>();
    const bool looksForMatch =
        MatchmakingManager::IsInstanceValid() && MatchmakingManager::Instance()->State() != MatchmakingState::Idle;
    const double now = engine::Clock::SinceStartUnscaled();
    if (looksForMatch || told.IsOpen() || now < notBefore) return;
    notBefore = now + c_pause;

    const char* const title = "STR_USER_ERROR_MATCH_INVITE_NO_CONTENT_TITLE";
    if (compatibility == BundleCompatibility::InviterLacksContent) {
        told = Ask({.title = title,
                    .body = Wording("STR_USER_ERROR_MATCH_INVITE_NO_CONTENT_THEIR", Words(sender)),
                    .buttons = {Yes("STR_OK")}});
        return;
    }
    told = Ask({.title = title,
                .body = Wording("STR_USER_ERROR_MATCH_INVITE_NO_CONTENT_YOUR", Words(sender)),
                .buttons = {No("STR_BUTTON_NOT_NOW"), Yes("STR_BUTTON_DOWNLOAD_NOW")}},
               [required](bool yes) {
                   if (yes) MatchContent::Get().RequestToDownloadBundleSet(required, true);
               });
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
    m_playerDisplayName = NameOf(data.playerId, data.playerDisplayName);
    m_timeStamp = QM::DateTimeHelper::FromUnixTime_Milliseconds(data.timeStamp);
    m_expiresAt = QM::DateTimeHelper::FromUnixTime_Milliseconds(data.expireAt);
    return true;
}

std::string FeedEvent::GetEventAgeString() const {
    const double seconds = std::chrono::duration<double>(ServerTime::UTCTimeNowOrOfDevice() - m_timeStamp).count();
    // Halves to even, by the mode that every process starts with.
    const auto in = [seconds](int unit) { return static_cast<std::int64_t>(std::nearbyint(seconds / unit)); };
    constexpr int c_minute = 60, c_hour = 60 * c_minute, c_day = 24 * c_hour;
    constexpr int c_leastSeconds = 10, c_mostHours = 36, c_mostDays = 364;

    const auto text = [](std::int64_t count, const char* one, const char* many) {
        return QM::Text::GetFormatted(count == 1 ? one : many, count);
    };
    if (in(1) < c_leastSeconds) return QM::Text::Get("STR_SOCIAL_EVTAGE_JUSTNOW");
    if (in(1) < 60) return QM::Text::GetFormatted("STR_SOCIAL_EVTAGE_SECONDS", in(1));
    if (in(c_minute) < 60) return text(in(c_minute), "STR_SOCIAL_EVTAGE_MINUTE", "STR_SOCIAL_EVTAGE_MINUTES");
    if (in(c_hour) < c_mostHours) return text(in(c_hour), "STR_SOCIAL_EVTAGE_HOUR", "STR_SOCIAL_EVTAGE_HOURS");
    if (in(c_day) > c_mostDays) return QM::Text::Get("STR_SOCIAL_EVTAGE_LONGAGO");
    return text(in(c_day), "STR_SOCIAL_EVTAGE_DAY", "STR_SOCIAL_EVTAGE_DAYS");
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
    // A record takes null for a missing value, but here one side would be nobody.
    for (const char* const list : {"players", "playerDisplayNames", "playerGuildNames", "playerRanks", "scores"}) {
        if (std::ranges::any_of(data.payload[list].Items(), &services::Json::IsNull)) return false;
    }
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
    for (Side& side : m_sides) side.displayName = NameOf(side.id, side.displayName);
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
    return QM::DateTimeHelper::FromUnixTime_Milliseconds(m_payload.endTime);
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

// --- Invitations into a guild

void FeedEventMembershipInvite::OnAcknowledged(bool approved) {
    const FeedPtr feed = OwnFeed();
    if (!feed || std::exchange(m_isAnswered, true)) return;
    const auto onAnswer = ForAsker([event = std::static_pointer_cast<FeedEventMembershipInvite>(shared_from_this())](
                                       const PlayerDataPtr& asker, const services::BackendAnswer& answer) {
        event->m_isAnswered = !answer.HasErrors();
        if (!asker) return;
        TellWhyNot(answer);
        Messaging::Dispatch(Messages::OnFENotificationCountChange, "SocialScreen");
    });
    if (feed->FeedType() == FeedType::Player) {
        GSRequestTracker::Send(Guilds_AcknowledgeGuildInviteRequest(GuildId(), approved), onAnswer);
    } else {
        GSRequestTracker::Send(Guilds_AcknowledgeJoinRequestRequest(PlayerId(), approved), onAnswer);
    }
}

// --- Challenges

bool FeedEventPrivateMatchInvite::PopulateFrom(const FeedPtr& feed, const FeedEventData& data) {
    if (!FeedEventOf::PopulateFrom(feed, data)) return false;
    const PrivateMatchInvitePayload::Bundles theirs =
        m_payload.bundleData.value_or(PrivateMatchInvitePayload::Bundles());
    const BundlesSet_QM required =
        BundlesSet_QM(MatchContent::Get().OfEquippedDeck()) + BundlesSet_QM(theirs.playerDeckBundles);
    const auto missing = BundlesSet_QM::AreCompatible(BundlesSet_QM(MatchContent::Get().OnDevice()),
                                                      BundlesSet_QM(theirs.playerBundles), required);
    const auto compatibility =
        m_payload.bundleData ? static_cast<BundleCompatibility>(missing) : BundleCompatibility::InviterLacksContent;
    if (compatibility == BundleCompatibility::Complete) return true;
    AnswerChallenge(*this, false, compatibility, required.GetIntArray());
    TellOfMissingContent(compatibility, SenderDisplayName(), required.GetIntArray());
    return false;
}

void FeedEventPrivateMatchInvite::OnAddedToFeed() {
    using Self = FeedEventPrivateMatchInvite;
    m_listening.To(Messages::OnMatchmakingStateUpdate, this, &Self::OnMatchmakingStateUpdate);
    m_listening.To(Messages::OnAutoRejectAllPrivateMatchInvites, this, &Self::OnAutoRejectAllPrivateMatchInvites);
    Messaging::Dispatch(Messages::OnPrivateUnrankedMatchInviteReceived,
                        std::static_pointer_cast<Self>(shared_from_this()));
}

void FeedEventPrivateMatchInvite::OnMatchmakingStateUpdate(MatchmakingState state) {
    if (state == MatchmakingState::Connected) OnSelectionMade(false);
}

void FeedEventPrivateMatchInvite::OnSelectionMade(bool accepted) {
    if (IsLocallyDestroyed()) return;
    const FeedEventPtr self = shared_from_this();  // which its feed may be the last to hold
    AnswerChallenge(*this, accepted, BundleCompatibility::Complete, std::nullopt);
    LocallyDestroyThisEvent();
    m_listening.Stop();
    if (!accepted) return;
    using Dialog = DialogDefinition_PrivateMatchmaker;
    UIDialogManager::Instance()->CompleteCurrentDialog({});
    Dialog(SenderId(), Dialog::Context::Recipient).EnqueueNow();
    MatchmakingManager::Instance()->BeginMatch(LockstepManager::Mode::Multiplayer,
                                               MatchmakingManager::MatchEntryPoint::RemotePvpUnranked, MatchGroup());
}
