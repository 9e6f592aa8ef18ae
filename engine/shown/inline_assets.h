#pragma once

#include <memory>
#include <vector>

#include "engine/content/content.h"

namespace engine {

// Assets of several classes that have no file of their own: in content a list of records, each with its "class" and,
// if it likes, a "name". Copies of the list share them.
template <class T>
using InlineAssets = std::vector<std::shared_ptr<T>>;

std::vector<std::shared_ptr<Asset>> LoadInlineAssets(const ContentNode& node, const TypeInfo& base, Loading& loading);

template <std::derived_from<Asset> T>
struct FieldKind<std::vector<std::shared_ptr<T>>> : PlainField<InlineAssets<T>> {
    static void Load(const ContentNode& node, InlineAssets<T>& assets, Loading& loading) {
        assets.clear();
        for (const std::shared_ptr<Asset>& asset : LoadInlineAssets(node, TypeInfo::Of<T>(), loading)) {
            assets.push_back(std::static_pointer_cast<T>(asset));
        }
    }
};

}  // namespace engine
