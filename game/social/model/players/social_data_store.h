#pragma once

#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "game/core/services/singleton.h"
#include "game/online/requests/properties/guild_settings.h"
#include "game/player/model/surroundings.h"
#include "game/social/model/feeds/feed.h"
#include "game/social/model/guilds/guild.h"
#include "game/social/model/players/social_player.h"

enum class PlayerGuildState { Unknown, InGuild, NotInGuild };  // Unknown until the backend has told it

// All that the client knows of other players and of guilds. It asks nobody: the providers write into it, and each
// change is told by a message of social_messages.h.
class SocialDataStore : public QM::Singleton<SocialDataStore> {
public:
    static void Describe(engine::TypeBuilder<SocialDataStore>& type);

    // --- The player's guild. Each of these may be none, also while the state says that there is one.
    ::PlayerGuildState PlayerGuildState() const { return m_playerGuildState; }
    bool LocalPlayerIsInGuild() const { return m_currentGuild != nullptr; }
    const GuildPtr& CurrentGuild() const { return m_currentGuild; }
    std::string CurrentGuildId() const { return m_currentGuild ? m_currentGuild->GuildId() : std::string(); }
    SocialPlayerPtr GetLocalPlayer() const;
    GuildRole GetLocalPlayerGuildRole() const;

    // By the words of the backend's matrices for each role.
    bool LocalPlayerHasPermissionForGuildAction(const std::string& actionType) const;
    bool LocalPlayerHasPermissionToViewGuildFeedEvent(const std::string& feedEventType) const;

    // --- Known guilds
    GuildPtr GetGuild(const std::string& guildId) const;                                // may be none
    std::vector<GuildProfilePtr> GetSortedListOfKnownGuilds(GuildSource source) const;  // without the player's own
    bool HasAnyGuildsFromSource(GuildSource source) const;
    void ApplyKnownGuilds(GuildSource source, const std::vector<GuildProfileData>& profiles);  // in place of its others

    // --- Events of the guild's chest. Each may be none.
    const GuildChestEventPtr& GetUpcomingGuildChestEvent() const { return m_upcomingChestEvent; }
    const GuildChestEventPtr& GetActiveGuildChestEvent() const {
        return m_activeChestEvent;
    }  // in which one takes part
    bool IsGuildChestActive() const { return m_activeChestEvent != nullptr; }
    GuildChestEventPtr GetClaimableGuildChestEvent() const;
    GuildChestEventPtr GetChestEventForMemberList() const;  // the active one, or else the last
    bool HasPlayerContributedToChest(int chestIdx) const;
    void MarkGuildChestAsClaimed(int chestIdx);

    // --- Players
    SocialPlayerPtr GetPlayer(const std::string& playerId) const;  // may be none
    SocialPlayerPtr GetOrCreatePlayer(const std::string& playerId);
    void ShowArbitraryPlayerProfile(const std::string& playerId);  // in a dialog, once the backend has told it
    void SetPresenceStringForLocalPlayer(const std::string& presence);

    // --- Feeds, by the id of the player or guild
    FeedPtr GetFeed(FeedType feedType, const std::string& feedId) const;  // may be none
    void UpdateFeedEvent(FeedType feedType, const std::string& feedId, const FeedEventData& event, bool deleted);
    void UpdateFeedEvents(FeedType feedType, const std::string& feedId, const std::vector<FeedEventData>& events);
    void ResetFeeds() { m_feeds.clear(); }

    // --- What the backend tells
    void SetCurrentGuild(const std::string& guildId);  // empty for none
    void UpdateGuildProfile(const std::string& guildId, const GuildProfileData& profile);
    void UpdateGuildMemberList(const std::string& guildId, const std::vector<SocialPlayerData>& members);
    void UpdateGuildChestEvents(const std::string& guildId, const std::vector<GuildChestEventData>& chestEvents);
    void UpdateGuildChestEvent(const std::string& guildId, const GuildChestEventData& chestEvent) {
        UpdateGuildChestEvents(guildId, {chestEvent});
    }
    void UpdateActiveChestEvents(bool sendMessageIfChanged);  // by the clock
    void UpdateSocialPlayer(const SocialPlayerData& player);
    void UpdateSocialPlayerPresence(const std::string& playerId, const std::string& presence);
    void ResetGuilds();

    void OnCreated() override;
    void OnDestroyed() override;

private:
    // Tells the player's model, which lies lower.
    class Membership final : public GuildMembership {
        std::optional<GuildSummary> CurrentGuild() const override;
    };

    bool LocalPlayerIsNamedIn(std::vector<std::vector<std::string>> GuildRoles::*matrix, const std::string& word) const;
    GuildPtr GetOrCreateGuild(const std::string& guildId, GuildSource source);
    void KeepOnlyMembers();
    void PutIntoSlot(const GuildChestEventPtr& event);
    void RecountIfClaimableChanged();
    void OnPlayerLeveledUp();
    const FeedPtr& GetOrCreateFeed(FeedType feedType, const std::string& feedId);

    std::map<std::string, SocialPlayerPtr> m_players;  // by id
    std::vector<GuildPtr> m_knownGuilds;               // in the order in which lists show them
    std::map<std::pair<FeedType, std::string>, FeedPtr> m_feeds;
    ::PlayerGuildState m_playerGuildState = ::PlayerGuildState::Unknown;
    GuildPtr m_currentGuild;
    GuildChestEventPtr m_upcomingChestEvent, m_activeChestEvent, m_prevChestEvent;
    GuildChestEventPtr m_claimableChestEvent;  // when the page's badge was last counted
    Membership m_membership;
    int m_profileRequests = 0;
};
