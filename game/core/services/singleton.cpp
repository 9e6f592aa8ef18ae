/*
 * Finds or makes the one component of a class and keeps its object across scene loads. A request
 * for a missing instance goes through CreateInstanceIfRequired, while a component can report
 * itself through Register; whichever fills `instance` first wins. Objects that are registered or
 * built from nothing go below one of two shared containers, picked by the object's name.
 */
#include "game/core/services/singleton.h"

#include <string>
#include <utility>

#include "engine/base/process_state.h"
#include "engine/content/content.h"
#include "engine/objects/scene.h"
#include "game/core/services/persist_across_scenes_manager.h"

namespace QM {

namespace {

struct Containers {
    engine::Ref<engine::SceneObject> framework;
    engine::Ref<engine::SceneObject> game;
};

engine::Component* FindActive(const engine::TypeInfo& type) {
    engine::Component* found = nullptr;
    // The callback returns whether to go on, so the walk ends at the first match; a subclass of
    // the type matches too.
    engine::Scenes::ForEachActive([&](engine::Component& component) {
        if (component.Type().IsA(type)) found = &component;
        return !found;
    });
    return found;
}

engine::Component* FindOn(const engine::SceneObject& object, const engine::TypeInfo& type) {
    for (engine::Component* component : object.Components()) {
        if (component->Type().IsA(type)) return component;
    }
    return nullptr;
}

}  // namespace

void SingletonContainer::Add(engine::SceneObject& sceneObject) {
    auto& [framework, game] = engine::ProcessState<Containers>();
    // Both containers are made together, so testing one is enough.
    if (!framework) {
        framework = engine::SceneObject::New("[QM.Singletons (Framework)]");
        game = engine::SceneObject::New("[QM.Singletons (Game)]");
        PersistAcrossScenesManager::PersistAcrossScenes(*framework);
        PersistAcrossScenesManager::PersistAcrossScenes(*game);
    }
    const engine::Ref<engine::SceneObject>& container = sceneObject.Name().starts_with("[QM") ? framework : game;
    sceneObject.SetParent(&*container, engine::Keep::LocalValues);
}

void SingletonState::CreateInstanceIfRequired(const engine::TypeInfo& type) {
    if (instance) return;
    // A component found in a scene is taken as it is: not renamed, moved or made persistent here.
    if ((instance = FindActive(type))) return;

    const std::string name = "[" + type.FullName() + "]";
    const std::string templatePath = "Prefabs/" + std::string(type.ShortName());
    if (const auto* original = engine::Resources::Load<engine::SceneObject>(templatePath)) {
        engine::SceneObject& copy = engine::Instantiate(*original);
        instance = FindOn(copy, type);
        copy.SetName(name);
        // A copy of a prefab persists by itself and doesn't go below a container.
        PersistAcrossScenesManager::PersistAcrossScenes(copy);
        return;
    }

    // The created notice runs inside AddComponent and may ask for the instance: it then finds this very component.
    engine::SceneObject& object = engine::SceneObject::New();
    instance = object.AddComponent(type);
    // The name must be set before Add, which reads it: "[QM.TimeManager]" goes to the framework
    // container, "[Shop]" to the game's.
    object.SetName(name);
    SingletonContainer::Add(object);
}

void SingletonState::Register(engine::Component& component) {
    if (instance) return;
    instance = component;
    SingletonContainer::Add(component.sceneObject());
}

void SingletonState::Quit() {
    applicationIsQuitting = true;
    // The exchange lets the reset hook be added once, however often Quit is called.
    if (!std::exchange(isReset, true)) engine::OnReset([this] { applicationIsQuitting = false; });
}

}  // namespace QM
