#pragma once

#include <cstdint>

#include "engine/objects/object.h"

class LockstepEntity;

// Remembers one life of an entity: gone when the entity left the simulation, was reused under another id, or its object
// was destroyed with the match.
class EntityHandle {
public:
    EntityHandle() = default;
    EntityHandle(LockstepEntity* entity);
    EntityHandle(LockstepEntity& entity) : EntityHandle(&entity) {}

    LockstepEntity* Get() const;  // none when gone
    explicit operator bool() const { return Get() != nullptr; }
    LockstepEntity* operator->() const;                   // raises engine::AbsentReference when gone
    std::int32_t EntityId() const { return m_entityId; }  // -1 when never set; kept when gone
    void Clear() { *this = EntityHandle(); }

    friend bool operator==(const EntityHandle& a, const EntityHandle& b) { return a.Get() == b.Get(); }
    friend bool operator==(const EntityHandle& a, const LockstepEntity* b) { return a.Get() == b; }

private:
    engine::Ref<LockstepEntity> m_entity;
    std::int32_t m_entityId = -1;
};
