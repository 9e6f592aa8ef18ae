/*
 * Turns the backend's guild records into live objects and answers questions about members, chest
 * events and their order. The store feeds it through the three Update methods. UpdateProfile and
 * UpdateChestEvent refill objects that already exist, so whoever holds one sees the new values,
 * while UpdateMemberList builds its list anew from the store's players. Profile and member changes
 * are announced once the data is in place. Sorting works on a copy and leaves the backend's order
 * untouched.
 */
#include "game/social/model/guilds/guild.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "engine/text/name_order.h"
#include "game/core/text/culture.h"
#include "game/online/providers/property_provider.h"
#include "game/online/session/game_server_backend.h"
#include "game/social/model/players/social_data_store.h"

// --- Records

void GuildProfileData::Fields(RecordFields& field) {
    field("teamId", teamId)("displayName", displayName)("emblemConfig", emblemConfig)("infoText", infoText);
    field("minRankPoints", minRankPoints)("isPrivate", isPrivate)("leaderDisplayName", leaderDisplayName);
    field("rankPointsWeighted", rankPointsWeighted)("rankPointsAvg", rankPointsAvg)("numMembers", numMembers);
    field("created", created)("won", won)("lost", lost)("tied", tied);
}

void GuildData::Fields(RecordFields& field) {
    field("teamId", teamId)("profile", profile)("members", members)("chestEvents", chestEvents);
}

// --- The profile

GuildProfile::GuildProfile(std::string guildId)
    : m_guildId(std::move(guildId)), m_created(std::chrono::sys_days(std::chrono::year(2000) / 1 / 1)) {}

void GuildProfile::CopyFrom(const GuildProfileData& data) {
    m_guildDisplayName = data.displayName;
    m_emblemConfig = data.emblemConfig;
    m_infoText = data.infoText;
    m_minRank = data.minRankPoints;
    m_isPrivate = data.isPrivate;
    m_leaderDisplayName = data.leaderDisplayName;
    m_guildPoints = data.rankPointsWeighted;
    m_rankPointsAvg = data.rankPointsAvg;
    m_numMembers = data.numMembers;
    m_created = QM::DateTimeHelper::FromUnixTime_Milliseconds(data.created);
    m_numBattlesWon = data.won;
    m_numBattlesLost = data.lost;
    m_numBattlesTied = data.tied;
}

// Added in two steps through SaturatedSum, since a plain int sum that overflows is undefined.
int GuildProfile::NumBattles() const {
    return QM::SaturatedSum(QM::SaturatedSum(m_numBattlesWon, m_numBattlesLost), m_numBattlesTied);
}

// Ties count as battles: 3 won, 1 lost and 4 tied give 3 / 8 = 0.375. The test for 0 comes first
// because 0 / 0 in floats would be NaN.
float GuildProfile::WinRate() const {
    return NumBattles() == 0 ? 0 : static_cast<float>(m_numBattlesWon) / static_cast<float>(NumBattles());
}

// --- The guild

Guild::Guild(std::string guildId, Source source)
    : m_guildId(std::move(guildId)), m_profile(std::make_shared<GuildProfile>(m_guildId)), m_guildSource(source) {}

// The range is tested before the cast, as a negative index would turn into a huge size_t.
SocialPlayerPtr Guild::GetMember(int idx) const {
    return idx >= 0 && idx < MemberCount() ? m_members[static_cast<std::size_t>(idx)] : nullptr;
}

SocialPlayerPtr Guild::GetMember(const std::string& playerId) const {
    const auto found = std::ranges::find(m_members, playerId, &SocialPlayer::PlayerId);
    return found == m_members.end() ? nullptr : *found;
}

SocialPlayerPtr Guild::GetLocalPlayerMember() const {
    return GameServerBackend::IsInstanceValid() ? GetMember(GameServerBackend::Instance()->UserId()) : nullptr;
}

GuildChestEventPtr Guild::GetChestEvent(int chestIdx) const {
    const auto found = std::ranges::find(m_chestEvents, chestIdx, &GuildChestEvent::ChestIdx);
    return found == m_chestEvents.end() ? nullptr : *found;
}

void Guild::UpdateProfile(const GuildProfileData& profile) {
    m_profile->CopyFrom(profile);
    Messaging::Dispatch(Messages::OnGuildProfileUpdate, m_guildId);
}

// The old list goes entirely, so a member missing from the new record is dropped. Each player
// comes from the store by id and is then overwritten with what was sent. The message waits until
// the loop has ended, so listeners find the whole list.
void Guild::UpdateMemberList(const std::vector<SocialPlayerData>& members) {
    m_members.clear();
    for (const SocialPlayerData& data : members) {
        m_members.push_back(SocialDataStore::Instance()->GetOrCreatePlayer(data.id));
        m_members.back()->CopyFrom(data);
    }
    Messaging::Dispatch(Messages::OnGuildMemberListUpdate, m_guildId);
}

