/*
 * Keeps the bus's one table and takes a dying MessageTarget's registrations out of it.
 */
#include "game/core/messages/messaging.h"

#include "engine/base/process_state.h"

namespace QM {

MessageTarget::~MessageTarget() {
    Messaging::Table().RemoveTarget(m_life);
}

MessageTable& Messaging::Table() {
    return engine::ProcessState<MessageTable>();
}

}  // namespace QM
