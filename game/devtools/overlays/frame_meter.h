/*
 * Splits the time of each frame into steps by joining callbacks to the engine's loop. BeginFrame
 * starts a stopwatch, each later callback adds the lap since the one before to its step, and
 * EndFrame takes out the simulation's share, stores the frame and sleeps off what is left. The
 * stored frames pile up until Take hands them over, and MedianOf and SumOf condense them.
 */
#pragma once

#include <algorithm>
#include <chrono>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "engine/time/loop.h"
#include "game/sim/commands/lockstep_manager.h"

// In milliseconds.
struct FrameCost {
    double simulation = 0, logic = 0, canvas = 0, drawing = 0;
    double ownThread = 0, allThreads = 0;  // processor time: these two hold on a busy machine, too

    double NotDrawing() const { return simulation + logic + canvas; }
    // Mixes processor time with clock time: 9 ms on the thread less 6 ms not drawing leaves 3. A
    // thread that waited can have less processor time than the steps took, hence the floor at 0.
    double OwnDrawing() const { return std::max(ownThread - NotDrawing(), 0.0); }  // what builds and sends things
    double Whole() const { return NotDrawing() + drawing; }
};

// Notes what each frame costs, and in which of its steps.
class FrameMeter {
public:
    // Takes the place just before and just after whatever `openWindow` makes draw.
    template <class Open>
    void Start(const Open& openWindow) {
        // Both calls join the Draw step, so the split between canvas and drawing rests on
        // callbacks running in the order they joined.
        JoinBeforeDrawing();
        openWindow();
        JoinAfterDrawing();
    }
    void JoinBeforeDrawing() {
        using engine::FrameStep;
        using engine::Loop;
        // The callbacks hold this pointer, so the meter must stay where it is for as long as the
        // loop runs them.
        Loop::Join(FrameStep::Input, [this] { BeginFrame(); });
        Loop::Join(FrameStep::LateUpdate, [this] { m_frame.logic += Lap(); });
        Loop::Join(FrameStep::Draw, [this] { m_frame.canvas += Lap(); });
    }
    void JoinAfterDrawing() {
        engine::Loop::Join(engine::FrameStep::Draw, [this] { m_frame.drawing += Lap(); });
        engine::Loop::Join(engine::FrameStep::Destructions, [this] { EndFrame(); });
    }
    std::vector<FrameCost> Take() { return std::exchange(m_frames, {}); }  // those since the last time

    double leastSeconds = 0;  // of a frame: what is left of them is slept away

    static double Now() { return Milliseconds(CLOCK_MONOTONIC); }
    // Processor time of the threads that neither run frames nor draw them: they play scores and unpack bundles.
    static double HelpersWork() {
        // Begins with the calling thread's own time, so this has to be called from the thread that
        // runs the frames.
        double others = Milliseconds(CLOCK_THREAD_CPUTIME_ID);
        for (const auto& thread : std::filesystem::directory_iterator("/proc/self/task")) {
            std::string name;
            double nanoseconds = 0;
            std::ifstream(thread.path() / "comm") >> name;
            // The first number in schedstat is the time spent on a processor. If the thread has
            // ended meanwhile, the read fails and adds nothing.
            std::ifstream(thread.path() / "schedstat") >> nanoseconds;
            if (name.starts_with("llvmpipe")) others += nanoseconds / 1e6;
        }
        return Milliseconds(CLOCK_PROCESS_CPUTIME_ID) - others;
    }

private:
    static double Milliseconds(clockid_t clock) {
        timespec time{};
        clock_gettime(clock, &time);
        return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
    }
    double Lap() {
        // Reading and restarting in one go leaves no gap between laps.
        const double before = std::exchange(m_lap, Now());
        return m_lap - before;
    }

    void BeginFrame() {
        // Starts from the negated clocks, so that adding the reading at the end gives the
        // difference: -120 + 128 is 8 ms.
        m_frame = {.ownThread = -Milliseconds(CLOCK_THREAD_CPUTIME_ID),
                   .allThreads = -Milliseconds(CLOCK_PROCESS_CPUTIME_ID)};
        // The result is dropped on purpose: it covers the time since the last frame's end, sleep
        // included.
        Lap();
    }
    void EndFrame() {
        m_frame.logic += Lap();
        m_frame.ownThread += Milliseconds(CLOCK_THREAD_CPUTIME_ID);
        m_frame.allThreads += Milliseconds(CLOCK_PROCESS_CPUTIME_ID);
        if (LockstepManager::IsInstanceValid()) {
            const LockstepManager& lockstep = *LockstepManager::Instance();
            // Without a new step, the last simulation time belongs to an earlier frame and would
            // be counted twice.
            const bool hasStepped = std::exchange(m_simulatedFrame, lockstep.CurrentFrame()) < lockstep.CurrentFrame();
            if (hasStepped) m_frame.simulation = lockstep.LastFrameSimulationTime() * 1e3;
            // The simulation's time is already within the logic laps: 7 ms of logic with 3 of
            // simulation becomes 4 and 3, and Whole stays the same.
            m_frame.logic -= m_frame.simulation;
        }
        m_frames.push_back(m_frame);
        // With leastSeconds at 0.016 and a frame of 10 ms this sleeps 6 ms; a negative rest
        // returns at once.
        std::this_thread::sleep_for(std::chrono::duration<double>(leastSeconds - m_frame.Whole() / 1e3));
    }

    FrameCost m_frame;
    std::vector<FrameCost> m_frames;
    double m_lap = 0;
    int m_simulatedFrame = 0;
};

// Works on a copy, since nth_element reorders it. There must be at least one frame; of an even
// number it takes the upper middle, so of four the third.
template <class Part>
double MedianOf(std::vector<FrameCost> frames, Part part) {
    const auto middle = frames.begin() + std::ssize(frames) / 2;
    std::ranges::nth_element(frames, middle, {}, part);
    return std::invoke(part, *middle);
}

// The part may be a field or a method, such as &FrameCost::canvas or &FrameCost::Whole.
template <class Part>
double SumOf(const std::vector<FrameCost>& frames, Part part) {
    double sum = 0;
    for (const FrameCost& frame : frames) sum += std::invoke(part, frame);
    return sum;
}
