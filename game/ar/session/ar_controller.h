#pragma once

#include <optional>

#include "engine/device/awake_screen.h"
#include "engine/objects/component.h"
#include "engine/shown/views/camera.h"
#include "services/ar_kit.h"

// Runs the device's session of augmented reality, and places its room around the game's content: turned, scaled, and so
// that the point of interest is seen at a chosen point of the room. The content itself never moves; the rig does, which
// is the AR camera's parent.
class ARController : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ARController>& type);

    static bool IsSupported() { return services::ARKit::Get().IsSupported(); }  // false: every entry to AR is hidden
    static bool IsRunning() { return services::ARKit::Get().State() == services::ARKit::SessionState::Tracking; }

    // --- The session. It runs while the controller's object is active.
    void StartService();
    void StopService();
    void RestartService();
    void CheckAvailability() { services::ARKit::Get().CheckAvailability(); }
    void WarmUpArSystems();  // once, before the first activation: what is slow about it happens now

    bool BackgroundRendering() const { return m_backgroundRendering; }
    void SetBackgroundRendering(bool value);
    bool HumanBodyEstimation() const { return m_humanBodyEstimation; }
    void SetHumanBodyEstimation(bool value);
    bool PlaneDetection() const { return m_planeDetection; }
    void SetPlaneDetection(bool value) { m_planeDetection = value; }
    bool PointCloud() const { return m_pointCloud; }
    void SetPointCloud(bool value) { m_pointCloud = value; }
    bool LightEstimation() const { return m_lightEstimation; }
    void SetLightEstimation(bool value) { m_lightEstimation = value; }

    // --- Where the content stands in the room. Each is seen at once.
    engine::Vec3 PointOfInterest() const { return m_pointOfInterest; }
    void SetPointOfIntrest(engine::Vec3 interestPoint) { m_pointOfInterest = interestPoint; }
    void AlignWithPointOfInterest(engine::Vec3 position);
    float Scale() const { return m_scale; }
    void SetScale(float value);  // how much smaller the content looks than it is
    engine::Quat Rotation() const { return m_rotation; }
    void SetRotation(engine::Quat value);
    void ResetTrackingTransforms();  // all but the scale

    void OnEnabled() override { StartService(); }
    void OnDisabled() override { StopService(); }
    void OnLateUpdate() override;

private:
    engine::Routine RunSession();
    static engine::Routine EndWarmUp(engine::Ref<ARController> controller);
    engine::Transform* Rig() const;
    void KeepPointOfInterest(engine::Transform& rig, engine::Vec3 inRig);

    engine::Ref<engine::Camera> m_ARCamera;
    bool m_backgroundRendering = true, m_planeDetection = false, m_pointCloud = false, m_lightEstimation = false;
    bool m_humanBodyEstimation = false;
    float m_scale = 1;
    engine::Vec3 m_pointOfInterest;
    engine::Quat m_rotation;

    bool m_sessionStarted = false;
    int m_arActivationCount = 0;                   // starts that reached tracking
    std::optional<int> m_originalTargetFramerate;  // while the service runs, as the next
    engine::AwakeScreen::Held m_awakeScreen;
};
