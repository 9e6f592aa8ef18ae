#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/device/awake_screen.h"
#include "engine/types/event.h"
#include "game/appflow/bundles/rules/bundle_contents.h"
#include "game/appflow/downloads/bundle_state.h"
#include "game/core/services/singleton.h"

// Keeps the device's content in step with the server: fetches the manifest, knows what is here, and downloads the rest
// phase by phase, as far as there is room. Nothing that it downloads stays in memory.
class BundledContentManager : public QM::SceneSingleton<BundledContentManager> {
public:
    static void Describe(engine::TypeBuilder<BundledContentManager>& type);

    using DownloadPhase = ::DownloadPhase;
    enum class InternalState {
        NotStarted,
        DownloadManifest,
        EarlyFailure,
        DownloadingBundle,
        DownloadingPhase,
        Idle,
        Error
    };
    enum class StorageSpaceState { OK, Low, Critical, Full };

    using Completion = std::function<void(bool success, const std::string& name)>;
    struct Job {
        enum class Type { Phase, Bundle, Dependancy };
        Type JobType = Type::Phase;
        std::string Name;
        Completion callback;
        bool haltable = false;  // somebody waits for it: it counts in the progress that is shown
    };
    struct Watch {
        enum class Type { Phase, Bundle, BundleGroup, Queue, MultiplePhase };
        Type WatchType = Type::Phase;
        std::string Name;
        std::vector<std::string> Names;
        std::function<void()> Callback;
        int id = 0;
    };

    static constexpr float c_downloadRetryTime = 10;  // seconds

    void Begin();
    InternalState GetState() const { return m_internalState; }
    bool IsIdle() const { return m_internalState == InternalState::Idle; }
    bool AreBundleGroupsReady() const { return m_bundleGroupStates.has_value(); }
    const std::string& DebugText() const { return m_debugText; }
    bool ManifestDownloaded = false;

    // --- What is here
    bool IsPhaseAvailable(const std::string& phaseId);
    bool IsBundleGroupAvailable(const std::string& groupId);
    static bool IsBundleAvailable(const std::string& bundleName);  // loaded
    static bool IsBundleDownloaded(const std::string& bundleName);
    std::vector<BundleGroupState*> GetBundleGroupStates(const std::string& phase);  // until the next Begin
    static bool BundleStatesComplete(const std::vector<BundleGroupState*>& states);

    // --- Downloading. True: there is nothing to wait for, since it is here or there is no room; then no callback
    // comes. Nor does one come while other jobs are queued.
    bool RequestToDownloadPhase(const std::string& downloadPhase, Completion onComplete = {}, bool haltable = true);
    bool RequestToDownloadBundle(const std::string& bundleName, Completion onComplete = {}, bool haltable = true);
    void RestartDownload();
    void HandleDownloadingErrors();
    bool IsQueueFinished() const { return !m_currentJob && m_jobList.empty(); }
    const std::optional<Job>& GetCurrentJob() const { return m_currentJob; }
    const std::vector<Job>& JobList() const { return m_jobList; }
    std::string GetNextBundleInPhase(const std::string& phase);  // both empty when there is none
    std::string GetNextDependant(const std::string& bundleName);
    static void ShowDataDownloadWarningDialog();

    // Each calls back once. They return what RemoveWatch takes.
    int AddWatch(Watch::Type watchType, std::string name, std::function<void()> callback);
    int WatchForMultiplePhases(std::vector<std::string> phasesWaitingFor, std::function<void()> callback);
    void RemoveWatch(int id);

    // --- Progress
    float GetPhaseDownloadProgress(const std::string& phaseId, DownloadedBytes& sum);  // adds to the sum
    float GetPhaseDownloadProgress(const std::string& phaseId);
    float GetBundleDownloadProgress(const std::string& bundleName, DownloadedBytes& bytes);
    std::int64_t GetTotalBytesForAllPhases() { return BytesOfAllPhases().total; }
    std::string GetMegabytesProgressMessage() { return MegabytesMessage(BytesOfAllPhases()); }
    std::string GetMegabytesPhaseMessage(const std::string& phase);
    void LogCacheSize() {}
    engine::Event<bool /*inProgress*/, std::int64_t /*current*/, std::int64_t /*percent*/, std::int64_t /*total*/>
        OnProgressChanged;

    // --- Storage
    static int StorageLeftBuffer() { return 200; }  // megabytes
    static int StorageLowAmount() { return 50; }
    static bool Refuses(StorageSpaceState state) { return state >= StorageSpaceState::Critical; }
    static StorageSpaceState PollStorageSpace(std::int64_t totalAmountOfMegabytesOfDownload);
    static StorageSpaceState PollStorageSpace(std::int64_t totalAmountOfMegabytesOfDownload,
                                              std::int64_t& freeMegabytes);
    StorageSpaceState GetStorageState(std::int64_t totalSizeOfDownload, bool showMessageIfNecessary);
    StorageSpaceState GetStorageStateForPhase(const std::string& downloadPhase, bool showMessageIfNecessary);
    StorageSpaceState GetStorageStateForBundle(const std::string& bundleName, bool showMessageIfNecessary);
    void DisplayStorageStateMessageIfNeeded(StorageSpaceState storageState,
                                            std::int64_t totalAmountOfMegabytesOfDownload);

    void OnCreated() override;
    void OnUpdate() override;
    void OnSceneLoaded(engine::Scene& scene) override;

private:
    void AwaitManifest();
    void BuildStates(const BundleContents_QM& contents);
    bool IsRetryDue();
    const DownloadPhase* FindPhase(const std::string& phaseId) const;
    BundleGroupState* FindGroupState(const std::string& groupId);
    DownloadedBytes BytesOfAllPhases();
    std::string MegabytesMessage(DownloadedBytes bytes);

    void ServeQueue();
    void ServeWatches();
    bool IsSatisfied(const Watch& watch);
    void Request(const Job& job);
    void StartOrQueue(Job job);
    engine::Routine DownloadPhaseRoutine(Job job);
    engine::Routine DownloadBundleRoutine(Job job);
    engine::Routine RestartRoutine(Job job);
    void FinishPhase(const Job& job, bool isComplete);
    void FetchBundle(const std::string& bundleName);
    std::vector<std::string> UnloadFetchedBundles();

    void UpdatePhaseProgress(const std::string& phase);
    void UpdateBundleProgress(const std::string& bundleName);
    void TellProgress(DownloadedBytes bytes);
    DownloadedBytes BytesOfHaltablePhases(const std::vector<Job>& jobs);

    engine::Ref<engine::SceneObject> m_debugOverlay;
    std::string m_debugText;
    InternalState m_internalState = InternalState::NotStarted;
    std::vector<DownloadPhase> m_downloadPhases;
    std::optional<std::map<std::string, BundleGroupState>> m_bundleGroupStates;
    std::map<std::string, BundleState> m_bundleStates;
    float m_retryTimer = 0;
    double m_previousReportedMegs = 0;
    engine::AwakeScreen::Held m_awakeScreen;
    std::weak_ptr<void> m_storageDialog;  // while it is queued or shown

    std::vector<Job> m_jobList;
    std::optional<Job> m_currentJob;
    std::vector<std::string> m_bundlesToUnload;
    bool m_stopQueue = false;
    std::vector<Watch> m_watches;
    int m_lastWatchId = 0;

    // What the bar of the scene "BundleLoading" runs over: all that was missing when it came.
    struct Baseline {
        std::int64_t startBytes, bytesToShow;
        std::vector<Job> jobs;
    };
    std::optional<Baseline> m_baseline;
};
