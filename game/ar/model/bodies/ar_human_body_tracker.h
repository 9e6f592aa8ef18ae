#pragma once

#include <set>
#include <string>

#include "engine/types/event.h"
#include "game/ar/model/bodies/bone_controller.h"

// How well the person before the camera is followed.
enum class ARMocapStatus {
    NotAvailable,
    HumanNeverDetected,
    HumanTracked,
    LostTracking,
    LostTrackingExtended,
    None,
};
const engine::EnumTable& EnumTableOf(ARMocapStatus);

// Decides from the device's reports whether somebody is there for good, and lets the unit that the details show follow.
class ARHumanBodyTracker : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ARHumanBodyTracker>& type);
    using Status = ARMocapStatus;

    static engine::Event<Status>& OnMocapStatusChanged();
    static Status CurrentStatus();  // of the one that was enabled last

    void OnEnabled() override;
    void OnLateUpdate() override;
    void OnDisabled() override;

private:
    using Body = services::ARKit::Body;

    void OnBodiesChanged(const services::ARKit::BodyChanges& changes);
    void OnUpdated(const Body& body);
    bool HasFoundUserToTrack(const Body& body);
    void BeginMonitoring();
    void Reset();
    void SetStatus(Status status);
    void OnARMocapActivationChange(bool value);

    float m_timeTrackedBeforePassingInfo = 1;  // seconds, like the others
    int m_numberOfSamplesBeforePassingInfo = 30;
    float m_timeSinceLastUpdateBeforeError = 1, m_timeSinceLastUpdateExtendedError = 5;

    std::set<std::string> m_knownBodies;
    std::string m_prevTrackableId;
    double m_timeStamp_start = 0, m_timeStamp_recent = 0;
    int m_sampleCount = 0;  // reports of this person since monitoring began
    int m_successfulTrackedFramesCount = 0;
    bool m_triggerFirst = false;  // the next report begins as with somebody new

    engine::Event<const services::ARKit::BodyChanges&>::Token m_bodies{};
    engine::Event<bool>::Token m_mocap{};
};
