/*
 * Recycles copies of one scene object. A copy is listed in m_Instances while it is free: taking it
 * drops the entry and moves it out to the scene's top level, and giving it back puts it below the
 * pool's root and at the end of the list. An object's parent therefore tells whether it is free.
 */
#include "game/core/pools/pool.h"

#include <string>

namespace QM {

void Poolable::Describe(engine::TypeBuilder<Poolable>& type) {
    type.Class<CachedComponent>("QM.Poolable");
}

Pool::Pool(const engine::SceneObject& sourceTemplate, engine::SceneObject& poolManagerRoot)
    : m_SourceTemplate(const_cast<engine::SceneObject&>(sourceTemplate)),
      m_PoolRoot(engine::SceneObject::New("Pool [" + sourceTemplate.Name() + "]")) {
    m_PoolRoot->SetParent(&poolManagerRoot, engine::Keep::LocalValues);
    m_PoolRoot->SetActive(false);
}

void Pool::AddInstance(engine::Vec3 position) {
    Add(engine::Instantiate(*m_SourceTemplate, position, engine::Quat()));
}

void Pool::AddInstance() {
    Add(engine::Instantiate(*m_SourceTemplate));
}

// Files a new copy as free and makes sure it has a Poolable, which the way back needs to find the
// pool. Numbers start at 0, so the first copy of "Orc" is named "Orc [Inst #0]".
void Pool::Add(engine::SceneObject& copy) {
    copy.SetName(m_SourceTemplate->Name() + " [Inst #" + std::to_string(m_iTotalInstantiated) + "]");
    copy.SetParent(&*m_PoolRoot, engine::Keep::LocalValues);
    copy.SetActive(false);
    m_Instances.emplace_back(copy);
    ++m_iTotalInstantiated;
    Poolable* poolable = copy.GetComponent<Poolable>();
    if (!poolable) poolable = &copy.AddComponent<Poolable>();
    poolable->OnNewPoolableInstance();
}

engine::SceneObject& Pool::GetInstance(engine::Vec3 position) {
    if (engine::SceneObject* const free = TakeOldest()) return Activate(*free);
    AddInstance(position);
    // The list was empty a moment ago, so the copy just added is the one taken.
    return Activate(*TakeOldest());
}

engine::SceneObject& Pool::GetInstance() {
    if (engine::SceneObject* const free = TakeOldest()) return Activate(*free);
    AddInstance();
    return Activate(*TakeOldest());
}

engine::SceneObject* Pool::TakeOldest() {
    while (!m_Instances.empty()) {
        const engine::Ref<engine::SceneObject> oldest = m_Instances.front();
        m_Instances.erase(m_Instances.begin());
        if (oldest) return oldest.Get();  // others may have destroyed a free copy
    }
    return nullptr;
}

engine::SceneObject& Pool::Activate(engine::SceneObject& copy) {
    copy.SetParent(nullptr, engine::Keep::LocalValues);
    copy.SetActive(true);
    return copy;
}

void Pool::ReturnInstance(engine::SceneObject* object) {
    if (!object) return;
    // The root is gone after Clear, so copies still in use then are destroyed as they come back.
    if (!m_PoolRoot) return engine::Destroy(object);
    if (object->Parent() == m_PoolRoot.Get()) return;  // is free already
    object->SetParent(m_PoolRoot.Get(), engine::Keep::LocalValues);
    object->SetActive(false);
    m_Instances.emplace_back(object);
}

void Pool::Clear() {
    for (const engine::Ref<engine::SceneObject>& copy : m_Instances) engine::Destroy(copy.Get());
    m_Instances.clear();
    m_SourceTemplate = nullptr;
    m_iTotalInstantiated = 0;
    engine::Destroy(m_PoolRoot.Get());
    m_PoolRoot = nullptr;
}

}  // namespace QM
