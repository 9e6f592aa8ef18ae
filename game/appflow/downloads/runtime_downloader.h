#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "game/appflow/bundles/bundles_set.h"
#include "game/core/services/installed.h"
#include "game/core/services/singleton.h"

// What downloads in the background need to know of the game around them.
class DownloadSurroundings : public QM::Installed<DownloadSurroundings> {
public:
    virtual ~DownloadSurroundings() = default;

    virtual bool IsInFrontEnd() const { return true; }
    virtual bool IsScreenUnlocked(const std::string& /*screenName*/) const { return false; }  // by the player's level
    virtual std::vector<BundlesSet_QM> DataRequiredForRunningEvents() const { return {}; }
};

enum class BundledContentDownloadStatus {
    Pending,
    InProgress,
    Paused,
    CompleteNotShown,
    CompletedQueued,
    CompleteShown
};

// Downloads sets of bundles while the player is in the front end: for an event, a replay, a friend's deck. What is
// unfinished goes on in the next run.
class BundledContentManagerRuntime : public QM::Singleton<BundledContentManagerRuntime> {
public:
    static void Describe(engine::TypeBuilder<BundledContentManagerRuntime>& type);

    struct BundleSetDownloadRequest {
        std::string ID;
        BundlesSet_QM BundleSet;
        BundledContentDownloadStatus Status = BundledContentDownloadStatus::Pending;
        bool ShowPopup = false;
    };
    using RequestPtr = std::shared_ptr<BundleSetDownloadRequest>;

    static constexpr int c_sizeRequired = 20;  // megabytes
    static constexpr const char* eventScreenName = "EventsScreen";

    static void Init() { CreateInstance(); }
    static std::filesystem::path SaveFile();

    void RequestToDownloadBundleSet(const BundlesSet_QM& bundleSet, bool showPopupWhenDone);
    const std::vector<RequestPtr>& DownloadRequests() const { return m_downloadRequests; }
    void ClearHistory();

    static bool CheckEventDataDownloaded(const BundlesSet_QM& requiredForEvent,
                                         const BundlesSet_QM* downloadedBundles = nullptr);
    void PreDownloadEventData();

    void OnCreated() override;
    void OnDestroyed() override;

private:
    engine::Routine Tick();
    void Poll();
    engine::Routine Internal_DownloadBundleSet(BundlesSet_QM bundleSet, bool showPopupWhenDone);
    engine::Routine WaitIfNeeded(RequestPtr request);
    void ShowCompletedContentDownloadPopup(const RequestPtr& request);
    void UpdateStatus(BundleSetDownloadRequest& request, BundledContentDownloadStatus status);
    void Save() const;
    void Load();

    std::map<std::string, std::string> m_bundleNamesInDict;
    std::vector<RequestPtr> m_downloadRequests;
    std::set<std::string> m_currentlyActiveDownloads;
    std::filesystem::path m_saveFilelocation;
};
