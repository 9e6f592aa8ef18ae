#pragma once

#include <cstdint>
#include <memory>
#include <variant>

#include "engine/time/routine.h"

namespace engine {

class Component;

// A routine that was started: what it waits for, and what it handed over. Components and the frame loop reach their
// routines through the static part.
class RoutineRun {
public:
    // Runs the first step now. Without an owner the routine belongs to the process. An owner that gets no steps
    // (ObjectLife::GetsSteps) starts nothing.
    static RoutineHandle Start(Component* owner, Routine routine);
    static void Stop(const RoutineHandle& routine);
    // For StopAllRoutines, and when the owner's object is deactivated or destroyed. It looks at every routine there is:
    // a component that never started one should not ask.
    static void StopAll(const Component& owner);

    // The routines whose wait is over go on, in the order in which they were started.
    static void StepAll();
    static void StepAllAtEndOfFrame();

    explicit RoutineRun(Component* owner, Routine routine);

private:
    friend class RoutineHandle;
    friend struct Routine::promise_type;

    struct GameTime {
        double until;
    };
    struct RealTime {
        double until;
    };
    using Condition = std::variant<std::monostate, GameTime, RealTime, std::function<bool()>,
                                   std::shared_ptr<AsyncOperation>, std::shared_ptr<RoutineRun>>;

    // What the routine is about to wait for. True when that is over already, and it goes on at once.
    bool WaitFor(Condition condition);
    void WaitForEndOfFrame();

    bool IsDue(bool atEndOfFrame) const;
    bool IsMet() const;
    void Step();
    void Stop();
    void EndWhenSuspended();
    void WakeWaiting() const;
    static void Pass(bool atEndOfFrame);

    Component* m_owner;
    Routine m_routine;
    Value m_result;
    Condition m_condition;
    std::int64_t m_notBeforeFrame = 0;
    bool m_waitsForEndOfFrame = false;
    bool m_busy = false;  // its code or its condition is being run: the frame must stay
    bool m_done = false;
};

}  // namespace engine
