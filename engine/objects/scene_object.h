#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/component.h"
#include "engine/objects/transform.h"

namespace engine {

enum class Inactive { Skip, Include };

// How an object keeps its place when it gets another parent.
enum class Keep { LocalValues, WorldPlacement };

// A node of the scene: a name, a place, ordered components and ordered children. Templates are scene objects too, but
// lie in no scene and get no notices. Every change is complete, notices included, when the call returns.
class SceneObject final : public Object {
public:
    static void Describe(TypeBuilder<SceneObject>& type);

    // A new active object: in the scene for new objects, or under `parent`.
    static SceneObject& New(std::string name = "New Object", SceneObject* parent = nullptr);

    // --- Activity
    bool IsActive() const { return m_active; }  // its own flag
    bool IsActiveInHierarchy() const { return m_activeInHierarchy; }
    void SetActive(bool active);

    // --- Place in the hierarchy
    SceneObject* Parent() const { return m_parent; }
    void SetParent(SceneObject* parent, Keep keep = Keep::WorldPlacement);  // null: a root of the same scene
    int ChildCount() const { return static_cast<int>(m_children.size()); }
    SceneObject& Child(int index) const { return *m_children.at(index); }
    std::vector<Ref<SceneObject>> Children() const;  // a copy, to destroy or move them while walking
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    SceneObject* FindChild(std::string_view path) const;  // "Model/Muzzle"; direct children by name, inactive ones too
    bool IsBelow(const SceneObject& ancestor) const;      // or is itself that object
    Transform& transform() const { return static_cast<Transform&>(*m_components.front()); }
    Scene* GetScene() const;  // none for a template
    bool IsTemplate() const;

    int Layer() const { return m_layer; }
    void SetLayer(int layer) { m_layer = layer; }
    const std::string& Tag() const { return m_tag; }
    void SetTag(std::string tag) { m_tag = std::move(tag); }

    // --- Components, in the order in which they were added
    template <class T>
    T& AddComponent() {
        return static_cast<T&>(AddComponent(TypeInfo::Of<T>()));
    }
    Component& AddComponent(const TypeInfo& type);
    const std::vector<Component*>& Components() const { return m_components; }

    // --- Searches for a class or interface, derived ones included. Objects being destroyed are never found.
    template <class T>
    T* GetComponent() const;
    template <class T>
    std::vector<T*> GetComponents() const;
    // On this object and its descendants, depth first in child order.
    template <class T>
    T* GetComponentBelow(Inactive inactive = Inactive::Skip) const;
    template <class T>
    std::vector<T*> GetComponentsBelow(Inactive inactive = Inactive::Skip) const;
    // On this object and its ancestors, nearest first.
    template <class T>
    T* GetComponentAbove(Inactive inactive = Inactive::Skip) const;
    template <class T>
    std::vector<T*> GetComponentsAbove(Inactive inactive = Inactive::Skip) const;

private:
    friend class ObjectLife;
    friend class Scenes;
    friend class TypeInfo;
    template <class T>
    friend class TypeBuilder;
    SceneObject() = default;

    // Hands over every component in the order of the searches, until `visit` answers false.
    template <class Visit>
    bool VisitBelow(Inactive inactive, const Visit& visit) const;
    template <class Visit>
    bool VisitAbove(Inactive inactive, const Visit& visit) const;
    bool CountsAsActive() const;  // a template by its own flag

    std::vector<SceneObject*>* Siblings() const;  // itself among them; none for the root of a template

    SceneObject* m_parent = nullptr;
    Scene* m_scene = nullptr;  // set on roots
    std::vector<SceneObject*> m_children;
    std::vector<Component*> m_components;  // the transform first
    std::string m_tag;
    int m_layer = 0;
    bool m_active = true;
    bool m_activeInHierarchy = false;
    bool m_destroyed = false;  // has left its parent; gone at the end of the frame
    bool m_leaving = false;    // destroyed, or below one that is
};

// The object leaves its parent and every search at once. It and what is below it get their last notices, and references
// to them become absent, at the end of the frame. A component alone can be destroyed too. Nothing happens for null.
void Destroy(Object* target);

// The same, complete when the call returns.
void DestroyNow(Object* target);

// A deep copy of a template, a live object or a data asset: stored fields copied, references inside the copied tree
// remapped, assets shared, run-time fields as constructed, the name kept. Given a component, copies its whole object
// and returns the copy of the component.
template <class T>
T& Instantiate(const T& original, SceneObject* parent = nullptr, Keep keep = Keep::LocalValues);
template <class T>
T& Instantiate(const T& original, Vec3 position, Quat rotation, SceneObject* parent = nullptr);

Object& InstantiateObject(const Object& original, SceneObject* parent, Keep keep);
Object& InstantiateObject(const Object& original, Vec3 position, Quat rotation, SceneObject* parent);

}  // namespace engine

#include "engine/objects/scene_object_impl.h"
