#pragma once

#include "game/units/spawning/arena_object_selector.h"

class LockstepEntity;

// Passes a tap on to the entity of the same object.
class ArenaEntitySelector : public ArenaObjectSelector {
public:
    static void Describe(engine::TypeBuilder<ArenaEntitySelector>& type);
    void OnCreated() override;
    bool OnSelected() override;

private:
    LockstepEntity* m_entity = nullptr;
};
