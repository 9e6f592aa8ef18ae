#include "game/appflow/bundles/asset_bundle_manager.h"

#include <algorithm>
#include <set>

#include "engine/base/guard.h"
#include "engine/base/letter_case.h"
#include "engine/base/process_state.h"
#include "engine/device/device.h"
#include "engine/device/stored_settings.h"
#include "engine/time/clock.h"
#include "game/appflow/bundles/rules/bundle_contents.h"
#include "game/appflow/bundles/rules/bundle_names.h"
#include "game/core/services/module_log.h"
#include "game/core/settings/settings.h"
#include "services/bundles/cache.h"

namespace AssetBundles {
namespace {

using Manager = AssetBundleManager;
using services::BundleCache;

struct Tables {
    std::shared_ptr<const Manager::Manifest> manifest;
    std::string manifestBundleName;
    Manager::LogMode logMode = Manager::LogMode::All;
    std::vector<std::string> activeVariants;
    std::string performanceVariant;

    // A bundle that anybody counts on is in one of these three.
    Manager::Bundles loaded, downloading, failed;
    std::map<std::string, DownloadError> errors;
    std::map<std::string, double> failureTimes;
    std::map<std::string, std::string> refusals;  // why it is no use to ask for one
    std::map<std::string, std::vector<std::string>> dependencies;

    std::vector<std::shared_ptr<AssetBundleLoadOperation>> inProgress;
    std::vector<AssetBundleReferencePtr> references, deferredReleases;

    std::map<std::string, bool> cacheChecks;
    std::set<std::string> foundOnDisk;
    bool isCacheVerified = false;
};

Tables& The() {
    return engine::ProcessState<Tables>();
}

void Tell(QM::LogLevel level, const std::string& text) {
    if (level == QM::LogLevel::Error || The().logMode == Manager::LogMode::All)
        QM::ModuleLog::Get("AssetBundleManager").Write(text, level);
}

template <class Map>
auto* EntryOf(Map& map, const std::string& name) {
    const auto found = map.find(name);
    return found == map.end() ? nullptr : &found->second;
}

class Delivery : public QM::BundleDelivery {
    engine::Object* LoadAssetSync(const std::string& bundle, const std::string& asset,
                                  const engine::TypeInfo* type) override {
        return Manager::LoadAssetSync(bundle, asset, type);
    }
    AssetLoadPtr LoadAssetAsync(const std::string& bundle, const std::string& asset, bool loadDependencies) override {
        return Manager::LoadAssetAsync(bundle, asset, nullptr, loadDependencies);
    }
    void ReleaseBundleReference(const AssetBundleReferencePtr& reference) override {
        Manager::ReleaseBundleReference(reference);
    }
    std::vector<std::string> AllBundleNamesInManifest() const override { return Manager::AllBundleNamesInManifest(); }
    std::string BundleOfFile(const std::string& path) const override { return Contents().BundleOfFile(path); }
    std::string GetLoadingScreenBundleFromAsset(const std::string& asset) const override {
        const BundleContents* const contents = BundleContents::Instance();
        return contents ? contents->GetLoadingScreenBundleFromAsset(std::filesystem::path(asset).stem().string()) : "";
    }
    const std::vector<QM::AssetResource>& BundledAudioControllers() const override {
        return Contents().BundledAudioControllers();
    }
    std::optional<QM::AssetResource> FindBundledAudioController(const std::string& prefix) const override {
        return CopyOf(Contents().FindBundledAudioController(prefix));
    }
    std::optional<QM::AssetResource> FindBundledMusicStore(const std::string& prefix) const override {
        return CopyOf(Contents().FindBundledMusicStore(prefix));
    }

