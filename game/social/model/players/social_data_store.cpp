/*
 * Keeps the guilds, players, chest events and feeds the game knows of, and tells listeners by
 * message when they change. Data comes in through the Update and Apply methods, which find or
 * create the shared object for an id and change it in place, so whoever holds its pointer sees the
 * new state. Much hangs on m_currentGuild: the local player is looked up in it, and his role, his
 * permissions and the chest slots follow from that. A guild must therefore be known before
 * SetCurrentGuild can select it, and the slots are refilled whenever the selection changes.
 */
#include "game/social/model/players/social_data_store.h"

#include <algorithm>
#include <array>
#include <utility>

#include "game/online/providers/property_provider.h"
#include "game/online/requests/request_tracker.h"
#include "game/online/session/game_server_backend.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/player_messages.h"
#include "game/social/model/players/player_dialogs.h"
#include "game/ui/screens/screen_manager.h"
#include "game/widgets/dialogs/account_dialogs.h"

void SocialDataStore::Describe(engine::TypeBuilder<SocialDataStore>& type) {
    type.Class<Singleton>("SocialDataStore");
}

void SocialDataStore::OnCreated() {
    GuildMembership::Set(&m_membership);
    Messaging::AddListener(Messages::OnPlayerLeveledUp, this, &SocialDataStore::OnPlayerLeveledUp);
}

// The membership object is a member of this store, so its address is withdrawn before the store
// goes away.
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
    // Null without a guild, and possibly also while the guild's member list lacks the player, so
    // callers have to test the result.
    return m_currentGuild ? m_currentGuild->GetLocalPlayerMember() : nullptr;
}

GuildRole SocialDataStore::GetLocalPlayerGuildRole() const {
    const SocialPlayerPtr player = GetLocalPlayer();
    return player ? player->Role() : GuildRole::NoGuild;
}

void SocialDataStore::SetCurrentGuild(const std::string& guildId) {
    // While the state is Unknown even an unchanged id goes through. Otherwise a first answer of
    // "no guild", an empty id equal to the empty current one, would never turn Unknown into
    // NotInGuild or reach the listeners.
    if (m_playerGuildState != PlayerGuildState::Unknown && CurrentGuildId() == guildId) return;
    m_playerGuildState = guildId.empty() ? PlayerGuildState::NotInGuild : PlayerGuildState::InGuild;
    // Only looks the guild up. If it hasn't been stored yet, the state says InGuild while
    // m_currentGuild is null, so store its profile or members first.
    m_currentGuild = GetGuild(guildId);
    UpdateActiveChestEvents(true);
    Messaging::Dispatch(Messages::OnPlayerGuildStateChanged);
    Messaging::Dispatch(Messages::OnFENotificationCountChange, "SocialScreen");
}

// The role's number is the row of the matrix and the row lists the words allowed to that role. A
// role of 2 in a matrix of two rows fails 2 >= 2 and is refused, as are an empty word, a negative
// role and properties that aren't there yet.
bool SocialDataStore::LocalPlayerIsNamedIn(std::vector<std::vector<std::string>> GuildRoles::*matrix,
                                           const std::string& word) const {
    const GuildRoles* const roles = PropertyProvider::GuildRoles();
    const int role = static_cast<int>(GetLocalPlayerGuildRole());
    if (word.empty() || !roles || role < 0 || role >= std::ssize(roles->*matrix)) return false;
    return std::ranges::count((roles->*matrix)[static_cast<std::size_t>(role)], word) > 0;
}

bool SocialDataStore::LocalPlayerHasPermissionForGuildAction(const std::string& actionType) const {
    return LocalPlayerIsNamedIn(&GuildRoles::actionPermissionMatrix, actionType);
}

bool SocialDataStore::LocalPlayerHasPermissionToViewGuildFeedEvent(const std::string& feedEventType) const {
    return LocalPlayerIsNamedIn(&GuildRoles::feedPermissionMatrix, feedEventType);
}

// --- Known guilds

GuildPtr SocialDataStore::GetGuild(const std::string& guildId) const {
    const auto found = std::ranges::find(m_knownGuilds, guildId, &Guild::GuildId);
    return found == m_knownGuilds.end() ? nullptr : *found;
}

