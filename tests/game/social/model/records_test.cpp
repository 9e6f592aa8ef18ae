#include <gtest/gtest.h>

#include "game/social/model/guilds/guild_requests.h"

namespace {

template <class Record>
Record Read(std::string_view json) {
    return BaseRequest::ParseResponseOrMessage<Record>(json);
}

TEST(GuildRecords, AGuildIsReadWithItsMembersAndItsChest) {
    const auto message = Read<GuildUpdateMessage>(R"({"data": {"guild": {
        "teamId": "g1",
        "profile": {"teamId": "g1", "displayName": "Owls", "emblemConfig": "V1:020A00101F00", "infoText": "Hoot",
                    "minRankPoints": 400, "isPrivate": true, "leaderDisplayName": "Ada", "rankPointsWeighted": 1200.5,
                    "rankPointsAvg": 600.25, "numMembers": 2, "created": 86400000, "won": 3, "lost": 1, "tied": 0},
        "members": [{"id": "p1", "hasName": true, "displayName": "Ada", "role": 3, "presence": "MP", "lastSeen": 1500,
                     "rankPoints": 800, "level": 7, "totalDonatedCards": 9, "isMatchmakingCompatible": false,
                     "guildChest": {"idx": 4, "points": 12, "lastClaimed": 2, "eligibleFromIdx": 3}},
                    {"id": "p2", "role": 77}],
        "chestEvents": [{"chestIdx": 4, "score": 70, "startTimeStamp": 1000, "endTimeStamp": 2000,
                         "levels": [60, 80], "rewardGachaIdBase": "GuildChestLvl"}, {}]}}})");
    ASSERT_TRUE(message.data && message.data->guild);
    const GuildData& guild = *message.data->guild;

    const GuildProfile profile(guild.profile);
    EXPECT_EQ(profile.GuildId() + profile.GuildDisplayName() + profile.InfoText() + profile.LeaderDisplayName(),
              "g1OwlsHootAda");
    EXPECT_EQ(profile.EmblemConfig(), "V1:020A00101F00");
    EXPECT_TRUE(profile.IsPrivate());
    EXPECT_EQ(profile.MinRankPointsToJoin(), 400);
    EXPECT_FLOAT_EQ(profile.GuildPoints(), 1200.5f);
    EXPECT_FLOAT_EQ(profile.RankPointsAvg(), 600.25f);
    EXPECT_EQ(profile.CreationDate(), QM::DateTime(std::chrono::hours(24)));
    EXPECT_EQ(profile.NumBattles(), 4);
    EXPECT_FLOAT_EQ(profile.WinRate(), 0.75f);
    EXPECT_EQ(GuildProfile("g2").WinRate(), 0);

    ASSERT_EQ(guild.members.size(), 2u);
    SocialPlayer ada(guild.members[0]);
    EXPECT_EQ(ada.Role(), GuildRole::Leader);
    EXPECT_TRUE(ada.HasName() && ada.IsInGame() && !ada.IsMatchmakingCompatible());
    EXPECT_EQ(ada.LastSeen(), QM::DateTime(std::chrono::milliseconds(1500)));
    EXPECT_EQ(ada.GetGuildChestContribution(4), 12);
    EXPECT_EQ(ada.GetGuildChestContribution(3), 0);
    EXPECT_TRUE(ada.GetEligibleForGuildChest(3) && !ada.GetEligibleForGuildChest(2));
    ada.CopyFrom(guild.members[1]);
    EXPECT_EQ(ada.PlayerId(), "p1");
    EXPECT_EQ(ada.Level(), 1);
    EXPECT_EQ(ada.GuildChestPoints(), 12) << "who is told without a part in the chest keeps it";

    ASSERT_EQ(guild.chestEvents.size(), 2u);
    GuildChestEvent event({});
    event.CopyFrom(guild.chestEvents[0]);
    EXPECT_EQ(event.MaxLevel(), 2);
    EXPECT_EQ(event.GetChestGachaBoxId(2), "GuildChestLvl2");
    EXPECT_EQ(event.EndTime() - event.StartTime(), std::chrono::seconds(1));
    EXPECT_EQ(guild.chestEvents[1].chestIdx, -1);
}

TEST(GuildRecords, AGuildIsFoundedWithWhatItsLeaderChose) {
    const Guilds_CreateAndJoinRequest request({"Owls", "Hoot", true, 400, "V1:020A00101F00"});
    EXPECT_EQ(request.Request().attributes["guildConfig"].ToText(),
              R"({"guildName":"Owls","infoText":"Hoot","isPrivate":true,"minRankPoints":400,)"
              R"("emblemConfig":"V1:020A00101F00"})");
}

}  // namespace
