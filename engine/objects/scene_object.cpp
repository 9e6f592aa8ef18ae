#include "engine/objects/scene_object.h"

#include <algorithm>

#include "engine/objects/layers.h"
#include "engine/objects/object_life_inner.h"
#include "engine/objects/scene.h"

namespace engine {

using Inner = ObjectLife::Inner;

void SceneObject::Describe(TypeBuilder<SceneObject>& type) {
    type.Class<Object>("SceneObject");
    type.Field("active", &SceneObject::m_active);
    type.Field<LoadLayer>("layer", &SceneObject::m_layer);
    type.Field("tag", &SceneObject::m_tag);
    type.Member("active", &SceneObject::IsActive, &SceneObject::SetActive);
    type.Operation("SetActive", &SceneObject::SetActive);
}

SceneObject& SceneObject::New(std::string name, SceneObject* parent) {
    Inner::ExpectPresent(parent);
    SceneObject& object = Inner::MakeObject(std::move(name));
    Inner::MakeComponent(object, TypeInfo::Of<Transform>());
    Inner::Attach(object, parent, parent ? nullptr : &Scenes::ForNewObjects());
    Inner::RefreshActivity(object);
    Inner::TellChildrenChanged(parent);
    return object;
}

Component& SceneObject::AddComponent(const TypeInfo& type) {
    Component& component = Inner::MakeComponent(*this, type);
    Component* const added = &component;
    Inner::Wake({&added, 1});
    return component;
}

void SceneObject::SetActive(bool active) {
    if (active == m_active) return;
    m_active = active;
    Inner::RefreshActivity(*this);
}

void SceneObject::SetParent(SceneObject* parent, Keep keep) {
    if (parent == m_parent || m_destroyed) return;
    Inner::ExpectPresent(parent);
    if (parent && parent->IsBelow(*this)) {
        throw Error("\"" + Name() + "\" can't lie under \"" + parent->Name() + "\", which lies under it");
    }
    if (parent && parent->IsTemplate() != IsTemplate()) {
        throw Error("\"" + Name() + "\" and \"" + parent->Name() + "\" are a template and a live object");
    }
    SceneObject* const before = m_parent;
    Scene* const scene = GetScene();
    const Transform::World world = transform().InWorld();

    Inner::Detach(*this);
    Inner::Attach(*this, parent, parent ? nullptr : scene);
    if (keep == Keep::WorldPlacement) transform().SetWorld(world);

    Inner::RefreshActivity(*this);
    Inner::TellParentChanged(*this);
    Inner::TellChildrenChanged(before);
    Inner::TellChildrenChanged(parent);
}

std::vector<Ref<SceneObject>> SceneObject::Children() const {
    return {m_children.begin(), m_children.end()};
}

std::vector<SceneObject*>* SceneObject::Siblings() const {
    if (m_parent) return &m_parent->m_children;
    return m_scene ? &m_scene->m_roots : nullptr;
}

int SceneObject::SiblingIndex() const {
    const std::vector<SceneObject*>* const siblings = Siblings();
    if (!siblings || m_destroyed) return 0;
    return static_cast<int>(std::ranges::find(*siblings, this) - siblings->begin());
}

void SceneObject::SetSiblingIndex(int index) {
    std::vector<SceneObject*>* const siblings = Siblings();
    if (!siblings || m_destroyed) return;
    const int last = static_cast<int>(siblings->size()) - 1;
    const int from = SiblingIndex();
    const int to = std::clamp(index, 0, last);
    if (from == to) return;

    const auto start = siblings->begin();
    if (from < to) {
        std::rotate(start + from, start + from + 1, start + to + 1);
    } else {
        std::rotate(start + to, start + from, start + from + 1);
    }
    Inner::TellChildrenChanged(m_parent);
}

SceneObject* SceneObject::FindChild(std::string_view path) const {
    const std::size_t slash = path.find('/');
    const std::string_view name = path.substr(0, slash);
    for (SceneObject* child : m_children) {
        if (child->Name() != name) continue;
        if (slash == std::string_view::npos) return child;
        // Siblings may share a name: the path may go on under the next one.
        if (SceneObject* const found = child->FindChild(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

bool SceneObject::IsBelow(const SceneObject& ancestor) const {
    for (const SceneObject* object = this; object; object = object->m_parent) {
        if (object == &ancestor) return true;
    }
    return false;
}

Scene* SceneObject::GetScene() const {
    return m_parent ? m_parent->GetScene() : m_scene;
}

bool SceneObject::IsTemplate() const {
    return !GetScene();
}

bool SceneObject::CountsAsActive() const {
    return m_activeInHierarchy || (m_active && IsTemplate());
}

void Destroy(Object* target) {
    if (target) Inner::Leave(*target);
}

void DestroyNow(Object* target) {
    if (target) Inner::End(*target);
}

}  // namespace engine
