/*
 * Adds up the unscaled seconds that a match spends loading, and gathers small JSON notes on states
 * and scenes that were slow or failed, until one report takes them to the backend. The time grows
 * only in PerformOperation, while the notes wait in a queue that sending empties.
 * BeginPerformOperation sets the time back but leaves the queue alone, so notes that were not sent
 * go out with the next report.
 */
#include "game/appflow/states/loading_gameplay_provider.h"

#include "engine/time/clock.h"
#include "game/appflow/bundles/rules/bundle_contents.h"
#include "game/core/settings/settings.h"
#include "game/match/flow/game_manager.h"
#include "game/online/providers/client_compatibility_provider.h"
#include "game/online/requests/log_requests.h"
#include "game/online/requests/request_tracker.h"
#include "game/online/requests/server_time.h"
#include "game/online/session/game_server_backend.h"

namespace {

// Tenths of a microsecond since the year 1601 began.
std::int64_t FileTime(std::int64_t unixMilliseconds) {
    constexpr std::int64_t c_millisecondsBefore1970 = 11'644'473'600'000;
    // Unix time 0 becomes 116'444'736'000'000'000, as a millisecond holds 10'000 of these units.
    return (unixMilliseconds + c_millisecondsBefore1970) * 10'000;
}

}  // namespace

void LoadingGameplayProvider::Describe(engine::TypeBuilder<LoadingGameplayProvider>& type) {
    type.Class<Provider>("LoadingGameplayProvider");
}

bool LoadingGameplayProvider::ShouldRun() const {
    // The check for the instance has to come first, because the last condition goes through it.
    return GameManager::IsInstanceValid() && ClientCompatibilityProvider::IsAuthenticatedAndCompatible() &&
           GameManager::Instance()->IsInLoadState();
}

void LoadingGameplayProvider::PerformOperation() {
    m_loadTime += engine::Clock::UnscaledDeltaTime();
}

void LoadingGameplayProvider::LogStateTakingLong(const std::string& state) {
    m_queuedStateLogs.emplace_back()["longTimeInState"] = state;
}

void LoadingGameplayProvider::LogLongLoadingState(const std::string& state, float time) {
    services::Json& entry = m_queuedStateLogs.emplace_back();
    entry["finishedLongState"] = state;
    entry["stateTime"] = time;
}

void LoadingGameplayProvider::LogLongLoadingState(const std::string& state, float time, const std::string& sceneID) {
    services::Json& entry = m_queuedStateLogs.emplace_back();
    entry["longStateFinished"] = state;
    entry["stateTime"] = time;
    entry["loadingScene"] = sceneID;
}

void LoadingGameplayProvider::LogFailedToLoadScene(const std::string& sceneID) {
    m_queuedStateLogs.emplace_back()["failedScene"] = sceneID;
}

void LoadingGameplayProvider::SendGameplayLoadingLog(float retries, bool success, const std::string& artScene) {
    services::Json log;
    log["success"] = success;
    log["userId"] = GameServerBackend::Instance()->UserId();
    log["scene"] = artScene;
    log["totalTime"] = m_loadTime;
    // The exchange empties the queue before its entries are moved into the log, so no note is
    // reported twice.
    for (services::Json& entry : std::exchange(m_queuedStateLogs, {})) log["stateInfo"].Add(std::move(entry));
    // A success at the first attempt sends the short report. Versions, retries and the time of day
    // go along only after a retry or a failure.
    if (retries > 0 || !success) {
        log["bundleVer"] = BundleContents_QM::Instance()->VersionString();
        log["appVer"] = QM::Settings::Instance().ReleaseVersion;
        log["totalRetries"] = retries;
        // Without a valid server time the stamp is left out.
        if (ServerTime::IsServerTimeValid()) log["ts"] = FileTime(ServerTime::UnixMillisecondsNow());
    }
    GSRequestTracker::Send(LogLoadingGameplayRequest(std::move(log)));
}
