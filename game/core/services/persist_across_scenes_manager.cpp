/*
 * Passes objects to the engine to be kept across scene loads and lists them in the process state,
 * so that DestroyAll() can remove them together. The shorter PersistAcrossScenes() logs and then
 * hands over to the longer one.
 */
#include "game/core/services/persist_across_scenes_manager.h"

#include <utility>

#include "engine/base/process_state.h"
#include "engine/objects/scene.h"
#include "game/core/services/module_log.h"

namespace QM {

namespace {

struct Persisted {
    std::vector<engine::Ref<engine::Object>> sceneObjects;
};

std::vector<engine::Ref<engine::Object>>& SceneObjects() {
    return engine::ProcessState<Persisted>().sceneObjects;
}

// The engine keeps scene objects; a component stands for its own.
engine::SceneObject* SceneObjectOf(engine::Object& object) {
    // Null for an object that is neither a component nor a scene object.
    if (auto* const component = dynamic_cast<engine::Component*>(&object)) return &component->sceneObject();
    return dynamic_cast<engine::SceneObject*>(&object);
}

}  // namespace

void PersistAcrossScenesManager::PersistAcrossScenes(engine::Object& object) {
    ModuleLog::Get("PersistAcrossScenesManager").Write("kept across scene loads: " + object.Name());
    PersistAcrossScenes(object, false);
}

void PersistAcrossScenesManager::PersistAcrossScenes(engine::Object& object, bool surpressWarningIfNotRootObject) {
    engine::SceneObject* const sceneObject = SceneObjectOf(object);
    // Leaves before both steps, so a skipped child is not listed either. Without the flag a child
    // is handed to the engine like a root.
    if (surpressWarningIfNotRootObject && sceneObject && sceneObject->Parent()) return;
    if (sceneObject) engine::Scenes::Persist(*sceneObject);
    // Listed as it was passed in, once per call.
    SceneObjects().push_back(object);
}

const std::vector<engine::Ref<engine::Object>>& PersistAcrossScenesManager::PersistedObjects() {
    return SceneObjects();
}

void PersistAcrossScenesManager::DestroyAll() {
    // The list is emptied before the first object goes, so objects added during the destruction do
    // not disturb the loop.
    for (const engine::Ref<engine::Object>& object : std::exchange(SceneObjects(), {})) engine::Destroy(object.Get());
}

}  // namespace QM
