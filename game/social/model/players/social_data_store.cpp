#include "game/social/model/players/social_data_store.h"

#include <utility>

void SocialDataStore::Describe(engine::TypeBuilder<SocialDataStore>& type) {
    type.Class<Singleton>("SocialDataStore");
}

void SocialDataStore::OnCreated() {
    GuildMembership::Set(&m_membership);
}

void SocialDataStore::OnDestroyed() {
    GuildMembership::Set(nullptr);
    Singleton::OnDestroyed();
}

std::optional<GuildSummary> SocialDataStore::Membership::CurrentGuild() const {
    const GuildPtr guild = Instance()->CurrentGuild();
    if (!guild) return std::nullopt;
    return GuildSummary{guild->GuildId(), guild->Profile()->GuildDisplayName(), guild->Profile()->EmblemConfig()};
}

// --- The player's guild

SocialPlayerPtr SocialDataStore::GetLocalPlayer() const {
    return m_currentGuild ? m_currentGuild->GetLocalPlayerMember() : nullptr;
}

GuildRole SocialDataStore::GetLocalPlayerGuildRole() const {
    const SocialPlayerPtr player = GetLocalPlayer();
    return player ? player->Role() : GuildRole::NoGuild;
}

void SocialDataStore::SetCurrentGuild(const std::string& guildId) {
    if (m_playerGuildState != PlayerGuildState::Unknown && CurrentGuildId() == guildId) return;
    m_playerGuildState = guildId.empty() ? PlayerGuildState::NotInGuild : PlayerGuildState::InGuild;
    m_currentGuild = GetGuild(guildId);
    UpdateActiveChestEvents(true);
    Messaging::Dispatch(Messages::OnPlayerGuildStateChanged);
}

// --- Known guilds

GuildPtr SocialDataStore::GetGuild(const std::string& guildId) const {
    const auto found = m_knownGuilds.find(guildId);
    return found == m_knownGuilds.end() ? nullptr : found->second;
}

const GuildPtr& SocialDataStore::GetOrCreateGuild(const std::string& guildId, GuildSource source) {
    GuildPtr& guild = m_knownGuilds[guildId];
    if (!guild) guild = std::make_shared<Guild>(guildId, source);
    guild->SetGuildSource(source);
    return guild;
}

void SocialDataStore::UpdateGuildProfile(const std::string& guildId, const GuildProfileData& profile) {
    GetOrCreateGuild(guildId, GuildSource::Unknown)->UpdateProfile(profile);
}

void SocialDataStore::UpdateGuildMemberList(const std::string& guildId, const std::vector<SocialPlayerData>& members) {
    GetOrCreateGuild(guildId, GuildSource::Unknown)->UpdateMemberList(members);
}

void SocialDataStore::ResetGuilds() {
    m_knownGuilds.clear();
    m_playerGuildState = PlayerGuildState::Unknown;
    m_currentGuild = nullptr;
    UpdateActiveChestEvents(true);
    Messaging::Dispatch(Messages::OnKnownGuildDataUpdated, GuildSource::Unknown);
}

// --- Players

SocialPlayerPtr SocialDataStore::GetPlayer(const std::string& playerId) const {
    const auto found = m_players.find(playerId);
    return found == m_players.end() ? nullptr : found->second;
}

SocialPlayerPtr SocialDataStore::GetOrCreatePlayer(const std::string& playerId) {
    SocialPlayerPtr& player = m_players[playerId];
    if (!player) player = std::make_shared<SocialPlayer>(playerId);
    return player;
}

void SocialDataStore::UpdateSocialPlayer(const SocialPlayerData& player) {
    const SocialPlayerPtr known = GetOrCreatePlayer(player.id);
    known->CopyFrom(player);
    known->MarkAsSeen();
    Messaging::Dispatch(Messages::OnSocialPlayerUpdate, player.id);
}

void SocialDataStore::UpdateSocialPlayerPresence(const std::string& playerId, const std::string& presence) {
    if (const SocialPlayerPtr player = GetPlayer(playerId)) {
        const bool wasOnline = player->IsOnline();
        player->SetPresenceString(presence);
        if (wasOnline || player->IsOnline()) player->MarkAsSeen();
    }
    Messaging::Dispatch(Messages::OnSocialPlayerUpdate, playerId);
}

void SocialDataStore::SetPresenceStringForLocalPlayer(const std::string& presence) {
    const SocialPlayerPtr player = GetLocalPlayer();
    if (!player) return;
    player->SetPresenceString(presence);
    player->MarkAsSeen();
    Messaging::Dispatch(Messages::OnSocialPlayerUpdate, player->PlayerId());
}

// --- Feeds

FeedPtr SocialDataStore::GetFeed(FeedType feedType, const std::string& feedId) const {
    const auto found = m_feeds.find({feedType, feedId});
    return found == m_feeds.end() ? nullptr : found->second;
}

const FeedPtr& SocialDataStore::GetOrCreateFeed(FeedType feedType, const std::string& feedId) {
    FeedPtr& feed = m_feeds[{feedType, feedId}];
    if (!feed) feed = std::make_shared<Feed>(feedType, feedId);
    return feed;
}

void SocialDataStore::UpdateFeedEvent(FeedType feedType, const std::string& feedId, const FeedEventData& event,
                                      bool deleted) {
    const FeedPtr feed = GetOrCreateFeed(feedType, feedId);
    deleted ? static_cast<void>(feed->LocallyDestroyEvent(event.id)) : feed->UpdateEvent(event);
}

void SocialDataStore::UpdateFeedEvents(FeedType feedType, const std::string& feedId,
                                       const std::vector<FeedEventData>& events) {
    const FeedPtr feed = GetOrCreateFeed(feedType, feedId);  // outlives what its listeners do
    feed->UpdateEventList(events);
}

// --- Not there yet

bool SocialDataStore::LocalPlayerHasPermissionForGuildAction(const std::string& /*actionType*/) const {
    return false;
}

bool SocialDataStore::LocalPlayerHasPermissionToViewGuildFeedEvent(const std::string& /*feedEventType*/) const {
    return false;
}

std::vector<GuildProfilePtr> SocialDataStore::GetSortedListOfKnownGuilds(GuildSource /*source*/) const {
    return {};
}

bool SocialDataStore::HasAnyGuildsFromSource(GuildSource /*source*/) const {
    return false;
}

void SocialDataStore::ApplyKnownGuilds(GuildSource /*source*/, const std::vector<GuildProfileData>& /*profiles*/) {}

GuildChestEventPtr SocialDataStore::GetClaimableGuildChestEvent() const {
    return nullptr;
}

GuildChestEventPtr SocialDataStore::GetChestEventForMemberList() const {
    return nullptr;
}

bool SocialDataStore::HasPlayerContributedToChest(int /*chestIdx*/) const {
    return false;
}

void SocialDataStore::MarkGuildChestAsClaimed(int /*chestIdx*/) {}

void SocialDataStore::UpdateGuildChestEvents(const std::string& /*guildId*/,
                                             const std::vector<GuildChestEventData>& /*chestEvents*/) {}

void SocialDataStore::UpdateActiveChestEvents(bool /*sendMessageIfChanged*/) {}

void SocialDataStore::ShowArbitraryPlayerProfile(const std::string& /*playerId*/) {}
