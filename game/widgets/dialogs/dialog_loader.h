#pragma once

#include <vector>

#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "engine/types/type_info.h"
#include "game/ui/screens/scene_proxy.h"

// Loads further scenes of what belongs to the dialogs, and gathers their objects below its own.
class CorvaneDialogLoader : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<CorvaneDialogLoader>& type);

    static engine::SceneObject* NewParent();  // none before a loader was created

    void OnCreated() override;

private:
    std::vector<QM::SceneProxy> m_scenesToLoad;
};

// The root of such a scene: hands its children to the loader.
class CorvaneDialogReparenter : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<CorvaneDialogReparenter>& type);

    void OnCreated() override;
};
