#include "game/social/ui/home/activity_entries.h"

#include <algorithm>
#include <iterator>

#include "engine/base/log.h"
#include "engine/time/clock.h"
#include "game/core/text/text.h"
#include "game/meta/quests/model/achievements/achievements_provider.h"
#include "game/meta/quests/model/quests/quest_requests.h"
#include "game/meta/quests/ui/page/quests_screen.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/meta/store/model/store_messages.h"
#include "game/platform/model/sharing/attribution_provider.h"
#include "game/platform/model/sharing/share_sheet.h"
#include "game/player/model/player_manager.h"
#include "game/social/model/guilds/guild_dialogs.h"
#include "game/social/model/players/social_data_store.h"
#include "game/social/ui/page/social_screen.h"
#include "game/ui/text/data_binding.h"
#include "game/widgets/parts.h"

namespace {

void Open(std::string_view screenName, const ScreenPayload& payload = {}) {
    ScreenManager::Instance()->Show(screenName, payload, StackInteraction::Replace);
}

}  // namespace

// --- Rewards that wait

void ActivityFeedEntry_Achievements::Describe(engine::TypeBuilder<ActivityFeedEntry_Achievements>& type) {
    type.Class<ActivityFeedEntry>("ActivityFeedEntry_Achievements");
}

bool ActivityFeedEntry_Achievements::CanShow() {
    const engine::Ref<AchievementsProvider> achievements = AchievementsProvider::Instance();
    return achievements && achievements->GetClaimableRewardsCount() > 0;
}

void ActivityFeedEntry_Achievements::OnPressed() {
    Open("QuestsScreen", QuestsScreen::c_achievementsPageName);
}

void ActivityFeedEntry_DailyQuests::Describe(engine::TypeBuilder<ActivityFeedEntry_DailyQuests>& type) {
    type.Class<ActivityFeedEntry>("ActivityFeedEntry_DailyQuests");
}

bool ActivityFeedEntry_DailyQuests::CanShow() {
    const engine::Ref<QuestsProvider> quests = QuestsProvider::Instance();
    return quests && quests->GetClaimableDailyQuestCount() > 0;
}

void ActivityFeedEntry_DailyQuests::OnPressed() {
    Open("QuestsScreen", QuestsScreen::c_questPageName);
}

void ActivityFeedEntry_JourneyQuests::Describe(engine::TypeBuilder<ActivityFeedEntry_JourneyQuests>& type) {
    type.Class<ActivityFeedEntry>("ActivityFeedEntry_JourneyQuests");
}

bool ActivityFeedEntry_JourneyQuests::CanShow() {
    const engine::Ref<QuestsProvider> quests = QuestsProvider::Instance();
    return quests && quests->GetClaimableJourneyQuestCount() > 0;
}

void ActivityFeedEntry_JourneyQuests::OnPressed() {
    Open("QuestsScreen", QuestsScreen::c_journeyQuestPageName);
}

// --- A comet that the player's shards pay for

const engine::EnumTable& EnumTableOf(ActivityFeedEntry_CometShards::ShardType) {
    static constexpr engine::EnumMember members[] = {{"Fortune", 1}, {"Mystic", 3}, {"Arcane", 5}};
    static constexpr engine::EnumTable table{"ActivityFeedEntry_CometShards.ShardType", members};
    return table;
}

void ActivityFeedEntry_CometShards::Describe(engine::TypeBuilder<ActivityFeedEntry_CometShards>& type) {
    using Entry = ActivityFeedEntry_CometShards;
    type.Class<ActivityFeedEntry>("ActivityFeedEntry_CometShards");
    ENGINE_FIELDS(m_shardType);
    type.Member("ShardsOwned", [](const Entry& entry) { return entry.m_shardsOwned; });
    type.Member("ShardsRequired", [](const Entry& entry) { return entry.m_shardsRequired; });
    type.Member("CometName", [](const Entry& entry) { return entry.m_cometName; });
}

struct ActivityFeedEntry_CometShards::Shard {
    ShardType type;
    CurrencyType currency;
    const char* storeId;
};

const ActivityFeedEntry_CometShards::Shard* ActivityFeedEntry_CometShards::FindShard() const {
    static constexpr Shard c_shards[] = {{ShardType::Fortune, CurrencyType::shopShard1, "shopComet1"},
                                         {ShardType::Mystic, CurrencyType::shopShard3, "shopComet3"},
                                         {ShardType::Arcane, CurrencyType::shopShard5, "shopComet5"}};
    const auto* const found = std::ranges::find(c_shards, m_shardType, &Shard::type);
    return found == std::end(c_shards) ? nullptr : found;
}

void ActivityFeedEntry_CometShards::OnCreated() {
    if (FindShard()) return;
    engine::Log(engine::LogLevel::Error,
                "Invalid shard type: " + std::to_string(static_cast<int>(m_shardType)));  // it has no name
}

// The store's items are found by name, so not in every frame.
void ActivityFeedEntry_CometShards::UpdateValues() {
    const Shard* const shard = FindShard();
    if (!shard) return;
    constexpr double c_lookUpAfter = 1;  // seconds
    const double now = engine::Clock::SinceStartUnscaled();
    if (!m_comet || now - m_cometLookedUp >= c_lookUpAfter) {
        m_comet = StoreManager::Instance()->GetStoreItem(shard->storeId);
        m_cometLookedUp = now;
    }
    m_shardsRequired = m_comet ? m_comet->GetOptionalShardCostAmount(shard->currency) : 0;
    m_shardsOwned = PlayerManager::Player().GetCurrencyCount(shard->currency);
}

