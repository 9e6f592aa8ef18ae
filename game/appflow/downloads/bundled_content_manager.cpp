/*
 * Takes the content from an unread manifest to answers about phases, groups, progress and room on
 * the device. Begin resets the state and starts the manifest download. OnUpdate then polls it, and
 * AwaitManifest builds the group and bundle states and goes to Idle, which lets the queue run. A
 * failed manifest leads to EarlyFailure and, after the retry time, back to Begin. Phase and group
 * queries read the group states, so until these exist they answer false or add no bytes.
 */
#include "game/appflow/downloads/bundled_content_manager.h"

#include <algorithm>

#include "engine/device/stored_settings.h"
#include "engine/time/clock.h"
#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/core/text/text.h"
#include "game/core/text/text_format.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "services/disk_space.h"

void BundledContentManager::Describe(engine::TypeBuilder<BundledContentManager>& type) {
    type.Class<QM::SceneSingleton<BundledContentManager>>("BundledContentManager");
    ENGINE_FIELDS(m_debugOverlay);
}

void BundledContentManager::OnCreated() {
    OnAwake(this);
    if (m_debugOverlay) m_debugOverlay->SetActive(false);
    // Written only when the key is absent, so a value stored in an earlier session survives.
    if (!engine::StoredSettings::Has("bundle_user_tracked")) engine::StoredSettings::SetInt("bundle_user_tracked", 1);
}

// --- The manifest

void BundledContentManager::Begin() {
    // Without the contents the old phases stay, but AwaitManifest then goes to EarlyFailure before
    // anything is built from them.
    if (const BundleContents_QM* const contents = BundleContents_QM::Instance())
        m_downloadPhases = contents->DownloadPhases();
    // Errors of an earlier attempt must not count against this one.
    AssetBundles::AssetBundleManager::DownloadingErrors().clear();
    AssetBundles::AssetBundleManager::Initialize();
    m_awakeScreen = engine::AwakeScreen::Hold();
    // Makes AreBundleGroupsReady false and destroys the states, so pointers handed out by
    // GetBundleGroupStates dangle from here on.
    m_bundleGroupStates.reset();
    m_internalState = InternalState::DownloadManifest;
    m_retryTimer = 0;
    m_previousReportedMegs = 0;
    m_debugText.clear();
    m_bundlesToUnload.clear();
}

void BundledContentManager::OnUpdate() {
    if (m_internalState == InternalState::DownloadManifest) {
        AwaitManifest();
    } else if (m_internalState == InternalState::EarlyFailure) {
        if (IsRetryDue()) Begin();
    } else if (IsIdle() && !m_stopQueue) {
        // Served before the errors are looked at: a job that starts here sets m_currentJob and so
        // puts off their handling below.
        ServeQueue();
        // Of what others have asked for: an operation that waits for it holds back every release.
        const bool hasErrors = !AssetBundles::AssetBundleManager::DownloadingErrors().empty();
        // IsRetryDue stands last because it moves the timer: time counts only in frames with
        // errors and no current job.
        if (hasErrors && !m_currentJob && IsRetryDue()) HandleDownloadingErrors();
    }
    // Watches are served in every state, even while the manifest is still on its way.
    ServeWatches();
}

// Advances the timer as well as testing it, so call it once per frame at most. The limit itself is
// not enough: at 9.9 s a frame of 0.2 s gives 10.1, which returns true and starts again from 0,
// without carrying over the 0.1.
bool BundledContentManager::IsRetryDue() {
    m_retryTimer += engine::Clock::DeltaTime();
    if (m_retryTimer <= c_downloadRetryTime) return false;
    m_retryTimer = 0;
    return true;
}

void BundledContentManager::AwaitManifest() {
    using AssetBundles::AssetBundleManager;
    const BundleContents_QM* const contents = BundleContents_QM::Instance();
    if (!contents || AssetBundleManager::DidManifestDownloadFail()) {
        m_debugText = contents ? "FAILED: Downloading Manifest" : "Failed to load BundleContents asset!";
        m_internalState = InternalState::EarlyFailure;
        // No need to hold the screen awake while waiting for the retry, since Begin takes a new
        // hold.
        m_awakeScreen.reset();
        return;
    }
    m_debugText = "Downloading Manifest...";
    if (!AssetBundleManager::IsManifestDownloaded()) return;
    // The states come before Idle, because IsPhaseAvailable needs both and OnUpdate serves the
    // queue from the next update on.
    BuildStates(*contents);
    m_internalState = InternalState::Idle;
    m_awakeScreen.reset();  // until a phase has something to download
    AssetBundleManager::ClearDeprecatedBundles();
    ManifestDownloaded = true;
}

