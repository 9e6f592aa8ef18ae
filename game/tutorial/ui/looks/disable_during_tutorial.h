#pragma once

#include "engine/objects/component.h"

// Hides its object from a learner. It comes back with the next front end, not in the middle of the last lesson.
class DisableDuringTutorial : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<DisableDuringTutorial>& type);

    void OnEnabled() override;
};
