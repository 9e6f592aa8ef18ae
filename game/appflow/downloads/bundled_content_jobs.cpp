// BundledContentManager: its queue, its watches, and the routines that download.

#include <algorithm>

#include "engine/objects/scene.h"
#include "engine/time/clock.h"
#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/appflow/downloads/bundled_content_manager.h"
#include "game/appflow/downloads/download_analytics.h"
#include "game/appflow/downloads/shown/storage_overlay.h"
#include "game/core/services/internet.h"

namespace {

using AssetBundles::AssetBundleManager;
using Stage = DownloadAnalytics::AnalyticsState;
using Subject = DownloadAnalytics::AnalyticsType;

constexpr const char* c_noRoom = "Not Enough Storage To Download";

// At least a frame; then for the network, and up to half a second for what is downloading.
engine::Routine AwaitNextPass() {
    // The wait comes before the test, so a caller's loop can't spin within one frame even when the
    // network is there and nothing is downloading.
    do {
        co_await engine::NextFrame{};
    } while (!QM::Internet::IsConnected());
    // Unscaled time, so a paused or slowed game doesn't stretch the half second.
    const double end = engine::Clock::SinceStartUnscaled() + 0.5;
    while (!AssetBundleManager::DownloadingBundles().empty() && engine::Clock::SinceStartUnscaled() <= end) {
        co_await engine::NextFrame{};
    }
}

}  // namespace

// --- The queue

bool BundledContentManager::RequestToDownloadPhase(const std::string& phase, Completion onComplete, bool haltable) {
    if (BundleStatesComplete(GetBundleGroupStates(phase))) {
        // Before the manifest every phase looks complete, and nothing would bring the manager back from idling.
        if (AreBundleGroupsReady()) m_internalState = InternalState::Idle;
        OnProgressChanged.Raise(false, 0, 0, 0);
        return true;
    }
    // True here although the phase is missing: it means that no job was taken, and onComplete
    // won't be called.
    if (Refuses(GetStorageStateForPhase(phase, true))) return true;
    StartOrQueue({Job::Type::Phase, phase, std::move(onComplete), haltable});
    return false;
}

bool BundledContentManager::RequestToDownloadBundle(const std::string& bundleName, Completion onComplete,
                                                    bool haltable) {
    const auto state = m_bundleStates.find(bundleName);
    if (state == m_bundleStates.end()) return false;
    // Refreshed first, since the stored state may be older than the cache.
    if (state->second.RefreshState() == BundleAvailabilty::Available) return true;
    if (Refuses(GetStorageStateForBundle(bundleName, true))) return true;
    StartOrQueue({Job::Type::Bundle, bundleName, std::move(onComplete), haltable});
    return false;
}

void BundledContentManager::Request(const Job& job) {
    // Goes through the public methods again, so a job that has waited is tested anew for
    // completeness and storage when its turn comes.
    if (job.JobType == Job::Type::Phase) RequestToDownloadPhase(job.Name, job.callback, true);
    if (job.JobType == Job::Type::Bundle) RequestToDownloadBundle(job.Name, job.callback, true);
}

// One that began during a restart would end at once, and be lost.
void BundledContentManager::StartOrQueue(Job job) {
    if (m_currentJob || m_stopQueue) return m_jobList.push_back(std::move(job));
    // Set before the routine starts, because it is what sends further requests to the queue. The
    // routine works on its own copy of the job, so resetting this later doesn't disturb it.
    m_currentJob = job;
    StartRoutine(job.JobType == Job::Type::Phase ? DownloadPhaseRoutine(job) : DownloadBundleRoutine(job));
}

void BundledContentManager::ServeQueue() {
    // Cleared first: otherwise StartOrQueue would see a current job and put the next one back at
    // the end of the queue.
    m_currentJob.reset();
    if (m_jobList.empty()) return;
    const Job next = std::move(m_jobList.front());
    m_jobList.erase(m_jobList.begin());
    Request(next);
}

void BundledContentManager::RestartDownload() {
    if (!IsIdle() && m_currentJob) StartRoutine(RestartRoutine(*m_currentJob));
}

// Takes the job by value, since the caller passes the content of m_currentJob, which is reset here
// before the wait.
engine::Routine BundledContentManager::RestartRoutine(Job job) {
    // The running routine ends when its loop next tests this. Requests made during the two seconds
    // go to the queue.
    m_stopQueue = true;
    m_currentJob.reset();
    co_await engine::RealSeconds{2};
    // Lifted before the request, which would otherwise just join the queue.
    m_stopQueue = false;
    Request(job);
}

