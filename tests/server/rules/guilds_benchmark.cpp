// What the page of guilds asks costs, among so many guilds of 15 people: below 10 ms, since all others wait for it.
#include <benchmark/benchmark.h>

#include "server/store/database.h"
#include "tests/server/rules/test_server.h"

namespace server_test {
namespace {

void AmongGuilds(benchmark::State& state, const char* key, const char* attributes) {
    TestServer host(true);
    NewPlayer ann(host, "Ann");
    ann.Do("Guilds_Join", J("{'teamId': 'foxes'}"));
    ann.Disconnect();
    host.server.reset();
    {
        server::Database guilds(host.settings.database);
        guilds.Run(R"(WITH RECURSIVE count(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM count WHERE n < ?)
                       INSERT INTO guilds SELECT 'g' || n, 'Owls ' || n, 'owls ' || n, '', 'V1:020A00101F00', 0, 0, n
                       FROM count)",
                   {state.range(0)});
        guilds.Run(R"(WITH RECURSIVE count(n) AS (SELECT 0 UNION ALL SELECT n + 1 FROM count WHERE n + 1 < ?)
                       INSERT INTO players (id, display_name, rank_points) SELECT 'p' || n, 'P', 200 + n * 7919 % 4000
                       FROM count)",
                   {state.range(0) * 15});
        guilds.Run(R"(INSERT INTO guild_members SELECT id, 'g' || (substr(id, 2) / 15 + 1), 0,
                       CASE substr(id, 2) % 15 WHEN 0 THEN 3 ELSE 0 END, 0 FROM players WHERE display_name = 'P')");
    }
    ann.RestartServer();
    const Json request = J(attributes);
    for (auto _ : state) benchmark::DoNotOptimize(ann.Do(key, request));
}

BENCHMARK_CAPTURE(AmongGuilds, own, "Guilds_Get", "{'teamId': ''}")->Arg(1000)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(AmongGuilds, recommended, "Guilds_GetRecommended", "{}")
    ->Arg(10)
    ->Arg(1000)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(AmongGuilds, search, "Guilds_SearchByName", "{'searchText': 'owl'}")
    ->Arg(1000)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(AmongGuilds, board, "Leaderboard_Get",
                  "{'leaderboardType': 'guild', 'aroundMe': 0, 'entryListSize': 25}")
    ->Arg(1000)
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace server_test