void BundledContentManager::BuildStates(const BundleContents_QM& contents) {
    // From here AreBundleGroupsReady is true, even if the contents name no group at all.
    m_bundleGroupStates.emplace();
    for (const std::string& group : contents.GetAllBundleGroupNames())
        m_bundleGroupStates->try_emplace(group, group, contents);
    m_bundleStates.clear();
    for (const std::string& bundle : AssetBundles::AssetBundleManager::AllBundleNamesInManifest()) {
        // The name serves as key and as constructor argument. A name that comes twice keeps its
        // first state.
        m_bundleStates.try_emplace(bundle, bundle);
    }
}

// --- What is here

const DownloadPhase* BundledContentManager::FindPhase(const std::string& phaseId) const {
    // The first phase with the id wins. The pointer leads into m_downloadPhases, so it must not be
    // kept across a Begin, which replaces that list.
    const auto found = std::ranges::find(m_downloadPhases, phaseId, &DownloadPhase::m_phaseId);
    return found == m_downloadPhases.end() ? nullptr : &*found;
}

BundleGroupState* BundledContentManager::FindGroupState(const std::string& groupId) {
    // Null stands both for groups not built yet and for an unknown id, so callers treat the two
    // alike.
    if (!m_bundleGroupStates) return nullptr;
    const auto found = m_bundleGroupStates->find(groupId);
    return found == m_bundleGroupStates->end() ? nullptr : &found->second;
}

bool BundledContentManager::IsPhaseAvailable(const std::string& phaseId) {
    // Downloading states count too, so a phase that is complete stays available while another one
    // is fetched.
    const bool isWorking = IsIdle() || m_internalState == InternalState::DownloadingBundle ||
                           m_internalState == InternalState::DownloadingPhase;
    const DownloadPhase* const phase = FindPhase(phaseId);
    if (phaseId.empty() || !AreBundleGroupsReady() || !isWorking || !phase) return false;
    // Stops at the first group that is not available, so the groups after it are not refreshed. A
    // phase that requires no group is available.
    return std::ranges::all_of(phase->m_bundleGroupsRequired,
                               [this](const auto& group) { return IsBundleGroupAvailable(group); });
}

bool BundledContentManager::IsBundleGroupAvailable(const std::string& groupId) {
    BundleGroupState* const group = FindGroupState(groupId);
    // Asking is not passive: it refreshes the group's state, which is why these queries are not
    // const.
    return group && group->RefreshState();
}

bool BundledContentManager::IsBundleAvailable(const std::string& bundleName) {
    return AssetBundles::AssetBundleManager::IsAssetBundleLoaded(bundleName);
}

bool BundledContentManager::IsBundleDownloaded(const std::string& bundleName) {
    return AssetBundles::AssetBundleManager::IsBundleDownloaded(bundleName);
}

std::vector<BundleGroupState*> BundledContentManager::GetBundleGroupStates(const std::string& phaseId) {
    std::vector<BundleGroupState*> states;
    for (const DownloadPhase& phase : m_downloadPhases) {
        if (phase.m_phaseId != phaseId) continue;
        for (const std::string& group : phase.m_bundleGroupsRequired) {
            // Unknown groups are left out, so the list can be shorter than the phase's
            // requirements.
            if (BundleGroupState* const state = FindGroupState(group)) states.push_back(state);
        }
    }
    return states;
}

bool BundledContentManager::BundleStatesComplete(const std::vector<BundleGroupState*>& states) {
    // An empty list counts as complete. GetBundleGroupStates gives one for an unknown phase or
    // before the manifest is here, cases in which IsPhaseAvailable says no.
    return std::ranges::all_of(states, &BundleGroupState::RefreshState);
}

// --- Progress

float BundledContentManager::GetPhaseDownloadProgress(const std::string& phaseId, DownloadedBytes& sum) {
    const DownloadPhase* const phase = FindPhase(phaseId);
    // An unknown phase leaves the sum as it came.
    if (!phase) return 0;
    for (const std::string& group : phase->m_bundleGroupsRequired) {
        if (BundleGroupState* const state = FindGroupState(group)) sum += state->GetDownloadProgress();
    }
    // The fraction covers all that the sum holds. A caller that passes in a sum from other phases
    // gets the share over all of them, not of this phase alone.
    return sum.Fraction();
}

float BundledContentManager::GetPhaseDownloadProgress(const std::string& phaseId) {
    DownloadedBytes bytes;
    return GetPhaseDownloadProgress(phaseId, bytes);
}

float BundledContentManager::GetBundleDownloadProgress(const std::string& bundleName, DownloadedBytes& bytes) {
    const auto found = m_bundleStates.find(bundleName);
    // Replaces what the caller had in bytes, unlike the phase version, which adds to it.
    bytes = found == m_bundleStates.end() ? DownloadedBytes() : found->second.GetDownloadProgress();
    return found == m_bundleStates.end() ? 0 : found->second.m_downloadProgress;
}

DownloadedBytes BundledContentManager::BytesOfAllPhases() {
    DownloadedBytes sum;
    // The fractions returned are ignored; only the sum matters. A group required by two phases
    // counts once for each.
    for (const DownloadPhase& phase : m_downloadPhases) GetPhaseDownloadProgress(phase.m_phaseId, sum);
    return sum;
}

