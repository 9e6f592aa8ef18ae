/*
 * Searches visit components on one object, down its tree or up through its parents, and hand each
 * to a small visitor that answers false to stop the walk. ComponentAs decides whether a component
 * is of the class sought, and remembers the answer by class so that a repeated search rarely needs
 * a dynamic_cast. The typed Instantiate functions only pass on to InstantiateObject and cast its
 * answer back.
 */
#pragma once

// Part of scene_object.h: searches and instantiation by class.

#include <array>
#include <cstddef>
#include <cstdint>

#include "engine/objects/scene_object.h"

namespace engine {

// dynamic_cast, remembered by class: where T lies within a component is the same for all of one class.
template <class T>
T* ComponentAs(Component& component) {
    if constexpr (std::is_same_v<T, Component>) {
        return &component;
    } else {
        // A value of its own for "not a T", since 0 is a real offset: that of a base at the very
        // start of the component.
        constexpr std::ptrdiff_t none = PTRDIFF_MIN;
        struct Known {
            const TypeInfo* type = nullptr;
            std::ptrdiff_t offset = none;
        };
        static std::array<Known, 127> remembered;

        const TypeInfo* type = &component.Type();
        // Each T has its own table with one slot for a hash of the class's address. Two classes
        // that fall on one slot push each other out, which costs another dynamic_cast but never
        // gives a wrong answer, as the class is compared below.
        Known& known =
            remembered[(reinterpret_cast<std::uintptr_t>(type) / alignof(std::max_align_t)) % remembered.size()];
        char* const start = reinterpret_cast<char*>(&component);
        if (known.type != type) {
            T* const part = dynamic_cast<T*>(&component);
            known = {type, part ? reinterpret_cast<char*>(part) - start : none};
        }
        return known.offset == none ? nullptr : reinterpret_cast<T*>(start + known.offset);
    }
}

template <class T>
T* Component::GetComponent() const {
    return m_sceneObject->GetComponent<T>();
}

template <class Visit>
bool SceneObject::VisitBelow(Inactive inactive, const Visit& visit) const {
    for (Component* component : m_components) {
        if (!visit(*component)) return false;
    }
    for (const SceneObject* child : m_children) {
        // An inactive child takes its whole subtree out. Only children are tested here, so callers
        // must test the object they start from.
        if (inactive == Inactive::Skip && !child->m_active) continue;
        if (!child->VisitBelow(inactive, visit)) return false;
    }
    return true;
}

template <class Visit>
bool SceneObject::VisitAbove(Inactive inactive, const Visit& visit) const {
    for (const SceneObject* object = this; object; object = object->m_parent) {
        // An inactive object is passed over, but the walk goes on to its parent.
        if (inactive == Inactive::Skip && !object->CountsAsActive()) continue;
        for (Component* component : object->m_components) {
            if (!visit(*component)) return false;
        }
    }
    return true;
}

// The first, or all, of what a visit hands over.
template <class T>
auto FirstInto(T*& first) {
    // Answers false at the first match, which ends the walk. Each miss writes null, so `first` is
    // null if nothing matched.
    return [&first](Component& component) { return !(first = ComponentAs<T>(component)); };
}
template <class T>
auto AllInto(std::vector<T*>& all) {
    return [&all](Component& component) {
        if (T* const found = ComponentAs<T>(component)) all.push_back(found);
        return true;
    };
}

template <class T>
T* SceneObject::GetComponent() const {
    for (Component* component : m_components) {
        if (T* const found = ComponentAs<T>(*component)) return found;
    }
    return nullptr;
}

template <class T>
std::vector<T*> SceneObject::GetComponents() const {
    std::vector<T*> all;
    for (Component* component : m_components) AllInto(all)(*component);
    return all;
}

template <class T>
T* SceneObject::GetComponentBelow(Inactive inactive) const {
    T* first = nullptr;
    if (inactive == Inactive::Include || CountsAsActive()) VisitBelow(inactive, FirstInto(first));
    return first;
}

template <class T>
std::vector<T*> SceneObject::GetComponentsBelow(Inactive inactive) const {
    std::vector<T*> all;
    if (inactive == Inactive::Include || CountsAsActive()) VisitBelow(inactive, AllInto(all));
    return all;
}

template <class T>
T* SceneObject::GetComponentAbove(Inactive inactive) const {
    T* first = nullptr;
    VisitAbove(inactive, FirstInto(first));
    return first;
}

template <class T>
std::vector<T*> SceneObject::GetComponentsAbove(Inactive inactive) const {
    std::vector<T*> all;
    VisitAbove(inactive, AllInto(all));
    return all;
}

template <class T>
T& Instantiate(const T& original, SceneObject* parent, Keep keep) {
    return static_cast<T&>(InstantiateObject(original, parent, keep));
}

template <class T>
T& Instantiate(const T& original, Vec3 position, Quat rotation, SceneObject* parent) {
    return static_cast<T&>(InstantiateObject(original, position, rotation, parent));
}

}  // namespace engine
