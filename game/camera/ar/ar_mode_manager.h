#pragma once

#include "engine/shown/views/camera.h"
#include "engine/types/event.h"
#include "game/core/services/singleton.h"

// Whether the arena is seen in augmented reality, and through which camera. No scene holds one yet: it is always off.
class ARModeManager : public QM::SceneSingleton<ARModeManager> {
public:
    static void Describe(engine::TypeBuilder<ARModeManager>& type) {
        type.Class<QM::SceneSingleton<ARModeManager>>("ARModeManager");
    }

    static bool IsOn() { return IsInstanceCreated() && Instance()->IsARActive(); }
    bool IsARActive() const { return m_isARActive; }
    void SetIsARActive(bool active) { m_isARActive = active; }
    bool IsMocapActive() const { return m_isMocapActive; }  // a model follows the body before the camera
    void StartArMocap(bool value) { m_isMocapActive = value; }
    enum class ARState { Off, SearchingForPlane };
    void ToggleArActive(ARState /*beginWith*/) {}
    bool IsArActivationRunning() const { return false; }
    bool IsPlacing() const { return false; }  // the player is choosing where the arena stands
    bool ShowingReplayUI() const { return true; }
    bool GetFullArEnvironmentAvailable() const { return false; }
    engine::Camera* CurrentCamera() const { return engine::Camera::Main(); }

    engine::Event<> OnARModeChanged;

    void OnCreated() override { OnAwake(this); }

private:
    bool m_isARActive = false;
    bool m_isMocapActive = false;
};
