#include "engine/time/routine.h"

#include <utility>

#include "engine/base/guard.h"
#include "engine/objects/component.h"
#include "engine/time/routine_run.h"

namespace engine {

Routine::Routine(Routine&& other) noexcept : m_coroutine(std::exchange(other.m_coroutine, nullptr)) {}

Routine& Routine::operator=(Routine&& other) noexcept {
    std::swap(m_coroutine, other.m_coroutine);
    return *this;
}

Routine::~Routine() {
    if (m_coroutine) m_coroutine.destroy();
}

bool RoutineHandle::IsDone() const {
    return !m_run || m_run->m_done;
}

const Value& RoutineHandle::Result() const {
    static const Value s_none;
    return m_run ? m_run->m_result : s_none;
}

RoutineHandle Routines::Start(Routine routine) {
    return RoutineRun::Start(nullptr, std::move(routine));
}

void Routines::Stop(const RoutineHandle& routine) {
    RoutineRun::Stop(routine);
}

void Routine::promise_type::unhandled_exception() {
    Guarded(run->m_owner, "routine", [] { throw; });
}

RoutineWait Routine::promise_type::await_transform(NextFrame) {
    return run->Wait({});
}

RoutineWait Routine::promise_type::await_transform(EndOfFrame) {
    return run->WaitForEndOfFrame();
}

RoutineWait Routine::promise_type::await_transform(Seconds wait) {
    return run->Wait(Moment::InGameTime(wait.seconds));
}

RoutineWait Routine::promise_type::await_transform(RealSeconds wait) {
    return run->Wait(Moment::InRealTime(wait.seconds));
}

RoutineWait Routine::promise_type::await_transform(Until wait) {
    return run->WaitUnlessMet(std::move(wait.condition));
}

RoutineWait Routine::promise_type::await_transform(std::shared_ptr<AsyncOperation> operation) {
    if (!operation) return run->WaitUnlessMet({});
    return run->WaitUnlessMet(std::move(operation));
}

RoutineWait Routine::promise_type::await_transform(RoutineHandle other) {
    if (!other.m_run) return run->WaitUnlessMet({});
    return run->WaitUnlessMet(std::move(other.m_run));
}

RoutineWait Routine::promise_type::await_transform(Routine nested) {
    if (run->m_done) return {};  // stopped meanwhile: this wait is its end
    return await_transform(RoutineRun::Start(run->m_owner, std::move(nested)));
}

std::suspend_never Routine::promise_type::yield_value(Value value) {
    run->m_result = std::move(value);
    return {};
}

}  // namespace engine
