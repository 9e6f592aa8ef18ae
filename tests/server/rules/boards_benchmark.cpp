// What "Leaderboard_Get" costs, around a player in the middle of so many: below 10 ms, since all others wait for it.
#include <benchmark/benchmark.h>

#include "server/store/database.h"
#include "tests/server/rules/test_server.h"

namespace server_test {
namespace {

void LeaderboardAmong(benchmark::State& state, const char* board) {
    TestServer host(true);
    NewPlayer ann(host, "Ann");
    host.now += 3 * kDay;  // from Tuesday to Friday, when the tournament begins
    ann.Fight(0);          // which enters it
    ann.Disconnect();
    host.server.reset();
    {
        server::Database players(host.settings.database);
        players.Run(R"(WITH RECURSIVE count(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM count WHERE n < ?)
                        INSERT INTO players (id, display_name, rank_points) SELECT 'p' || n, 'P', 200 + n * 7919 % 4000
                        FROM count)",
                    {state.range(0)});
        players.Run(R"(INSERT INTO tournament_entries
                        SELECT (SELECT tournament FROM tournament_entries), id, rank_points, rank_points % 300, 0
                        FROM players WHERE display_name = 'P')");
        players.Run("UPDATE players SET rank_points = 2100 WHERE display_name = 'Ann'");
    }
    ann.RestartServer();
    const Json request = Json::Object({{"leaderboardType", board}, {"aroundMe", 1}, {"entryListSize", 25}});
    for (auto _ : state) benchmark::DoNotOptimize(ann.Do("Leaderboard_Get", request));
}

BENCHMARK_CAPTURE(LeaderboardAmong, players, "player")->Arg(100)->Arg(100'000)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(LeaderboardAmong, tournament, "playerTournament")
    ->Arg(100)
    ->Arg(100'000)
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace server_test
