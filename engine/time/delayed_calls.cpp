#include "engine/time/delayed_calls.h"

#include <algorithm>
#include <cstdint>
#include <utility>
#include <vector>

#include "engine/base/guard.h"
#include "engine/base/process_state.h"
#include "engine/objects/object_life.h"
#include "engine/time/moment.h"

namespace engine {
namespace {

struct DelayedCall {
    Component* owner;
    Moment due;
    std::int64_t askedInFrame;
    std::function<void()> call;

    bool IsDue() const { return due.HasCome() && askedInFrame < Clock::FrameCount(); }
};

// The earliest first; those of one moment in the order of asking.
std::vector<DelayedCall>& Calls() {
    return ProcessState<std::vector<DelayedCall>>();
}

bool IsBeingDestroyed(const Component& component) {
    return component.sceneObject().IsActiveInHierarchy() && !ObjectLife::GetsSteps(component);
}

}  // namespace

void DelayedCalls::Add(Component& owner, float seconds, std::function<void()> call) {
    const Moment due = Moment::InGameTime(seconds);
    const auto later = std::ranges::find_if(Calls(), [&](const DelayedCall& other) { return due.IsBefore(other.due); });
    Calls().insert(later, {&owner, due, Clock::FrameCount(), std::move(call)});
}

void DelayedCalls::Cancel(const Component& owner) {
    std::erase_if(Calls(), [&](const DelayedCall& call) { return call.owner == &owner; });
}

void DelayedCalls::RunDue() {
    // One at a time: any of them may cancel the next.
    while (!Calls().empty() && Calls().front().IsDue()) {
        const DelayedCall due = std::move(Calls().front());
        Calls().erase(Calls().begin());
        if (!IsBeingDestroyed(*due.owner)) Guarded(due.owner, "delayed call", due.call);
    }
}

}  // namespace engine
