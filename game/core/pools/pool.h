#pragma once

#include <memory>
#include <vector>

#include "engine/objects/scene_object.h"
#include "game/core/components/cached_component.h"

namespace QM {

class Pool;

// Base of components that want to hear when their object is taken from its pool and given back.
class Poolable : public CachedComponent {
public:
    static void Describe(engine::TypeBuilder<Poolable>& type);

    virtual void OnAllocFromPool() {}        // just taken, and active
    virtual void OnReturnToPool() {}         // about to go back, still active
    virtual void OnNewPoolableInstance() {}  // just made by its pool, inactive

    // The pool from which the object was last taken; none before.
    const std::shared_ptr<Pool>& GetPool() const { return m_Pool; }
    void SetPool(std::shared_ptr<Pool> pool) { m_Pool = std::move(pool); }

private:
    std::shared_ptr<Pool> m_Pool;
};

// The free copies of one template: inactive, and taken in the order in which they came back.
class Pool {
public:
    Pool(const engine::SceneObject& sourceTemplate, engine::SceneObject& poolManagerRoot);

    void AddInstance(engine::Vec3 position);
    void AddInstance();  // at the template's own place

    // An active copy at the scene's top level. One that has to be made is made at the position.
    engine::SceneObject& GetInstance(engine::Vec3 position);
    engine::SceneObject& GetInstance();

    void ReturnInstance(engine::SceneObject* object);  // destroys it once the pool is cleared
    void Clear();

    engine::SceneObject* GetTemplate() const { return m_SourceTemplate.Get(); }
    int GetFreeCount() const { return static_cast<int>(m_Instances.size()); }
    engine::Transform* GetRootTransform() const { return m_PoolRoot ? &m_PoolRoot->transform() : nullptr; }

private:
    void Add(engine::SceneObject& copy);
    engine::SceneObject* TakeOldest();  // none when all are in use
    engine::SceneObject& Activate(engine::SceneObject& copy);

    engine::Ref<engine::SceneObject> m_SourceTemplate;
    engine::Ref<engine::SceneObject> m_PoolRoot;
    std::vector<engine::Ref<engine::SceneObject>> m_Instances;  // oldest first; unlike a queue it keeps its memory
    int m_iTotalInstantiated = 0;
};

}  // namespace QM
