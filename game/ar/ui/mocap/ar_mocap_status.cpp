/*
 * Turns the body tracker's status into events for content and offers two ways to show it. The
 * controller listens to both the tracker and the mode manager, remembers the last status and
 * raises the event for that status, with or without copying. The helper assets show one object at
 * a time before a background, and the blending looks up a colour and a pulse for each pair of
 * status and copying. These two do not listen themselves; content calls them through their
 * registered operations.
 */
#include "game/ar/ui/mocap/ar_mocap_status.h"

#include <algorithm>

#include "game/ar/model/ar_mode_manager.h"

// --- What content hears

void ARMocapStatusController::Describe(engine::TypeBuilder<ARMocapStatusController>& type) {
    type.Class<engine::Component>("ARMocapStatusController");
    ENGINE_FIELDS(onMocapNotAvailable, onHumanNeverDetected_MocapNotActive, onHumanNeverDetected_MocapActive,
                  onHumanTracked_MocapNotActive, onHumanTracked_MocapActive, onLostTracking_MocapNotActive,
                  onLostTracking_MocapActive, onLostTrackingExtended_MocapNotActive,
                  onLostTrackingExtended_MocapActive);
}

void ARMocapStatusController::OnEnabled() {
    // Content first hears that nothing is available, which is also where it stays on a device
    // without support. Otherwise the present status follows at the end of this method.
    OnMocapNotAvailable();
    if (!ARModeManager::IsInstanceCreated() || !ARModeManager::IsMocapSupported()) return;
    m_statusChanged = ARHumanBodyTracker::OnMocapStatusChanged().Add([this](Status status) { SetStatus(status); });
    m_mocapChanged = ARModeManager::Instance()->OnARMocapActivationChange.Add(
        [this](bool value) { OnARMocapActivationChange(value); });
    // The tracker's event reports changes, so the status that holds already has to be asked for.
    // If it is None, the last status remains NotAvailable from the call above.
    SetStatus(ARHumanBodyTracker::CurrentStatus());
}

void ARMocapStatusController::OnDisabled() {
    ARHumanBodyTracker::OnMocapStatusChanged().Remove(m_statusChanged);
    // The manager may be gone before this component is disabled, so it is asked for again; the
    // tracker's event is static and needs no such check.
    if (ARModeManager::IsInstanceCreated()) ARModeManager::Instance()->OnARMocapActivationChange.Remove(m_mocapChanged);
}

// A value without a branch raises no event and leaves m_lastStatus as it was.
void ARMocapStatusController::SetStatus(Status status) {
    if (status == Status::NotAvailable) OnMocapNotAvailable();
    if (status == Status::HumanNeverDetected) OnHumanNeverDetected();
    if (status == Status::HumanTracked) OnHumanTracked();
    if (status == Status::LostTracking) OnLostTracking();
    if (status == Status::LostTrackingExtended) OnLostTrackingExtended();
}

void ARMocapStatusController::OnARMocapActivationChange(bool /*value*/) {
    // The value is not needed, as Tell asks the manager itself. With HumanTracked as the last
    // status, the start of copying raises onHumanTracked_MocapActive although the tracker reported
    // nothing new.
    SetStatus(m_lastStatus);
}

void ARMocapStatusController::Tell(Status status, const engine::Event<>& whileInactive,
                                   const engine::Event<>& whileActive) {
    // Stored before the event is raised, so a listener that causes a switch of copying makes the
    // new status repeat, not the one before it.
    m_lastStatus = status;
    const bool isActive = ARModeManager::IsInstanceCreated() && ARModeManager::Instance()->IsMocapActive();
    (isActive ? whileActive : whileInactive).Raise();
}

void ARMocapStatusController::OnMocapNotAvailable() {
    // The same event stands for both cases, since copying makes no difference here.
    Tell(Status::NotAvailable, onMocapNotAvailable, onMocapNotAvailable);
}

void ARMocapStatusController::OnHumanNeverDetected() {
    Tell(Status::HumanNeverDetected, onHumanNeverDetected_MocapNotActive, onHumanNeverDetected_MocapActive);
}

void ARMocapStatusController::OnHumanTracked() {
    Tell(Status::HumanTracked, onHumanTracked_MocapNotActive, onHumanTracked_MocapActive);
}

