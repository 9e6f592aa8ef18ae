#pragma once

#include "engine/objects/scene_object.h"

namespace engine {

class BehaviourTree;

enum class BehaviourStatus { Running, Success, Failure };

constexpr BehaviourStatus SuccessIf(bool condition) {
    return condition ? BehaviourStatus::Success : BehaviourStatus::Failure;
}

// What a unit, bot or test does at one leaf of its behaviour tree. Each tree has tasks of its own, so a task may keep
// what it looked up. Its fields outlive a restart of the tree: what belongs to one run is set in OnStarted.
class BehaviourTask : public Object {
public:
    static void Describe(TypeBuilder<BehaviourTask>& type);

    virtual void OnStarted() {}               // the tree enters the task
    virtual BehaviourStatus OnUpdated() = 0;  // then at once, and in each tick while it answers Running
    virtual void OnEnded() {}                 // it succeeded, failed or was stopped; not when the tree is started again

    bool IsActive() const;  // between its start and its end
    BehaviourTree& Tree() const { return *m_tree; }
    SceneObject& Owner() const;
    template <class T>
    T* GetComponent() const {  // of the owner
        return Owner().GetComponent<T>();
    }

private:
    friend class BehaviourTree;
    BehaviourTree* m_tree = nullptr;
    int m_node = 0;
};

}  // namespace engine
