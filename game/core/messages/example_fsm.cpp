/*
 * Fills a state machine when the component is created and polls it on every update.
 */
#include "game/core/messages/example_fsm.h"

namespace QM {

const engine::EnumTable& EnumTableOf(ExampleFSM::ExampleStates) {
    // The numbers follow the order of the enum, so a new state has to be entered in both.
    static constexpr engine::EnumMember members[] = {{"Idle", 0}, {"WarmUp", 1}, {"Firing", 2}, {"CoolDown", 3}};
    static constexpr engine::EnumTable table{"ExampleStates", members};
    return table;
}

void ExampleFSM::Describe(engine::TypeBuilder<ExampleFSM>& type) {
    type.Class<engine::Component>("QM.ExampleFSM");
    type.Operation("WarmUpEnter", &ExampleFSM::WarmUpEnter);
    type.Operation("WarmUpExecute", &ExampleFSM::WarmUpExecute);
    type.Operation("WarmUpExit", &ExampleFSM::WarmUpExit);
}

void ExampleFSM::OnCreated() {
    m_states.AddState(ExampleStates::WarmUp);
    m_states.AddState<stateFiring>(ExampleStates::Firing);
    m_states.AddState<stateCoolDown>(ExampleStates::CoolDown);
    // Comes after the additions, so the other states are in place when the machine starts in Idle.
    m_states.ChangeState(ExampleStates::Idle);
}

void ExampleFSM::OnUpdate() {
    m_states.Poll();
}

}  // namespace QM
