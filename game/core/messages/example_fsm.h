/*
 * A component with one state machine, whose states can act through nested classes, the component's
 * own methods or a single callback.
 */
#pragma once

#include "engine/objects/component.h"
#include "game/core/messages/simple_fsm.h"

namespace QM {

// Shows the three ways to define a machine's states, and does nothing else.
class ExampleFSM : public engine::Component {
public:
    enum class ExampleStates { Idle, WarmUp, Firing, CoolDown };
    // As a friend it is found through the enum's type, without naming the class.
    friend const engine::EnumTable& EnumTableOf(ExampleStates);

    static void Describe(engine::TypeBuilder<ExampleFSM>& type);

    void OnCreated() override;
    void OnUpdate() override;

private:
    class stateFiring : public SimpleStateClass<ExampleFSM> {
        void Execute() override {}
    };
    class stateCoolDown : public SimpleStateClass<ExampleFSM> {
        void Execute() override {}
    };

    void WarmUpEnter() {}
    void WarmUpExecute() {}
    void WarmUpExit() {}
    void OnStateCall(ExampleStates /*state*/, StateCall /*call*/) {}

    // The callback captures this, so the machine must not outlive the component; as a member it
    // can't.
    SimpleFSM<ExampleFSM, ExampleStates> m_states{
        *this, [this](ExampleStates state, StateCall call) { OnStateCall(state, call); }};
};

}  // namespace QM