    static const BundleContents_QM& Contents() { return *engine::Ref(BundleContents_QM::Instance()); }
    static std::optional<QM::AssetResource> CopyOf(const QM::AssetResource* found) {
        return found ? std::optional(*found) : std::nullopt;
    }
};

void ReserveBundledFiles(const BundleContents_QM& contents) {
    for (const BundlePlan& plan : contents.Plans()) engine::ContentInventory::ReserveForBundles(plan.paths);
}

void ClearCacheAfterUpdate() {
    const std::string& release = QM::Settings::Instance().ReleaseVersion;
    if (engine::StoredSettings::GetText(Manager::c_clearCachedAssetBundesVersion) != release) BundleCache::ClearCache();
    engine::StoredSettings::SetText(Manager::c_clearCachedAssetBundesVersion, release);
}

std::string Remapped(const std::string& name, const Manager::Manifest& manifest) {
    const std::string base = BundleNameUtilities::WithoutVariant(name) + ".";
    const std::vector<std::string>& active = Manager::ActiveVariants();
    const std::string* best = nullptr;
    auto bestRank = active.end();
    for (const std::string& candidate : manifest.GetAllAssetBundlesWithVariant()) {
        if (!candidate.starts_with(base)) continue;
        const auto rank = std::ranges::find(active, candidate.substr(base.size()));
        if (best && rank >= bestRank) continue;
        best = &candidate;
        bestRank = rank;
    }
    if (best && bestRank == active.end()) {
        Tell(QM::LogLevel::Warning,
             "Ambigious asset bundle variant chosen because there was no matching active variant: " + *best);
    }
    return best ? *best : name;
}

std::string AddressOf(const std::string& name) {
    const BundleContents_QM* const contents = BundleContents_QM::Instance();
    return contents ? contents->GetBundleURL(name) : "";
}

// Empty when it can be asked for.
std::string WhyNeverComes(const std::string& name) {
    const bool isListed = name == The().manifestBundleName || (The().manifest && The().manifest->Lists(name));
    const std::string url = engine::LowerCase(AddressOf(name));
    if (!isListed || url.empty()) return "The bundle " + name + " is not listed.";
    if (url.starts_with("odr://") || url.starts_with("res://")) return "The address of " + name + " is not supported.";
    return {};
}

std::shared_ptr<AssetBundleDownloadOperation> NewDownload(const std::string& name, bool isDependency) {
    const std::string url = AddressOf(name);
    if (Manager::IsBundlePackaged(name))
        return std::make_shared<AssetBundleOpenPackagedOperation>(name, isDependency, url);
    if (name == The().manifestBundleName)
        return std::make_shared<AssetBundleDownloadWebRequestOperation>(name, isDependency, url);
    const double* const failure = EntryOf(The().failureTimes, name);
    return std::make_shared<AssetBundleDownloadOperationWWW>(name, isDependency, url,
                                                             The().manifest->GetAssetBundleHash(name),
                                                             failure ? *failure + Manager::c_soonestRetry : 0);
}

// Where its counts are, once it is loaded or on its way. None when it never will be.
LoadedAssetBundle* Bring(const std::string& name, bool isDependency) {
    Tables& tables = The();
    if (LoadedAssetBundle* const loaded = EntryOf(tables.loaded, name)) return loaded;
    if (LoadedAssetBundle* const placeholder = EntryOf(tables.downloading, name)) return placeholder;
    if (const std::string why = WhyNeverComes(name); !why.empty()) {
        Tell(QM::LogLevel::Error, why);
        tables.refusals[name] = why;
        return nullptr;
    }
    tables.refusals.erase(name);
    tables.inProgress.push_back(NewDownload(name, isDependency));
    tables.downloading.insert(tables.failed.extract(name));
    LoadedAssetBundle& placeholder = tables.downloading[name];
    placeholder.m_bundleName = name;
    return &placeholder;
}

void CountLoad(const std::string& name, bool isDependency) {
    if (LoadedAssetBundle* const bundle = Bring(name, isDependency))
        ++(isDependency ? bundle->m_refCountIndirect : bundle->m_refCountDirect);
}

bool IsUnused(const LoadedAssetBundle& bundle) {
    return bundle.m_refCountDirect + bundle.m_refCountIndirect <= 0;
}

void CountUnload(const std::string& name, bool isDependency) {
    Tables& tables = The();
    // Those that have failed keep their counts for the retry, and so does that retry.
    LoadedAssetBundle* bundle = EntryOf(tables.failed, name);
    if (!bundle && tables.failureTimes.contains(name)) bundle = EntryOf(tables.downloading, name);
    std::string error;
    if (!bundle) bundle = Manager::GetLoadedAssetBundle(name, error, !isDependency);
    // A dependency that has failed must not keep it for ever.
    if (!bundle && !error.empty()) bundle = EntryOf(tables.loaded, name);
    if (!bundle) return;

    --(isDependency ? bundle->m_refCountIndirect : bundle->m_refCountDirect);
    if (bundle->m_refCountDirect < 0) {
        bundle->m_refCountDirect = 0;
        Tell(QM::LogLevel::Warning, "Negative ref count for bundle '" + name + "'");
    }
    if (IsUnused(*bundle)) Manager::ForceUnloadAnAssetBundle(name);
}

void TakeResult(AssetBundleDownloadOperation& download) {
    Tables& tables = The();
    const std::string& name = download.assetBundleName;
    const std::string hash = tables.manifest ? tables.manifest->GetAssetBundleHash(name) : "";
    if (!hash.empty()) BundleCache::ClearOtherCachedVersions(name, hash);

    auto placeholder = tables.downloading.extract(name);
    if (download.downloadError.errorCode != DownloadError::ErrorCode::None) {
        Tell(QM::LogLevel::Warning, name + " can't be downloaded: " + download.downloadError.errorMessage);
        tables.errors.emplace(name, download.downloadError);
        tables.failureTimes[name] = engine::Clock::SinceStartUnscaled();
        tables.failed.insert(std::move(placeholder));
        return;
    }
    tables.errors.erase(name);
    tables.failureTimes.erase(name);
    LoadedAssetBundle& bundle = tables.loaded[name] = std::move(download.assetBundle);
    bundle.TransferDownloadingToDownloaded(placeholder.mapped());
    if (IsUnused(bundle)) Manager::ForceUnloadAnAssetBundle(name);  // all have left since it failed
}

void Begin(const std::shared_ptr<AssetBundleLoadOperation>& operation, const std::string& bundle, std::string what) {
    operation->SetAssetBundleReference(std::make_shared<AssetBundleReference>(bundle, std::move(what)));
    Manager::AddBundleReference(operation->GetAssetBundleReference());
    The().inProgress.push_back(operation);
}

std::shared_ptr<AssetBundleLoadManifestOperation> AskForManifest(const std::string& name) {
    static Delivery delivery;
    if (BundleContents_QM::IsInstanceCreated()) QM::BundleDelivery::Set(&delivery);
    The().manifestBundleName = name;
    Manager::CreateInstance();
    Manager::LoadAssetBundle(name, true, true);
    const auto operation = std::make_shared<AssetBundleLoadManifestOperation>(name);
    The().inProgress.push_back(operation);
    return operation;
}

void ForgetAllButLoaded() {
    Tables& tables = The();
    tables.inProgress.clear();
    tables.downloading.clear();
    tables.failed.clear();
    tables.errors.clear();
    tables.refusals.clear();
    tables.dependencies.clear();
    tables.references.clear();
    tables.manifest = nullptr;
}

// The bundle and those that it was loaded with.
std::vector<std::string> WithDependencies(const std::string& name) {
    std::vector<std::string> names{name};
    if (const auto* const others = EntryOf(The().dependencies, name))
        names.insert(names.end(), others->begin(), others->end());
    return names;
}

}  // namespace

void AssetBundleManager::Describe(engine::TypeBuilder<AssetBundleManager>& type) {
    type.Class<QM::Singleton<AssetBundleManager>>("AssetBundles.AssetBundleManager");
}

void AssetBundleManager::OnUpdate() {
    Tables& tables = The();
    if (!IsBusy()) {
        for (const auto& reference : std::exchange(tables.deferredReleases, {})) ReleaseBundleReference(reference);
        return;
    }
    for (std::size_t i = 0; i < tables.inProgress.size();) {
        const std::shared_ptr<AssetBundleLoadOperation> operation = tables.inProgress[i];
        if (operation->Update()) {
            ++i;
            continue;
        }
        std::erase(tables.inProgress, operation);
        if (auto* const download = dynamic_cast<AssetBundleDownloadOperation*>(operation.get())) TakeResult(*download);
    }
}

// --- The manifest

std::shared_ptr<AssetBundleLoadManifestOperation> AssetBundleManager::Initialize(const std::string& name) {
    if (const BundleContents_QM* const contents = BundleContents_QM::Instance()) {
        if (contents->ClearAllCachedBundlesOnUpdate) ClearCacheAfterUpdate();
        ReserveBundledFiles(*contents);
    }
    return AskForManifest(name);
}

void AssetBundleManager::OpenPackagedManifest(BundledFiles files) {
    if (IsManifestDownloaded()) return;
    if (!IsBundlePackaged(BundleContents_QM::c_manifestBundleName))
        throw engine::Error("the content has no packaged bundles");
    if (files == BundledFiles::Reserved) ReserveBundledFiles(*BundleContents_QM::Instance());
    AskForManifest(BundleContents_QM::c_manifestBundleName);
    Instance()->OnUpdate();
}

bool AssetBundleManager::DidManifestDownloadFail() {
    return The().errors.contains(The().manifestBundleName) || The().refusals.contains(The().manifestBundleName);
}

const AssetBundleManager::Manifest* AssetBundleManager::AssetBundleManifestObject() {
    return The().manifest.get();
}

void AssetBundleManager::SetAssetBundleManifestObject(std::shared_ptr<const Manifest> manifest) {
    The().manifest = std::move(manifest);
}

const std::vector<std::string>& AssetBundleManager::AllBundleNamesInManifest() {
    static const std::vector<std::string> none;
    return The().manifest ? The().manifest->GetAllAssetBundles() : none;
}

// --- Counting

void AssetBundleManager::LoadAssetBundle(const std::string& name, bool isLoadingAssetBundleManifest,
                                         bool loadDependencies) {
    if (isLoadingAssetBundleManifest) return CountLoad(name, false);
    if (!IsManifestDownloaded()) return;
    const std::string exactName = RemapVariantName(name);
    CountLoad(exactName, false);
    if (!loadDependencies) return;

    std::vector<std::string> needed = The().manifest->GetAllDependencies(exactName);
    for (std::string& dependency : needed) dependency = RemapVariantName(dependency);
    if (!needed.empty()) The().dependencies.emplace(exactName, needed);
    for (const std::string& dependency : needed) CountLoad(dependency, true);
}

void AssetBundleManager::LoadBundleAsDependency(const std::string& exactName) {
    if (IsManifestDownloaded()) CountLoad(exactName, true);
}

void AssetBundleManager::RetryDownload(const std::string& exactName, bool asDependency) {
    Bring(exactName, asDependency);
}

void AssetBundleManager::UnloadAssetBundle(const std::string& name, bool unloadDependencies) {
    const std::vector<std::string> names = WithDependencies(RemapVariantName(name));
    for (std::size_t i = 0; i < (unloadDependencies ? names.size() : 1); ++i) CountUnload(names[i], i > 0);
}

void AssetBundleManager::ForceUnloadAnAssetBundle(const std::string& exactName) {
    if (auto entry = The().loaded.extract(exactName)) entry.mapped().OnUnload();
}

void AssetBundleManager::UnloadAllAssetBundles() {
    const auto directCount = [](const std::string& name) {
        const LoadedAssetBundle* const bundle = HasBundleDownloaded(name);
        return bundle ? bundle->m_refCountDirect : 0;
    };
    // Each count is tried once: one whose bundle misses a dependency stays.
    for (const auto& [name, bundle] : Bundles(The().loaded)) {
        if (name == The().manifestBundleName) continue;
        for (int count = directCount(name); count > 0; --count) UnloadAssetBundle(name, true);
    }
    if (The().loaded.size() == 1) ForceUnloadAnAssetBundle(The().manifestBundleName);
    ForgetAllButLoaded();
}

void AssetBundleManager::ForceUnloadAllAssetBundles() {
    for (auto& [name, bundle] : std::exchange(The().loaded, {})) {
        bundle.OnUnload();
        Tell(QM::LogLevel::Info, name + " has been unloaded successfully");
    }
    ForgetAllButLoaded();
}

void AssetBundleManager::LoadCachedBundles() {
    if (!IsManifestDownloaded()) return;
    if (BundleContents_QM::IsOneBigBuild()) {
        for (const std::string& name : AllBundleNamesInManifest())
            LoadAssetBundle(BundleNameUtilities::WithoutVariant(name), false, false);
        return;
    }
    for (const std::string& folder : BundleCache::FolderNames()) {
        const std::string name = GetBundleNameFromCacheBundle(folder);
        if (name != c_UnknownBundleString) LoadAssetBundle(name, false, false);
    }
}

// --- Assets and scenes

AssetLoadPtr AssetBundleManager::LoadAssetAsync(const std::string& bundle, const std::string& asset,
                                                const engine::TypeInfo* type, bool loadDependencies) {
    const std::string exactName = RemapVariantName(bundle);
    CreateInstance();
    IsManifestDownloaded() ? LoadAssetBundle(exactName, false, loadDependencies) : void(Bring(exactName, false));
    const auto operation =
        std::make_shared<AssetBundleLoadAssetOperationFull>(exactName, asset, type, loadDependencies);
    Begin(operation, exactName, asset + " (" + (type ? std::string(type->ShortName()) : "Object") + ")");
    return operation;
}

engine::Object* AssetBundleManager::LoadAssetSync(const std::string& bundle, const std::string& asset,
                                                  const engine::TypeInfo* type) {
    std::string error;
    const LoadedAssetBundle* const loaded = GetLoadedAssetBundle(RemapVariantName(bundle), error, true);
    if (asset.empty() || !loaded || !loaded->m_AssetBundle) return nullptr;
    engine::Object* const found = loaded->m_AssetBundle->LoadAsset(asset, type);
    if (!found) Tell(QM::LogLevel::Info, "There is no asset with name \"" + asset + "\" in " + bundle);
    return found;
}

std::shared_ptr<AssetBundleLoadLevelOperation> AssetBundleManager::LoadLevelAsync(const std::string& bundle,
                                                                                  const std::string& scene,
                                                                                  bool isAdditive,
                                                                                  bool allowSceneActivation) {
    if (!IsManifestDownloaded()) return nullptr;
    const std::string exactName = RemapVariantName(bundle);
    LoadAssetBundle(exactName);
    const auto operation =
        std::make_shared<AssetBundleLoadLevelOperation>(exactName, scene, isAdditive, allowSceneActivation);
    Begin(operation, exactName, scene);
    return operation;
}

void AssetBundleManager::AddBundleReference(const AssetBundleReferencePtr& reference) {
    if (!std::ranges::count(The().references, reference)) The().references.push_back(reference);
}

void AssetBundleManager::ReleaseBundleReference(const AssetBundleReferencePtr& given) {
    const AssetBundleReferencePtr reference = given;  // which may be the list's own
    if (!reference || reference->m_released) return;
    if (IsBusy()) {
        if (!std::ranges::count(The().deferredReleases, reference)) The().deferredReleases.push_back(reference);
    } else if (std::erase(The().references, reference) > 0) {
        reference->m_released = true;
        UnloadAssetBundle(reference->m_bundleName, true);
    }
}

bool AssetBundleManager::LoadedAssetBundleContainsAsset(const std::string& asset, const std::string& bundle) {
    std::string error;
    const LoadedAssetBundle* const loaded = GetLoadedAssetBundle(RemapVariantName(bundle), error, true);
    if (loaded) return loaded->m_AssetBundle && loaded->m_AssetBundle->Contains(asset);
    Tell(QM::LogLevel::Info,
         "Bundle not loaded: " + bundle + " Cannot check if asset " + asset + " is contained in it.");
    return false;
}

// --- By exact name

LoadedAssetBundle* AssetBundleManager::HasBundleDownloaded(const std::string& name) {
    return EntryOf(The().loaded, name);
}

// An error of any dependency is told, also while the bundle or an earlier dependency is still on its way.
LoadedAssetBundle* AssetBundleManager::GetLoadedAssetBundle(const std::string& name, std::string& error,
                                                            bool checkDependencies) {
    error.clear();
    bool isComplete = true;
    for (const std::string& part : checkDependencies ? WithDependencies(name) : std::vector{name}) {
        if (const DownloadError* const failure = EntryOf(The().errors, part)) error = failure->errorMessage;
        if (const std::string* const refusal = EntryOf(The().refusals, part)) error = *refusal;
        if (!error.empty()) return nullptr;
        isComplete = isComplete && IsAssetBundleLoaded(part);
    }
    return isComplete ? HasBundleDownloaded(name) : nullptr;
}

bool AssetBundleManager::WillNeverCome(const std::string& name) {
    return std::ranges::any_of(WithDependencies(name), [](const auto& part) { return The().refusals.contains(part); });
}

bool AssetBundleManager::IsBundlePackaged(const std::string& name) {
    const BundleContents_QM* const contents = BundleContents_QM::Instance();
    const AssetBundleSource* const source = contents ? contents->GetActiveSourceForBundle(name) : nullptr;
    return source && source->GetSourceType() == AssetBundleSource::SourceType::PackagedAssets;
}

bool AssetBundleManager::IsBundleCached(const std::string& name) {
    if (IsBundlePackaged(name)) return true;
    if (!IsManifestDownloaded()) return false;
    return The().cacheChecks[name] = BundleCache::IsVersionCached(name, The().manifest->GetAssetBundleHash(name));
}

bool AssetBundleManager::IsBundleDownloaded(const std::string& name) {
    if (IsBundlePackaged(name) || The().foundOnDisk.contains(name)) return true;
    if (!The().isCacheVerified) return false;
    const bool isThere = std::ranges::any_of(BundleCache::FolderNames(), [&](const std::string& folder) {
        return GetBundleNameFromCacheBundle(folder) == name && BundleCache::HoldsAnyVersion(folder);
    });
    if (isThere) The().foundOnDisk.insert(name);
    return isThere;
}

float AssetBundleManager::GetDownloadProgress(const std::string& name) {
    if (const AssetBundleDownloadOperation* const download = GetAssetBundleLoadOp(name)) return download->GetProgress();
    return IsManifestDownloaded() && IsBundleCached(name) ? 1 : 0;
}

const AssetBundleDownloadOperation* AssetBundleManager::GetAssetBundleLoadOp(const std::string& name) {
    for (const auto& operation : The().inProgress) {
        const auto* const download = dynamic_cast<const AssetBundleDownloadOperation*>(operation.get());
        if (download && download->assetBundleName == name) return download;
    }
    return nullptr;
}

std::string AssetBundleManager::GetDependencyNamesAsDebugString(const std::string& name) {
    std::string names;
    if (!IsManifestDownloaded()) return names;
    for (const std::string& dependency : The().manifest->GetAllDependencies(name)) {
        names += (names.empty() ? "" : ", ") + RemapVariantName(dependency);
    }
    return names;
}

// --- The cache

std::string AssetBundleManager::GetBundleNameFromCacheBundle(const std::string& folderName) {
    return IsManifestDownloaded() ? GetBundleNameFromCacheBundle(folderName, *The().manifest) : c_UnknownBundleString;
}

std::string AssetBundleManager::GetBundleNameFromCacheBundle(const std::string& folderName, const Manifest& manifest) {
    constexpr std::pair<const char*, const char*> c_unitFolders[] = {
        {"f_", "units/frontend/"}, {"i_", "units/ingame/"}, {"s_", "units/shared/"}};
    for (const std::string folder : {"", "arena/", "shop/", "audio/", "ui/", "units/"}) {
        if (manifest.Lists(folder + folderName)) return folder + folderName;
        if (std::string variant = Remapped(folder + folderName, manifest); manifest.Lists(variant)) return variant;
        for (const auto& [prefix, unitFolder] : c_unitFolders) {
            if (!folderName.starts_with(prefix)) continue;
            return manifest.Lists(unitFolder + folderName) ? unitFolder + folderName : c_UnknownBundleString;
        }
    }
    return c_UnknownBundleString;
}

void AssetBundleManager::ClearDeprecatedBundles() {
    if (!IsManifestDownloaded()) return;
    The().isCacheVerified = true;
    for (const std::string& folder : BundleCache::FolderNames()) {
        if (GetBundleNameFromCacheBundle(folder) == c_UnknownBundleString) BundleCache::ClearAllCachedVersions(folder);
    }
}

// --- Variants

const std::string& AssetBundleManager::GetPerformanceVariantExtension() {
    std::string& variant = The().performanceVariant;
    if (variant.empty())
        variant =
            engine::Device::Current().systemMemory >= c_lowEndMemoryThreshold ? c_highEndVariant : c_lowEndVariant;
    return variant;
}

const std::vector<std::string>& AssetBundleManager::ActiveVariants() {
    if (The().activeVariants.empty()) The().activeVariants = {GetPerformanceVariantExtension()};
    return The().activeVariants;
}

void AssetBundleManager::SetActiveVariants(std::vector<std::string> variants) {
    The().activeVariants = std::move(variants);
}

std::string AssetBundleManager::RemapVariantName(const std::string& name) {
    return IsManifestDownloaded() ? Remapped(name, *The().manifest) : name;
}

// --- The tables

bool AssetBundleManager::IsBusy() {
    return !The().inProgress.empty();
}

const AssetBundleManager::Bundles& AssetBundleManager::LoadedAssetBundles() {
    return The().loaded;
}

const AssetBundleManager::Bundles& AssetBundleManager::DownloadingBundles() {
    return The().downloading;
}

std::map<std::string, DownloadError>& AssetBundleManager::DownloadingErrors() {
    return The().errors;
}

const std::vector<AssetBundleReferencePtr>& AssetBundleManager::AssetBundleReferences() {
    return The().references;
}

const std::map<std::string, bool>& AssetBundleManager::BundleCacheChecks() {
    return The().cacheChecks;
}

AssetBundleManager::LogMode AssetBundleManager::GetLogMode() {
    return The().logMode;
}

void AssetBundleManager::SetLogMode(LogMode mode) {
    The().logMode = mode;
}

}  // namespace AssetBundles
