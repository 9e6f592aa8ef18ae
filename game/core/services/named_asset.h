#pragma once

#include <string>

#include "engine/content/content.h"
#include "game/core/services/bundle_delivery.h"

namespace QM {

// An asset that data names by its file's name alone: from the bundle or, while there are none, from the folder of the
// content ("ui/generic/") where it lies. None when that lacks it.
template <class T>
T* LoadByName(const std::string& bundle, const std::string& folder, const std::string& name) {
    if (name.empty()) return nullptr;
    return engine::ResourceAs<T>(BundleDelivery::IsHandedIn() ? BundleDelivery::Get().LoadAssetSync(bundle, name)
                                                              : engine::Content::Load(folder + name));
}

}  // namespace QM
