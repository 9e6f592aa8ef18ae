#pragma once

// Part of content.h.

#include "engine/objects/scene_object.h"

namespace engine {

// What a resource is to a caller who asks for T: itself, or a component on the root of a template.
template <class T>
T* ResourceAs(Object* resource) {
    if (T* const wanted = dynamic_cast<T*>(resource)) return wanted;
    if (const auto* const asset = dynamic_cast<Asset*>(resource)) return dynamic_cast<T*>(asset->Contained());
    const auto* const root = dynamic_cast<SceneObject*>(resource);
    return root ? root->GetComponent<T>() : nullptr;
}

template <class T>
T* Resources::Load(std::string_view path) {
    return ResourceAs<T>(LoadObject(path));
}

template <class T>
std::vector<T*> Resources::LoadAll(std::string_view folder) {
    std::vector<T*> found;
    for (Object* resource : LoadFolder(folder)) {
        if (T* const wanted = ResourceAs<T>(resource)) found.push_back(wanted);
    }
    return found;
}

template <class T>
T* Resources::FindLoaded(std::string_view name) {
    for (Object* asset : Loaded()) {
        if (asset->Name() != name) continue;
        if (T* const wanted = dynamic_cast<T*>(asset)) return wanted;
    }
    return nullptr;
}

template <class T>
std::vector<T*> Resources::AllLoaded() {
    std::vector<T*> found;
    for (Object* asset : Loaded()) {
        if (T* const wanted = dynamic_cast<T*>(asset)) found.push_back(wanted);
    }
    return found;
}

}  // namespace engine
