#pragma once

#include <cstdint>

class LockstepEntity;

// The one handle of a pooled entity, made with it and kept across reuse: invalid while the entity is out of the
// simulation, valid again, for another entity id, once its instance is reused. Whoever remembers an entity over several
// frames holds an EntityHandle instead.
class LockstepEntityReference {
public:
    LockstepEntity* Entity() const { return m_entity; }
    bool IsValid() const { return m_bValid; }

private:
    friend class LockstepEntityManager;
    void OnObjectAdd(LockstepEntity* entity) {
        m_entity = entity;
        m_bValid = true;
    }
    void OnObjectRemoved() {
        m_entity = nullptr;
        m_bValid = false;
    }

    LockstepEntity* m_entity = nullptr;
    bool m_bValid = false;
};
