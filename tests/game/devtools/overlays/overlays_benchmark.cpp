/*
 * Measures the same play with and without the overlays in one client and prints the median frame
 * cost of both. OverlaidClient adds the developers' tools to the measured client, switches the
 * overlays through console commands and sorts the frames by state. The comparison is made at home
 * first and then in a battle.
 */
#include <benchmark/benchmark.h>

#include <cstdio>
#include <functional>
#include <vector>

#include "game/core/settings/settings.h"
#include "game/devtools/console/console_commands.h"
#include "game/devtools/dev_tools.h"
#include "game/devtools/overlays/on_screen_debug.h"
#include "game/match/flow/game_manager.h"
#include "tests/game/client/speed/measured_client.h"

// What a frame costs with everything that developers may have over the game, beside the same frame without.

namespace {

class OverlaidClient : public MeasuredClient {
public:
    OverlaidClient() {
        beforeApplication = DevTools::Register;
        // The base's own callback is copied into this one, because the assignment replaces it. The
        // tools start first, then the window opens.
        beforeFirstFrame = [openWindow = beforeFirstFrame] {
            DevTools::Start();
            openWindow();
        };
    }

    // By short turns, so that what else the machine does befalls both.
    void Compare(const char* name, const std::function<void()>& play) {
        constexpr int c_rounds = 24;
        std::vector<FrameCost> frames[2];
        for (int round = 0; round < 2 * c_rounds; ++round) {
            const bool isOverlaid = round % 2 == 1;
            Show(isOverlaid);
            // Discards the frames in which the overlays were being switched, so that they count
            // for neither side.
            meter.Take();
            play();
            for (const FrameCost& frame : meter.Take()) frames[isOverlaid].push_back(frame);
        }
        // The median keeps a few slow frames from deciding the result.
        const double without = MedianOf(frames[0], &FrameCost::ownThread);
        const double with = MedianOf(frames[1], &FrameCost::ownThread);
        // With 4 ms without and 5 ms with, the ratio is 1.25 and the line ends in +25.0 %.
        std::printf("%s: median frame %.2f ms, with all overlays %.2f ms: %+.1f %%\n", name, without, with,
                    100 * (with / without - 1));
        Show(false);
    }

private:
    static void Show(bool shown) {
        // This command flips the state, so it is run only if the state differs; the next one names
        // its state and can be repeated.
        if (QM::Settings::Instance().OnScreenDebugFPS() != shown) ConsoleCommands::Run("fpstoggle");
        ConsoleCommands::Run(shown ? "perfstats 1" : "perfstats 0");
        QM::OnScreenDebug::Instance()->DismissAll();
        if (shown) QM::OnScreenDebug::Instance()->DisplayAssert("for the benchmark", "", "Assert");
        Wait(0.2);
    }
};

void Overlaid(benchmark::State& state) {
    for (auto _ : state) {
        OverlaidClient client;
        client.Start();
        client.ReachHome();
        // The same assertion is raised in each overlaid round, and with this setting on it would
        // be shown just the first time.
        QM::Settings::Instance().BuildConfig->OnScreenDebugUniqueErrorsOnly = false;
        client.Wait(2);
        client.Compare("home", [&] { client.Wait(0.5); });
        client.LoadBattle();
        client.Await("the battle", [] { return GameManager::Instance()->IsInGameplayState(); });
        client.Compare("battle", [&] { client.Fight(1); });
        if (!client.errors.empty()) state.SkipWithError(client.errors.front().c_str());
    }
}
BENCHMARK(Overlaid)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
