/*
 * Looks up a state's three owner operations once, so a step costs a null check and a call.
 */
#include "game/core/messages/simple_fsm.h"

namespace QM {

SimpleStateReflection::SimpleStateReflection(engine::Object& owner, std::string_view name) : m_owner(owner) {
    // An empty name would otherwise match plain "Enter", "Execute" and "Exit".
    if (name.empty()) return;
    const auto find = [&](std::string_view step) { return owner.Type().FindOperation(std::string(name).append(step)); };
    m_enter = find("Enter");
    m_execute = find("Execute");
    m_exit = find("Exit");
}

void SimpleStateReflection::Call(const engine::OperationInfo* operation) const {
    if (operation) operation->call(m_owner, {});
}

}  // namespace QM
