/*
 * Finds or creates the single component of a class and keeps its object alive when scenes change.
 * A SingletonState holds the instance for one class; it is filled either by
 * CreateInstanceIfRequired, on demand, or by Register, when a component reports itself. Objects
 * without a template are gathered under one of two container objects, chosen by name. Quit marks a
 * class as quitting until the engine's reset clears the mark.
 */
#include "game/core/singleton.h"

#include <string>

#include "engine/base/reset.h"
#include "engine/content/content.h"
#include "engine/objects/scene.h"
#include "game/core/persist_across_scenes_manager.h"

namespace QM {

namespace {

// Add makes both at the same time, so testing the first is enough.
engine::Ref<engine::SceneObject> s_containerObject_Framework;
engine::Ref<engine::SceneObject> s_containerObject_Game;

std::vector<SingletonState*>& QuittingClasses() {
    static std::vector<SingletonState*> quitting;
    // A static initialiser runs once, so the reset handler is registered on the first call only,
    // however many classes quit.
    static const bool resets = (engine::OnReset([] {
                                    for (SingletonState* state : quitting) state->applicationIsQuitting = false;
                                    quitting.clear();
                                }),
                                true);
    (void)resets;
    return quitting;
}

engine::Component* FindActive(const engine::TypeInfo& type) {
    engine::Component* found = nullptr;
    engine::Scenes::ForEachActive([&](engine::Component& component) {
        // IsA also accepts derived classes, so a subclass in the scene serves as the instance of
        // its base.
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
    if (!s_containerObject_Framework) {
        s_containerObject_Framework = engine::SceneObject::New("[QM.Singletons (Framework)]");
        s_containerObject_Game = engine::SceneObject::New("[QM.Singletons (Game)]");
        PersistAcrossScenesManager::PersistAcrossScenes(*s_containerObject_Framework);
        PersistAcrossScenesManager::PersistAcrossScenes(*s_containerObject_Game);
    }
    // CreateInstanceIfRequired names objects after the full type name in brackets, so a type
    // "QM.Example" becomes "[QM.Example]" and goes to the framework's container.
    const auto& container =
        sceneObject.Name().starts_with("[QM") ? s_containerObject_Framework : s_containerObject_Game;
    sceneObject.SetParent(&*container, engine::Keep::LocalValues);
}

// Tries the cheapest source first: the instance already held, then an active component, then a
// template under "Prefabs/", and last a new object.
void SingletonState::CreateInstanceIfRequired(const engine::TypeInfo& type) {
    if (instance) return;
    if ((instance = FindActive(type))) return;

    const std::string name = "[" + type.FullName() + "]";
    const std::string templatePath = "Prefabs/" + std::string(type.ShortName());
    if (const auto* original = engine::Resources::Load<engine::SceneObject>(templatePath)) {
        engine::SceneObject& copy = engine::Instantiate(*original);
        instance = FindOn(copy, type);
        copy.SetName(name);
        // A copy of a template is kept across scenes by itself and is not put under a container.
        PersistAcrossScenesManager::PersistAcrossScenes(copy);
        return;
    }

    // The created notice runs inside AddComponent and may ask for the instance: it then finds this very component.
    engine::SceneObject& object = engine::SceneObject::New();
    instance = object.AddComponent(type);
    // The name must be set before Add, which picks the container by it.
    object.SetName(name);
    SingletonContainer::Add(object);
}

void SingletonState::Register(engine::Component& component) {
    // The first component wins; a later one is neither recorded nor moved.
    if (instance) return;
    instance = component;
    SingletonContainer::Add(component.sceneObject());
}

void SingletonState::Quit() {
    applicationIsQuitting = true;
    QuittingClasses().push_back(this);
}

}  // namespace QM
