/*
 * Turns the stream of body reports into one status and hands confirmed reports to the shown unit's
 * BoneController. A report passes from OnBodiesChanged through OnUpdated to HasFoundUserToTrack,
 * which wants the same body for long enough and often enough; OnLateUpdate lowers the status again
 * when reports stop. Status and event live in process-wide state, so they can be read and
 * subscribed to without a tracker at hand.
 */
#include "game/ar/model/bodies/ar_human_body_tracker.h"

#include <utility>

#include "engine/base/process_state.h"
#include "engine/time/clock.h"
#include "game/ar/model/ar_mode_manager.h"

const engine::EnumTable& EnumTableOf(ARMocapStatus) {
    // The numbers repeat the enum's order by hand, so a status that is added or moved there must
    // be changed here too.
    static constexpr engine::EnumMember members[] = {{"NotAvailable", 0},         {"HumanNeverDetected", 1},
                                                     {"HumanTracked", 2},         {"LostTracking", 3},
                                                     {"LostTrackingExtended", 4}, {"None", 5}};
    static constexpr engine::EnumTable table{"ARMocapStatus", members};
    return table;
}

namespace {

struct Tracking {
    ARMocapStatus status = ARMocapStatus::HumanNeverDetected;
    engine::Event<ARMocapStatus> changed;
};

double Now() {
    return engine::Clock::SinceStartUnscaled();
}

}  // namespace

void ARHumanBodyTracker::Describe(engine::TypeBuilder<ARHumanBodyTracker>& type) {
    type.Class<engine::Component>("ARHumanBodyTracker");
    ENGINE_FIELDS(m_timeTrackedBeforePassingInfo, m_numberOfSamplesBeforePassingInfo, m_timeSinceLastUpdateBeforeError,
                  m_timeSinceLastUpdateExtendedError);
}

engine::Event<ARMocapStatus>& ARHumanBodyTracker::OnMocapStatusChanged() {
    return engine::ProcessState<Tracking>().changed;
}

ARMocapStatus ARHumanBodyTracker::CurrentStatus() {
    return engine::ProcessState<Tracking>().status;
}

void ARHumanBodyTracker::SetStatus(Status status) {
    // The new status is stored before the event is raised, so a listener that asks CurrentStatus
    // sees it. Setting the same status again raises nothing.
    if (std::exchange(engine::ProcessState<Tracking>().status, status) != status) OnMocapStatusChanged().Raise(status);
}

void ARHumanBodyTracker::OnEnabled() {
    m_bodies = services::ARKit::Get().OnBodiesChanged.Add(
        [this](const services::ARKit::BodyChanges& changes) { OnBodiesChanged(changes); });
    if (ARModeManager::IsInstanceCreated()) {
        m_mocap = ARModeManager::Instance()->OnARMocapActivationChange.Add(
            [this](bool value) { OnARMocapActivationChange(value); });
    }
    Reset();
}

void ARHumanBodyTracker::OnDisabled() {
    services::ARKit::Get().OnBodiesChanged.Remove(m_bodies);
    if (ARModeManager::IsInstanceCreated()) ARModeManager::Instance()->OnARMocapActivationChange.Remove(m_mocap);
    Reset();
}

void ARHumanBodyTracker::Reset() {
    SetStatus(Status::HumanNeverDetected);
    m_prevTrackableId.clear();
    m_timeStamp_start = m_timeStamp_recent = 0;
    m_sampleCount = m_successfulTrackedFramesCount = 0;
}

// --- Reports

void ARHumanBodyTracker::OnBodiesChanged(const services::ARKit::BodyChanges& changes) {
    // Added bodies come first and removed ones last, so a body that is also updated in the same
    // report still counts.
    for (const Body& body : changes.added) m_knownBodies.insert(body.id);
    for (const Body& body : changes.updated) {
        if (m_knownBodies.contains(body.id)) OnUpdated(body);
    }
    for (const Body& body : changes.removed) m_knownBodies.erase(body.id);
}

void ARHumanBodyTracker::OnUpdated(const Body& body) {
    if (HasFoundUserToTrack(body)) {
        ++m_successfulTrackedFramesCount;
        BoneController* const rig = ARModeManager::IsInstanceCreated()
                                        ? ARModeManager::Instance()->GetCurrentCharacterARMocapBoneController()
                                        : nullptr;
        const bool isFollowing = rig && rig->IsActiveAndEnabled();
        // Worked out before SetStatus, which would hide that the person is new. m_triggerFirst is
        // used up only if a rig follows and the status was already HumanTracked; otherwise it
        // waits for a later report.
        const bool isNew =
            isFollowing && (CurrentStatus() != Status::HumanTracked || std::exchange(m_triggerFirst, false));
        SetStatus(Status::HumanTracked);
        if (isFollowing) rig->RecordBodyPose(body, isNew);
    }
    // Must come after the check, which compares with the previous id and clears it when monitoring
    // restarts.
    m_prevTrackableId = body.id;
    m_timeStamp_recent = Now();
}

void ARHumanBodyTracker::BeginMonitoring() {
    m_prevTrackableId.clear();
    m_timeStamp_start = Now();
    m_sampleCount = 1;
}

// After a second of enough reports. Somebody who is reported too seldom never gets there.
bool ARHumanBodyTracker::HasFoundUserToTrack(const Body& body) {
    const bool isFirst = CurrentStatus() != Status::HumanTracked && m_sampleCount == 0;
    if (isFirst || body.id != m_prevTrackableId) {
        BeginMonitoring();
        return false;
    }
    ++m_sampleCount;
    if (Now() - m_timeStamp_start <= m_timeTrackedBeforePassingInfo) return false;
    // With the defaults, 60 reports a second pass soon after the first second, with about 61
    // samples. At 20 a second there are only about 21, and the count starts over. Once passed, the
    // window stays open, so the same body is accepted at once after a loss.
    if (m_sampleCount > m_numberOfSamplesBeforePassingInfo) return true;
    BeginMonitoring();
    return false;
}

void ARHumanBodyTracker::OnLateUpdate() {
    // Both limits count from the last report, so by default they fall at 1 and 5 seconds, not 1
    // and 6. The return allows one step per frame: after a long stall, listeners still get
    // LostTracking before LostTrackingExtended.
    const double silence = Now() - m_timeStamp_recent;
    if (CurrentStatus() == Status::HumanTracked && silence > m_timeSinceLastUpdateBeforeError)
        return SetStatus(Status::LostTracking);
    if (CurrentStatus() == Status::LostTracking && silence > m_timeSinceLastUpdateExtendedError)
        SetStatus(Status::LostTrackingExtended);
}

void ARHumanBodyTracker::OnARMocapActivationChange(bool value) {
    // Somebody already tracked raises no status change, so the rig has to be told to take its
    // start values again.
    if (value && CurrentStatus() == Status::HumanTracked) m_triggerFirst = true;
    if (m_successfulTrackedFramesCount == 0) SetStatus(Status::HumanNeverDetected);
}
