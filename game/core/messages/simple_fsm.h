#pragma once

#include <concepts>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>

#include "engine/objects/object.h"
#include "engine/types/enum_table.h"
#include "engine/types/type_info.h"

namespace QM {

// The steps of a state.
enum class StateCall { Enter, Execute, Exit };

class ISimpleState {
public:
    virtual ~ISimpleState() = default;
    virtual void Enter() = 0;
    virtual void Execute() = 0;
    virtual void Exit() = 0;
};

// Base of a state class for machines of the owner U. Subclasses override the steps that they need.
template <class U>
class SimpleStateClass : public ISimpleState {
public:
    using OwnerClass = U;

    void Enter() override {}
    void Execute() override {}
    void Exit() override {}

    U* owner = nullptr;  // set by the machine
};

// A state whose steps are operations that the owner's class describes: for a state named WarmUp those named
// "WarmUpEnter", "WarmUpExecute" and "WarmUpExit". One that is missing does nothing.
class SimpleStateReflection : public ISimpleState {
public:
    SimpleStateReflection(engine::Object& owner, std::string_view name);

    void Enter() override { Call(m_enter); }
    void Execute() override { Call(m_execute); }
    void Exit() override { Call(m_exit); }

private:
    void Call(const engine::OperationInfo* operation) const;

    engine::Object& m_owner;
    const engine::OperationInfo* m_enter = nullptr;
    const engine::OperationInfo* m_execute = nullptr;
    const engine::OperationInfo* m_exit = nullptr;
};

// A small state machine that its owner, a U, drives: ChangeState switches at once, also from inside a step, and Poll
// runs the current state's Execute step. T names the states.
template <class U, class T>
class SimpleFSM {
public:
    using CallbackHandler = std::function<void(T state, StateCall call)>;

    // The handler gets the steps of states that have no object.
    explicit SimpleFSM(U& owner, CallbackHandler handler = {}) : m_owner(owner), m_handler(std::move(handler)) {}
    SimpleFSM(const SimpleFSM&) = delete;

    std::function<void(T previous, T current)> OnStateChange;

    // Served by the owner's operations named after the state.
    void AddState(T state) {
        AddState(state, std::make_shared<SimpleStateReflection>(m_owner, engine::EnumName(state)));
    }

    // Served by a new object of a state class.
    template <std::derived_from<ISimpleState> State>
    requires std::derived_from<typename State::OwnerClass, U> && std::default_initializable<State>
    void AddState(T state) {
        auto object = std::make_shared<State>();
        object->owner = static_cast<typename State::OwnerClass*>(&m_owner);
        AddState(state, std::move(object));
    }

    // Takes the place of the state's earlier object, from the next change on.
    void AddState(T state, std::shared_ptr<ISimpleState> stateInstance) {
        if (stateInstance) m_stateMap[state] = std::move(stateInstance);
    }

    // Entering the current state again needs the force.
    void ChangeState(T state, bool forceStateUpdate = false) {
        if (!forceStateUpdate && m_stateSet && state == m_currentState) return;

        if (m_stateSet) Run(StateCall::Exit);
        m_previousState = m_currentState;
        m_currentState = state;
        m_stateSet = true;
        const auto found = m_stateMap.find(state);
        m_currentStateImpl = found == m_stateMap.end() ? nullptr : found->second;
        Run(StateCall::Enter);

        if (OnStateChange) OnStateChange(m_previousState, m_currentState);
    }

    void Poll() {
        m_currentCall = StateCall::Execute;
        if (m_stateSet) Run(StateCall::Execute);
    }

    T CurrentState() const { return m_currentState; }
    T PreviousState() const { return m_previousState; }
    const std::map<T, std::shared_ptr<ISimpleState>>& StateMap() const { return m_stateMap; }

    // Which step is running, or ran last.
    bool IsEnter() const { return m_currentCall == StateCall::Enter; }
    bool IsExecute() const { return m_currentCall == StateCall::Execute; }
    bool IsExit() const { return m_currentCall == StateCall::Exit; }

private:
    void Run(StateCall call) {
        m_currentCall = call;
        if (const std::shared_ptr<ISimpleState> state = m_currentStateImpl) {  // kept: its step may change the state
            switch (call) {
                case StateCall::Enter:
                    return state->Enter();
                case StateCall::Execute:
                    return state->Execute();
                case StateCall::Exit:
                    return state->Exit();
            }
        } else if (m_handler) {
            m_handler(m_currentState, call);
        }
    }

    U& m_owner;
    CallbackHandler m_handler;
    std::map<T, std::shared_ptr<ISimpleState>> m_stateMap;
    std::shared_ptr<ISimpleState> m_currentStateImpl;
    T m_previousState{};
    T m_currentState{};
    StateCall m_currentCall = StateCall::Enter;
    bool m_stateSet = false;
};

}  // namespace QM
