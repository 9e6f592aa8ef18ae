/*
 * Registers the forwarding component with its one field, the target.
 */
#include "game/ui/input/forward_events.h"

void ForwardUIEvents::Describe(engine::TypeBuilder<ForwardUIEvents>& type) {
    type.Class<engine::Component>("ForwardUIEvents");
    ENGINE_FIELDS(m_target);
}
