#include "apps/corvane/play_command.h"

#include <cstdio>
#include <random>

#include "apps/corvane/match_commands.h"
#include "engine/base/reset.h"
#include "engine/device/data_folder.h"
#include "engine/device/quit_signals.h"
#include "engine/device/stored_settings.h"
#include "engine/time/loop.h"
#include "engine/window/window.h"
#include "game/client/start_up.h"
#ifdef CORVANE_CHECKS
#include "game/devtools/dev_tools.h"
#endif

namespace {

void Play(const BackendOptions& backend) {
    engine::DataFolder::Open();
    engine::DataFolder::Claim();
    InstallBackend(backend);
    StartApplication();
#ifdef CORVANE_CHECKS
    DevTools::Start();
#endif
    engine::Window::Open();
    engine::Loop::Run();
    engine::StoredSettings::SaveChanges();
    engine::ResetProcess();  // threads end, the last requests leave, and the database becomes one file again
}

}  // namespace

int PlayGame(const BackendOptions& backend) {
    if (!engine::Window::HasDisplay()) {
        std::printf("No display: two computer opponents play a match, and here is how it goes.\n");
        MatchOptions wanted;
        wanted.seed = static_cast<int>(std::random_device()() >> 1);
        return PlayMatch(wanted);
    }

    HushLog();
    engine::QuitOnSignals();
    try {
        Play(backend);
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "corvane: %s\n", error.what());
        engine::Window::ShowError(error.what());
        return 1;
    }
}
