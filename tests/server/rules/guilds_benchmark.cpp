// What the page of guilds asks costs, among so many guilds: below 10 ms, since all others wait for it.
// Board and recommendations cost among the many at most twice what they cost among the few.
#include <benchmark/benchmark.h>

#include "tests/server/rules/many_guilds.h"

namespace server_test {
namespace {

void AmongGuilds(benchmark::State& state, const char* key, const char* attributes) {
    TestServer host(true);
    NewPlayer ann(host, "Ann");
    ann.Do("Guilds_Join", J("{'teamId': 'foxes'}"));
    ann.Disconnect();
    AddGuilds(host, state.range(0));
    ann.Connect();
    const Json request = J(attributes);
    for (auto _ : state) benchmark::DoNotOptimize(ann.Do(key, request));
}

void FewAndMany(benchmark::internal::Benchmark* benchmark) {
    benchmark->Arg(20)->Arg(2000)->Unit(benchmark::kMillisecond);
}

BENCHMARK_CAPTURE(AmongGuilds, own, "Guilds_Get", "{'teamId': ''}")->Apply(FewAndMany);
BENCHMARK_CAPTURE(AmongGuilds, recommended, "Guilds_GetRecommended", "{}")->Apply(FewAndMany);
BENCHMARK_CAPTURE(AmongGuilds, search, "Guilds_SearchByName", "{'searchText': 'owl'}")->Apply(FewAndMany);
BENCHMARK_CAPTURE(AmongGuilds, board, "Leaderboard_Get",
                  "{'leaderboardType': 'guild', 'aroundMe': 0, 'entryListSize': 25}")
    ->Apply(FewAndMany);

}  // namespace
}  // namespace server_test
