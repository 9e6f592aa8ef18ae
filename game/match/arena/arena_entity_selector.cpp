/*
 * Looks the entity up once, in OnCreated, so a tap needs no search. Without one, OnSelected runs
 * the base handler and still returns true.
 */
#include "game/match/arena/arena_entity_selector.h"

#include "game/sim/entities/entity.h"

void ArenaEntitySelector::Describe(engine::TypeBuilder<ArenaEntitySelector>& type) {
    type.Class<ArenaObjectSelector>("ArenaEntitySelector");
}

void ArenaEntitySelector::OnCreated() {
    m_entity = GetComponent<LockstepEntity>();
}

bool ArenaEntitySelector::OnSelected() {
    ArenaObjectSelector::OnSelected();
    if (m_entity) m_entity->OnClickSelect();
    return true;
}
