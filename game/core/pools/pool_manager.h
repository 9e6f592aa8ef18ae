#pragma once

#include <memory>

#include "game/core/pools/pool.h"
#include "game/core/services/singleton.h"

namespace QM {

// Hands out copies of templates that come and go quickly (units, projectiles, effects), and keeps them for the next
// use. Templates of the same name share a pool.
class PoolManager : public Singleton<PoolManager> {
public:
    static void Describe(engine::TypeBuilder<PoolManager>& type);

    // Each group of taken objects lies below a root of its own.
    enum class Group { Attackable, Projectile, FX, Other, Count };

    static void Init();
    // Forgets every pool, and destroys the free copies and those that lie in a group.
    static void Reset();

    // Makes copies until that many are free: `max`, or `numToAdd` when `max` is negative. None unless `numToAdd` is at
    // least 1.
    static void InitPool(const engine::SceneObject& original, int numToAdd, int max);
    static const std::shared_ptr<Pool>& GetPool(const engine::SceneObject& original);
    static void RemovePool(const engine::SceneObject& original);

    // Without a group, the copy lies at the scene's top level. Position and rotation are relative to the group's root.
    static engine::SceneObject& AllocFromPool(const engine::SceneObject& original);
    static engine::SceneObject& AllocFromPool(const engine::SceneObject& original, Group group);
    static engine::SceneObject& AllocFromPool(const engine::SceneObject& original, Group group, engine::Vec3 position,
                                              engine::Quat rotation);
    // The same for a template given by one of its components: answers the copy's.
    template <std::derived_from<engine::Component> T, class... Place>
    static T* AllocFromPool(const T& original, Place... place) {
        return AllocFromPool(original.sceneObject(), place...).template GetComponent<T>();
    }
    // Destroys what has no pool to go to. With `reparent`, its scale is set back to 1.
    static void ReturnToPool(engine::SceneObject* object, bool reparent = false);

    // While off, every copy is made anew and destroyed when it is given back.
    static bool PoolingEnabled();
    static void SetPoolingEnabled(bool enabled);

    // What the groups lie below: the arena's view during a match, none for the pool manager itself.
    void SetActiveObjectParent(engine::Transform* parent);
    engine::Transform* GetActiveRootTransform(Group group) const;
    void CreateIfNeeded() {}  // asking for the instance did it

    void OnCreated() override { Init(); }
};

}  // namespace QM
