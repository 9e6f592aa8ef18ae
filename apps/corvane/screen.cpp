/*
 * Takes the screen options out of the arguments and opens the window they call for. A screenshot
 * needs no display: its window is offscreen, and a step at the end of the frame waits for the
 * wanted time, saves the picture and quits the loop.
 */
#include "apps/corvane/screen.h"

#include <algorithm>
#include <cstdio>

#include "engine/base/error.h"
#include "engine/time/clock.h"
#include "engine/time/loop.h"
#include "engine/window/window.h"

namespace {

// Removes the name and its value, so the caller's list keeps what is still to be read. The word
// after the name counts as the value, whatever it looks like.
std::optional<std::string> TakeValue(std::vector<std::string>& arguments, const std::string& name) {
    const auto found = std::ranges::find(arguments, name);
    if (found == arguments.end()) return {};
    if (found + 1 == arguments.end()) throw engine::Error(name + " needs a value");
    std::string value = *(found + 1);
    arguments.erase(found, found + 2);
    return value;
}

void TakeScreenshot(const ScreenOptions& options) {
    // After the picture is taken, the requested quit keeps a further frame from taking it again.
    if (engine::Loop::QuitRequested() || engine::Clock::SinceStart() < options.at) return;
    engine::Window::TakePicture().SavePng(*options.screenshot);
    std::printf("%s: the picture at %.1f s\n", options.screenshot->c_str(), engine::Clock::SinceStart());
    engine::Loop::Quit();
}

}  // namespace

ScreenOptions ScreenOptions::Take(std::vector<std::string>& arguments) {
    ScreenOptions options;
    options.screenshot = TakeValue(arguments, "--screenshot");
    if (const std::optional<std::string> at = TakeValue(arguments, "--at")) {
        char* end = nullptr;
        options.at = std::strtof(at->c_str(), &end);
        // Refuses a text without a number and one with something after it, such as "5s".
        if (end == at->c_str() || *end != '\0') throw engine::Error("--at needs a number of seconds, not " + *at);
    }
    return options;
}

void OpenScreen(const ScreenOptions& options) {
    if (options.screenshot) {
        engine::Window::Open({.offscreen = true});
        // The step keeps its own copy of the options, as it runs after this function has returned.
        engine::Loop::Join(engine::FrameStep::EndOfFrame, [options] { TakeScreenshot(options); });
    } else if (engine::Window::HasDisplay()) {
        engine::Window::Open();
    } else {
        std::printf("No display: running without a window.\n");
    }
}
