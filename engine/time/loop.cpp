#include "engine/time/loop.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <ctime>
#include <deque>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

#include "engine/base/error.h"
#include "engine/base/guard.h"
#include "engine/base/process_state.h"
#include "engine/objects/object_life.h"
#include "engine/time/clock.h"
#include "engine/time/delayed_calls.h"
#include "engine/time/routine_run.h"

namespace engine {
namespace {

void DeliverCallbacks();

void RunRoutines() {
    DelayedCalls::RunDue();
    RoutineRun::StepAll();
}

struct Step {
    FrameStep step;
    void (*ownWork)();  // of the layer; none where only others join
};

constexpr Step c_steps[]{
    {FrameStep::Input, nullptr},
    {FrameStep::Callbacks, DeliverCallbacks},
    {FrameStep::SceneLoads, ObjectLife::FinishSceneLoads},
    {FrameStep::Started, ObjectLife::RunStarted},
    {FrameStep::UiEvents, nullptr},
    {FrameStep::Update, ObjectLife::RunUpdates},
    {FrameStep::Routines, RunRoutines},
    {FrameStep::Animation, ObjectLife::RunAnimations},
    {FrameStep::LateUpdate, ObjectLife::RunLateUpdates},
    {FrameStep::Layout, nullptr},
    {FrameStep::Draw, nullptr},
    {FrameStep::EndOfFrame, RoutineRun::StepAllAtEndOfFrame},
    {FrameStep::Destructions, ObjectLife::RunDestructions},
};

constexpr int c_pausedFrameRate = 30;  // what goes on unseen needs no more

struct LoopState {
    std::array<std::deque<std::function<void()>>, std::size(c_steps)> joined;  // deques: work may join while one runs
    bool inFrame = false;
    bool quitRequested = false;
    bool quitTold = false;
    bool isPaused = false;
};

LoopState& TheLoop() {
    return ProcessState<LoopState>();
}

// What other threads hand over.
std::mutex s_deliveriesMutex;
std::vector<std::function<void()>> s_deliveries;

std::vector<std::function<void()>> TakeDeliveries() {
    const std::lock_guard lock(s_deliveriesMutex);
    return std::exchange(s_deliveries, {});
}

void DeliverCallbacks() {
    for (const auto& callback : TakeDeliveries()) Guarded(nullptr, "callback", callback);
}

void RunStep(const Step& step) {
    if (step.ownWork) step.ownWork();
    const auto& joined = TheLoop().joined[static_cast<std::size_t>(step.step)];
    for (std::size_t i = 0; i < joined.size(); ++i) Guarded(nullptr, "frame step", joined[i]);
}

// Frames stand still while the machine sleeps, this goes on; and unlike the date, nobody can set it.
std::chrono::nanoseconds SinceBoot() {
    std::timespec time{};
    clock_gettime(CLOCK_BOOTTIME, &time);
    return std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec);
}

}  // namespace

void Loop::RunFrame(double realSeconds) {
    [[maybe_unused]] static const bool resets = (OnReset([] { TakeDeliveries(); }), true);
    LoopState& loop = TheLoop();
    if (loop.inFrame) throw Error("a frame can't be run from inside a frame");
    loop.inFrame = true;
    Clock::Advance(realSeconds);
    for (const Step& step : c_steps) RunStep(step);
    loop.inFrame = false;

    if (!loop.quitRequested || loop.quitTold) return;
    loop.quitTold = true;
    ObjectLife::NotifyQuit();
}

void Loop::Run() {
    using SteadyClock = std::chrono::steady_clock;
    SteadyClock::time_point begin = SteadyClock::now(), due = begin;
    std::chrono::nanoseconds sinceBoot = SinceBoot();
    while (!TheLoop().quitTold) {
        if (const int rate = TheLoop().isPaused ? c_pausedFrameRate : Clock::TargetFrameRate(); rate > 0) {
            // Not from when this thread woke: that is a little late each time, and adds up to a missed picture.
            due = std::max(due + std::chrono::nanoseconds(std::chrono::seconds(1)) / rate, SteadyClock::now());
            std::this_thread::sleep_until(due);
        }
        const SteadyClock::time_point last = std::exchange(begin, SteadyClock::now());
        const std::chrono::nanoseconds lastSinceBoot = std::exchange(sinceBoot, SinceBoot());
        Clock::SetUtcNow(Clock::UtcNow() + (sinceBoot - lastSinceBoot) - (begin - last));
        RunFrame(std::chrono::duration<double>(begin - last).count());
    }
}

void Loop::Quit() {
    TheLoop().quitRequested = true;
}

bool Loop::QuitRequested() {
    return TheLoop().quitRequested;
}

void Loop::Join(FrameStep step, std::function<void()> work) {
    TheLoop().joined[static_cast<std::size_t>(step)].push_back(std::move(work));
}

void Loop::Deliver(std::function<void()> callback) {
    const std::lock_guard lock(s_deliveriesMutex);
    s_deliveries.push_back(std::move(callback));
}

void Loop::ApplicationPaused(bool paused) {
    TheLoop().isPaused = paused;
    ObjectLife::NotifyPaused(paused);
}

void Loop::ApplicationFocused(bool focused) {
    ObjectLife::NotifyFocused(focused);
}

void Loop::LowMemory() {
    ObjectLife::NotifyLowMemory();
}

}  // namespace engine
