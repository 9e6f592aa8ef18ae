#pragma once

#include <string>
#include <string_view>

#include "engine/base/reset.h"
#include "engine/content/content.h"

namespace QM {

// Settings assets: data files in the resources folder that designers edit and code asks for by name.
class SettingsAssetUtility {
public:
    // None when there is no such asset, or it is of another class.
    template <class T>
    static T* FindOrCreateSettingsAsset(std::string_view assetName) {
        return engine::Resources::Load<T>(assetName);
    }
    // Settings of the content tools, which the game never has.
    template <class T>
    static T* FindOrCreateEditorOnlySettingsAsset(std::string_view /*assetName*/) {
        return nullptr;
    }
};

// The one shared instance of a settings asset, loaded on first use; asked for again as long as there is none.
template <class T>
class SharedAsset {
public:
    explicit SharedAsset(std::string path) : m_path(std::move(path)) {
        engine::OnReset([this] { m_asset = nullptr; });
    }
    T* Get() {
        if (!m_asset) m_asset = SettingsAssetUtility::FindOrCreateSettingsAsset<T>(m_path);
        return m_asset.Get();
    }
    void Set(T* asset) { m_asset = asset; }
    bool IsLoaded() const { return static_cast<bool>(m_asset); }

private:
    std::string m_path;
    engine::Ref<T> m_asset;
};

// A settings asset that lies under "Data/" by the name of its class:
//
//     class AchievementAssets : public SingletonSettingsAsset<AchievementAssets> { ... };
template <class T>
class SingletonSettingsAsset : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<SingletonSettingsAsset>& type) {
        type.template Class<engine::Asset>("QM.SingletonSettingsAsset");
    }

    // None when there is no such asset.
    static T* Instance() {
        static SharedAsset<T> shared("Data/" + std::string(engine::TypeInfo::Of<T>().ShortName()));
        return shared.Get();
    }
};

}  // namespace QM
