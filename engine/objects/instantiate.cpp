#include "engine/objects/object_life_inner.h"
#include "engine/objects/scene.h"

namespace engine {

using Inner = ObjectLife::Inner;

void Copies::Add(const Object& original, Object& copy) {
    m_inOrder.emplace_back(&original, &copy);
    m_copies.emplace(&original, &copy);
}

Object* Copies::CopyOf(Object* original) const {
    const auto found = m_copies.find(original);
    return found == m_copies.end() ? original : found->second;
}

void Copies::CopyFields() const {
    for (const auto& [original, copy] : m_inOrder) {
        for (const FieldInfo* field : original->Type().Fields()) field->Copy(original, copy, *this);
    }
    for (const auto& [original, copy] : m_inOrder) copy->Type().RunAfterLoad(*copy);
}

std::vector<SceneObject*> Inner::CopyTrees(std::span<const SceneObject* const> originals, Copies& copies) {
    std::vector<SceneObject*> roots;
    for (const SceneObject* original : originals) roots.push_back(&CopyTree(*original, copies));
    try {
        copies.CopyFields();
    } catch (...) {
        for (SceneObject* root : roots) Bury(*root);
        throw;
    }
    return roots;
}

SceneObject& Inner::CopyTree(const SceneObject& original, Copies& copies) {
    SceneObject& copy = MakeObject(original.Name());
    copies.Add(original, copy);
    for (const Component* component : original.m_components) {
        copies.Add(*component, MakeComponent(copy, component->Type()));
    }
    for (const SceneObject* child : original.m_children) Attach(CopyTree(*child, copies), &copy, nullptr);
    return copy;
}

namespace {

Object& CopyAsset(const Object& original) {
    Object& copy = ObjectLife::Own(original.Type().Create());
    copy.SetName(original.Name());
    Copies copies;
    copies.Add(original, copy);
    copies.CopyFields();
    return copy;
}

template <class Place>
Object& CopyAndPlace(const Object& original, SceneObject* parent, const Place& place) {
    const auto* const component = dynamic_cast<const Component*>(&original);
    const auto* const tree = component ? &component->sceneObject() : dynamic_cast<const SceneObject*>(&original);
    if (!tree) return CopyAsset(original);
    Inner::ExpectPresent(parent);
    if (parent && parent->IsTemplate())
        throw Error("\"" + parent->Name() + "\" is a template and takes no live object");

    Copies copies;
    SceneObject& copy = *Inner::CopyTrees({&tree, 1}, copies).front();
    Inner::Attach(copy, parent, parent ? nullptr : &Scenes::ForNewObjects());
    place(copy.transform(), tree->transform());
    Inner::RefreshActivity(copy);
    Inner::TellChildrenChanged(parent);
    return *copies.CopyOf(const_cast<Object*>(&original));
}

}  // namespace

Object& InstantiateObject(const Object& original, SceneObject* parent, Keep keep) {
    return CopyAndPlace(original, parent, [&](Transform& copy, const Transform& from) {
        if (keep == Keep::WorldPlacement) copy.PlaceLike(from);
    });
}

Object& InstantiateObject(const Object& original, Vec3 position, Quat rotation, SceneObject* parent) {
    return CopyAndPlace(original, parent, [&](Transform& copy, const Transform&) {
        copy.SetPosition(position);
        copy.SetRotation(rotation);
    });
}

}  // namespace engine
