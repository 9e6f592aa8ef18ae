#pragma once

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

}  // namespace engine