GuildPtr SocialDataStore::GetOrCreateGuild(const std::string& guildId, GuildSource source) {
    GuildPtr guild = GetGuild(guildId);
    if (!guild) guild = m_knownGuilds.emplace_back(std::make_shared<Guild>(guildId, source));
    // Also done for a guild that was known already, which keeps its object and its place in the
    // list.
    guild->SetGuildSource(source);
    return guild;
}

// Does no sorting of its own: the order is that of m_knownGuilds, which ApplyKnownGuilds arranges.
// The player's own guild is left out.
std::vector<GuildProfilePtr> SocialDataStore::GetSortedListOfKnownGuilds(GuildSource source) const {
    std::vector<GuildProfilePtr> profiles;
    for (const GuildPtr& guild : m_knownGuilds) {
        if (guild->GuildSource() == source && guild != m_currentGuild) profiles.push_back(guild->Profile());
    }
    return profiles;
}

// Counts the player's own guild too, so true doesn't promise that GetSortedListOfKnownGuilds
// returns an entry.
bool SocialDataStore::HasAnyGuildsFromSource(GuildSource source) const {
    return std::ranges::count(m_knownGuilds, source, &Guild::GuildSource) > 0;
}

void SocialDataStore::ApplyKnownGuilds(GuildSource source, const std::vector<GuildProfileData>& profiles) {
    // The current guild stays, whatever its source. Were it erased, the next GetOrCreateGuild with
    // its id would make a second object beside the one m_currentGuild holds.
    std::erase_if(m_knownGuilds,
                  [&](const GuildPtr& guild) { return guild->GuildSource() == source && guild != m_currentGuild; });
    KeepOnlyMembers();
    for (const GuildProfileData& profile : profiles) {
        const GuildPtr guild = GetOrCreateGuild(profile.teamId, source);
        // Moves the guild to the end, and the local pointer keeps it alive in between. With [own,
        // A] known and B, A in the answer, the list ends as [own, B, A].
        std::erase(m_knownGuilds, guild);  // lists show them in the order of this answer
        m_knownGuilds.push_back(guild);
        guild->UpdateProfile(profile);
    }
    Messaging::Dispatch(Messages::OnKnownGuildDataUpdated, source);
}

// Forgets players met outside the guild, so the map doesn't grow with each new list. Members go in
// as the same objects the guild holds, so that an update by id also shows in the member list.
void SocialDataStore::KeepOnlyMembers() {
    m_players.clear();
    if (!m_currentGuild) return;
    for (const SocialPlayerPtr& member : m_currentGuild->Members()) m_players[member->PlayerId()] = member;
}

void SocialDataStore::UpdateGuildProfile(const std::string& guildId, const GuildProfileData& profile) {
    GetOrCreateGuild(guildId, GuildSource::Unknown)->UpdateProfile(profile);
}

void SocialDataStore::UpdateGuildMemberList(const std::string& guildId, const std::vector<SocialPlayerData>& members) {
    GetOrCreateGuild(guildId, GuildSource::Unknown)->UpdateMemberList(members);
}

void SocialDataStore::ResetGuilds() {
    m_knownGuilds.clear();
    // Unknown rather than NotInGuild, so that the next SetCurrentGuild takes effect even with an
    // empty id.
    m_playerGuildState = PlayerGuildState::Unknown;
    m_currentGuild = nullptr;
    // Has to follow the clearing of m_currentGuild, as the slots would otherwise be filled from
    // the old guild again.
    UpdateActiveChestEvents(true);
    Messaging::Dispatch(Messages::OnKnownGuildDataUpdated, GuildSource::Unknown);
}

// --- Events of the guild's chest

void SocialDataStore::UpdateGuildChestEvents(const std::string& guildId,
                                             const std::vector<GuildChestEventData>& chestEvents) {
    const GuildPtr guild = GetOrCreateGuild(guildId, GuildSource::Unknown);
    for (const GuildChestEventData& chestEvent : chestEvents) guild->UpdateChestEvent(chestEvent);
    // Passes false because the message below is sent in any case: an event can have changed while
    // it stays in its slot, which the comparison of slots wouldn't notice.
    UpdateActiveChestEvents(false);
    Messaging::Dispatch(Messages::OnGuildChestEventUpdated);
}

