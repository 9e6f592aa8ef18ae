#pragma once

#include "engine/objects/scene_object.h"
#include "game/core/components/cached_component.h"

namespace QM {

// Keeps the objects of singletons below two objects that survive scene loads: "[QM.Singletons (Framework)]" for names
// that begin with "[QM", and "[QM.Singletons (Game)]".
class SingletonContainer {
public:
    static void Add(engine::SceneObject& sceneObject);
};

// What singletons of all classes share.
struct SingletonState {
    engine::Ref<engine::Component> instance;
    bool applicationIsQuitting = false;
    bool isReset = false;  // with the process

    // The first active component of the class in the loaded scenes, or a copy of the resource "Prefabs/" + the class's
    // short name, or a new object.
    void CreateInstanceIfRequired(const engine::TypeInfo& type);
    void Register(engine::Component& component);  // unless there is a live one
    void Quit();
};

// A service of which there is one: made when someone first asks for it, and kept across scene loads.
//
//     class TimeManager : public Singleton<TimeManager> { ... };
//     TimeManager::Instance()->Pause(true);
template <class T>
class Singleton : public CachedComponent {
public:
    static void Describe(engine::TypeBuilder<Singleton>& type) { type.template Class<CachedComponent>("QM.Singleton"); }

    // Absent once the application quits: code that may run then asks IsInstanceValid first.
    static engine::Ref<T> Instance() {
        if (s_state.applicationIsQuitting) return nullptr;
        if (!s_state.instance) CreateInstance();
        return static_cast<T*>(s_state.instance.Get());
    }
    static void CreateInstance() { s_state.CreateInstanceIfRequired(engine::TypeInfo::Of<T>()); }

    // These never create one.
    static bool IsInstanceCreated() { return static_cast<bool>(s_state.instance); }
    static bool IsInstanceValid() { return IsInstanceCreated() && !s_state.applicationIsQuitting; }

    // Overrides of these two call them.
    void OnApplicationQuit() override { s_state.Quit(); }
    void OnDestroyed() override {
        if (s_state.instance == this) s_state.instance = nullptr;
    }

protected:
    static bool IsApplicationQuitting() { return s_state.applicationIsQuitting; }

    // A subclass may call it with itself when it is created: it is then known and kept across scene loads, also when a
    // scene brought it along. A second one is left alone.
    void OnAwake(T* instance) { s_state.Register(*instance); }

private:
    static inline SingletonState s_state;
};

// A component of which a scene holds one: known from its creation until its end, and never made on demand.
template <class T>
class SceneSingleton : public CachedComponent {
public:
    static void Describe(engine::TypeBuilder<SceneSingleton>& type) {
        type.template Class<CachedComponent>("QM.SceneSingleton");
    }

    static engine::Ref<T> Instance() { return s_instance; }
    static bool IsInstanceCreated() { return static_cast<bool>(s_instance); }

    // An override calls it.
    void OnDestroyed() override {
        if (s_instance == static_cast<T*>(this)) s_instance = nullptr;
    }

protected:
    // A subclass calls it with itself when it is created. The last one counts.
    void OnAwake(T* instance) { s_instance = instance; }

private:
    static inline engine::Ref<T> s_instance;
};

}  // namespace QM