// --- Watches

int BundledContentManager::AddWatch(Watch::Type watchType, std::string name, std::function<void()> callback) {
    // Ids count up and are not reused, so removing a watch that has already fired can't hit a
    // newer one.
    m_watches.push_back({watchType, std::move(name), {}, std::move(callback), ++m_lastWatchId});
    return m_lastWatchId;
}

int BundledContentManager::WatchForMultiplePhases(std::vector<std::string> phases, std::function<void()> callback) {
    m_watches.push_back({Watch::Type::MultiplePhase, {}, std::move(phases), std::move(callback), ++m_lastWatchId});
    return m_lastWatchId;
}

void BundledContentManager::RemoveWatch(int id) {
    std::erase_if(m_watches, [id](const Watch& watch) { return watch.id == id; });
}

bool BundledContentManager::IsSatisfied(const Watch& watch) {
    switch (watch.WatchType) {
        case Watch::Type::Phase:
            return IsPhaseAvailable(watch.Name);
        case Watch::Type::Bundle:
            return IsBundleAvailable(watch.Name);
        case Watch::Type::BundleGroup:
            return IsBundleGroupAvailable(watch.Name);
        case Watch::Type::Queue:
            return IsQueueFinished();
        case Watch::Type::MultiplePhase:
            // An empty list of phases is satisfied at once.
            return std::ranges::all_of(watch.Names, [this](const auto& phase) { return IsPhaseAvailable(phase); });
    }
    return false;
}

// A callback may add and remove watches.
void BundledContentManager::ServeWatches() {
    std::vector<int> ids;
    // Ids are collected rather than iterators, as a callback can invalidate those. Each goes to
    // the front, so the newest watch is served first: 1, 2, 3 becomes 3, 2, 1. A watch added by a
    // callback waits for the next call.
    for (const Watch& watch : m_watches) ids.insert(ids.begin(), watch.id);
    for (const int id : ids) {
        const auto watch = std::ranges::find(m_watches, id, &Watch::id);
        if (watch == m_watches.end() || !IsSatisfied(*watch)) continue;
        // Moved out and erased before the call, so a watch fires once and the callback is free to
        // change the list.
        const std::function<void()> callback = std::move(watch->Callback);
        m_watches.erase(watch);
        if (callback) callback();
    }
}

// --- Downloading

engine::Routine BundledContentManager::DownloadPhaseRoutine(Job job) {
    m_internalState = InternalState::DownloadingPhase;
    co_await engine::EndOfFrame{};
    DownloadAnalytics analytics(Subject::phase, job.Name);
    // Tested again because the room may have changed since the request. A refusal ends the job
    // without its callback.
    if (Refuses(GetStorageStateForPhase(job.Name, true))) {
        analytics.Send(Stage::error, GetPhaseDownloadProgress(job.Name), c_noRoom);
        m_internalState = InternalState::Idle;
        co_return;
    }
    analytics.Send(Stage::started, GetPhaseDownloadProgress(job.Name));
    m_awakeScreen = engine::AwakeScreen::Hold();

    while (!m_stopQueue) {
        UpdatePhaseProgress(job.Name);
        co_await AwaitNextPass();
        const float progress = GetPhaseDownloadProgress(job.Name);
        analytics.SendSteps(progress);
        // The last bundle can be cached while it is still loaded. The phase then takes one more
        // pass: the end of this one unloads the bundle, and the next finds the list empty.
        if (BundleStatesComplete(GetBundleGroupStates(job.Name)) && m_bundlesToUnload.empty())
            co_return FinishPhase(job, true);

        // A pass with errors fetches nothing new, since handling the errors already starts the
        // retries.
        if (!AssetBundleManager::DownloadingErrors().empty()) {
            analytics.SendErrors(progress);
            HandleDownloadingErrors();
        } else if (AssetBundleManager::DownloadingBundles().empty()) {
            analytics.AllowErrorsAgain();
            const std::string next = GetNextBundleInPhase(job.Name);
            if (!next.empty()) FetchBundle(next);
            // A bundle that will never come leaves nothing downloading, so without this pause the
            // loop would soon ask for it again.
            if (AssetBundleManager::WillNeverCome(next)) co_await engine::RealSeconds{c_downloadRetryTime};
        }
        for (std::string& bundle : UnloadFetchedBundles()) {
            DownloadAnalytics(Subject::bundle, std::move(bundle)).Send(Stage::completed, 1);
        }
    }
    // Reached only when m_stopQueue ends the loop, so the phase counts as not complete.
    FinishPhase(job, false);
}

