#pragma once

#include "engine/objects/component.h"

namespace QM {

// Fills the fields that a component's class described with Wire(...).
class AutoComponent {
public:
    // Each gets what the search finds now, also when that is nothing. Components call it for themselves, when they are
    // created as a rule; not each frame.
    static void Setup(engine::Component& component);
};

}  // namespace QM
