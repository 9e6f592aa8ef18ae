#pragma once

#include <functional>
#include <string>

#include "engine/objects/object.h"
#include "engine/time/routine.h"
#include "engine/types/type_info.h"

namespace engine {

class Scene;
class SceneObject;
class Transform;

// A piece of behaviour on a scene object. Subclasses override the notices that they need; the layer calls them, always
// in the order in which they are listed here, and never from a constructor.
class Component : public Object {
public:
    static void Describe(TypeBuilder<Component>& type);

    SceneObject& sceneObject() const { return *m_sceneObject; }
    Transform& transform() const;
    const std::string& Name() const override;  // the scene object's
    void SetName(std::string name) override;

    bool Enabled() const { return m_enabled; }  // its own switch
    void SetEnabled(bool enabled);
    bool IsActiveAndEnabled() const;

    // The first component of the class or interface on the same object, or none. More searches: scene_object.h.
    template <class T>
    T* GetComponent() const;

    // Runs its first step now; it then goes on with the frames until it ends, is stopped, or the object is deactivated
    // or destroyed. On an inactive object nothing starts, and the handle is done at once.
    RoutineHandle StartRoutine(Routine routine);
    void StopRoutine(const RoutineHandle& routine);
    void StopAllRoutines();

    // A call after that many seconds of game time. Not a routine: only CancelCalls or destruction ends it.
    void CallLater(float seconds, std::function<void()> call);
    void CancelCalls();

    virtual void OnCreated() {}  // once, at the first activation in the hierarchy
    virtual void OnEnabled() {}  // each time it becomes active and enabled
    virtual void OnStarted() {}  // once, before the first update
    virtual void OnUpdate() {}   // each frame while active and enabled
    virtual void OnAnimate() {}  // after the routines: what advances with the clock, drawn or not
    virtual void OnLateUpdate() {}
    virtual void OnDisabled() {}
    virtual void OnDestroyed() {}  // only if it was created

    virtual void OnApplicationPaused(bool /*paused*/) {}
    virtual void OnApplicationFocused(bool /*focused*/) {}
    virtual void OnApplicationQuit() {}
    virtual void OnLowMemory() {}
    virtual void OnSceneLoaded(Scene& /*scene*/) {}
    virtual void OnSceneUnloaded(Scene& /*scene*/) {}
    virtual void OnParentChanged() {}    // this object or one above it was moved under another parent
    virtual void OnChildrenChanged() {}  // a child was added, removed or reordered

private:
    friend class SceneObject;
    friend class ObjectLife;  // engine/objects/object_life.h: who calls the notices, and when

    SceneObject* m_sceneObject = nullptr;
    std::uint64_t m_turn = 0;  // its place among all updates: the priority of its class, then its number
    bool m_enabled = true;
    bool m_created = false;
    bool m_started = false;
    bool m_running = false;   // between its enabled and its disabled notice
    bool m_hasTurns = false;  // running and started, and not on its way out
    // Whether it may have any: to look for them costs more than to remember.
    bool m_hasRoutines = false;
    bool m_hasCalls = false;
    bool m_destroyed = false;  // alone, or its object has ended; gone at the end of the frame
};

}  // namespace engine
