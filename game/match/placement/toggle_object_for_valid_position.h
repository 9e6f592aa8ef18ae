#pragma once

#include <vector>

#include "engine/objects/component.h"

// Shows decorations of an effect only where they stand on the arena's ground.
class ToggleObjectForValidPosition : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ToggleObjectForValidPosition>& type);

    void Init();
    void ForceObjectVisibility(bool visible);

private:
    std::vector<engine::Ref<engine::Transform>> m_transformsToCheckPositionOf;
};
