#include <benchmark/benchmark.h>

#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <stdexcept>
#include <string>
#include <vector>

#include "game/platform/performance/performance_manager.h"
#include "tests/game/client/speed/measured_client.h"

// What a new player's first hour costs, with sound, offscreen at 1280 x 720. See docs/speed.md.

namespace {

double Megabytes(const std::string& line) {
    std::ifstream status("/proc/self/status");
    std::string word;
    while (status >> word && word != line) {
    }
    double kilobytes = 0;
    status >> kilobytes;
    return kilobytes / 1024;
}

double BattleSeconds() {
    const char* const seconds = std::getenv("CORVANE_BATTLE_SECONDS");
    return seconds ? std::stod(seconds) : 600;
}

// The process ends: what is told to the benchmark alone leaves it with code 0.
void FailOn(const std::vector<std::string>& errors) {
    if (!errors.empty()) throw std::runtime_error(errors.front());
}

void FirstHour(benchmark::State& state) {
    const double reference = ReferenceFrame();
    for (auto _ : state) {
        MeasuredClient client;
        client.PrintLoading("start to home", [&] { client.ReachHome(); });
        std::printf("graphics level: %s\n", PerformanceManager::CurrentConfig()->Name().c_str());
        client.EnterFrontEnd();
        client.Wait(1);
        client.PrintFrames("home", reference, [&] { client.Wait(3); });
        client.PrintFrames("deck", reference, [&] {
            client.Tap("DeckNavButton");
            client.Wait(2);
            client.Drag({640, 110}, {640, 300});  // scrolls the collection
            client.Wait(2);
        });
        client.Tap("DeckScreen/Done");
        client.PrintFrames("store", reference, [&] {
            client.Tap("StoreNavButton");
            client.Wait(2);
            client.Drag({700, 200}, {700, 390});
            client.Wait(2);
        });
        client.Tap("HomeNavButton");
        client.PrintLoading("loading a battle", [&] { client.LoadBattle(); });
        client.PrintFrames("battle", reference, [&] { client.Fight(BattleSeconds()); });
        FailOn(client.errors);
    }
}
BENCHMARK(FirstHour)->Iterations(1)->Unit(benchmark::kSecond);

void TwentyMatches(benchmark::State& state) {
    for (auto _ : state) {
        MeasuredClient client;
        client.frameSeconds = 0.1;  // the same is drawn, but less often
        client.EnterFrontEnd();
        for (int match = 1; match <= 20; ++match) {
            client.LoadBattle();
            client.Fight(20);
            client.WinBattle();
            client.Await(GameStates::GameResults);
            client.EnterFrontEnd();
            client.meter.Take();
            std::printf("after match %d: %.0f MB, of which %.0f are libraries; at most %.0f\n", match,
                        Megabytes("VmRSS:"), Megabytes("RssFile:"), Megabytes("VmHWM:"));
            std::fflush(stdout);
        }
        FailOn(client.errors);
    }
}
BENCHMARK(TwentyMatches)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
