#include "apps/corvane/match_view.h"

#include <chrono>
#include <cstdio>
#include <thread>
#include <utility>

#include "engine/content/content.h"
#include "engine/objects/scene.h"
#include "engine/time/loop.h"
#include "engine/window/window.h"
#include "game/match/offline_match.h"

namespace {

void AddBattleCamera() {
    const auto* const camera = dynamic_cast<engine::SceneObject*>(engine::Content::Load("match/battle_camera"));
    if (!camera) throw engine::Error("the content has no battle camera");
    engine::Scenes::Persist(engine::Instantiate(*camera));
}

}  // namespace

bool WatchMatch(OfflineMatch& match) {
    if (!engine::Window::HasDisplay()) {
        std::printf("No display: the match runs without a window.\n");
        return true;
    }
    engine::Window::Open();
    AddBattleCamera();
    using Clock = std::chrono::steady_clock;
    constexpr auto c_shortest = std::chrono::milliseconds(1000) / 60;
    Clock::time_point last = Clock::now();
    for (bool goesOn = true; goesOn;) {
        std::this_thread::sleep_until(last + c_shortest);
        const Clock::time_point begin = std::exchange(last, Clock::now());
        goesOn = match.RunFrame(std::chrono::duration<double>(last - begin).count());
        if (engine::Loop::QuitRequested()) return false;
    }
    return true;
}

void SaveMatchPicture(OfflineMatch& match, int second, const std::string& file) {
    const int frame = second * LockstepManager::c_fps;
    while (LockstepManager::Instance()->CurrentFrame() < frame) {
        if (!match.RunFrame(OfflineMatch::c_frameSeconds)) throw engine::Error("the match ends before that second");
    }
    engine::Window::Open({.offscreen = true});
    AddBattleCamera();
    engine::Window::TakePicture().SavePng(file);
}
