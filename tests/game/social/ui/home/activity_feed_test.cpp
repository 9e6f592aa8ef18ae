#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/social/ui/home/activity_entries.h"
#include "tests/game/social/ui/guild_member.h"

namespace {

class HomeFeed : public GuildMember {
protected:
    void AwardShards(CurrencyType shards) {
        GachaManager::Dev_AwardCurrency(shards, 100);
        RunUntil([&] { return PlayerManager::Player().GetCurrencyCount(shards) >= 100; });
    }
    static std::string Shown(const engine::SceneObject& feed) {
        std::string shown;
        for (const auto& entry : feed.Children())
            if (entry->IsActive()) shown += entry->Name();
        return shown;
    }
};

TEST_F(HomeFeed, ShowsOneThingAfterTheOtherFromTheMostImportantOn) {
    BeIn(GuildRole::Member);
    engine::SceneObject& feed = Place("frontend/home/activity_feed");
    RunFor(6);
    EXPECT_EQ(Shown(feed), "Achievements") << "a new player has one, and nothing else to do";
    AwardShards(CurrencyType::shopShard5);
    AwardShards(CurrencyType::shopShard1);
    TellComet({.startsIn = -1, .endsIn = 80, .score = 65});
    EXPECT_FALSE(PartOf<ActivityFeedEntry_CometShards>(feed, "ArcaneComet").CanShow()) << "its realm is to come";
    for (const char* const next : {"GuildComet", "Achievements", "FortuneComet", "GuildComet"}) {
        RunUntil([&] { return Shown(feed) == next; });
        RunFor(4);
        EXPECT_EQ(Shown(feed), next) << "each stays for five seconds";
    }
    EXPECT_EQ(Says(PartOf<engine::Transform>(feed, "GuildComet").sceneObject(), "Amount"), "5 / 80");

    TellComet({.startsIn = -9, .endsIn = -1, .score = 65});
    RunFor(0.5);
    EXPECT_EQ(Shown(feed), "Achievements") << "what has nothing to say goes at once";
}

TEST_F(HomeFeed, TellsOfAKindOfShardThatNoCometCosts) {
    auto& entry = engine::SceneObject::New("Entry").AddComponent<ActivityFeedEntry_CometShards>();
    EXPECT_FALSE(entry.CanShow());
    EXPECT_THAT(errors, testing::Contains(testing::HasSubstr("Invalid shard type: 0")));
}

TEST_F(HomeFeed, HoldsTheInvitationWhileALinkPointsAtIt) {
    BeIn(GuildRole::Member);
    TellComet({.startsIn = -1, .endsIn = 80, .score = 65});
    engine::SceneObject& place = Place("frontend/home/activity_feed");
    auto& feed = *place.GetComponent<ActivityFeed>();
    feed.SetFixedEntry("Store");
    RunFor(0.5);
    EXPECT_EQ(Shown(place), "GuildComet");
    feed.SetFixedEntry(ActivityFeed::c_invitePlayersId);
    feed.SetFixedEntry(ActivityFeed::c_invitePlayersId);
    RunFor(8);
    EXPECT_EQ(Shown(place), "InviteFriend");
    feed.ReleaseFixedEntry();
    RunFor(1);
    EXPECT_EQ(Shown(place), "GuildComet");
}

}  // namespace
