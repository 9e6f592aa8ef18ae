#pragma once

#include <vector>

#include "engine/objects/component.h"

namespace QM {

// Switches objects off when it is created: those that are only there to be seen while the scene is made.
class DisableOnCreate : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<DisableOnCreate>& type);
    void OnCreated() override;

private:
    std::vector<engine::Ref<engine::SceneObject>> m_objectsToDisable;
};

// Switches its own object off.
class DisableThisOnCreate : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<DisableThisOnCreate>& type);
    void OnCreated() override;
};

}  // namespace QM
