#pragma once

#include <span>
#include <string>
#include <string_view>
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
    void FillFields() const;  // in the order of adding

private:
    std::vector<std::pair<const Object*, Object*>> m_inOrder;
    std::unordered_map<const Object*, Object*> m_copies;
};

// What scene objects, components and scenes do to each other behind their headers.
//
// An object goes through: made (no notices) -> attached -> active: its components are created, enabled, started, get
// their turns -> leaving: out of every search, no turns -> ended: the last notices ran, references are absent -> freed
// at the end of the frame, because it may be in the middle of its own call.
class ObjectLife::Inner {
public:
    // --- Making: no place and no notices yet
    static SceneObject& MakeObject(std::string name);  // without a transform
    static Component& MakeComponent(SceneObject& object, const TypeInfo& type);
    static std::vector<SceneObject*> CopyTrees(std::span<SceneObject* const> originals, Copies& copies);

    // --- Place in the hierarchy
    static void Attach(SceneObject& object, SceneObject* parent, Scene* scene);
    static void Detach(SceneObject& object);

    // --- Activity
    // After a change of flags or places: the notices that follow from it, when all of the objects know their state.
    static void RefreshActivity(std::span<SceneObject* const> objects);
    static void RefreshActivity(SceneObject& object);
    static void Wake(std::span<Component* const> components);
    static void Disable(Component& component);

    // --- Other notices, for components that were created
    template <class Notice>
    static void Tell(const std::vector<Component*>& components, std::string_view doing, const Notice& notice) {
        for (Component* component : components) {
            if (component->m_created) Guarded(component, doing, [&] { notice(*component); });
        }
    }
    template <class Notice>
    static void TellActive(std::string_view doing, const Notice& notice);
    static void TellParentChanged(SceneObject& object);
    static void TellChildrenChanged(SceneObject* parent);

    // --- The end
    static void Leave(Object& target);  // out of every search; the rest follows at the end of the frame
    static void End(Object& target);

private:
    friend class ObjectLife;

    static SceneObject& CopyShape(const SceneObject& original, Copies& copies);
    static void SetActiveInHierarchy(SceneObject& object, bool active, std::vector<Component*>& changed);
    static void Sleep(std::span<Component* const> components);
    static void SetLeaving(SceneObject& object, bool leaving);
    static void CollectComponents(const SceneObject& object, std::vector<Component*>& found);
    static void StopTurns(Component& component);
    static void DropStoppedTurns();
    template <class Notice>
    static void RunTurns(const std::vector<Component*>& components, std::string_view doing, const Notice& notice);
    static void EndTree(SceneObject& root);
    static void EndComponent(Component& component);
    static void Bury(SceneObject& object);
    static void Bury(Component& component);
    static void Reset();
};

}  // namespace engine