void BundledContentManager::FinishPhase(const Job& job, bool isComplete) {
    if (isComplete) {
        m_awakeScreen.reset();
        // Must come before the state turns Idle, because TellProgress is silent from then on.
        UpdatePhaseProgress(job.Name);
        if (m_jobList.empty()) OnProgressChanged.Raise(false, 0, 0, 0);
    }
    m_internalState = InternalState::Idle;
    DownloadAnalytics(Subject::phase, job.Name)
        .Send(isComplete ? Stage::completed : Stage::error, isComplete ? 1 : GetPhaseDownloadProgress(job.Name));
    // A stopped phase doesn't call back: RestartRoutine holds a copy of the job, callback
    // included, and requests it again.
    if (!isComplete || !job.callback || !m_jobList.empty()) return;
    m_currentJob.reset();  // first: the callback may ask for the next
    job.callback(true, job.Name);
}

engine::Routine BundledContentManager::DownloadBundleRoutine(Job job) {
    m_internalState = InternalState::DownloadingBundle;
    DownloadAnalytics analytics(Subject::bundle, job.Name);
    // Unlike a phase, a refused bundle tells its callback, with false.
    if (Refuses(GetStorageStateForBundle(job.Name, true))) {
        m_internalState = InternalState::Idle;
        if (job.callback) job.callback(false, job.Name);
        co_return analytics.Send(Stage::error, 0, c_noRoom);
    }
    std::vector<std::string> required = AssetBundleManager::AssetBundleManifestObject()->GetAllDependencies(job.Name);
    // The job's own bundle goes to the front and the loop takes from the back, so dependencies
    // come first. If a needs b and c, the list is a, b, c and the order of work is c, b, a.
    required.insert(required.begin(), job.Name);

    for (; !required.empty() && !m_stopQueue; required.pop_back()) {
        const std::string bundle = AssetBundleManager::RemapVariantName(required.back());
        // Each remapped name must have an entry in m_bundleStates, or at() throws.
        const auto isHere = [&] { return m_bundleStates.at(bundle).RefreshState() == BundleAvailabilty::Available; };
        // Stays with one bundle until it is cached and unloaded again, or until it is known that
        // it will never come; then the next one gets its turn.
        while ((!isHere() || !m_bundlesToUnload.empty()) && !AssetBundleManager::WillNeverCome(bundle)) {
            UpdateBundleProgress(job.Name);
            co_await AwaitNextPass();
            if (!AssetBundleManager::DownloadingErrors().empty()) {
                analytics.SendErrors(0);
                HandleDownloadingErrors();
            } else if (!isHere() && AssetBundleManager::DownloadingBundles().empty()) {
                analytics.AllowErrorsAgain();
                analytics.Send(Stage::started, 0);
                FetchBundle(bundle);
            }
            // The events go out under the job's name, not the bundle's: two bundles unloaded in
            // one pass send two for the job.
            for (std::size_t count = UnloadFetchedBundles().size(); count > 0; --count)
                analytics.Send(Stage::completed, 1);
        }
        UpdateBundleProgress(job.Name);
    }
    m_internalState = InternalState::Idle;
    // The bundle is looked up once more, because the loop also ends on a stop or with a bundle
    // that will never come. Neither calls back.
    if (job.callback && IsBundleAvailable(job.Name)) job.callback(true, job.Name);
}

void BundledContentManager::FetchBundle(const std::string& bundleName) {
    AssetBundleManager::LoadAssetBundle(bundleName, false, false);
    // The load is made to get the bundle into the cache, so it is noted here to be undone later.
    // One that will never come must stay off the list, since both routines wait for the list to be
    // empty.
    if (!AssetBundleManager::WillNeverCome(bundleName)) m_bundlesToUnload.push_back(bundleName);
}

std::vector<std::string> BundledContentManager::UnloadFetchedBundles() {
    std::vector<std::string> unloaded;
    // Runs backwards, so that erasing an entry doesn't shift those still to be visited. The
    // decrement sits in the test because the index is unsigned: three entries give 2, 1, 0.
    for (std::size_t i = m_bundlesToUnload.size(); i-- > 0;) {
        // One still on its way stays listed for a later call.
        if (!IsBundleAvailable(m_bundlesToUnload[i])) continue;
        AssetBundleManager::UnloadAssetBundle(m_bundlesToUnload[i], false);
        unloaded.push_back(std::move(m_bundlesToUnload[i]));
        m_bundlesToUnload.erase(m_bundlesToUnload.begin() + static_cast<std::ptrdiff_t>(i));
    }
    return unloaded;
}

