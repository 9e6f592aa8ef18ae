#pragma once

#include <string>

#include "game/core/services/bundle_delivery.h"

// One container out of its bundle, which it holds until it is released.
class ContainerLoad {
public:
    ContainerLoad(std::string bundleName, std::string assetName, const engine::TypeInfo& type)
        : m_bundleName(std::move(bundleName)), m_assetName(std::move(assetName)), m_type(&type) {}

    bool Poll();  // the first begins it; true once the container is there
    engine::Object* Asset() const { return m_operation ? m_operation->GetAsset() : nullptr; }
    std::string Failure() const;  // empty again while its bundle is tried anew
    void Release();

private:
    std::string m_bundleName;
    std::string m_assetName;
    const engine::TypeInfo* m_type;
    AssetBundles::AssetLoadPtr m_operation;
};
