/*
 * Connects templates, their pools and the group roots. Taking a copy looks up the pool by the
 * template's name, gets a free or new copy, places it, and only then tells its Poolable
 * components. Giving it back tells them first and then follows the pool stored in the first one.
 * The methods share one Pools record per process, whose root Init must set before a copy can go to
 * a group; GetPool sees to that.
 */
#include "game/core/pools/pool_manager.h"

#include <array>
#include <string>
#include <unordered_map>

#include "engine/base/guard.h"
#include "engine/base/process_state.h"

namespace QM {

namespace {

// Indexed by PoolManager::Group, so both must keep the same order: Projectile is 1 and gets the
// second name.
constexpr std::array activeRootNames{"[Active Attackables]", "[Active Projectiles]", "[Active FX]", "[Active Other]"};

struct Pools {
    bool poolingEnabled = true;
    engine::Ref<engine::SceneObject> root;
    engine::Ref<engine::SceneObject> activeObjectParent;
    std::array<engine::Ref<engine::SceneObject>, activeRootNames.size()> activeRoots;
    std::unordered_map<std::string, std::shared_ptr<Pool>> byTemplateName;

    static Pools& Get() { return engine::ProcessState<Pools>(); }

    // An active root goes down with the arena when that is unloaded first: it is then made again.
    void PlaceActiveRoots() {
        engine::SceneObject& parent = activeObjectParent ? *activeObjectParent : *root;
        for (std::size_t group = 0; group < activeRoots.size(); ++group) {
            if (!activeRoots[group]) activeRoots[group] = engine::SceneObject::New(activeRootNames[group]);
            activeRoots[group]->SetParent(&parent, engine::Keep::LocalValues);
        }
    }
};

engine::SceneObject& ActiveRoot(PoolManager::Group group) {
    return *Pools::Get().activeRoots.at(static_cast<std::size_t>(group));
}

engine::SceneObject& Announce(engine::SceneObject& copy, const std::shared_ptr<Pool>& pool) {
    for (Poolable* poolable : copy.GetComponents<Poolable>()) {
        poolable->SetPool(pool);
        poolable->OnAllocFromPool();
    }
    return copy;
}

}  // namespace

void PoolManager::Describe(engine::TypeBuilder<PoolManager>& type) {
    type.Class<Singleton<PoolManager>>("QM.PoolManager");
}

void PoolManager::Init() {
    const engine::Ref<PoolManager> manager = Instance();
    if (!manager) return;
    Pools& pools = Pools::Get();
    // Init and Reset can call each other without looping: Init passes on only with a root, Reset
    // only without one.
    if (pools.root) return Reset();
    pools.root = manager->sceneObject();
    pools.activeObjectParent = pools.root;
    pools.PlaceActiveRoots();
}

void PoolManager::Reset() {
    Pools& pools = Pools::Get();
    if (!pools.root) return Init();

    pools.activeObjectParent = pools.root;
    for (const engine::Ref<engine::SceneObject>& activeRoot : pools.activeRoots) {
        if (!activeRoot) continue;
        // The active roots are taken out of the hierarchy and emptied into the manager's object,
        // so that destroying its children below removes the pool roots and the lent copies but
        // spares the active roots themselves.
        activeRoot->SetParent(nullptr);
        // Moving a child shortens the list, so the walk goes from the last one down.
        for (int last = activeRoot->ChildCount() - 1; last >= 0; --last) {
            activeRoot->Child(last).SetParent(pools.root.Get());
        }
    }
    for (const engine::Ref<engine::SceneObject>& child : pools.root->Children()) engine::Destroy(child.Get());
    pools.byTemplateName.clear();
    pools.PlaceActiveRoots();
}

// The pool is made even when pooling is off or nothing is to be added. With 3 copies free,
// numToAdd 2 and max 5, two more are made; with max -1 the limit is 2 and none is.
void PoolManager::InitPool(const engine::SceneObject& original, int numToAdd, int max) {
    const std::shared_ptr<Pool> pool = GetPool(original);
    if (!PoolingEnabled() || numToAdd < 1) return;
    const int limit = max >= 0 ? max : numToAdd;
    while (pool->GetFreeCount() < limit) pool->AddInstance(engine::Vec3());
}

// The first template of a name becomes the pool's source, and later ones of that name get its
// copies. The reference lasts until the entry is removed, so callers here hold a copy of the
// pointer.
const std::shared_ptr<Pool>& PoolManager::GetPool(const engine::SceneObject& original) {
    Pools& pools = Pools::Get();
    if (!pools.root) Init();
    std::shared_ptr<Pool>& pool = pools.byTemplateName[original.Name()];
    if (!pool) pool = std::make_shared<Pool>(original, *pools.root);
    return pool;
}

void PoolManager::RemovePool(const engine::SceneObject& original) {
    // Taking the entry out avoids creating a pool just to clear it. Copies in use still own the
    // pool through their Poolable and are destroyed when given back.
    auto pool = Pools::Get().byTemplateName.extract(original.Name());
    if (pool) pool.mapped()->Clear();
}

engine::SceneObject& PoolManager::AllocFromPool(const engine::SceneObject& original) {
    const std::shared_ptr<Pool> pool = GetPool(original);
    return Announce(pool->GetInstance(), pool);
}

engine::SceneObject& PoolManager::AllocFromPool(const engine::SceneObject& original, Group group) {
    const std::shared_ptr<Pool> pool = GetPool(original);
    engine::SceneObject& copy = pool->GetInstance();
    copy.SetParent(&ActiveRoot(group), engine::Keep::LocalValues);
    return Announce(copy, pool);
}

engine::SceneObject& PoolManager::AllocFromPool(const engine::SceneObject& original, Group group, engine::Vec3 position,
                                                engine::Quat rotation) {
    const std::shared_ptr<Pool> pool = GetPool(original);
    engine::SceneObject& copy = pool->GetInstance(position);
    copy.SetParent(&ActiveRoot(group), engine::Keep::LocalValues);
    // A reused copy still has its old place, since GetInstance applies the position only to a new
    // one.
    copy.transform().SetLocalPosition(position);
    copy.transform().SetLocalRotation(rotation);
    return Announce(copy, pool);
}

void PoolManager::ReturnToPool(engine::SceneObject* object, bool reparent) {
    if (!object || IsApplicationQuitting()) return;

    Poolable* const first = object->GetComponent<Poolable>();
    if (!first) return engine::Destroy(object);
    for (std::size_t i = 0; i < object->Components().size(); ++i) {  // they may add some
        if (auto* const poolable = dynamic_cast<Poolable*>(object->Components()[i])) poolable->OnReturnToPool();
    }
    if (!first->GetPool()) first->SetPool(GetPool(*object));
    if (!PoolingEnabled()) return engine::Destroy(object);

    const std::shared_ptr<Pool> pool = first->GetPool();
    engine::Guarded(object, "returning to its pool", [&] {
        pool->ReturnInstance(object);
        engine::Transform* const poolRoot = pool->GetRootTransform();
        // Without a root ReturnInstance has destroyed the object, so it must not be touched any
        // more.
        if (!reparent || !poolRoot) return;
        object->SetParent(&poolRoot->sceneObject());
        object->transform().SetLocalScale({1, 1, 1});
    });
}

bool PoolManager::PoolingEnabled() {
    return Pools::Get().poolingEnabled;
}

void PoolManager::SetPoolingEnabled(bool enabled) {
    Pools::Get().poolingEnabled = enabled;
}

void PoolManager::SetActiveObjectParent(engine::Transform* parent) {
    Pools& pools = Pools::Get();
    pools.activeObjectParent = parent ? &parent->sceneObject() : pools.root.Get();
    pools.PlaceActiveRoots();
}

engine::Transform* PoolManager::GetActiveRootTransform(Group group) const {
    // Count is past the last root, and ActiveRoot would throw for it.
    return group < Group::Count ? &ActiveRoot(group).transform() : nullptr;
}

}  // namespace QM
