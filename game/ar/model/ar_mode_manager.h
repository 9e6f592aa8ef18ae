#pragma once

#include <memory>
#include <optional>
#include <string>

#include "game/ar/model/ar_dialogs.h"
#include "game/ar/model/ar_mode_settings.h"
#include "game/ar/session/ar_controller.h"
#include "game/ar/session/ar_view.h"
#include "game/core/messages/listening.h"
#include "game/core/services/singleton.h"
#include "game/online/session/blocking_spinner.h"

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

    // --- Switching. The events tell how it ended. A request during a switch is dropped; but whoever switches off ends
    // a switching on.
    void SetArActive(bool active, ARState startState);
    void ToggleArActive(ARState startState) { SetArActive(!IsARActive(), startState); }
    void EnableAR() { SetArActive(true, ARState::SearchingForPlane); }
    void DisableAR() { SetArActive(false, ARState::SearchingForPlane); }
    bool IsARActive() const { return ARView::IsOn(); }
    bool IsArActivationRunning() const { return !m_switching.expired(); }

    engine::Event<bool>& OnARModeChanged = ARView::Instance().OnARModeChanged;
    engine::Event<ARState> OnARModeStateChanged;                      // while a surface is searched for, in every frame
    engine::Event<bool> OnARSharedMultiplayerDialogVisibilitySwitch;  // the local match's dialog is to show, or to hide
    engine::Event<bool> OnARMocapActivationChange;

    // --- Placing the content
    ARState PlacementState() const { return m_arState; }
    bool IsPlacing() const;                                            // a surface is being searched for
    float GetNormalisedPlaneSelectionProgress() const;                 // until the surface counts as chosen
    float GetNormalisedPlaneItemPlaceProgress() const;                 // from then on
    engine::Quat GetPlaneRotation() const { return m_planeRotation; }  // of the surface last seen
    float SetScale(float normalisedValue);                             // 0 to 1; answers the controller's scale
    float GetNormalisedScale() const;

    // --- Cameras and scene
    engine::Camera* CurrentCamera() const { return ARView::CurrentCamera(); }
    engine::Camera* ARCamera() const { return m_arCamera.Get(); }
    ARController* GetArController() const { return m_arController.Get(); }
    static ARController* Controller() { return IsInstanceCreated() ? Instance()->GetArController() : nullptr; }
    const ARModeSettings* GetARModeSettings() const { return m_sceneSettings ? &*m_sceneSettings : nullptr; }
    void SetARModeSettings(ARModeSettings settings);  // while it is on, they take over at once
    void AllowARPostFX(bool allow);
    bool GetFullArEnvironmentAvailable() const { return m_fullArEnvironmentAvailable; }
    void SetFullArEnvironmentAvailable(bool available) { m_fullArEnvironmentAvailable = available; }
    bool IsShowingNormalAREnvironment() const { return ARView::Instance().showsNormalEnvironment; }
    void SetShowingNormalAREnvironment(bool shown);
    bool ShowingReplayUI() const { return m_showingReplayUI; }
    void SetShowingReplayUI(bool shown) { m_showingReplayUI = shown; }

    // --- The local match
    WorldMapManager* GetWorldMapManager() const { return m_arWorldMapManager.Get(); }
    engine::Transform* GetSelectedWorldPivotProxy() const {
        return m_selectedWorldPivotProxy.Get();
    }  // marks the place
    void OnWorldScanComplete(bool loadedFromCache);
    void OnWorldMatchComplete();
    void SwitchRenderSettingsForGameplay();

    // --- The unit that the details show
    static bool IsMocapSupported() { return services::ARKit::Get().IsMocapSupported(); }
    bool IsMocapActive() const { return m_mocapEnabled; }  // it copies the person before the camera
    void StartArMocap(bool value);
    void ToggleArMocap() { StartArMocap(!m_mocapEnabled); }
    BoneController* GetCurrentCharacterARMocapBoneController() const;  // none while another screen is shown
    const std::string& ImageNameToAttachToShareMessage() const { return m_shareFooterTextureName; }

    // --- Dialogs
    void ShowFrontEndDialog();
    void CloseFrontEndDialog();
    void ShowShareExperienceDialog();
    void CloseShareExperienceDialog();
    void ShowMocapInstructionsDialog();
    void CloseMocapInstructionsDialog();  // and the unit follows
    void ShowUnitViewerInstructionsDialog(bool fromButton);

    static bool IsFtueMatch();  // a lesson: there is no AR in one

    // --- The system's prompt for the camera
    void VerifyCameraPermission();                                           // the camera may be used
    void CameraPermissionCallback(const std::string& permissionWasGranted);  // only "false" refuses

    void OnCreated() override;
    void OnUpdate() override;
    void OnDestroyed() override;

