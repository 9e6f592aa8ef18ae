/*
 * Puts one piece of the interface on a stage and lists its faulty labels. ShowInterface starts the
 * client process and its own server first, then reads size and language, opens the stage and shows
 * the piece. A visible window opens before the stage, an offscreen one last, just before its
 * picture is taken.
 */
#include "apps/corvane/show_command.h"

#include <chrono>
#include <cstdio>
#include <thread>
#include <utility>

#include "engine/base/error.h"
#include "engine/time/loop.h"
#include "engine/window/window.h"
#include "game/audio/mix/audio_director_qm.h"
#include "game/client/gallery/stage.h"
#include "game/client/start_up.h"
#include "game/core/text/localisation_settings.h"
#include "game/ui/skin/label_faults.h"
#include "server/host/own_server.h"

namespace {

// The start of an id is enough, and the first language that fits wins: "en" would find "en-US". An
// empty name takes the first language.
QM::Language OfferedLanguage(const std::string& name) {
    for (const QM::Language language : QM::LocalisationSettings::Instance().SupportedLanguages) {
        if (QM::Languages::GetLanguageID(language).starts_with(name)) return language;
    }
    throw engine::Error("the game has no language \"" + name + "\"");
}

engine::WindowOptions WindowOf(const ShowOptions& options) {
    engine::WindowOptions window{.growsWithScreen = false, .offscreen = !options.screenshotFile.empty()};
    // Five characters at most are read for each side, so no number can overflow the int. "1280"
    // alone fills one value of two and is refused.
    const bool isRead = std::sscanf(options.size.c_str(), "%5dx%5d", &window.width, &window.height) == 2;
    if (!isRead || window.width <= 0 || window.height <= 0) throw engine::Error("a size is written as 1920x1080");
    return window;
}

void RunUntilClosed() {
    using Clock = std::chrono::steady_clock;
    // Whole milliseconds: 1000 / 60 gives 16.
    constexpr auto c_shortest = std::chrono::milliseconds(1000) / 60;
    for (Clock::time_point last = Clock::now(); !engine::Loop::QuitRequested();) {
        std::this_thread::sleep_until(last + c_shortest);
        // Yields the previous frame's start and stores this one's, so the time handed on includes
        // both work and sleep.
        const Clock::time_point begin = std::exchange(last, Clock::now());
        engine::Loop::RunFrame(std::chrono::duration<double>(last - begin).count());
    }
}

}  // namespace

int ShowInterface(const ShowOptions& options) {
    StartClientProcess();
    // For what signs in. Like the data folder that is never opened here, it forgets everything.
    server::OwnServer::Install(server::HostSettings::ForTests());
    const engine::WindowOptions window = WindowOf(options);
    // The frames before a picture need no drawing.
    if (!window.offscreen) engine::Window::Open(window);
    UIStage::Open(OfferedLanguage(options.language), window.width, window.height);
    UIStage::Show(options.name);
    const std::vector<std::string> faults = LabelFaults();
    for (const std::string& fault : faults) std::printf("%s\n", fault.c_str());
    if (window.offscreen) {
        engine::Window::Open(window);
        engine::Window::TakePicture().SavePng(options.screenshotFile);
    } else {
        AudioDirector_QM::CreateInstance();  // it brings the sounds of the interface
        RunUntilClosed();
    }
    // Faults stop neither picture nor window, they only change the result.
    return faults.empty() ? 0 : 1;
}
