/*
 * Shows an offline match in a window at playing speed, or runs it unseen to a given second and
 * saves one picture. Both set up the arena and HUD and advance the match with RunFrame; WatchMatch
 * feeds it measured time, SaveMatchPicture a fixed step.
 */
#include "apps/corvane/match_view.h"

#include <chrono>
#include <cstdio>
#include <thread>
#include <utility>

#include "engine/time/clock.h"
#include "engine/time/loop.h"
#include "engine/window/window.h"
#include "game/appflow/offline/offline_match.h"
#include "game/audio/mix/audio_director_qm.h"
#include "game/client/offline_sound.h"
#include "game/platform/performance/performance_manager.h"
#include "game/sim/commands/lockstep_manager.h"

namespace {

// The window first: the level depends on what draws it.
void StartDrawing(const engine::WindowOptions& window, const std::string& quality) {
    engine::Window::Open(window);
    PerformanceManager::StartForDrawing(engine::EnumFromName<PerformanceConfigType>(quality));
}

}  // namespace

bool WatchMatch(OfflineMatch& match, const std::string& quality) {
    if (!engine::Window::HasDisplay()) {
        std::printf("No display: the match runs without a window.\n");
        return true;
    }
    StartDrawing({}, quality);
    match.ShowArena();
    match.ShowHUD();
    using Clock = std::chrono::steady_clock;
    Clock::time_point last = Clock::now();
    const auto awaitFrame = [&] {
        // Without a positive target rate there is no wait. At 60 the wait lasts until 16.67 ms
        // after the previous frame began, and a frame already late starts at once.
        if (const int rate = engine::Clock::TargetFrameRate(); rate > 0) {
            std::this_thread::sleep_until(last + std::chrono::nanoseconds(std::chrono::seconds(1)) / rate);
        }
        // Stores the new start and gets the old one back, so their difference is the full length
        // of the last frame, wait included.
        const Clock::time_point begin = std::exchange(last, Clock::now());
        return std::chrono::duration<double>(last - begin).count();
    };
    if (!AudioDirector_QM::IsInstanceCreated()) LoadOfflineMatchSound([&] { engine::Loop::RunFrame(awaitFrame()); });
    for (bool goesOn = true; goesOn && !engine::Loop::QuitRequested();) goesOn = match.RunFrame(awaitFrame());
    return !engine::Loop::QuitRequested();
}

void SaveMatchPicture(OfflineMatch& match, int second, const std::string& file, const std::string& quality) {
    match.ShowArena();
    match.ShowHUD();
    const int frame = second * LockstepManager::c_fps;
    // Runs up to the frame without a window, so no time goes into drawing what the picture won't
    // show.
    while (LockstepManager::Instance()->CurrentFrame() < frame) {
        if (!match.RunFrame(OfflineMatch::c_frameSeconds)) throw engine::Error("the match ends before that second");
    }
    StartDrawing({.offscreen = true}, quality);
    // One more step, now with a window open, gives TakePicture something drawn.
    match.RunFrame(OfflineMatch::c_frameSeconds);
    engine::Window::TakePicture().SavePng(file);
}
