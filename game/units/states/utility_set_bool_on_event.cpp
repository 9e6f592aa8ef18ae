/*
 * Listens for a named message while the task runs, and sets a named variable of its tree to true
 * when it arrives.
 */
#include "game/units/states/utility_set_bool_on_event.h"

void BT_Corvane_Utility_SetBoolOnEvent::Describe(engine::TypeBuilder<BT_Corvane_Utility_SetBoolOnEvent>& type) {
    type.Class<BT_QMBaseState>("BT_Corvane_Utility_SetBoolOnEvent");
    ENGINE_FIELDS(m_eventName, m_boolName);
}

void BT_Corvane_Utility_SetBoolOnEvent::OnStarted() {
    // The name is read at each start.
    m_listening.To(m_eventName.In(Tree()), this, &BT_Corvane_Utility_SetBoolOnEvent::OnHeroUsed);
}

void BT_Corvane_Utility_SetBoolOnEvent::OnHeroUsed() {
    // Nothing here sets it back to false.
    Tree().SetVariable(m_boolName.In(Tree()), true);
}
