#include "apps/corvane/play_command.h"

#include <cstdint>
#include <cstdio>
#include <exception>
#include <filesystem>
#include <random>
#include <string>

#include "apps/corvane/match_commands.h"
#include "engine/base/reset.h"
#include "engine/device/data_folder.h"
#include "engine/device/other_starts.h"
#include "engine/device/quit_signals.h"
#include "engine/device/stored_settings.h"
#include "engine/text/one_line.h"
#include "engine/time/loop.h"
#include "engine/window/window.h"
#include "game/client/start_up.h"
#include "game/platform/model/notifications/notification.h"
#ifdef CORVANE_CHECKS
#include "game/devtools/dev_tools.h"
#endif

namespace {

// As a tapped notification is: by the front end, as soon as it is up.
void FollowLink(const std::string& link) {
    QM::Notification::Instance()->Open(link);
}

constexpr const char* c_showYourself = "corvane://";  // a start that wants no place

// Answers the exit code.
int Play(const PlayOptions& options) {
    engine::DataFolder::Open();
    // Who names a server may be a second player, and is told how to start beside the first.
    const bool runsBeside = options.scenario > 0 || (options.link.empty() && !options.backend.serverAddress.empty());
    if (!runsBeside && engine::OtherStarts::HandOver(options.link.empty() ? c_showYourself : options.link)) return 0;
    engine::DataFolder::Claim();
    engine::OtherStarts::Listen([](const std::string& link) {
        if (link != c_showYourself) FollowLink(link);
        engine::Window::AskForAttention();
    });
    InstallBackend(options.backend);
    StartApplication();
    if (!options.link.empty()) FollowLink(options.link);
#ifdef CORVANE_CHECKS
    DevTools::Start(
        {options.backend.serverAddress.empty(), options.scenario, options.logTo, options.secondsToSkipLessons});
#endif
    engine::Window::Open();
    engine::Loop::Run();
    engine::StoredSettings::SaveChanges();
#ifdef CORVANE_CHECKS
    const int code = DevTools::HasScenarioFailed() ? 1 : 0;
#else
    const int code = 0;
#endif
    engine::ResetProcess();  // threads end, the last requests leave, and the database becomes one file again
    return code;
}

// The database only says that it couldn't write.
std::string WhyItEnds(const std::exception& error) {
    constexpr std::uintmax_t c_leastRoom = 1 << 20;
    const std::filesystem::path& data = engine::DataFolder::Path();
    std::error_code unknown;
    if (std::filesystem::space(data, unknown).available >= c_leastRoom) return error.what();  // the most when unknown
    return "the disk is full: the game needs some room for the player's data in " + data.string();
}

}  // namespace

int PlayGame(const PlayOptions& options) {
    if (!engine::Window::HasDisplay()) {
        std::printf("No display: two computer opponents play a match, and here is how it goes.\n");
        MatchOptions wanted;
        wanted.seed = static_cast<int>(std::random_device()() >> 1);
        return PlayMatch(wanted);
    }

    HushLog();
    engine::QuitOnSignals();
    try {
        return Play(options);
    } catch (const std::exception& error) {
        const std::string why = WhyItEnds(error);
        std::fprintf(stderr, "corvane: %s\n", engine::OneMessage(why).c_str());
        engine::ResetProcess();  // the next start needs the player's data, however long the box stays open
        engine::Window::ShowError(why);
        return 1;
    }
}
