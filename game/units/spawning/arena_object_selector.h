#pragma once

#include "engine/objects/component.h"

// Something on the arena that a player can tap.
class ArenaObjectSelector : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ArenaObjectSelector>& type);
    virtual bool OnSelected() { return false; }  // whether the tap did something
};