void SocialDataStore::UpdateActiveChestEvents(bool sendMessageIfChanged) {
    const auto slots = [this] { return std::array{m_upcomingChestEvent, m_activeChestEvent, m_prevChestEvent}; };
    // Holds the old pointers until the comparison below, which goes by identity: the same events
    // in the same slots count as no change, whatever happened to their contents.
    const auto before = slots();
    m_upcomingChestEvent = m_activeChestEvent = m_prevChestEvent = nullptr;
    if (m_currentGuild) {
        for (const GuildChestEventPtr& event : m_currentGuild->GetChestEvents()) PutIntoSlot(event);
    }
    if (sendMessageIfChanged && slots() != before) Messaging::Dispatch(Messages::OnGuildChestEventUpdated);
    RecountIfClaimableChanged();
}

void SocialDataStore::PutIntoSlot(const GuildChestEventPtr& event) {
    const SocialPlayerPtr player = GetLocalPlayer();
    switch (event->GetEventState()) {
        case GuildChestEvent::State::Upcoming:
            m_upcomingChestEvent = event;
            break;
        case GuildChestEvent::State::Active:
            // An active event takes the slot only if the local player is eligible for that chest;
            // without a local player the slot stays empty.
            if (player && player->GetEligibleForGuildChest(event->ChestIdx())) m_activeChestEvent = event;
            break;
        case GuildChestEvent::State::Ended:
            // Keeps the event that ended last, in whatever order they come: of end times 100 and
            // 200 the one with 200 stays. On a tie the first one stays.
            if (!m_prevChestEvent || event->EndTime() > m_prevChestEvent->EndTime()) m_prevChestEvent = event;
            break;
    }
}

// The page's badge counts it, also while the page isn't shown.
void SocialDataStore::RecountIfClaimableChanged() {
    const GuildChestEventPtr claimable = GetClaimableGuildChestEvent();
    // Stores the new event and compares it with the one before, so the badge is recounted only
    // when the claimable event is another one, appears or vanishes.
    if (std::exchange(m_claimableChestEvent, claimable) == claimable) return;
    Messaging::Dispatch(Messages::OnFENotificationCountChange, "SocialScreen");
}

// Relies on filled slots, since an event counts as over when it is neither the active nor the
// upcoming one. It needn't be m_prevChestEvent. With chest 4, points 10 and level 1, a last claim
// of 3 leaves it claimable; a last claim of 4 fails 4 < 4.
GuildChestEventPtr SocialDataStore::GetClaimableGuildChestEvent() const {
    const SocialPlayerPtr player = GetLocalPlayer();
    // A local player is only ever found through m_currentGuild, so that pointer needs no test of
    // its own here.
    const GuildChestEventPtr event = player ? m_currentGuild->GetChestEvent(player->GuildChestIdx()) : nullptr;
    const bool isOver = event && event != m_activeChestEvent && event != m_upcomingChestEvent;
    const bool waits = isOver && player->GuildChestLastClaimed() < event->ChestIdx() && player->GuildChestPoints() > 0;
    return waits && event->GetChestLevel() >= 1 ? event : nullptr;
}

GuildChestEventPtr SocialDataStore::GetChestEventForMemberList() const {
    return m_activeChestEvent ? m_activeChestEvent : m_prevChestEvent;
}

bool SocialDataStore::HasPlayerContributedToChest(int chestIdx) const {
    const SocialPlayerPtr player = GetLocalPlayer();
    return player && player->GetGuildChestContribution(chestIdx) > 0;
}

void SocialDataStore::MarkGuildChestAsClaimed(int chestIdx) {
    if (const SocialPlayerPtr player = GetLocalPlayer()) player->SetLastChestClaimed(chestIdx);
    // Set directly instead of through RecountIfClaimableChanged, as both messages go out here
    // whether or not the event changed. It comes before them, so that listeners find the new
    // state.
    m_claimableChestEvent = GetClaimableGuildChestEvent();
    Messaging::Dispatch(Messages::OnFENotificationCountChange, "SocialScreen");
    Messaging::Dispatch(Messages::OnGuildChestEventUpdated);
}

// --- Players

SocialPlayerPtr SocialDataStore::GetPlayer(const std::string& playerId) const {
    const auto found = m_players.find(playerId);
    return found == m_players.end() ? nullptr : found->second;
}

SocialPlayerPtr SocialDataStore::GetOrCreatePlayer(const std::string& playerId) {
    // The lookup inserts an empty pointer for an unknown id, which the next line fills at once.
    // GetPlayer leaves the map as it is.
    SocialPlayerPtr& player = m_players[playerId];
    if (!player) player = std::make_shared<SocialPlayer>(playerId);
    return player;
}

