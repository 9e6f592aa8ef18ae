#pragma once

#include <optional>
#include <string>

#include "game/ar/model/ar_mode_settings.h"
#include "game/ar/session/ar_controller.h"
#include "game/ar/session/ar_view.h"
#include "game/core/services/singleton.h"

class BoneController;
class WorldMapManager;

// Switches augmented reality on and off, and puts the battle, or the unit that the details show, on a surface of the
// room. Who only wants to know whether it is on asks ARView.
class ARModeManager : public QM::SceneSingleton<ARModeManager> {
public:
    static void Describe(engine::TypeBuilder<ARModeManager>& type);

    enum class ARState {
        Idle,
        SearchingForPlane,  // the middle of the view is on no surface
        HoveringOnPlane,
        PlaneSelected,  // soon the content stands there
        ItemPlaced,
        WorldScan,  // the host of a local match looks about,
        WorldScanComplete,
        WorldMatch,  // and the guest finds the same place
        WorldMatchComplete,
    };

    // --- Switching. The events tell how it ended; a request during a switch is dropped.
    void SetArActive(bool active, ARState startState);
    void ToggleArActive(ARState startState) { SetArActive(!IsARActive(), startState); }
    void EnableAR() { SetArActive(true, ARState::SearchingForPlane); }
    void DisableAR() { SetArActive(false, ARState::SearchingForPlane); }
    bool IsARActive() const { return ARView::IsOn(); }
    bool IsArActivationRunning() const { return false; }

    engine::Event<bool>& OnARModeChanged = ARView::Instance().OnARModeChanged;
    engine::Event<ARState> OnARModeStateChanged;                      // while a surface is searched for, in every frame
    engine::Event<bool> OnARSharedMultiplayerDialogVisibilitySwitch;  // the local match's dialog is to show, or to hide
    engine::Event<bool> OnARMocapActivationChange;

    // --- Placing the content
    ARState PlacementState() const { return m_arState; }
    bool IsPlacing() const;                                          // a surface is being searched for
    float GetNormalisedPlaneSelectionProgress() const { return 0; }  // until the surface counts as chosen
    float GetNormalisedPlaneItemPlaceProgress() const { return 0; }  // from then on
    engine::Quat GetPlaneRotation() const { return {}; }             // of the surface last seen
    float SetScale(float /*normalisedValue*/) { return 1; }          // 0 to 1; answers the controller's scale
    float GetNormalisedScale() const { return 0; }

    // --- Cameras and scene
    engine::Camera* CurrentCamera() const { return ARView::CurrentCamera(); }
    engine::Camera* ARCamera() const { return ARView::Instance().arCamera.Get(); }
    ARController* GetArController() const { return m_arController.Get(); }
    const ARModeSettings* GetARModeSettings() const { return m_sceneSettings ? &*m_sceneSettings : nullptr; }
    void SetARModeSettings(ARModeSettings settings);
    void AllowARPostFX(bool /*allow*/) {}
    bool GetFullArEnvironmentAvailable() const { return m_fullArEnvironmentAvailable; }
    void SetFullArEnvironmentAvailable(bool available) { m_fullArEnvironmentAvailable = available; }
    bool IsShowingNormalAREnvironment() const { return ARView::Instance().showsNormalEnvironment; }
    void SetShowingNormalAREnvironment(bool shown) { ARView::Instance().showsNormalEnvironment = shown; }
    bool ShowingReplayUI() const { return m_showingReplayUI; }
    void SetShowingReplayUI(bool shown) { m_showingReplayUI = shown; }

    // --- The local match
    WorldMapManager* GetWorldMapManager() const { return m_arWorldMapManager.Get(); }
    engine::Transform* GetSelectedWorldPivotProxy() const { return nullptr; }  // marks the chosen place
    void OnWorldScanComplete(bool /*loadedFromCache*/) {}
    void OnWorldMatchComplete() {}
    void SwitchRenderSettingsForGameplay() {}

    // --- The unit that the details show
    static bool IsMocapSupported() { return services::ARKit::Get().IsMocapSupported(); }
    bool IsMocapActive() const { return m_mocapEnabled; }  // it copies the person before the camera
    void StartArMocap(bool value);
    void ToggleArMocap() { StartArMocap(!m_mocapEnabled); }
    BoneController* GetCurrentCharacterARMocapBoneController() const;  // none while another screen is shown
    const std::string& ImageNameToAttachToShareMessage() const { return m_shareFooterTextureName; }

    // --- Dialogs
    void ShowFrontEndDialog() {}
    void CloseFrontEndDialog() {}
    void ShowShareExperienceDialog() {}
    void CloseShareExperienceDialog() {}
    void ShowMocapInstructionsDialog() {}
    void CloseMocapInstructionsDialog() {}  // and the unit follows
    void ShowUnitViewerInstructionsDialog(bool /*fromButton*/) {}

    static bool IsFtueMatch();  // a lesson: there is no AR in one

    // The answer to the system's prompt: only "false" refuses.
    void CameraPermissionCallback(const std::string& /*permissionWasGranted*/) {}

    void OnCreated() override { OnAwake(this); }

private:
    std::string m_shareFooterTextureName;
    engine::Ref<ARController> m_arController;
    engine::Ref<WorldMapManager> m_arWorldMapManager;

    ARState m_arState = ARState::Idle;
    std::optional<ARModeSettings> m_sceneSettings;
    bool m_mocapEnabled = false;
    bool m_fullArEnvironmentAvailable = false;
    bool m_showingReplayUI = true;
};
