#pragma once

#include <cstdint>
#include <string>

#include "game/core/messages/listening.h"
#include "game/meta/store/model/catalogue/store_item.h"
#include "game/social/ui/home/activity_feed.h"
#include "game/widgets/display/emblem/guild_emblem_display.h"

// --- Rewards that wait

class ActivityFeedEntry_Achievements : public ActivityFeedEntry {
public:
    static void Describe(engine::TypeBuilder<ActivityFeedEntry_Achievements>& type);
    bool CanShow() override;
    void OnPressed() override;
};

class ActivityFeedEntry_DailyQuests : public ActivityFeedEntry {
public:
    static void Describe(engine::TypeBuilder<ActivityFeedEntry_DailyQuests>& type);
    bool CanShow() override;
    void OnPressed() override;
};

class ActivityFeedEntry_JourneyQuests : public ActivityFeedEntry {
public:
    static void Describe(engine::TypeBuilder<ActivityFeedEntry_JourneyQuests>& type);
    bool CanShow() override;
    void OnPressed() override;
};

// --- A comet that the player's shards pay for

class ActivityFeedEntry_CometShards : public ActivityFeedEntry {
public:
    static void Describe(engine::TypeBuilder<ActivityFeedEntry_CometShards>& type);

    enum class ShardType { Fortune = 1, Mystic = 3, Arcane = 5 };
    friend const engine::EnumTable& EnumTableOf(ShardType);

    bool CanShow() override;
    void Show(bool immediate) override;
    void OnPressed() override;

    void OnCreated() override;

private:
    struct Shard;
    const Shard* FindShard() const;  // none for a type that isn't among those
    void UpdateValues();

    ShardType m_shardType{};  // from the content

    StoreItemPtr m_comet;
    double m_cometLookedUp = 0;  // when, in seconds
    std::int64_t m_shardsOwned = 0;
    std::int64_t m_shardsRequired = 0;
    std::string m_cometName;
};

// --- Guilds and friends

class ActivityFeedEntry_GuildChest : public ActivityFeedEntry {
public:
    static void Describe(engine::TypeBuilder<ActivityFeedEntry_GuildChest>& type);

    bool CanShow() override;
    void Show(bool immediate) override;
    void Hide(bool immediate) override;
    void OnPressed() override;

private:
    void Refresh();

    engine::Ref<engine::SceneObject> m_inProgressGroup, m_toClaimGroup;
    engine::Ref<GuildEmblemDisplay> m_emblem;

    int m_current = 0;  // points within the next level
    int m_target = 0;
    float m_progress = 0;
    QM::Listening m_listening;
};

class ActivityFeedEntry_JoinGuild : public ActivityFeedEntry {
public:
    static void Describe(engine::TypeBuilder<ActivityFeedEntry_JoinGuild>& type);
    bool CanShow() override;
    void OnPressed() override;
};

// Not where invitations have no links of their own.
class ActivityFeedEntry_InviteFriend : public ActivityFeedEntry {
public:
    static void Describe(engine::TypeBuilder<ActivityFeedEntry_InviteFriend>& type);
    bool CanShow() override;
    void OnPressed() override;
};