void SocialDataStore::UpdateSocialPlayer(const SocialPlayerData& player) {
    const SocialPlayerPtr known = GetOrCreatePlayer(player.id);
    known->CopyFrom(player);
    known->MarkAsSeen();
    Messaging::Dispatch(Messages::OnSocialPlayerUpdate, player.id);
    // The data may be the local player's, and his chest index, points and last claim decide what
    // he can claim.
    RecountIfClaimableChanged();
}

void SocialDataStore::UpdateSocialPlayerPresence(const std::string& playerId, const std::string& presence) {
    if (const SocialPlayerPtr player = GetPlayer(playerId)) {
        // Read before the new presence overwrites it. A player who goes offline was there until
        // now and is marked as seen; one who was offline and still is keeps his earlier time.
        const bool wasOnline = player->IsOnline();
        const bool isThere = !presence.empty() && presence != SocialPlayer::c_offline;  // the backend has just said so
        player->SetPresenceString(presence);
        if (wasOnline || isThere) player->MarkAsSeen();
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

void SocialDataStore::OnPlayerLeveledUp() {
    const SocialPlayerPtr player = GetLocalPlayer();
    if (!player) return;
    // Copies the level into the guild's member entry, so that it shows without waiting for new
    // data from the backend.
    player->SetLevel(PlayerManager::Player().Level());
    Messaging::Dispatch(Messages::OnSocialPlayerUpdate, player->PlayerId());
}

// The player's own id opens his own profile without a request. For anyone else the dialog opens
// once the answer is there, and a failed answer or one without a player opens nothing.
void SocialDataStore::ShowArbitraryPlayerProfile(const std::string& playerId) {
    if (GameServerBackend::IsInstanceValid() && playerId == GameServerBackend::Instance()->UserId()) {
        DialogDefinition_PlayerProfile().EnqueueNow();
        return;
    }
    // Late, it would open over something else, and after two taps twice.
    const auto currentScreen = [] {
        const engine::Ref<ScreenManager> screens = ScreenManager::Instance();
        return screens ? screens->CurrentScreen() : nullptr;
    };
    // Each call takes a new number. After two taps with numbers 5 and 6, the answer to 5 finds 6
    // in the store and is dropped; a change of screen drops the answer as well.
    const auto isAwaited = [=, request = ++m_profileRequests, screen = engine::Ref<BaseScreen>(currentScreen())] {
        return Instance()->m_profileRequests == request && currentScreen() == screen.Get();
    };
    GSRequestTracker::Send(
        Player_GetSocialProfileRequest(playerId), [isAwaited](const services::BackendAnswer& answer) {
            if (!isAwaited()) return;
            const std::optional<SocialProfile> profile = ScriptDataOf<SocialProfile>(answer);
            if (!profile || !profile->socialPlayer) return;
            // Built apart from m_players, so looking at a stranger leaves the store's own players
            // unchanged.
            const auto player = std::make_shared<SocialPlayer>(*profile->socialPlayer);
            const auto guild = profile->guildProfile ? std::make_shared<GuildProfile>(*profile->guildProfile) : nullptr;
            // Without a guild profile, a role that came with the player's data mustn't stand.
            if (!guild) player->SetRole(GuildRole::NoGuild);
            DialogDefinition_RemotePlayerProfile(player, guild, DialogDefinition_RemotePlayerProfile::View::Leaderboard)
                .EnqueueNow();
        });
}

// --- Feeds

FeedPtr SocialDataStore::GetFeed(FeedType feedType, const std::string& feedId) const {
    // Type and id together form the key, so the same id under two types means two separate feeds.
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
    // The cast gives both branches the type void, which the conditional operator needs. A deletion
    // for an unknown feed still creates that feed, empty.
    deleted ? static_cast<void>(feed->LocallyDestroyEvent(event.id)) : feed->UpdateEvent(event);
}

void SocialDataStore::UpdateFeedEvents(FeedType feedType, const std::string& feedId,
                                       const std::vector<FeedEventData>& events) {
    const FeedPtr feed = GetOrCreateFeed(feedType, feedId);  // outlives what its listeners do
    feed->UpdateEventList(events);
}
