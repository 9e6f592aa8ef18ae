#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/content/content.h"
#include "engine/time/async_operation.h"
#include "game/core/services/installed.h"

namespace AssetBundles {

// A counted hold on a bundle. It comes with each load of an asset or scene, and whoever asked for that releases it.
class AssetBundleReference : public std::enable_shared_from_this<AssetBundleReference> {
public:
    AssetBundleReference(std::string bundleName, std::string debugInfo);
    void Release();

    const std::string m_bundleName;
    const std::string m_debugInfo;  // what was loaded
    const int m_referenceId;
    bool m_released = false;  // the release was carried out
};
using AssetBundleReferencePtr = std::shared_ptr<AssetBundleReference>;

// Something that the manager of bundles advances once a frame. Routines can wait for it.
class AssetBundleLoadOperation : public engine::AsyncOperation {
public:
    virtual void ActivateScene() {}
    virtual float GetProgress() const { return 0; }
    const AssetBundleReferencePtr& GetAssetBundleReference() const { return m_assetBundleReference; }
    void SetAssetBundleReference(AssetBundleReferencePtr reference) { m_assetBundleReference = std::move(reference); }
    const std::string& GetErrorString() const { return m_DownloadingError; }  // why it is done without a result

    virtual bool Update() = 0;  // for the manager; true while it needs more frames

protected:
    // With a text it is done; without one, as when its bundle is tried again, it is not.
    void SetError(std::string error);

private:
    AssetBundleReferencePtr m_assetBundleReference;
    std::string m_DownloadingError;
};

class AssetBundleLoadAssetOperation : public AssetBundleLoadOperation {
public:
    virtual engine::Object* GetAsset() const = 0;  // none until it is done, after an error, and for an unknown name
    template <class T>
    T* GetAsset() const {
        return engine::ResourceAs<T>(GetAsset());
    }
};
using AssetLoadPtr = std::shared_ptr<AssetBundleLoadAssetOperation>;

}  // namespace AssetBundles

namespace QM {

class AssetResource;

// What those below the manager of bundles need of it. Until a manifest is asked for, every file counts as built in: so
// it stays in tests, and in the commands that check, show or build content.
class BundleDelivery : public Installed<BundleDelivery> {
public:
    virtual ~BundleDelivery() = default;

    // Of that class, if one is given: for a component's, that component of the template.
    virtual engine::Object* LoadAssetSync(const std::string& /*bundle*/, const std::string& /*asset*/,
                                          const engine::TypeInfo* /*type*/ = nullptr) {
        return nullptr;
    }
    virtual AssetBundles::AssetLoadPtr LoadAssetAsync(const std::string& /*bundle*/, const std::string& /*asset*/,
                                                      bool /*loadDependencies*/) {
        return nullptr;
    }
    virtual void ReleaseBundleReference(const AssetBundles::AssetBundleReferencePtr& /*reference*/) {}
    virtual std::vector<std::string> AllBundleNamesInManifest() const { return {}; }
    virtual std::string BundleOfFile(const std::string& /*path*/) const { return {}; }  // empty: it is built in
    virtual std::string GetLoadingScreenBundleFromAsset(const std::string& /*asset*/) const { return {}; }
    virtual const std::vector<AssetResource>& BundledAudioControllers() const;

    // The one named prefix + "_audioController" or "_musicStore".
    virtual std::optional<AssetResource> FindBundledAudioController(const std::string& prefix) const;
    virtual std::optional<AssetResource> FindBundledMusicStore(const std::string& prefix) const;
};

}  // namespace QM
