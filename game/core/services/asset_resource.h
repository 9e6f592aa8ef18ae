#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/content/content.h"
#include "engine/objects/scene_object.h"
#include "engine/time/routine.h"
#include "game/core/services/bundle_delivery.h"

namespace QM {

// Names one asset in data, in the resources folder or in a bundle, and loads it on demand.
class AssetResource {
public:
    static void Describe(engine::TypeBuilder<AssetResource>& type);
    // As one text: the path in the resources folder, "Dialogs/DLG_Info", or a bundle and its asset, "store:DLG_Offer".
    void LoadShort(const engine::ContentNode& node, engine::Loading& loading);

    AssetResource() = default;
    explicit AssetResource(std::string resourcePath) : m_resourcePath(std::move(resourcePath)) {}
    // By its path below content/, in whichever bundle that lies, or built in. In content: "file:" and that path.
    static AssetResource OfFile(const std::string& path) { return InBundle(std::string(c_file), path); }
    static AssetResource InBundle(std::string bundle, const std::string& asset);

    const std::string& FullAssetPath() const { return m_fullAssetPath; }
    const std::string& AssetBundleName() const { return m_assetBundleName; }
    std::string AssetName() const;  // the file's name without folders and extension
    engine::Object* Asset() const { return m_object.Get(); }
    bool IsSet() const { return !m_sourceGUID.empty() && (m_inResourcePath || !m_assetBundleName.empty()); }
    bool IsFromResources() const { return m_inResourcePath || m_fullAssetPath.find("Resources") != std::string::npos; }
    bool LoadAsyncComplete() const { return m_loadAsyncComplete; }
    void Set(std::string guid, std::string path);

    // Spread over frames; hands over the asset at last, none when it can't be had. The record must outlive the routine.
    engine::Routine LoadASync();

    engine::Object* Load();
    // As a T: for a component class, that component of the template. Another kind of asset raises an error.
    template <class T>
    T* Load();

    // A new copy of a template or component; other assets are shared and returned as they are. None without an asset.
    engine::Object* Instantiate();
    template <class T>
    T* Instantiate() {
        T* original = Load<T>();
        return original ? &engine::Instantiate(*original) : nullptr;
    }

    void UnLoad();  // gives the bundle back

private:
    static constexpr std::string_view c_file = "file";  // in the place of a bundle's name

    bool IsBuiltInFile();  // else it now knows its bundle
    std::shared_ptr<AssetBundles::AssetBundleLoadAssetOperation> StartBundleLoad();

    std::string m_sourceGUID;
    std::string m_resourcePath;
    std::string m_fullAssetPath;
    bool m_inResourcePath = false;
    std::string m_assetBundleName;
    engine::Ref<engine::Object> m_object;
    std::shared_ptr<AssetBundles::AssetBundleReference> m_assetBundleRef;
    bool m_loadAsyncComplete = false;
};

template <class T>
T* AssetResource::Load() {
    if (!m_object) {
        if (!m_inResourcePath && !IsBuiltInFile()) {
            const engine::TypeInfo* type = nullptr;
            if constexpr (engine::Described<T>) type = &engine::TypeInfo::Of<T>();
            return dynamic_cast<T*>(BundleDelivery::Get().LoadAssetSync(m_assetBundleName, AssetName(), type));
        }
        Load();
    }
    engine::Object* asset = m_object.Get();
    if (!asset) return nullptr;
    if (auto* sameKind = dynamic_cast<T*>(asset)) return sameKind;
    if (auto* sceneObject = dynamic_cast<engine::SceneObject*>(asset)) return sceneObject->GetComponent<T>();
    throw engine::Error("the asset \"" + m_resourcePath + "\" is of another class");
}

}  // namespace QM
