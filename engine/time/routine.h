#pragma once

#include <concepts>
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>

#include "engine/time/async_operation.h"
#include "engine/types/value.h"

namespace engine {

class Component;
class RoutineHandle;
class RoutineRun;

// What a routine can wait for with co_await.
struct NextFrame {};
struct EndOfFrame {};
struct Seconds {
    float seconds;  // of game time
};
struct RealSeconds {
    float seconds;
};
struct Until {
    std::function<bool()> condition;  // asked once a frame, at first in the frame of the co_await itself

    template <std::predicate Condition>
    explicit Until(Condition asked) : condition(asked) {
        // GCC 12 frees what a lambda captured by value twice when the lambda is written inside a co_await.
        static_assert(std::is_trivially_copyable_v<Condition>, "capture by reference: the routine's locals stay alive");
    }
};

// A function spread over frames:
//
//     engine::Routine Chest::Open() {
//         m_lid->Play("open");
//         co_await engine::Seconds{0.5f};
//         co_yield m_reward;                       // a value for whoever holds the handle
//         co_await StartRoutine(ShowReward());     // or: co_await ShowReward();
//     }
//
// It starts when it is handed to Component::StartRoutine or Routines::Start. An error ends the routine alone.
//
// Take parameters by value: references to locals of the caller are gone by the second step, and so is what a lambda
// captured. Write no lambda that captures strings, lists or shared pointers by value inside a co_await (see Until):
// name it in the line before.
class Routine {
public:
    struct promise_type;

    Routine(Routine&& other) noexcept;
    Routine& operator=(Routine&& other) noexcept;
    ~Routine();

private:
    friend class RoutineRun;
    friend struct promise_type;
    explicit Routine(std::coroutine_handle<promise_type> coroutine) : m_coroutine(coroutine) {}
    std::coroutine_handle<promise_type> m_coroutine;
};

// A started routine. Copies mean the same one; it may outlive the routine.
class RoutineHandle {
public:
    RoutineHandle() = default;
    bool IsDone() const;          // ended, stopped or never started
    const Value& Result() const;  // the last value it handed over

private:
    friend class Routines;
    friend class RoutineRun;
    friend class Component;
    friend struct Routine::promise_type;
    explicit RoutineHandle(std::shared_ptr<RoutineRun> run) : m_run(std::move(run)) {}
    std::shared_ptr<RoutineRun> m_run;
};

// Routines without a component, for code that has no scene object.
class Routines {
public:
    static RoutineHandle Start(Routine routine);
    // Also from inside the routine itself, or from code that it is calling: it then ends at its next wait. Routines
    // that wait for it go on.
    static void Stop(const RoutineHandle& routine);
};

// Suspends the routine, unless the wait is over before it began; the run decides when it goes on.
struct RoutineWait {
    bool isOver = false;
    bool await_ready() const noexcept { return isOver; }
    void await_suspend(std::coroutine_handle<>) const noexcept {}
    void await_resume() const noexcept {}
};

struct Routine::promise_type {
    RoutineRun* run = nullptr;  // set when it starts

    Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
    std::suspend_always initial_suspend() const noexcept { return {}; }
    std::suspend_always final_suspend() const noexcept { return {}; }
    void return_void() {}
    void unhandled_exception();

    RoutineWait await_transform(NextFrame);
    RoutineWait await_transform(EndOfFrame);
    RoutineWait await_transform(Seconds wait);
    RoutineWait await_transform(RealSeconds wait);
    RoutineWait await_transform(Until wait);
    RoutineWait await_transform(std::shared_ptr<AsyncOperation> operation);
    RoutineWait await_transform(RoutineHandle other);
    RoutineWait await_transform(Routine nested);  // started for the same owner

    // Hands over a value and goes on at once.
    std::suspend_never yield_value(Value value);
    template <class T>
    requires(!std::is_same_v<T, Value>) std::suspend_never yield_value(const T& value) {
        return yield_value(ToValue(value));
    }
};

}  // namespace engine