bool ActivityFeedEntry_CometShards::CanShow() {
    UpdateValues();
    if (m_shardsRequired <= 0 || m_shardsOwned < m_shardsRequired) return false;
    // Shards may come before the realm that opens their comet.
    const int realm = std::max(1, PlayerManager::Player().HighestTier());
    return m_comet->ShouldShowInStore() && m_comet->GetUnlockingTier() <= realm;
}

void ActivityFeedEntry_CometShards::Show(bool immediate) {
    UpdateValues();
    m_cometName = m_comet ? m_comet->GetLocalisedDisplayData().name : std::string();
    ActivityFeedEntry::Show(immediate);
    DataBinding::MarkChanged(*this);
}

void ActivityFeedEntry_CometShards::OnPressed() {
    Open("StoreScreen", StoreScrollPayload{"comets", -1});
}

// --- The guild's comet

void ActivityFeedEntry_GuildChest::Describe(engine::TypeBuilder<ActivityFeedEntry_GuildChest>& type) {
    using Entry = ActivityFeedEntry_GuildChest;
    type.Class<ActivityFeedEntry>("ActivityFeedEntry_GuildChest");
    ENGINE_FIELDS(m_inProgressGroup, m_toClaimGroup, m_emblem);
    type.Member("Current", [](const Entry& entry) { return entry.m_current; });
    type.Member("Target", [](const Entry& entry) { return entry.m_target; });
    type.Member("Amount", [](const Entry& entry) {  // its last level has no target
        return entry.m_target > 0 ? QM::Format("{0} / {1}", entry.m_current, entry.m_target)
                                  : QM::Text::Get("STR_SOCIAL_CHEST_MAXLEVEL");
    });
    type.Member("Progress", [](const Entry& entry) { return entry.m_progress; });
}

bool ActivityFeedEntry_GuildChest::CanShow() {
    const engine::Ref<SocialDataStore> store = SocialDataStore::Instance();
    return store->IsGuildChestActive() || store->GetClaimableGuildChestEvent();
}

void ActivityFeedEntry_GuildChest::Show(bool immediate) {
    ActivityFeedEntry::Show(immediate);
    m_listening.Stop();
    m_listening.To(Messages::OnGuildChestEventUpdated, this, &ActivityFeedEntry_GuildChest::Refresh);
    m_listening.To(Messages::OnPlayerGuildStateChanged, this, &ActivityFeedEntry_GuildChest::Refresh);
    Refresh();
}

void ActivityFeedEntry_GuildChest::Hide(bool immediate) {
    m_listening.Stop();
    ActivityFeedEntry::Hide(immediate);
}

void ActivityFeedEntry_GuildChest::Refresh() {
    const engine::Ref<SocialDataStore> store = SocialDataStore::Instance();
    const GuildPtr& guild = store->CurrentGuild();
    m_emblem->SetEmblemConfig(guild ? guild->Profile()->EmblemConfig() : std::string());
    const bool isClaimable = store->GetClaimableGuildChestEvent() != nullptr;
    const GuildChestEventPtr active = isClaimable ? nullptr : store->GetActiveGuildChestEvent();
    ShowPart(m_toClaimGroup, isClaimable);
    ShowPart(m_inProgressGroup, active != nullptr);
    if (!active) return;
    const GuildChestEvent::Progress progress = active->GetChestProgress();
    m_current = progress.levelPoints;
    m_target = progress.levelTotal;
    m_progress = progress.percent;
    DataBinding::MarkChanged(*this);
}

void ActivityFeedEntry_GuildChest::OnPressed() {
    Open("SocialScreen", SocialScreenPayload{"chest"});
}

// --- Guilds and friends

void ActivityFeedEntry_JoinGuild::Describe(engine::TypeBuilder<ActivityFeedEntry_JoinGuild>& type) {
    type.Class<ActivityFeedEntry>("ActivityFeedEntry_JoinGuild");
}

bool ActivityFeedEntry_JoinGuild::CanShow() {
    const engine::Ref<SocialDataStore> store = SocialDataStore::Instance();
    if (store->PlayerGuildState() != PlayerGuildState::NotInGuild) return false;
    if (!store->HasAnyGuildsFromSource(GuildSource::Recommended)) return false;
    const auto* const page = ScreenManager::Instance()->GetLoadedScreenByType<SocialScreen>();
    return page && !page->IsLocked();
}

void ActivityFeedEntry_JoinGuild::OnPressed() {
    Open("SocialScreen");
}

void ActivityFeedEntry_InviteFriend::Describe(engine::TypeBuilder<ActivityFeedEntry_InviteFriend>& type) {
    type.Class<ActivityFeedEntry>("ActivityFeedEntry_InviteFriend");
}

bool ActivityFeedEntry_InviteFriend::CanShow() {
    return AttributionProvider::HasInviteLinks();
}

void ActivityFeedEntry_InviteFriend::OnPressed() {
    AttributionProvider::GenerateUserInviteLink("InGameInviteFriends", [](const std::string& link) {
        ShareSheet::Open({.title = "Cinder Fall",
                          .subject = QM::Text::Get("STR_BASIC_USER_INVITE_SUBJECT"),
                          .text = QM::Text::Get("STR_BASIC_USER_INVITE_BODY") + " " + link});
    });
    if (const engine::Ref<QuestsProvider> quests = QuestsProvider::Instance()) {
        quests->SignalQuestProgress(
            Quests_SignalProgressRequestHelper::CreateProgressMapping("inviteFriendToGame", "count", 1));
    }
}
