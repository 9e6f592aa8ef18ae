#pragma once

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <string>
#include <vector>

#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/engine.h"
#include "engine/sound/audio_output.h"
#include "engine/time/clock.h"
#include "game/devtools/overlays/frame_meter.h"
#include "game/match/flow/game_manager.h"
#include "tests/game/client/application/real_client.h"
#include "tests/game/client/journeys/card_player.h"

// What all else is compared with: a frame that draws one rectangle over the whole screen.
inline double ReferenceFrame() {
    engine::RegisterEngineTypes();
    engine::SceneObject& canvas = engine::SceneObject::New("Canvas");
    canvas.AddComponent<engine::RectTransform>();
    canvas.AddComponent<engine::Canvas>();
    engine::SceneObject& rectangle = engine::SceneObject::New("Rectangle", &canvas);
    rectangle.AddComponent<engine::RectTransform>().SetSizeDelta({1280, 720});
    rectangle.AddComponent<engine::Image>();
    FrameMeter meter;
    meter.Start([] { engine::Window::Open({.offscreen = true}); });
    for (int frame = 0; frame < 300; ++frame) engine::Loop::RunFrame(RealClient::c_frame);
    const std::vector<FrameCost> frames = meter.Take();
    engine::ResetProcess();
    std::printf("one full-screen rectangle: %.2f ms; %.2f ms of all processors\n", MedianOf(frames, &FrameCost::Whole),
                MedianOf(frames, &FrameCost::allThreads));
    return MedianOf(frames, &FrameCost::Whole);
}

// The whole client with sound, drawn offscreen at 1280 x 720.
class MeasuredClient : public RealClient {
public:
    MeasuredClient() {
        setenv("SDL_AUDIODRIVER", "dummy", 1);
        Seed(1);
        beforeFirstFrame = [this] {
            meter.Start([] { engine::Window::Open({.offscreen = true}); });
            engine::AudioOutput::OpenDevice();
            engine::InputSource::SetTouchSupported(true);
        };
    }

    // In real time, as the threads that load need it.
    void PrintLoading(const char* name, const std::function<void()>& load) {
        meter.Take();
        meter.leastSeconds = c_frame;
        const double begin = FrameMeter::Now(), helpersBefore = FrameMeter::HelpersWork();
        if (!IsRunning()) Start();
        const double beforeFrames = FrameMeter::Now() - begin;
        load();
        meter.leastSeconds = 0;
        const std::vector<FrameCost> frames = meter.Take();
        const double logic = SumOf(frames, &FrameCost::NotDrawing);
        const double usual = MedianOf(frames, &FrameCost::OwnDrawing);
        const double firstDraws = SumOf(frames, [=](FrameCost f) { return std::max(f.OwnDrawing() - usual, 0.0); });
        std::printf(
            "%s: %.2f s of work (%.2f before the first frame, %.2f loading, %.2f first drawing), "
            "%.2f s in other threads; %.1f s with all waits\n",
            name, (beforeFrames + logic + firstDraws) / 1e3, beforeFrames / 1e3, logic / 1e3, firstDraws / 1e3,
            (FrameMeter::HelpersWork() - helpersBefore) / 1e3, (FrameMeter::Now() - begin) / 1e3);
    }

    void PrintFrames(const char* name, double reference, const std::function<void()>& play) {
        meter.Take();
        play();
        const std::vector<FrameCost> frames = meter.Take();
        const double median = MedianOf(frames, &FrameCost::Whole), all = SumOf(frames, &FrameCost::Whole);
        const auto worst = std::ranges::max_element(frames, {}, &FrameCost::Whole);
        const auto share = [&](double FrameCost::*part) { return 100 * SumOf(frames, part) / all; };
        std::printf("%s: median %.1f ms = %.1f rectangles; worst %.1f ms = %.1f medians (frame %td of %zu)\n", name,
                    median, median / reference, worst->Whole(), worst->Whole() / median, worst - frames.begin(),
                    frames.size());
        std::printf("    simulation %.1f %%, game logic %.1f %%, canvas %.1f %%, drawing %.1f %%\n",
                    share(&FrameCost::simulation), share(&FrameCost::logic), share(&FrameCost::canvas),
                    share(&FrameCost::drawing));
        std::printf("    not drawing: median %.2f ms, worst %.2f ms\n", MedianOf(frames, &FrameCost::NotDrawing),
                    std::ranges::max(frames, {}, &FrameCost::NotDrawing).NotDrawing());
        std::printf("    processor time: median %.1f ms in the frame's thread (worst %.1f), %.1f ms in all\n",
                    MedianOf(frames, &FrameCost::ownThread),
                    std::ranges::max(frames, {}, &FrameCost::ownThread).ownThread,
                    MedianOf(frames, &FrameCost::allThreads));
        if (const char* const pictures = std::getenv("CORVANE_PICTURES")) {
            engine::Window::TakePicture().SavePng(std::string(pictures) + "/" + name + ".png");
        }
    }

    void ReachHome() {
        Await("home", [] {
            GoOn();
            return State() == GameStates::FrontEnd && IsUncovered();
        });
    }
    void LoadBattle() {
        Tap("Battle");
        Await(
            "the intro", [] { return GameManager::Instance()->IsInGameIntroState(); }, 120);
        Frame();  // its first picture
    }

    static void Fight(double mostSeconds) {
        const GameManager& match = *GameManager::Instance();
        const double end = engine::Clock::SinceStartUnscaled() + mostSeconds;
        while (match.IsInGameIntroState()) Frame();
        CardPlayer player;
        while (match.IsInGameplayState() && engine::Clock::SinceStartUnscaled() < end) player.TakeATurn();
    }

    FrameMeter meter;
};
