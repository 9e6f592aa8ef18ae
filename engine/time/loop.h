#pragma once

#include <functional>

namespace engine {

// The steps of a frame, in order. Components hear of most of them through their notices; what is no component (the
// canvas, the renderer) joins a step with Loop::Join.
enum class FrameStep {
    Input,
    Callbacks,
    SceneLoads,
    Started,
    UiEvents,
    Update,
    Routines,
    Animation,
    LateUpdate,
    Layout,
    Draw,
    EndOfFrame,
    Destructions,
};

// Runs frames: at the pace of the machine, or one at a time with a length of the caller's choice.
class Loop {
public:
    static void RunFrame(double realSeconds);
    static void Run();   // until Quit, at the target frame rate; while paused, at a lower one
    static void Quit();  // after this frame; components hear of it once
    static bool QuitRequested();

    // Called in that step of every frame, after the layer's own work in it, in the order of joining. A process reset
    // forgets it.
    static void Join(FrameStep step, std::function<void()> work);

    // Hands a callback of a service or web request to the next frame. The only call here that any thread may make.
    static void Deliver(std::function<void()> callback);

    static void ApplicationPaused(bool paused);  // while nobody sees it
    static void ApplicationFocused(bool focused);
    static void LowMemory();
};

}  // namespace engine
