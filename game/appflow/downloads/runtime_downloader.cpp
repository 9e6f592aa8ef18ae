#include "game/appflow/downloads/runtime_downloader.h"

#include <algorithm>

#include "engine/device/data_folder.h"
#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/appflow/bundles/rules/bundle_names.h"
#include "game/appflow/downloads/bundled_content_manager.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "services/crypto.h"
#include "services/json.h"

namespace {

using AssetBundles::AssetBundleManager;
using RequestStatus = BundledContentDownloadStatus;

std::vector<std::string> NamesIn(const BundlesSet_QM& set) {
    std::vector<std::string> names;
    for (int i = 0; i < set.Count() && i < std::ssize(set.BundleNamesFromPosition); ++i) {
        if (set.Get(i)) names.push_back(set.BundleNameFromIndex(i));
    }
    return names;
}

// With positions of its own: under another manifest the old ones would mean other bundles.
BundlesSet_QM SetOfNames(const services::Json& names) {
    BundlesSet_QM set;
    for (const services::Json& name : names.Items()) {
        if (set.BundlePositions.emplace(name.AsString(), static_cast<int>(set.BundlePositions.size())).second)
            set.BundleNamesFromPosition.push_back(name.AsString());
    }
    set.BuildBitArray(true);
    return set;
}

RequestStatus StatusInNewRun(RequestStatus saved) {
    if (saved == RequestStatus::InProgress || saved == RequestStatus::Paused) return RequestStatus::Pending;
    return saved == RequestStatus::CompletedQueued ? RequestStatus::CompleteNotShown : saved;
}

// With its dependencies, however often they fail.
engine::Routine AwaitBundle(std::string bundle) {
    std::string error;
    while (!AssetBundleManager::GetLoadedAssetBundle(bundle, error, true) &&
           !AssetBundleManager::WillNeverCome(bundle)) {
        if (!error.empty()) BundledContentManager::Instance()->HandleDownloadingErrors();
        co_await engine::NextFrame{};
    }
}

}  // namespace

void BundledContentManagerRuntime::Describe(engine::TypeBuilder<BundledContentManagerRuntime>& type) {
    type.Class<QM::Singleton<BundledContentManagerRuntime>>("BundledContentManagerRuntime");
}

void BundledContentManagerRuntime::OnCreated() {
    OnAwake(this);
    m_bundleNamesInDict = BundleNames::All();
    m_saveFilelocation = SaveFile();
    Load();
    StartRoutine(Tick());
}

void BundledContentManagerRuntime::OnDestroyed() {
    // At a reset of the process the data folder may have gone first.
    std::error_code error;
    if (std::filesystem::exists(m_saveFilelocation, error)) Save();
    Singleton::OnDestroyed();
}

// --- Requests

void BundledContentManagerRuntime::RequestToDownloadBundleSet(const BundlesSet_QM& bundleSet, bool showPopupWhenDone) {
    for (const RequestPtr& request : m_downloadRequests) {
        if (request->Status > RequestStatus::CompleteNotShown || request->BundleSet.GetArray() != bundleSet.GetArray())
            continue;
        request->ShowPopup = request->ShowPopup || showPopupWhenDone;
        return;
    }
    StartRoutine(Internal_DownloadBundleSet(bundleSet, showPopupWhenDone));
}

engine::Routine BundledContentManagerRuntime::Tick() {
    while (true) {
        co_await engine::RealSeconds{1};
        if (AssetBundleManager::IsManifestDownloaded() && DownloadSurroundings::Get().IsInFrontEnd()) Poll();
    }
}

void BundledContentManagerRuntime::Poll() {
    for (const RequestPtr& request : std::vector(m_downloadRequests.rbegin(), m_downloadRequests.rend())) {
        const RequestStatus status = request->Status;
        if (status == RequestStatus::CompleteNotShown) ShowCompletedContentDownloadPopup(request);
        if (status == RequestStatus::Pending || status == RequestStatus::CompleteShown)
            std::erase(m_downloadRequests, request);
        if (status == RequestStatus::Pending)
            StartRoutine(Internal_DownloadBundleSet(request->BundleSet, request->ShowPopup));
    }
}

engine::Routine BundledContentManagerRuntime::Internal_DownloadBundleSet(BundlesSet_QM bundleSet,
                                                                         bool showPopupWhenDone) {
    const auto request = std::make_shared<BundleSetDownloadRequest>(BundleSetDownloadRequest{
        "Current Session | " + services::NewGuid(), bundleSet, RequestStatus::Pending, showPopupWhenDone});
    m_downloadRequests.push_back(request);
    Save();
    const auto storage = BundledContentManager::PollStorageSpace(c_sizeRequired);
    BundledContentManager::Instance()->DisplayStorageStateMessageIfNeeded(storage, c_sizeRequired);
    if (BundledContentManager::Refuses(storage)) co_return;

    m_currentlyActiveDownloads.insert(request->ID);
    std::string previous;
    for (const std::string& variableName : NamesIn(bundleSet)) {
        const auto known = m_bundleNamesInDict.find(variableName);
        if (known == m_bundleNamesInDict.end()) continue;
        UpdateStatus(*request, RequestStatus::InProgress);
        co_await WaitIfNeeded(request);
        while (!AssetBundleManager::DownloadingBundles().empty()) co_await engine::NextFrame{};

        const std::string bundle = AssetBundleManager::RemapVariantName(known->second);
        AssetBundleManager::LoadAssetBundle(bundle);
        if (!previous.empty()) AssetBundleManager::UnloadAssetBundle(previous, true);
        previous = bundle;
        co_await AwaitBundle(bundle);
    }
    m_currentlyActiveDownloads.erase(request->ID);
    UpdateStatus(*request, RequestStatus::CompleteNotShown);
    if (DownloadSurroundings::Get().IsInFrontEnd()) ShowCompletedContentDownloadPopup(request);
}

