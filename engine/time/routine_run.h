#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <variant>

#include "engine/time/moment.h"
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

    RoutineRun(Component* owner, Routine routine);

private:
    friend class RoutineHandle;
    friend struct Routine::promise_type;

    // Nothing: the frame alone decides.
    using Condition = std::variant<std::monostate, Moment, std::function<bool()>, std::shared_ptr<AsyncOperation>,
                                   std::shared_ptr<RoutineRun>>;

    // --- Called by the routine, which is then suspended
    RoutineWait Wait(Condition condition);           // asked from the next frame on
    RoutineWait WaitUnlessMet(Condition condition);  // asked now, too
    RoutineWait WaitForEndOfFrame();

    static void StopEverything();
    static void Pass(bool atEndOfFrame);
    bool GetsSteps() const;
    bool IsMet() const;
    void Step();
    void WakeWaiting() const;
    void End();
    void Clear();

    Component* m_owner;
    Routine m_routine;
    Value m_result;
    Condition m_condition;
    std::int64_t m_notBeforeFrame = 0;
    bool m_waitsForEndOfFrame = false;
    bool m_busy = false;  // its code or its condition is being called, and must stay
    bool m_done = false;
};

}  // namespace engine