std::string BundledContentManager::GetNextBundleInPhase(const std::string& phase) {
    for (BundleGroupState* group : GetBundleGroupStates(phase)) {
        group->RefreshState();
        // Passes over bundles that are downloading, so an empty result means that each one is here
        // or on its way. The order of the groups sets the order of the downloads.
        const auto wanting = std::ranges::find_if(group->BundleStates(), &BundleState::IsWanting);
        if (wanting != group->BundleStates().end()) return wanting->m_bundleName;
    }
    return {};
}

std::string BundledContentManager::GetNextDependant(const std::string& bundleName) {
    // Empty stands for two things, that the groups aren't ready yet and that no dependency is
    // wanting.
    if (!AreBundleGroupsReady()) return {};
    for (const std::string& name : AssetBundleManager::AssetBundleManifestObject()->GetAllDependencies(bundleName)) {
        BundleState& state = m_bundleStates.at(name);
        state.RefreshState();
        if (state.IsWanting()) return name;
    }
    return {};
}

void BundledContentManager::HandleDownloadingErrors() {
    // Takes the errors out before the loop, so one that a retry raises lands in the emptied list
    // and isn't lost or walked over here.
    for (const auto& [bundle, error] : std::exchange(AssetBundleManager::DownloadingErrors(), {})) {
        if (error.errorCode == AssetBundles::DownloadError::ErrorCode::None) continue;
        AssetBundleManager::RetryDownload(bundle, error.wasDependency);
        // Other errors are retried without a word; lack of storage is also shown to the player,
        // who alone can make room.
        if (error.errorCode != AssetBundles::DownloadError::ErrorCode::LowStorage) continue;
        if (!IsIdle() && m_currentJob) m_internalState = InternalState::Error;  // only a job's end leaves it
        if (const auto overlay = AssetBundlePopupErrorOverlay::Instance()) {
            overlay->Show(false, "STR_USER_ERROR_ASSET_BUNDLES_LOW_STORAGE_TITLE",
                          "STR_USER_ERROR_ASSET_BUNDLES_LOW_STORAGE_BODY");
        }
    }
}

// --- Progress

DownloadedBytes BundledContentManager::BytesOfHaltablePhases(const std::vector<Job>& jobs) {
    DownloadedBytes sum;
    for (const Job& job : jobs) {
        if (job.haltable && job.JobType == Job::Type::Phase) GetPhaseDownloadProgress(job.Name, sum);
    }
    return sum;
}

void BundledContentManager::OnSceneLoaded(engine::Scene& scene) {
    if (scene.Name() != "BundleLoading" || !m_currentJob || IsIdle()) return;
    // A copy, so that jobs which leave the queue later still count towards the total fixed here.
    std::vector<Job> jobs = m_jobList;
    jobs.push_back(*m_currentJob);
    jobs.back().haltable = true;  // it counts in the total, so it must count in what has come
    const DownloadedBytes bytes = BytesOfHaltablePhases(jobs);
    // Counts from zero at this moment. With 30 of 100 bytes here, startBytes is 30 and 70 are to
    // show; once 65 are here, UpdatePhaseProgress gives 35 of 70, which is 50 percent.
    m_baseline = Baseline{bytes.current, bytes.total - bytes.current, std::move(jobs)};
}

void BundledContentManager::UpdatePhaseProgress(const std::string& phase) {
    DownloadedBytes bytes = BytesOfHaltablePhases(m_baseline ? m_baseline->jobs : m_jobList);
    if (m_baseline) {
        // The floor of 0 covers a count that falls below the start, as when a download begins
        // anew. The phase passed in isn't added, because the baseline's jobs include the one that
        // was current.
        bytes = {std::max<std::int64_t>(bytes.current - m_baseline->startBytes, 0), m_baseline->bytesToShow};
    } else {
        GetPhaseDownloadProgress(phase, bytes);
    }
    TellProgress(bytes);
}

void BundledContentManager::UpdateBundleProgress(const std::string& bundleName) {
    DownloadedBytes bytes;
    GetBundleDownloadProgress(bundleName, bytes);
    TellProgress(bytes);
}

void BundledContentManager::TellProgress(DownloadedBytes bytes) {
    if (!IsIdle())
        OnProgressChanged.Raise(true, bytes.current, bytes.total > 0 ? bytes.current * 100 / bytes.total : 0,
                                bytes.total);
}