engine::Routine BundledContentManagerRuntime::WaitIfNeeded(RequestPtr request) {
    if (DownloadSurroundings::Get().IsInFrontEnd()) co_return;
    UpdateStatus(*request, RequestStatus::Paused);
    while (!DownloadSurroundings::Get().IsInFrontEnd()) co_await engine::NextFrame{};
    UpdateStatus(*request, RequestStatus::InProgress);
}

void BundledContentManagerRuntime::ShowCompletedContentDownloadPopup(const RequestPtr& request) {
    if (!request->ShowPopup || !m_currentlyActiveDownloads.empty())
        return UpdateStatus(*request, RequestStatus::CompleteShown);
    UpdateStatus(*request, RequestStatus::CompletedQueued);
    UIDialogManager::Instance()->EnqueueInfoDialog(false, "STR_DOWNLOADED_CONTENT_TITLE", "STR_DOWNLOADED_CONTENT_BODY",
                                                   "STR_OK", [self = engine::Ref(this), request](const DialogChoice&) {
                                                       if (self)
                                                           self->UpdateStatus(*request, RequestStatus::CompleteShown);
                                                   });
}

// --- Events

bool BundledContentManagerRuntime::CheckEventDataDownloaded(const BundlesSet_QM& requiredForEvent,
                                                            const BundlesSet_QM* downloadedBundles) {
    if (downloadedBundles) return downloadedBundles->HasRequirement(requiredForEvent);
    BundlesSet_QM downloaded;
    downloaded.Init();
    return downloaded.HasRequirement(requiredForEvent);
}

void BundledContentManagerRuntime::PreDownloadEventData() {
    if (!DownloadSurroundings::Get().IsScreenUnlocked(eventScreenName)) return;
    BundlesSet_QM downloaded;
    downloaded.Init();
    for (const BundlesSet_QM& required : DownloadSurroundings::Get().DataRequiredForRunningEvents()) {
        if (!CheckEventDataDownloaded(required, &downloaded)) RequestToDownloadBundleSet(required, false);
    }
}

// --- The file

std::filesystem::path BundledContentManagerRuntime::SaveFile() {
    return engine::DataFolder::Path() / "RunetimeBundleData" / "BundledContentManagerRealtime.req";
}

void BundledContentManagerRuntime::UpdateStatus(BundleSetDownloadRequest& request, RequestStatus status) {
    if (std::exchange(request.Status, status) != status) Save();
}

void BundledContentManagerRuntime::ClearHistory() {
    std::error_code error;
    if (std::filesystem::remove(m_saveFilelocation, error)) m_downloadRequests.clear();
}

void BundledContentManagerRuntime::Save() const {
    using services::Json;
    Json list = Json::Array();
    for (const RequestPtr& request : m_downloadRequests) {
        Json bundles = Json::Array();
        for (const std::string& name : NamesIn(request->BundleSet)) bundles.Add(name);
        list.Add(Json::Object({{"ID", request->ID},
                               {"Status", static_cast<int>(request->Status)},
                               {"ShowPopup", request->ShowPopup},
                               {"BundleSet", bundles}}));
    }
    try {
        engine::WriteFileSafely(m_saveFilelocation, list.ToText());
    } catch (const std::exception&) {
        // The list in memory still holds; only the next run won't know of it.
    }
}

void BundledContentManagerRuntime::Load() {
    const services::Json list =
        services::Json::Parse(engine::ReadFile(m_saveFilelocation).value_or("")).value_or(nullptr);
    for (const services::Json& saved : list.Items()) {
        const std::int64_t status = saved["Status"].AsInt(-1);
        if (status < 0 || status > static_cast<int>(RequestStatus::CompleteShown) || !saved["BundleSet"].IsArray())
            return m_downloadRequests.clear();
        std::string id = saved["ID"].AsString();
        if (id.starts_with("Current")) id.replace(0, 7, "Past");
        m_downloadRequests.push_back(std::make_shared<BundleSetDownloadRequest>(
            BundleSetDownloadRequest{id, SetOfNames(saved["BundleSet"]),
                                     StatusInNewRun(static_cast<RequestStatus>(status)), saved["ShowPopup"].AsBool()}));
    }
}
