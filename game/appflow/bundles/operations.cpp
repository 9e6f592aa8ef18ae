/*
 * Carries bundles from a URL or from the program's own content into memory, then takes assets, the
 * manifest or scenes out of them. An operation moves forward through Update, which returns true as
 * long as it wants to be called again. A download operation fills its own assetBundle or
 * downloadError and is then done. The load operations hold no bundle themselves: they ask
 * AssetBundleManager for it by name at each Update, and so wait until it is there. Subclasses
 * supply the steps in between, DownloadIsDone and FinishDownload for the one kind, Take for the
 * other.
 */
#include "game/appflow/bundles/operations.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/objects/scene.h"
#include "engine/time/clock.h"
#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/appflow/bundles/rules/bundle_contents.h"
#include "services/bundles/request.h"
#include "services/web_request.h"

namespace AssetBundles {
namespace {

using ErrorCode = DownloadError::ErrorCode;

// Progress at which a scene that is held back from activation counts as read. GetProgress divides
// by it, so 0.45 is shown as a half and 0.9 as the whole.
constexpr float c_sceneIsRead = 0.9f;

}  // namespace

// Either part may be absent: what holds the manifest, for one, has no m_AssetBundle. The callback
// runs after the bundle is unloaded.
void LoadedAssetBundle::OnUnload() {
    if (m_AssetBundle) m_AssetBundle->Unload();
    if (unload) unload();
}

// The counts gathered while the bundle was downloading replace those of this object, they are not
// added to them. The bundle, the manifest and the callback stay as they are.
void LoadedAssetBundle::TransferDownloadingToDownloaded(const LoadedAssetBundle& placeholder) {
    m_bundleName = placeholder.m_bundleName;
    m_refCountDirect = placeholder.m_refCountDirect;
    m_refCountIndirect = placeholder.m_refCountIndirect;
}

// --- Bringing a bundle

AssetBundleDownloadOperation::AssetBundleDownloadOperation(std::string bundleName, bool isDependency, std::string url)
    : assetBundleName(std::move(bundleName)), downloadError{ErrorCode::None, {}, isDependency}, m_url(std::move(url)) {}

// FinishDownload must come before Finish, so that whoever sees the operation done finds the result
// or the error already filled in. A failed download ends here just as a good one does; the
// difference lies in downloadError.
bool AssetBundleDownloadOperation::Update() {
    if (IsDone()) return false;
    if (!DownloadIsDone()) return true;
    FinishDownload();
    Finish();
    return false;
}

void AssetBundleDownloadOperation::Fail(ErrorCode code, std::string message) {
    downloadError.errorCode = code;
    downloadError.errorMessage = std::move(message);
}

AssetBundleDownloadOperationWWW::AssetBundleDownloadOperationWWW(std::string bundleName, bool isDependency,
                                                                 std::string url, std::string hash, double notBefore)
    : AssetBundleDownloadOperation(std::move(bundleName), isDependency, std::move(url)),
      m_hash(std::move(hash)),
      m_notBefore(notBefore) {
    // Sent at once if the moment has already come; otherwise the polling in DownloadIsDone sends
    // it later.
    SendIfDue();
}

// Zero before the request is sent, and zero again once FinishDownload has taken the request away,
// so the end has to be read from IsDone and not from here.
float AssetBundleDownloadOperationWWW::GetProgress() const {
    return m_request ? m_request->Progress() : 0;
}

void AssetBundleDownloadOperationWWW::SendIfDue() {
    // A request that exists is never replaced, so this may be called at every Update. After
    // FinishDownload the member is empty again, and it is the early return in Update that then
    // prevents a second request.
    if (m_request || engine::Clock::SinceStartUnscaled() < m_notBefore) return;
    m_request = std::make_shared<services::BundleRequest>(assetBundleName, GetSourceURL(), m_hash);
}

bool AssetBundleDownloadOperationWWW::DownloadIsDone() {
    SendIfDue();
    return m_request && m_request->Advance();
}

void AssetBundleDownloadOperationWWW::FinishDownload() {
    // Taken out of the member, so that the operation lets go of the request when this function
    // ends, while the bundle lives on in assetBundle.
    const auto request = std::exchange(m_request, nullptr);
    assetBundle.m_AssetBundle = request->Bundle();
    if (const std::string& error = request->Error(); !error.empty()) {
        // A host that can't be resolved is told by the exact text of its error and counts as HTTP,
        // whatever the code. Otherwise the code decides: an error with 404 becomes HTTP, one with
        // 200 becomes Unknown.
        const bool isHttp = error == "Cannot resolve destination host" || request->ResponseCode() >= 400;
        Fail(isHttp ? ErrorCode::HTTP : ErrorCode::Unknown, error);
    } else if (!request->Bundle()) {
        Fail(ErrorCode::LowStorage,
             assetBundleName + " is not a valid asset bundle, assuming we have run out of space.");
    }
}

AssetBundleDownloadWebRequestOperation::AssetBundleDownloadWebRequestOperation(std::string bundleName,
                                                                               bool isDependency,
                                                                               const std::string& url)
    : AssetBundleDownloadOperation(std::move(bundleName), isDependency, url),
      m_request(services::WebRequest::Get(url, {}, {.maxBytes = services::AssetBundleManifest::c_mostBytes})) {}

// Needs no test for null, since the constructor makes the request and nothing here lets it go.
float AssetBundleDownloadWebRequestOperation::GetProgress() const {
    return m_request->Progress();
}

bool AssetBundleDownloadWebRequestOperation::DownloadIsDone() {
    return m_request->IsDone();
}

// Nothing of it is written, so no failure is one of storage.
void AssetBundleDownloadWebRequestOperation::FinishDownload() {
    const int code = m_request->ResponseCode();
    if (m_request->IsHttpError()) return Fail(ErrorCode::HTTP, m_request->Error());
    if (m_request->IsNetworkError()) return Fail(ErrorCode::Network, m_request->Error());
    // A code of 0 passes just as 200 does, while a 204 ends as Unknown.
    if (code != 200 && code != 0) return Fail(ErrorCode::Unknown, "Wrong response code " + std::to_string(code));
    auto manifest = services::AssetBundleManifest::Parse(m_request->Body());
    if (!manifest) return Fail(ErrorCode::Unknown, assetBundleName + " is not a valid asset bundle after download.");
    assetBundle.m_manifest = std::make_shared<services::AssetBundleManifest>(std::move(*manifest));
}

// Runs at the first Update, because DownloadIsDone is true from the start here. The plans are
// searched before the manifest's name is compared.
void AssetBundleOpenPackagedOperation::FinishDownload() {
    const engine::Ref<BundleContents_QM> contents = BundleContents_QM::Instance();
    if (const BundlePlan* const plan = contents->FindPlan(assetBundleName)) {
        assetBundle.m_AssetBundle = engine::AssetBundle::OpenInPlace(plan->name, plan->paths);
    } else if (assetBundleName == BundleContents_QM::c_manifestBundleName) {
        // The function for the dependencies holds its own Ref to the contents, so it can still be
        // called after this method has returned.
        assetBundle.m_manifest = std::make_shared<services::AssetBundleManifest>(
            contents->AllBundleNames(),
            [contents](const std::string& name) { return contents->FindDependencies(name); });
    } else {
        Fail(ErrorCode::Unknown, assetBundleName + " is not among the packaged bundles.");
    }
}

// --- Assets

AssetBundleLoadAssetOperationFull::AssetBundleLoadAssetOperationFull(std::string bundleName, std::string assetName,
                                                                     const engine::TypeInfo* type,
                                                                     bool needsDependencies)
    : m_AssetBundleName(std::move(bundleName)),
      m_AssetName(std::move(assetName)),
      m_Type(type),
      m_needsDependencies(needsDependencies) {}

bool AssetBundleLoadAssetOperationFull::Update() {
    std::string error;
    const LoadedAssetBundle* const bundle =
        AssetBundleManager::GetLoadedAssetBundle(m_AssetBundleName, error, m_needsDependencies);
    // Compared with the error kept from the Update before, so a lasting failure is logged once and
    // not at every call. This has to happen before SetError overwrites the old one.
    if (!error.empty() && error != GetErrorString()) engine::Log(engine::LogLevel::Warning, m_AssetName + ": " + error);
    SetError(std::move(error));
    // No bundle yet means another Update, unless the manager knows that it won't come.
    if (!bundle) return !AssetBundleManager::WillNeverCome(m_AssetBundleName);
    Take(*bundle);
    Finish();
    return false;
}

void AssetBundleLoadAssetOperationFull::Take(const LoadedAssetBundle& bundle) {
    if (bundle.m_AssetBundle) m_asset = bundle.m_AssetBundle->LoadAsset(m_AssetName, m_Type);
}

// The manifest goes to the manager and m_asset is left alone, so GetAsset has nothing to give for
// this operation. As Update calls this before Finish, the manager has the manifest by the time the
// operation is done.
void AssetBundleLoadManifestOperation::Take(const LoadedAssetBundle& bundle) {
    AssetBundleManager::SetAssetBundleManifestObject(bundle.m_manifest);
}

// --- Scenes

AssetBundleLoadLevelOperation::AssetBundleLoadLevelOperation(std::string bundleName, std::string levelName,
                                                             bool isAdditive, bool allowSceneActivation)
    : m_AssetBundleName(std::move(bundleName)),
      m_LevelName(std::move(levelName)),
      m_IsAdditive(isAdditive),
      m_allowSceneActivation(allowSceneActivation) {}

// It stays with the manager until the scene is read, which keeps the bundle from being released before.
bool AssetBundleLoadLevelOperation::Update() {
    // An abandoned load must not begin its scene after all when the bundle turns up later.
    if (m_abandoned) return false;
    if (m_Request) {
        if (HasArrived()) Finish();
        return !IsDone();
    }
    std::string error;
    const LoadedAssetBundle* const bundle = AssetBundleManager::GetLoadedAssetBundle(m_AssetBundleName, error, true);
    // A scene missing from a loaded bundle won't appear by waiting, so this ends the polling with
    // an error. If the load has begun, m_Request is set and the next Update takes the branch
    // above.
    const bool isUnknown = bundle && !BeginSceneLoad(*bundle);
    if (isUnknown) error = "There is no scene \"" + m_LevelName + "\" in " + m_AssetBundleName;
    if (!error.empty() && error != GetErrorString()) engine::Log(engine::LogLevel::Error, m_LevelName + ": " + error);
    SetError(std::move(error));
    return !isUnknown && !AssetBundleManager::WillNeverCome(m_AssetBundleName);
}

bool AssetBundleLoadLevelOperation::BeginSceneLoad(const LoadedAssetBundle& bundle) {
    const std::string scene = bundle.m_AssetBundle ? bundle.m_AssetBundle->FindScene(m_LevelName) : "";
    if (scene.empty()) return false;
    using engine::LoadSceneMode;
    m_Request = engine::Scenes::LoadAsync(scene, m_IsAdditive ? LoadSceneMode::Additive : LoadSceneMode::Single);
    m_Request->SetAllowActivation(m_allowSceneActivation);
    return true;
}

// With activation held back, a progress of 0.9 is enough. Once ActivateScene allows it, that half
// of the condition falls away and the request itself has to be done, which is why this can turn
// false again.
bool AssetBundleLoadLevelOperation::HasArrived() const {
    if (!m_Request) return IsDone();
    return m_Request->IsDone() || (!m_Request->AllowsActivation() && m_Request->Progress() >= c_sceneIsRead);
}

float AssetBundleLoadLevelOperation::GetProgress() const {
    // Activation takes the progress beyond 0.9, and 0.95 / 0.9 would give about 1.06, hence the
    // limit.
    return m_Request ? std::min(m_Request->Progress() / c_sceneIsRead, 1.0f) : 0;
}

void AssetBundleLoadLevelOperation::ActivateScene() {
    if (m_Request) m_Request->SetAllowActivation(true);
}

void AssetBundleLoadLevelOperation::Abandon() {
    m_abandoned = true;
    engine::Scenes::Abandon(m_Request);
    Finish();
}

}  // namespace AssetBundles
