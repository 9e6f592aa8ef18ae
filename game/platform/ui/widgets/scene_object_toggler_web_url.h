#pragma once

#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "engine/time/routine.h"

// Shows its objects only if a web address answers as the scene starts.
class SceneObjectTogglerWebURL : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<SceneObjectTogglerWebURL>& type);
    using Objects = std::vector<engine::Ref<engine::SceneObject>>;
    static void Toggle(const Objects& objects, bool on);

    void OnStarted() override { StartRoutine(Check()); }

private:
    engine::Routine Check();

    std::string m_url;
    Objects m_objectsToToggle;
};