std::string BundledContentManager::GetMegabytesPhaseMessage(const std::string& phase) {
    DownloadedBytes bytes;
    GetPhaseDownloadProgress(phase, bytes);
    return MegabytesMessage(bytes);
}

std::string BundledContentManager::MegabytesMessage(DownloadedBytes bytes) {
    // Keeps the highest amount reported so far, so the text does not run backwards: after 12.4 MB,
    // a call with 10 MB still shows 12.4. Phase messages and overall messages share this mark, and
    // Begin sets it to zero.
    m_previousReportedMegs = std::max(m_previousReportedMegs, static_cast<double>(bytes.current) / (1 << 20));
    return QM::Format("{0:F1}MB / {1:F1}MB", m_previousReportedMegs, static_cast<double>(bytes.total) / (1 << 20));
}

// --- Storage

BundledContentManager::StorageSpaceState BundledContentManager::PollStorageSpace(std::int64_t megabytes,
                                                                                 std::int64_t& freeMegabytes) {
    freeMegabytes = services::DiskSpace::FreeMegabytes();
    // The fixed limit goes first and ignores the size of the download. With 40 MB free even 10 MB
    // gives Full; with 120 free, 300 gives Critical; with 300 free, 300 gives OK. Low does not
    // come from here.
    if (freeMegabytes < StorageLowAmount()) return StorageSpaceState::Full;
    return freeMegabytes < megabytes ? StorageSpaceState::Critical : StorageSpaceState::OK;
}

BundledContentManager::StorageSpaceState BundledContentManager::PollStorageSpace(std::int64_t megabytes) {
    std::int64_t freeMegabytes = 0;
    return PollStorageSpace(megabytes, freeMegabytes);
}

BundledContentManager::StorageSpaceState BundledContentManager::GetStorageState(std::int64_t bytes, bool showMessage) {
    // Rounds down: 1.9 MB counts as 1, and below 1 MB only the fixed limit of free space can
    // refuse.
    const std::int64_t megabytes = bytes / (1 << 20);
    const StorageSpaceState state = PollStorageSpace(megabytes);
    if (showMessage) DisplayStorageStateMessageIfNeeded(state, megabytes);
    return state;
}

BundledContentManager::StorageSpaceState BundledContentManager::GetStorageStateForPhase(const std::string& phase,
                                                                                        bool showMessage) {
    DownloadedBytes bytes;
    GetPhaseDownloadProgress(phase, bytes);
    // Compares free space with the full size of the phase, without taking off what is already
    // here.
    return GetStorageState(bytes.total, showMessage);
}

BundledContentManager::StorageSpaceState BundledContentManager::GetStorageStateForBundle(const std::string& bundleName,
                                                                                         bool showMessage) {
    DownloadedBytes bytes;
    GetBundleDownloadProgress(bundleName, bytes);
    return GetStorageState(bytes.total, showMessage);
}

void BundledContentManager::DisplayStorageStateMessageIfNeeded(StorageSpaceState state, std::int64_t megabytes) {
    // One storage dialog at a time: while the callback of an earlier one is alive, further
    // shortages stay silent.
    if (state == StorageSpaceState::OK || !m_storageDialog.expired()) return;
    const std::string id = "STR_USER_ERROR_ASSET_BUNDLES_";
    std::string title = QM::Text::Get(id + "LOW_STORAGE_TITLE"), body;
    if (state == StorageSpaceState::Full) {
        title = QM::Text::Get(id + "STORAGE_CRITICAL_TITLE");
        // The text is given the buffer of 200 MB, not the 50 MB at which Full begins.
        body = QM::Text::GetFormatted(id + "STATE_FULL", StorageLeftBuffer());
    } else {
        body = state == StorageSpaceState::Low ? QM::Text::Get(id + "STATE_LOW")
                                               : QM::Text::GetFormatted(id + "STATE_CRITICAL", megabytes);
    }
    // The callback keeps this alive: a reload drops a dialog without an answer.
    const auto queued = std::make_shared<bool>();
    m_storageDialog = queued;
    UIDialogManager::Instance()->EnqueueInfoDialog(true, title, body, QM::Text::Get("STR_OK"),
                                                   [self = engine::Ref(this), queued](const DialogChoice&) {
                                                       // Allows the next dialog as soon as this one is
                                                       // answered, however long the callback itself is
                                                       // kept. The manager may be gone by then, hence the
                                                       // check.
                                                       if (self) self->m_storageDialog.reset();
                                                   });
}

void BundledContentManager::ShowDataDownloadWarningDialog() {
    UIDialogManager::Instance()->EnqueueDialog_FromDef(DialogDefinition_Info(false, "STR_DATA_DOWNLOAD_WARNING_HEADER",
                                                                             "STR_DATA_DOWNLOAD_WARNING_BODY", "STR_OK",
                                                                             {}, {}, {}, true, false));
}