void ARMocapStatusController::OnLostTracking() {
    Tell(Status::LostTracking, onLostTracking_MocapNotActive, onLostTracking_MocapActive);
}

void ARMocapStatusController::OnLostTrackingExtended() {
    Tell(Status::LostTrackingExtended, onLostTrackingExtended_MocapNotActive, onLostTrackingExtended_MocapActive);
}

// --- What it shows

void ARMocapStatusHelperAssets::Describe(engine::TypeBuilder<ARMocapStatusHelperAssets>& type) {
    type.Class<engine::Component>("ARMocapStatusHelperAssets");
    ENGINE_FIELDS(m_backgroundAssets, m_assetList);
    type.Operation("TurnOffHelperAssets", &ARMocapStatusHelperAssets::TurnOffHelperAssets);
    type.Operation("ActivateHelperAsset", &ARMocapStatusHelperAssets::ActivateHelperAsset);
}

void ARMocapStatusHelperAssets::TurnOffHelperAssets() {
    // Reaches just the objects in the list; one that is activated without being listed stays on.
    for (const engine::Ref<engine::SceneObject>& asset : m_assetList) {
        if (asset) asset->SetActive(false);
    }
    if (m_backgroundAssets) m_backgroundAssets->SetActive(false);
}

void ARMocapStatusHelperAssets::ActivateHelperAsset(engine::Ref<engine::SceneObject> asset) {
    // Everything goes off first, which keeps two statuses from showing at once. An empty reference
    // then leaves the background alone visible.
    TurnOffHelperAssets();
    if (m_backgroundAssets) m_backgroundAssets->SetActive(true);
    if (asset) asset->SetActive(true);
}

void MocapStatusVisualSetup::Describe(engine::TypeBuilder<MocapStatusVisualSetup>& type) {
    type.Record("MocapStatusVisualSetup");
    ENGINE_FIELDS(status, mocapActive, color, animated);
}

void ARMocapStatusVisualBlending::Describe(engine::TypeBuilder<ARMocapStatusVisualBlending>& type) {
    using This = ARMocapStatusVisualBlending;
    type.Class<engine::Component>("ARMocapStatusVisualBlending");
    ENGINE_FIELDS(m_statusSetupList, m_colorTween, m_animator);
    // The operations carry the names of the controller's events, apart from the first letter's
    // case. A new status needs its counterpart in both places.
    type.Operation("OnMocapNotAvailable", &This::OnMocapNotAvailable);
    type.Operation("OnHumanNeverDetected_MocapNotActive", &This::OnHumanNeverDetected_MocapNotActive);
    type.Operation("OnHumanNeverDetected_MocapActive", &This::OnHumanNeverDetected_MocapActive);
    type.Operation("OnHumanTracked_MocapNotActive", &This::OnHumanTracked_MocapNotActive);
    type.Operation("OnHumanTracked_MocapActive", &This::OnHumanTracked_MocapActive);
    type.Operation("OnLostTracking_MocapNotActive", &This::OnLostTracking_MocapNotActive);
    type.Operation("OnLostTracking_MocapActive", &This::OnLostTracking_MocapActive);
    type.Operation("OnLostTrackingExtended_MocapNotActive", &This::OnLostTrackingExtended_MocapNotActive);
    type.Operation("OnLostTrackingExtended_MocapActive", &This::OnLostTrackingExtended_MocapActive);
}

MocapStatusVisualSetup ARMocapStatusVisualBlending::GetVisualDataFromStatus(Status status, bool mocapActive) const {
    // Both parts must match: a setup for LostTracking without copying does not serve LostTracking
    // with copying, which then gets the transparent fallback.
    const auto found = std::ranges::find_if(m_statusSetupList, [&](const MocapStatusVisualSetup& setup) {
        return setup.status == status && setup.mocapActive == mocapActive;
    });
    return found != m_statusSetupList.end() ? *found : MocapStatusVisualSetup{status, mocapActive, {0, 0, 0, 0}, false};
}

void ARMocapStatusVisualBlending::BlendToVisualState(Status status, bool mocapActive) {
    const MocapStatusVisualSetup look = GetVisualDataFromStatus(status, mocapActive);
    // Tween and animator are independent, so content may have one without the other.
    if (m_colorTween) m_colorTween->BlendFromCurrentToNewEndColor(look.color);
    if (m_animator) m_animator->SetBool("active", look.animated);
}
