#pragma once

#include <memory>
#include <string>

#include "engine/content/content.h"
#include "engine/objects/object_life.h"

namespace engine {

// An asset made at run time: a mesh that code builds, a unit's own clip overrides. It lives until someone destroys it.
template <class T>
T& NewAsset(std::string name = {}) {
    T& asset = static_cast<T&>(ObjectLife::Own(TypeInfo::Of<T>().Create()));
    asset.SetName(std::move(name));
    return asset;
}

// One that ends with its owner.
template <class T>
std::unique_ptr<T> MakeAsset(std::string name = {}) {
    std::unique_ptr<T> asset(static_cast<T*>(TypeInfo::Of<T>().Create().release()));
    asset->SetName(std::move(name));
    return asset;
}

}  // namespace engine