// An event is recognised by its chest index, and events missing from later data stay. A new one
// gets only a weak pointer to its guild: the guild owns the event, and a shared pointer back would
// keep both alive for ever.
void Guild::UpdateChestEvent(const GuildChestEventData& chestEventData) {
    GuildChestEventPtr event = GetChestEvent(chestEventData.chestIdx);
    if (!event) event = m_chestEvents.emplace_back(std::make_shared<GuildChestEvent>(weak_from_this()));
    event->CopyFrom(chestEventData);
}

// Without a configuration, or with a maximum of 0 or less, no guild counts as full. With a maximum
// of 50, the 50th member fills it.
bool Guild::IsFull() const {
    const GuildConfigInfo* const info = PropertyProvider::GuildConfigInfo();
    return info && info->maxSize > 0 && MemberCount() >= info->maxSize;
}

int Guild::GetNumOnlineMembers() const {
    return static_cast<int>(std::ranges::count_if(m_members, [](const auto& member) { return member->IsOnline(); }));
}

// Should there be several, the first in the backend's order is taken; null if there is none.
SocialPlayerPtr Guild::GetCurrentCoLeader() const {
    const auto found = std::ranges::find(m_members, Role::CoLeader, &SocialPlayer::Role);
    return found == m_members.end() ? nullptr : *found;
}

// --- Sorting

namespace {

using MemberOrder = std::function<bool(const SocialPlayer&, const SocialPlayer&)>;  // whether one stands before another

// By several keys, the highest first. The first that differs decides.
template <class KeysOf>
MemberOrder HighestFirst(KeysOf keysOf) {
    // Strictly greater, so two with equal keys stand before neither. Sorting needs that: with >=
    // each would stand before the other.
    return [=](const SocialPlayer& one, const SocialPlayer& other) {
        return std::invoke(keysOf, one) > std::invoke(keysOf, other);
    };
}

bool HasLowerName(const std::string& one, const std::string& other) {
    return engine::StandsBefore(one, other, QM::Culture::Current().name);
}

// Those online come first, then presence texts in rising order, then the latest seen, then the
// most rank points. The names are compared both ways round because only when neither is lower are
// they equal, and only then do the last two keys count.
bool WasHereLater(const SocialPlayer& one, const SocialPlayer& other) {
    if (one.IsOnline() != other.IsOnline()) return one.IsOnline();
    if (HasLowerName(one.Presence(), other.Presence())) return true;
    if (HasLowerName(other.Presence(), one.Presence())) return false;
    return std::pair(one.LastSeen(), one.RankPoints()) > std::pair(other.LastSeen(), other.RankPoints());
}

MemberOrder OrderBy(Guild::SortOrder order) {
    using Order = Guild::SortOrder;
    switch (order) {
        case Order::RankPoints:
            return HighestFirst(&SocialPlayer::RankPoints);
        case Order::Permissions:
            // Pairs compare their first value first: a Leader (3) with 100 points stands before an
            // Officer (1) with 900. Points matter only within one role.
            return HighestFirst([](const SocialPlayer& one) { return std::pair(one.Role(), one.RankPoints()); });
        case Order::Name:
            return [](const SocialPlayer& one, const SocialPlayer& other) {
                return HasLowerName(one.DisplayName(), other.DisplayName());
            };
        case Order::LastSeen:
            return WasHereLater;
        case Order::Level:
            return HighestFirst([](const SocialPlayer& one) { return std::pair(one.Level(), one.RankPoints()); });
        case Order::ChestContribution: {
            const GuildChestEventPtr event = SocialDataStore::Instance()->GetChestEventForMemberList();
            // The index is fixed when the order is made, so all comparisons of one sort look at
            // the same chest. Without an event it is -1, as in an event that has not been filled
            // yet. Eligible members come first, since true is greater than false.
            return HighestFirst([chest = event ? event->ChestIdx() : -1](const SocialPlayer& one) {
                return std::pair(one.GetEligibleForGuildChest(chest), one.GetGuildChestContribution(chest));
            });
        }
        case Order::CardDonations:
            return HighestFirst(
                [](const SocialPlayer& one) { return std::pair(one.TotalDonatedCards(), one.RankPoints()); });
    }
    // An empty function for a value that no case names; GetSortedMemberList then leaves the list
    // unsorted.
    return {};
}

}  // namespace

// Copies the pointers, not the players. The stable sort keeps members that compare equal in the
// backend's order, so they don't change places from one call to the next.
std::vector<SocialPlayerPtr> Guild::GetSortedMemberList(SortOrder order) const {
    std::vector<SocialPlayerPtr> members = m_members;
    if (const MemberOrder standsBefore = OrderBy(order)) {
        std::ranges::stable_sort(members,
                                 [&](const auto& one, const auto& other) { return standsBefore(*one, *other); });
    }
    return members;
}
