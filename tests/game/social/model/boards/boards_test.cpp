#include <gtest/gtest.h>

#include "engine/time/clock.h"
#include "game/online/requests/base_request.h"
#include "game/social/model/boards/leaderboard_data_adapter.h"
#include "game/social/model/boards/leaderboard_requests.h"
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
    EXPECT_EQ(owls.ToString() + ", " + TournamentHelper::Context().ToString(), "Guild True, PlayerTournament False");
}

// Places by score: "Ada 80, Bob 10".
std::string Standing(const std::string& record) {
    const auto answer = BaseRequest::ParseResponseOrMessage<ReceivedTournament>(
        R"({"entries": [{"id": "Bob", "score": 260}, null, {"id": "Cid", "score": 900}, {"id": "Ada", "score": 180}],
            "localEntry": {"id": "Bob", "score": 10, "rank": 7}, "tournamentRecord": )" +
        record + "}");
    const auto board = answer.GetLeaderboardData();
    std::string standing;
    for (const LeaderboardEntryPtr& row : board->LeaderboardEntries) {
        standing += (standing.empty() ? "" : ", ") + row->id + " " + std::to_string(row->score);
        EXPECT_EQ(board->LocalEntryData == row, row->id == "Bob");
    }
    return standing;
}

TEST(Boards, ATournamentCountsWhatEachHasGained) {
    const std::string players = R"("players": {"Ada": {"startScore": 100, "endScore": 150},
                                               "Bob": {"startScore": 250, "endScore": 400}})";
    EXPECT_EQ(Standing("{" + players + "}"), "Ada 80, Bob 10, Cid 0") << "without an end it is never over";
    EXPECT_EQ(Standing(R"({"endTime": 1000, )" + players + "}"), "Bob 150, Ada 50, Cid 0");
    EXPECT_EQ(Standing(R"({"endTime": 1000, "players": {"Ada": {"startScore": 100}}})"), "Ada 80, Bob 0, Cid 0")
        << "it has ended on the answer's way";
    EXPECT_EQ(Standing(R"({"players": {"Ada": {"startScore": -2147483648}}})"), "Ada 2147483647, Bob 0, Cid 0");
    EXPECT_EQ(Standing("null"), "") << "there is none";
}

TEST(Boards, AreKeptForAWhile) {
    const auto quality = [](std::chrono::seconds age, int season) {
        LeaderboardData board;
        board.DateUpdated = engine::Clock::UtcNow() - age;
        board.SeasonId = season;
        return LeaderboardDataAdapter().GetDataQuality(TournamentHelper::Context(), &board);
    };
    EXPECT_EQ(quality(std::chrono::seconds(5), -1), QM::DataQuality::Good);
    EXPECT_EQ(quality(std::chrono::seconds(31), -1), QM::DataQuality::Stale);
    EXPECT_EQ(quality(std::chrono::seconds(5), 3), QM::DataQuality::MissingOrInvalid) << "of another season";
}

TEST(Boards, ATournamentThatHasEndedSinceIsAskedForAgain) {
    TournamentLeaderboardData board;
    board.DateUpdated = engine::Clock::UtcNow() - std::chrono::seconds(5);
    board.TournamentRecord = std::make_shared<LeaderboardTournamentRecord>();
    board.TournamentRecord->endTime = 1000;
    TournamentRecordPlayer& player = board.TournamentRecord->players["Ada"];
    const auto quality = [&] { return LeaderboardDataAdapter().GetDataQuality(TournamentHelper::Context(), &board); };
    EXPECT_EQ(quality(), QM::DataQuality::Stale);
    player.endScore = 150;
    EXPECT_EQ(quality(), QM::DataQuality::Good);
}

}  // namespace
