#include "engine/time/routine_run.h"

#include <utility>
#include <vector>

#include "engine/base/before_reset.h"
#include "engine/base/guard.h"
#include "engine/base/reset.h"
#include "engine/objects/object_life.h"

namespace engine {
namespace {

struct Running {
    std::vector<std::shared_ptr<RoutineRun>> runs;  // in the order of starting; ended ones leave after the next pass
    bool atEndOfFrame = false;
};

// Never destroyed: see process_state.h.
Running& TheRunning() {
    static Running& running = *new Running;
    return running;
}

template <class... Cases>
struct Match : Cases... {
    using Cases::operator()...;
};
template <class... Cases>
Match(Cases...) -> Match<Cases...>;

}  // namespace

// --- Starting and stopping

RoutineRun::RoutineRun(Component* owner, Routine routine) : m_owner(owner), m_routine(std::move(routine)) {}

RoutineHandle RoutineRun::Start(Component* owner, Routine routine) {
    // Their guards act on the world as it was; what that starts anew ends later.
    [[maybe_unused]] static const bool resets = (BeforeReset(StopEverything), OnReset(StopEverything), true);
    if (owner && !ObjectLife::GetsSteps(*owner)) return {};
    const auto run = std::make_shared<RoutineRun>(owner, std::move(routine));
    run->m_routine.m_coroutine.promise().run = run.get();
    TheRunning().runs.push_back(run);
    run->Step();
    return RoutineHandle(run);
}

void RoutineRun::Stop(const RoutineHandle& routine) {
    if (routine.m_run) routine.m_run->End();
}

void RoutineRun::StopAll(const Component& owner) {
    // By index: what is destroyed with a routine may start others.
    const auto& runs = TheRunning().runs;
    for (std::size_t i = 0, count = runs.size(); i < count; ++i) {
        if (runs[i]->m_owner == &owner) runs[i]->End();
    }
}

void RoutineRun::StopEverything() {
    for (const auto& run : std::exchange(TheRunning().runs, {})) run->End();
}

void RoutineRun::End() {
    m_done = true;
    if (!m_busy) Clear();  // otherwise Step does, when the call that is under way comes back
}

void RoutineRun::Clear() {
    m_condition = {};
    const Routine ended = std::exchange(m_routine, Routine(nullptr));
}

// --- Going on

void RoutineRun::StepAll() {
    Pass(false);
}

void RoutineRun::StepAllAtEndOfFrame() {
    Pass(true);
}

void RoutineRun::Pass(bool atEndOfFrame) {
    Running& running = TheRunning();
    running.atEndOfFrame = atEndOfFrame;
    for (std::size_t i = 0; i < running.runs.size(); ++i) {
        const std::shared_ptr<RoutineRun> run = running.runs[i];
        const bool isItsTurn =
            run->m_waitsForEndOfFrame == atEndOfFrame && run->m_notBeforeFrame <= Clock::FrameCount();
        if (isItsTurn && run->GetsSteps()) run->Step();
    }
    running.atEndOfFrame = false;
    std::erase_if(running.runs, [](const auto& run) { return run->m_done; });
}

bool RoutineRun::GetsSteps() const {
    return !m_done && !m_busy && (!m_owner || ObjectLife::GetsSteps(*m_owner));
}

void RoutineRun::Step() {
    m_busy = true;
    bool isMet = false;
    if (!Guarded(m_owner, "routine", [&] { isMet = IsMet(); })) m_done = true;
    if (isMet && !m_done) m_routine.m_coroutine.resume();
    m_busy = false;

    if (m_routine.m_coroutine.done()) m_done = true;
    if (!m_done) return;
    Clear();
    WakeWaiting();
}

bool RoutineRun::IsMet() const {
    return std::visit(Match{
                          [](std::monostate) { return true; },
                          [](const Moment& moment) { return moment.HasCome(); },
                          [](const std::function<bool()>& condition) { return condition(); },
                          [](const std::shared_ptr<AsyncOperation>& operation) { return operation->IsDone(); },
                          [](const std::shared_ptr<RoutineRun>& other) { return other->m_done; },
                      },
                      m_condition);
}

// Whoever waits for this one goes on in the same frame, so that nested routines cost no frames of their own. After a
// stop from outside it is found by the next pass instead: whoever stops a routine expects no other one to run.
void RoutineRun::WakeWaiting() const {
    const auto& runs = TheRunning().runs;
    for (std::size_t i = 0; i < runs.size(); ++i) {
        const std::shared_ptr<RoutineRun> run = runs[i];
        const auto* awaited = std::get_if<std::shared_ptr<RoutineRun>>(&run->m_condition);
        if (awaited && awaited->get() == this && run->GetsSteps()) run->Step();
    }
}

// --- Waits

RoutineWait RoutineRun::Wait(Condition condition) {
    m_condition = std::move(condition);
    m_waitsForEndOfFrame = false;
    m_notBeforeFrame = Clock::FrameCount() + 1;
    return {};
}

RoutineWait RoutineRun::WaitUnlessMet(Condition condition) {
    Wait(std::move(condition));
    const bool isMet = !m_done && IsMet();
    return {isMet && !m_done};  // the condition may have stopped the routine
}

RoutineWait RoutineRun::WaitForEndOfFrame() {
    m_condition = {};
    m_waitsForEndOfFrame = true;
    m_notBeforeFrame = Clock::FrameCount() + (TheRunning().atEndOfFrame ? 1 : 0);
    return {};
}

}  // namespace engine
