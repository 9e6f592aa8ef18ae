#include <gtest/gtest.h>

#include "game/online/requests/base_request.h"
#include "game/social/model/boards/tournament_helper.h"

namespace {

TEST(Boards, RowsAreReadAsTheServerWritesThem) {
    const auto player = BaseRequest::ParseResponseOrMessage<GSLeaderboardEntryData_Player>(
        R"({"id": "p1", "displayName": "Ada", "score": 2400, "rank": 3, "isLocal": true, "guildName": "Owls", "level": 7})");
    EXPECT_EQ(player.id, "p1");
    EXPECT_EQ(player.rank, 3);
    EXPECT_TRUE(player.isLocal);
    EXPECT_EQ(player.guildName, "Owls");
    EXPECT_EQ(player.level, 7);

    const auto record = BaseRequest::ParseResponseOrMessage<LeaderboardTournamentRecord>(
        R"({"startTime": 1000, "endTime": 2000, "players": {"p1": {"startScore": 100}}})");
    EXPECT_EQ(record.EndTime() - record.StartTime(), std::chrono::seconds(1));
    EXPECT_EQ(record.players.at("p1").endScore, -1) << "it still runs";
}

TEST(Boards, AreTheSameByKindPlaceAndGuild) {
    const LeaderboardContext owls(LeaderboardType::Guild, true, "owls");
    EXPECT_TRUE(owls.IsEquals(LeaderboardContext(LeaderboardType::Guild, true, "owls")));
    EXPECT_FALSE(owls.IsEquals(LeaderboardContext(LeaderboardType::Guild, true, "crows")));
    EXPECT_FALSE(owls.IsEquals(LeaderboardContext(LeaderboardType::Guild, false, "owls")));
    EXPECT_FALSE(owls.IsEquals(TournamentHelper::Context()));
}

}  // namespace
