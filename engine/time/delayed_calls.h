#pragma once

#include <functional>

namespace engine {

class Component;

// The calls that components asked for after a time (Component::CallLater). They don't mind whether their owner is
// active.
class DelayedCalls {
public:
    static void Add(Component& owner, float seconds, std::function<void()> call);  // in the next frame at the earliest
    // For CancelCalls, and when the owner is destroyed. It looks at every call there is: a component that never asked
    // for one should not cancel.
    static void Cancel(const Component& owner);

    // Those whose time has come, the earliest first.
    static void RunDue();
};

}  // namespace engine
