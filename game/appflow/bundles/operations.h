#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/content/asset_bundle.h"
#include "game/core/services/bundle_delivery.h"
#include "services/bundles/manifest.h"

namespace services {
class BundleRequest;
class WebRequest;
}  // namespace services

namespace AssetBundles {

struct DownloadError {
    enum class ErrorCode { None, HTTP, Network, LowStorage, Unknown };

    ErrorCode errorCode = ErrorCode::None;
    std::string errorMessage;
    bool wasDependency = false;
};

// A bundle in memory; or the counts alone, of one that downloads or has failed.
struct LoadedAssetBundle {
    void OnUnload();
    void TransferDownloadingToDownloaded(const LoadedAssetBundle& placeholder);

    std::shared_ptr<engine::AssetBundle> m_AssetBundle;
    std::shared_ptr<const services::AssetBundleManifest> m_manifest;  // what the manifest's bundle holds instead
    std::string m_bundleName;
    int m_refCountDirect = 0;    // loads by its own name
    int m_refCountIndirect = 0;  // loads of bundles that depend on it
    std::function<void()> unload;
};

// --- Bringing a bundle

class AssetBundleDownloadOperation : public AssetBundleLoadOperation {
public:
    AssetBundleDownloadOperation(std::string bundleName, bool isDependency, std::string url);

    bool Update() override;
    const std::string& GetSourceURL() const { return m_url; }

    const std::string assetBundleName;
    LoadedAssetBundle assetBundle;
    DownloadError downloadError;

protected:
    virtual bool DownloadIsDone() = 0;
    virtual void FinishDownload() = 0;
    void Fail(DownloadError::ErrorCode code, std::string message);

private:
    std::string m_url;
};

// Through the cache. It asks for nothing before that moment of real time.
class AssetBundleDownloadOperationWWW : public AssetBundleDownloadOperation {
public:
    AssetBundleDownloadOperationWWW(std::string bundleName, bool isDependency, std::string url, std::string hash,
                                    double notBefore = 0);
    float GetProgress() const override;

private:
    bool DownloadIsDone() override;
    void FinishDownload() override;
    void SendIfDue();

    std::string m_hash;
    double m_notBefore;
    std::shared_ptr<services::BundleRequest> m_request;
};

// The manifest, which is never cached.
class AssetBundleDownloadWebRequestOperation : public AssetBundleDownloadOperation {
public:
    AssetBundleDownloadWebRequestOperation(std::string bundleName, bool isDependency, const std::string& url);
    float GetProgress() const override;

private:
    bool DownloadIsDone() override;
    void FinishDownload() override;

    std::shared_ptr<services::WebRequest> m_request;
};

// A bundle that came with the program, or the manifest of all those.
class AssetBundleOpenPackagedOperation : public AssetBundleDownloadOperation {
public:
    using AssetBundleDownloadOperation::AssetBundleDownloadOperation;
    float GetProgress() const override { return 1; }

private:
    bool DownloadIsDone() override { return true; }
    void FinishDownload() override;
};

// --- Taking something out of one

// Done with an error while its bundle or a dependency has failed; it goes on once that is tried again.
class AssetBundleLoadAssetOperationFull : public AssetBundleLoadAssetOperation {
public:
    AssetBundleLoadAssetOperationFull(std::string bundleName, std::string assetName, const engine::TypeInfo* type,
                                      bool needsDependencies = true);

    using AssetBundleLoadAssetOperation::GetAsset;
    engine::Object* GetAsset() const override { return m_asset.Get(); }
    bool Update() override;

protected:
    virtual void Take(const LoadedAssetBundle& bundle);

private:
    std::string m_AssetBundleName;
    std::string m_AssetName;
    const engine::TypeInfo* m_Type;
    bool m_needsDependencies;
    engine::Ref<engine::Object> m_asset;
};

class AssetBundleLoadManifestOperation : public AssetBundleLoadAssetOperationFull {
public:
    explicit AssetBundleLoadManifestOperation(std::string bundleName)
        : AssetBundleLoadAssetOperationFull(std::move(bundleName), "AssetBundleManifest", nullptr) {}

private:
    void Take(const LoadedAssetBundle& bundle) override;
};

// Done from the start, with what it was given.
class AssetBundleLoadAssetOperationSimulation : public AssetBundleLoadAssetOperation {
public:
    explicit AssetBundleLoadAssetOperationSimulation(engine::Object* object) : m_SimulatedObject(object) { Finish(); }

    using AssetBundleLoadAssetOperation::GetAsset;
    engine::Object* GetAsset() const override { return m_SimulatedObject.Get(); }
    bool Update() override { return false; }

private:
    engine::Ref<engine::Object> m_SimulatedObject;
};

// Done once the scene is there, or waits only for its activation.
class AssetBundleLoadLevelOperation : public AssetBundleLoadOperation {
public:
    AssetBundleLoadLevelOperation(std::string bundleName, std::string levelName, bool isAdditive,
                                  bool allowSceneActivation);

    void ActivateScene() override;
    float GetProgress() const override;
    bool Update() override;

    bool HasArrived() const;  // as IsDone, but false again between an activation and its end
    void Abandon();           // the scene won't come; the reference stays with whoever has it

private:
    bool BeginSceneLoad(const LoadedAssetBundle& bundle);

    std::string m_AssetBundleName;
    std::string m_LevelName;
    bool m_IsAdditive;
    bool m_allowSceneActivation;
    bool m_abandoned = false;
    std::shared_ptr<engine::AsyncOperation> m_Request;
};

}  // namespace AssetBundles
