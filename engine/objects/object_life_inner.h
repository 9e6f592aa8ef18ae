#pragma once

#include <array>
#include <cstddef>
#include <memory_resource>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/base/guard.h"
#include "engine/objects/object_life.h"
#include "engine/types/field_kind.h"

namespace engine {

// The copies made by one instantiation.
class Copies final : public CopyMap {
public:
    void Add(const Object& original, Object& copy);
    Object* CopyOf(Object* original) const override;
    void CopyFields() const;  // once all of them exist

private:
    std::vector<std::pair<const Object*, Object*>> m_inOrder;
    std::unordered_map<const Object*, Object*> m_copies;
};

// Who is to be told something, as of now: their notices may change everything. A few dozen fit without the heap,
// because a battle moves objects out of their pools and back all the time.
struct ComponentListMemory {
    std::array<std::byte, 512> room;
    std::pmr::monotonic_buffer_resource memory{room.data(), room.size()};
};
class ComponentList : private ComponentListMemory, public std::pmr::vector<Component*> {
public:
    ComponentList() : std::pmr::vector<Component*>(&memory) {}
};

// What scene objects, components and scenes do to each other behind their headers.
//
// A component's life, by its flags and what it hears:
//
//   MakeComponent                                nothing yet
//   Wake           m_created, m_running          OnCreated once, and OnEnabled; from now on all that Tell tells, and
//                                                OnAnimate for the first pose
//   RunStarted     m_started, m_hasTurns         OnStarted once; from now on OnUpdate, OnAnimate and OnLateUpdate
//   Disable        m_running, m_hasTurns off     OnDisabled. Wake may follow
//   Leave          m_destroyed, m_hasTurns off   nothing, and no search finds it any more
//   End            m_created, m_running off      OnDisabled and OnDestroyed, at the end of the frame
//   Bury                                         nothing: references to it are absent
//
// When its object or one above is destroyed, the objects' m_leaving takes the place of its m_destroyed: what is moved
// out in time lives on. A component is freed last of all: it may have been in the middle of its own call.
class ObjectLife::Inner {
public:
    // --- Making: no place and no notices yet
    // Nothing may be put on or under an object that has ended, though its code may still be running.
    static void ExpectPresent(const SceneObject* object);
    static SceneObject& MakeObject(std::string name);  // without a transform
    static Component& MakeComponent(SceneObject& object, const TypeInfo& type);
    static std::vector<SceneObject*> CopyTrees(std::span<const SceneObject* const> originals, Copies& copies);

    // --- Place in the hierarchy
    static void Attach(SceneObject& object, SceneObject* parent, Scene* scene);
    static void Detach(SceneObject& object);  // it still knows where it was

    // --- Activity
    // After a change of flags or places: all of the objects know their state before the first notice.
    static void RefreshActivity(std::span<SceneObject* const> objects);
    static void RefreshActivity(SceneObject& object);
    static void Wake(std::span<Component* const> components);
    static void Disable(Component& component);

    // --- Notices apart from activity, for those that were created
    template <class Notice>
    static void Tell(std::span<Component* const> components, std::string_view doing, const Notice& notice) {
        for (Component* component : components) {
            if (component->m_created) Guarded(component, doing, [&] { notice(*component); });
        }
    }
    static std::vector<Component*> AllActive();
    static void TellParentChanged(const SceneObject& object);
    static void TellChildrenChanged(const SceneObject* parent);

    // --- The end
    static void Leave(Object& target);  // every search, and the frames
    static void End(Object& target);    // the last notices
    static void Reset();

private:
    friend class ObjectLife;

    static SceneObject& CopyTree(const SceneObject& original, Copies& copies);
    static void SetActiveInHierarchy(SceneObject& object, bool active, ComponentList& changed);
    static void Sleep(std::span<Component* const> components);
    static void SetLeaving(SceneObject& object, bool leaving);
    static void CollectComponents(const SceneObject& object, ComponentList& found);
    template <class Notice>
    static void RunTurns(std::span<Component* const> components, std::string_view doing, const Notice& notice);
    static void DropStoppedTurns();
    static void EndTree(SceneObject& root);
    static void EndComponent(Component& component);
    static void Bury(SceneObject& object);
    static void Bury(Component& component);
};

}  // namespace engine
