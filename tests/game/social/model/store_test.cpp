#include <gmock/gmock.h>

#include "engine/base/reset.h"
#include "engine/objects/scene_object.h"
#include "engine/time/loop.h"
#include "game/core/text/culture.h"
#include "game/online/requests/server_time.h"
#include "game/online/session/game_server_backend.h"
#include "game/social/model/players/social_data_store.h"

namespace {

using testing::ElementsAre;
using Order = Guild::SortOrder;

// The player has no id here, and neither has the first member: that one is he.
class StoreTest : public testing::Test {
protected:
    StoreTest() {
        GameServerBackend::CreateInstance();
        ServerTime::SetServerTime(c_now);
        ServerTime::SetClientOffset(0);
    }
    ~StoreTest() override { engine::ResetProcess(); }

    static SocialDataStore& Store() { return *SocialDataStore::Instance(); }
    static void EnterGuild(std::vector<SocialPlayerData> members) {
        Store().UpdateGuildProfile("owls", {.teamId = "owls"});
        Store().UpdateGuildMemberList("owls", members);
        Store().SetCurrentGuild("owls");
    }
    static GuildChestEventData Event(int idx, std::int64_t start, std::int64_t end, int score = 100) {
        return {idx, score, c_now + start, c_now + end, {60, 80}, "GuildChestLvl"};
    }
    static int IdxOf(const GuildChestEventPtr& event) { return event ? event->ChestIdx() : -1; }

    static constexpr std::int64_t c_now = 1'796'083'200'000, c_day = 86'400'000;
};

TEST_F(StoreTest, MembersAreSortedByEachColumn) {
    std::vector<SocialPlayerData> members(5);
    const struct {
        const char *id, *name, *presence;
        GuildRole role;
        int points, level, cards, lastSeen;
        GuildChestPlayerData chest;
    } rows[] = {{"a", "Émile", "FE", GuildRole::Member, 500, 3, 0, 9, {1, 5, 0, 0}},
                {"b", "Fay", "", GuildRole::Leader, 100, 9, 4, 8, {1, 9, 0, 0}},
                {"c", "Eve", "", GuildRole::Officer, 300, 3, 4, 9, {1, 7, 0, 2}},
                {"d", "eve", "", GuildRole::Member, 500, 1, 0, 9, {0, 8, 0, 0}},
                {"e", "Adam", "", GuildRole::Member, 600, 1, 0, 1, {1, 1, 0, 0}}};
    for (std::size_t i = 0; i < members.size(); ++i) {
        const auto& row = rows[i];
        members[i] = {.id = row.id,
                      .hasName = true,
                      .displayName = row.name,
                      .role = row.role,
                      .guildChest = row.chest,
                      .presence = row.presence,
                      .lastSeen = row.lastSeen,
                      .rankPoints = row.points,
                      .level = row.level,
                      .totalDonatedCards = row.cards,
                      .isMatchmakingCompatible = true};
    }
    EnterGuild(members);
    Store().UpdateGuildChestEvent("owls", Event(1, -c_day, -1));
    const std::pair<Order, const char*> orders[] = {
        {Order::RankPoints, "eadcb"},    {Order::Permissions, "bcead"},    {Order::Name, "eadcb"},
        {Order::LastSeen, "dcbea"},      {Order::Level, "baced"},          {Order::ChestContribution, "baedc"},
        {Order::CardDonations, "cbead"}, {static_cast<Order>(99), "abcde"}};
    for (const auto& [order, expected] : orders) {
        std::string ids;
        for (const SocialPlayerPtr& member : Store().CurrentGuild()->GetSortedMemberList(order))
            ids += member->PlayerId();
        EXPECT_EQ(ids, expected) << static_cast<int>(order);
    }
}

TEST_F(StoreTest, TheCometsEventsFollowTheClock) {
    EnterGuild({{.id = "", .role = GuildRole::Member, .guildChest = GuildChestPlayerData{2, 5, 0, 2}}});
    Store().UpdateGuildChestEvents(
        "owls", {Event(1, -9 * c_day, -3 * c_day), Event(2, -2 * c_day, c_day, 150), Event(3, 5 * c_day, 11 * c_day)});
    const auto expect = [&](int upcoming, int active, int listed, int claimable) {
        Store().UpdateActiveChestEvents(true);
        EXPECT_THAT(
            (std::vector{IdxOf(Store().GetUpcomingGuildChestEvent()), IdxOf(Store().GetActiveGuildChestEvent()),
                         IdxOf(Store().GetChestEventForMemberList()), IdxOf(Store().GetClaimableGuildChestEvent())}),
            ElementsAre(upcoming, active, listed, claimable));
    };
    expect(3, 2, 2, -1);
    const GuildChestEventPtr event = Store().GetActiveGuildChestEvent();
    EXPECT_EQ(event->GetChestLevel(), 2);
    EXPECT_EQ(event->GetChestProgress().percent, 1);
    EXPECT_EQ(event->GetEventTimer(), std::chrono::hours(24));
    ServerTime::SetServerTime(c_now + c_day + 1);
    expect(3, -1, 2, 2);
    Store().MarkGuildChestAsClaimed(2);
    expect(3, -1, 2, -1);
}

TEST_F(StoreTest, TellsThePlayersModelOfTheGuildAsLongAsItLives) {
    EnterGuild({{.id = "", .role = GuildRole::Member}});
    ASSERT_TRUE(GuildMembership::Get().CurrentGuild());
    EXPECT_EQ(GuildMembership::Get().CurrentGuild()->id, "owls");
    engine::Destroy(&Store().sceneObject());
    engine::Loop::RunFrame(0.01);
    EXPECT_FALSE(GuildMembership::IsHandedIn());
}

TEST_F(StoreTest, AListTakesThePlaceOfTheLastFromThatSource) {
    const auto names = [] {
        std::vector<std::string> ids;
        for (const auto& profile : Store().GetSortedListOfKnownGuilds(GuildSource::Recommended)) {
            ids.push_back(profile->GuildId());
        }
        return ids;
    };
    EnterGuild({{.id = "", .role = GuildRole::Member}, {.id = "a", .role = GuildRole::Member}});
    Store().GetOrCreatePlayer("stranger");
    Store().ApplyKnownGuilds(GuildSource::Recommended, {{.teamId = "z"}, {.teamId = "b"}, {.teamId = "owls"}});
    EXPECT_THAT(names(), ElementsAre("z", "b")) << "in the server's order, without the own one";
    Store().ApplyKnownGuilds(GuildSource::Recommended, {{.teamId = "c"}, {.teamId = "b"}});
    EXPECT_THAT(names(), ElementsAre("c", "b"));
    EXPECT_EQ(Store().CurrentGuildId(), "owls");
    EXPECT_TRUE(Store().GetPlayer("a"));
    EXPECT_FALSE(Store().GetPlayer("stranger"));
}

}  // namespace
