#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "game/appflow/bundles/operations.h"
#include "game/core/services/singleton.h"

namespace AssetBundles {

// Owns every bundle in memory: brings it with its dependencies, counts who needs it, and unloads it after the last.
// The state is the process's; the component only gives it a turn in each frame.
class AssetBundleManager : public QM::Singleton<AssetBundleManager> {
public:
    static void Describe(engine::TypeBuilder<AssetBundleManager>& type);

    enum class LogMode { All, JustErrors };
    using Manifest = services::AssetBundleManifest;
    using Bundles = std::map<std::string, LoadedAssetBundle>;

    static constexpr const char* c_lowEndVariant = "sd";
    static constexpr const char* c_highEndVariant = "hd";
    static constexpr int c_lowEndMemoryThreshold = 1500;  // megabytes
    static constexpr const char* c_UnknownBundleString = "UNKNOWN";
    static constexpr const char* c_clearCachedAssetBundesVersion = "ClearCachedAssetBundesVersion";
    static constexpr double c_soonestRetry = 0.5;  // seconds after a failure

    // --- The manifest. Without it no other bundle loads; with it, bundled files load only through their bundle.
    static std::shared_ptr<AssetBundleLoadManifestOperation> Initialize(
        const std::string& manifestAssetBundleName = "_manifest_");
    // At once, for who has no boot; nothing when there is a manifest.
    enum class BundledFiles { Reserved, AllOpen };
    static void OpenPackagedManifest(BundledFiles files = BundledFiles::Reserved);
    static bool IsManifestDownloaded() { return AssetBundleManifestObject() != nullptr; }
    static bool DidManifestDownloadFail();
    static const Manifest* AssetBundleManifestObject();
    static void SetAssetBundleManifestObject(std::shared_ptr<const Manifest> manifest);
    static const std::vector<std::string>& AllBundleNamesInManifest();

    // --- Counting. A bundle with variants is given by its base name.
    static void LoadAssetBundle(const std::string& name, bool isLoadingAssetBundleManifest = false,
                                bool loadDependencies = true);
    static void LoadBundleAsDependency(const std::string& exactName);
    static void RetryDownload(const std::string& exactName, bool asDependency);  // for those who still count on it
    static void UnloadAssetBundle(const std::string& name, bool unloadDependencies);
    static void ForceUnloadAnAssetBundle(const std::string& exactName);
    static void UnloadAllAssetBundles();  // both forget the manifest, too
    static void ForceUnloadAllAssetBundles();
    static void LoadCachedBundles();

    // --- Assets and scenes. An operation comes with a reference, which the caller releases.
    template <class T>
    static AssetLoadPtr LoadAssetAsync(const std::string& bundle, const std::string& asset,
                                       bool loadDependencies = true) {
        return LoadAssetAsync(bundle, asset, &engine::TypeInfo::Of<T>(), loadDependencies);
    }
    static AssetLoadPtr LoadAssetAsync(const std::string& bundle, const std::string& asset,
                                       const engine::TypeInfo* type, bool loadDependencies);
    template <class T>
    static T* LoadAssetSync(const std::string& bundle, const std::string& asset) {  // somebody must hold the bundle
        return dynamic_cast<T*>(LoadAssetSync(bundle, asset, &engine::TypeInfo::Of<T>()));
    }
    static engine::Object* LoadAssetSync(const std::string& bundle, const std::string& asset,
                                         const engine::TypeInfo* type);
    // None without a manifest.
    static std::shared_ptr<AssetBundleLoadLevelOperation> LoadLevelAsync(const std::string& bundle,
                                                                         const std::string& scene, bool isAdditive,
                                                                         bool allowSceneActivation);
    // Carried out in the first frame in which no operation is in progress.
    static void ReleaseBundleReference(const AssetBundleReferencePtr& reference);
    static void AddBundleReference(const AssetBundleReferencePtr& reference);
    static bool LoadedAssetBundleContainsAsset(const std::string& asset, const std::string& bundle);

    // --- By exact name
    static bool IsAssetBundleLoaded(const std::string& name) { return HasBundleDownloaded(name) != nullptr; }
    static LoadedAssetBundle* HasBundleDownloaded(const std::string& name);
    static LoadedAssetBundle* GetLoadedAssetBundle(const std::string& name, std::string& error, bool checkDependencies);
    static bool WillNeverCome(const std::string& name);  // it or a dependency is unlisted, or has no usable address
    static bool IsBundlePackaged(const std::string& name);
    static bool IsBundleCached(const std::string& name);      // packaged, or in the manifest's version
    static bool IsBundleDownloaded(const std::string& name);  // packaged, or in any version
    static float GetDownloadProgress(const std::string& name);
    static const AssetBundleDownloadOperation* GetAssetBundleLoadOp(const std::string& name);
    static std::string GetDependencyNamesAsDebugString(const std::string& name);

    // --- The cache
    static std::string GetBundleNameFromCacheBundle(const std::string& folderName);  // or "UNKNOWN"
    static std::string GetBundleNameFromCacheBundle(const std::string& folderName, const Manifest& manifest);
    static void ClearDeprecatedBundles();

    // --- Variants
    static const std::string& GetPerformanceVariantExtension();
    static const std::vector<std::string>& ActiveVariants();
    static void SetActiveVariants(std::vector<std::string> variants);
    static std::string RemapVariantName(const std::string& name);
    static bool UsesExternalBundleVariantResolutionMechanism(const std::string& /*name*/) { return false; }

    // --- The tables
    static bool IsBusy();
    static const Bundles& LoadedAssetBundles();
    static const Bundles& DownloadingBundles();
    static std::map<std::string, DownloadError>& DownloadingErrors();  // until whoever handles them takes them out
    static const std::vector<AssetBundleReferencePtr>& AssetBundleReferences();
    static const std::map<std::string, bool>& BundleCacheChecks();
    static LogMode GetLogMode();
    static void SetLogMode(LogMode mode);

    void OnCreated() override { OnAwake(this); }
    void OnUpdate() override;
};

}  // namespace AssetBundles
