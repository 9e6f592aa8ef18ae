/*
 * Resolves a handle only while object, id and reference all still agree.
 */
#include "game/sim/entities/entity_handle.h"

#include "game/sim/entities/entity.h"

// The id is copied now, so a handle made before registration assigns a new id stops resolving
// afterwards.
EntityHandle::EntityHandle(LockstepEntity* entity) : m_entity(entity), m_entityId(entity ? entity->EntityId() : -1) {}

LockstepEntity* EntityHandle::Get() const {
    LockstepEntity* entity = m_entity.Get();
    return entity && entity->EntityId() == m_entityId && entity->Ref()->IsValid() ? entity : nullptr;
}

LockstepEntity* EntityHandle::operator->() const {
    if (LockstepEntity* entity = Get()) return entity;
    throw engine::AbsentReference("the entity left the simulation");
}
