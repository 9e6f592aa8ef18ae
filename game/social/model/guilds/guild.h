#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "game/social/model/guilds/guild_chest_event.h"
#include "game/social/model/players/social_player.h"
#include "game/social/presence/social_messages.h"
#include "game/widgets/navigation/lists/guild_sort_order.h"

// What everybody may know of a guild, as the backend sends it.
struct GuildProfileData {
    void Fields(RecordFields& field);

    std::string teamId = {};
    std::string displayName = {};
    std::string emblemConfig = {};
    std::string infoText = {};
    int minRankPoints = 0;
    bool isPrivate = false;
    std::string leaderDisplayName = {};
    float rankPointsWeighted = 0;
    float rankPointsAvg = 0;
    int numMembers = 0;
    std::int64_t created = 0;  // in Unix milliseconds
    int won = 0, lost = 0, tied = 0;
};

// A whole guild. Without a `teamId` there is none.
struct GuildData {
    void Fields(RecordFields& field);

    std::string teamId;
    GuildProfileData profile;
    std::vector<SocialPlayerData> members;  // in the order in which they are shown
    std::vector<GuildChestEventData> chestEvents;
};

class GuildProfile {
public:
    explicit GuildProfile(std::string guildId);
    explicit GuildProfile(const GuildProfileData& data) : m_guildId(data.teamId) { CopyFrom(data); }

    void CopyFrom(const GuildProfileData& data);  // all but the id

    const std::string& GuildId() const { return m_guildId; }
    const std::string& GuildDisplayName() const { return m_guildDisplayName; }
    const std::string& EmblemConfig() const { return m_emblemConfig; }  // for a GuildEmblemDisplay
    const std::string& InfoText() const { return m_infoText; }
    const std::string& LeaderDisplayName() const { return m_leaderDisplayName; }
    int MinRankPointsToJoin() const { return m_minRank; }
    bool IsPrivate() const { return m_isPrivate; }  // its officers decide who joins
    int NumMembers() const { return m_numMembers; }
    QM::DateTime CreationDate() const { return m_created; }

    float GuildPoints() const { return m_guildPoints; }  // by which the boards rank it
    float RankPointsAvg() const { return m_rankPointsAvg; }
    int NumWins() const { return m_numBattlesWon; }
    int NumLosses() const { return m_numBattlesLost; }
    int NumTies() const { return m_numBattlesTied; }
    int NumBattles() const;
    float WinRate() const;  // from 0 to 1; 0 without battles

private:
    std::string m_guildId;
    std::string m_guildDisplayName;
    std::string m_emblemConfig;
    std::string m_infoText;
    int m_minRank = 0;
    bool m_isPrivate = false;
    std::string m_leaderDisplayName;
    float m_guildPoints = 0;
    float m_rankPointsAvg = 0;
    int m_numMembers = 0;
    QM::DateTime m_created;
    int m_numBattlesWon = 0;
    int m_numBattlesLost = 0;
    int m_numBattlesTied = 0;
};
using GuildProfilePtr = std::shared_ptr<GuildProfile>;

// One guild: its profile, its members, and the events of its chest. It lies in the SocialDataStore, and only there.
class Guild : public std::enable_shared_from_this<Guild> {
public:
    using Role = GuildRole;
    using Source = ::GuildSource;
    using SortOrder = GuildSortOrder;

    Guild(std::string guildId, Source source);

    bool operator==(const Guild& other) const { return m_guildId == other.m_guildId; }

    const std::string& GuildId() const { return m_guildId; }
    const GuildProfilePtr& Profile() const { return m_profile; }  // the same object for the guild's whole life
    Source GuildSource() const { return m_guildSource; }
    void SetGuildSource(Source source) { m_guildSource = source; }
    bool IsPrivate() const { return m_profile->IsPrivate(); }
    bool IsFull() const;

    // --- Members, in the backend's order
    const std::vector<SocialPlayerPtr>& Members() const { return m_members; }
    int MemberCount() const { return static_cast<int>(m_members.size()); }
    int GetNumOnlineMembers() const;
    SocialPlayerPtr GetMember(int idx) const;  // these may be none
    SocialPlayerPtr GetMember(const std::string& playerId) const;
    SocialPlayerPtr GetLocalPlayerMember() const;
    SocialPlayerPtr GetCurrentCoLeader() const;
    std::vector<SocialPlayerPtr> GetSortedMemberList(SortOrder order) const;

    // --- Events of the chest
    const std::vector<GuildChestEventPtr>& GetChestEvents() const { return m_chestEvents; }
    GuildChestEventPtr GetChestEvent(int chestIdx) const;  // may be none

    // --- For the store. The first two tell "OnGuildProfileUpdate" and "OnGuildMemberListUpdate".
    void UpdateProfile(const GuildProfileData& profile);
    void UpdateMemberList(const std::vector<SocialPlayerData>& members);
    void UpdateChestEvent(const GuildChestEventData& chestEventData);

private:
    std::string m_guildId;
    GuildProfilePtr m_profile;
    std::vector<SocialPlayerPtr> m_members;  // shared with the store
    std::vector<GuildChestEventPtr> m_chestEvents;
    Source m_guildSource;
};
using GuildPtr = std::shared_ptr<Guild>;
