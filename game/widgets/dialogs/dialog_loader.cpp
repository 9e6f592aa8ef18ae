/*
 * Gathers the objects of separately loaded scenes below one parent. The loader stores its own
 * object as that parent in state shared across the process, and each reparenter reads it when it
 * is created.
 */
#include "game/widgets/dialogs/dialog_loader.h"

#include "engine/base/process_state.h"
#include "game/ui/ui_surroundings.h"

namespace {

struct DialogContentHome {
    engine::Ref<engine::SceneObject> parent;
};

}  // namespace

void CorvaneDialogLoader::Describe(engine::TypeBuilder<CorvaneDialogLoader>& type) {
    type.Class<engine::Component>("CorvaneDialogLoader");
    ENGINE_FIELDS(m_scenesToLoad);
}

engine::SceneObject* CorvaneDialogLoader::NewParent() {
    return engine::ProcessState<DialogContentHome>().parent.Get();
}

void CorvaneDialogLoader::OnCreated() {
    // Set before any scene is loaded, so that a reparenter in it finds the parent. A later loader
    // replaces it.
    engine::ProcessState<DialogContentHome>().parent = sceneObject();
    for (const QM::SceneProxy& scene : m_scenesToLoad) UISceneLoading::Get().LoadSceneAsync(scene.SceneName());
}

void CorvaneDialogReparenter::Describe(engine::TypeBuilder<CorvaneDialogReparenter>& type) {
    type.Class<engine::Component>("CorvaneDialogReparenter");
}

void CorvaneDialogReparenter::OnCreated() {
    engine::SceneObject* const parent = CorvaneDialogLoader::NewParent();
    // Without a loader the children stay where they are.
    if (!parent) return;
    for (const engine::Ref<engine::SceneObject>& child : sceneObject().Children())
        child->SetParent(parent, engine::Keep::LocalValues);
}