private:
    // --- Switching
    engine::Routine SwitchOn(ARState startState);
    engine::Routine SwitchOff();
    void SwitchOffNow();
    void AskForCamera();
    bool IsOffered() const;
    engine::Routine MakePivotProxy();
    void Enter(ARState startState);
    void Leave();
    void ShowRig(bool shown) const;
    void TakeFromScene();
    void GiveBackToScene();
    void ShowNormalCamera(bool shown) const;
    void HideMarkers() const;
    void SetState(ARState state);

    // --- Placing
    void SearchForPlane();
    void ScanWorld();
    void OnPlaceItem(engine::Vec3 point);
    void ReportFailedPlacement(const std::string& trail);
    void PlaceMarker(engine::Vec3 point, std::string& trail);
    void PlaceContent(engine::Vec3 point, std::string& trail);
    void ShowMarker(engine::Vec3 point, engine::Vec3 eulerAngles) const;
    void BeginGameplayView() const;

    // --- The battle on the table
    void OnArenaLoadingComplete();
    void ShowArenaScene();
    engine::Routine LoadArenaScene();
    void OnFullEnvironmentToggle();
    void OnToggleReplayUI();

    // --- Set in content
    std::string m_shareFooterTextureName;
    engine::Ref<ARController> m_arController;
    engine::Ref<WorldMapManager> m_arWorldMapManager;
    engine::Ref<engine::SceneObject> m_arRoot;
    engine::Ref<engine::Camera> m_arCamera;
    float m_planeHoverTimeToSelect = 3, m_planeTimeToPlaceItem = 2, m_worldScanningTime = 10;  // seconds
    float m_unitViewerInstructionsDisplayDelay = 0.5f;
    int m_arPlaneSearchLayerMask = 0, m_arGameplayLayerMask = -1;  // what the AR camera sees
    engine::Ref<engine::SceneObject> m_soloArControlsParent;

    // --- Switching
    std::weak_ptr<const bool> m_switching;  // on? Alive as long as the routine
    engine::RoutineHandle m_switchRoutine;
    std::optional<ARModeSettings> m_sceneSettings;
    engine::Ref<engine::SceneObject> m_ownPivot;  // for scenes that name none
    std::optional<int> m_originalUiCameraLayerMask;
    bool m_waitingForCameraPermissionCallback = false, m_hasCameraPermission = false;

    // --- Placing
    ARState m_arState = ARState::Idle;
    float m_planeHoverTimeCounter = 0, m_worldScanningTimeCounter = 0;
    engine::Quat m_planeRotation;
    engine::Ref<engine::Transform> m_selectedWorldPivotProxy;
    bool m_sentPlaceItemError = false;  // since it was switched on
    bool m_arUsedThisMatch = false;
    engine::RoutineHandle m_arenaSceneLoad;

    bool m_mocapEnabled = false;
    bool m_fullArEnvironmentAvailable = false;
    bool m_showingReplayUI = true;

    OpenDialog<DialogInstance_ARFrontEndOptions> m_dialogInstance;
    OpenDialog<DialogInstance_ARShareExperience> m_shareDialogInstance;
    OpenDialog<DialogInstance_ARMocapInstructions> m_mocapDialogInstance;
    OpenDialog<DialogInstance_ARUnitViewerInstructions> m_unitViewerInstructionsDialogInstance;
    QM::Listening m_listening;
};
