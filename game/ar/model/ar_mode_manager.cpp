/*
 * Switches augmented reality on and off, through one routine at a time. SetArActive starts
 * SwitchOn, which waits for leave to use the camera, loads a marker and calls Enter, or SwitchOff,
 * which comes down to Leave. What Enter takes from the scene, such as the UI camera's layers,
 * Leave gives back. The scene must first hand in its cameras and pivot through SetARModeSettings,
 * or AR is not offered. ARView holds the state that is shared with other code.
 */
#include "game/ar/model/ar_mode_manager.h"

#include <cmath>

#include "engine/content/content.h"
#include "engine/objects/layers.h"
#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/ar/model/ar_event.h"
#include "game/ar/model/ar_unit_details.h"
#include "game/ar/model/bodies/bone_controller.h"
#include "game/ar/model/local_match/ar_local_multiplayer_manager.h"
#include "game/ar/model/local_match/world_map_manager.h"
#include "game/ar/model/sharing/remote_usdz_provider.h"
#include "game/ar/session/ar_messages.h"
#include "game/camera/post/post_fx_manager.h"
#include "game/core/messages/application_messages.h"
#include "game/match/flow/game_manager.h"
#include "game/platform/performance/performance_manager.h"
#include "game/player/catalogue/unit_definition.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/ui_surroundings.h"

void ARModeManager::Describe(engine::TypeBuilder<ARModeManager>& type) {
    type.Class<QM::SceneSingleton<ARModeManager>>("ARModeManager");
    ENGINE_FIELDS(m_shareFooterTextureName, m_arController, m_arWorldMapManager, m_arRoot, m_arCamera,
                  m_planeHoverTimeToSelect, m_planeTimeToPlaceItem, m_worldScanningTime,
                  m_unitViewerInstructionsDisplayDelay, m_soloArControlsParent);
    type.Field<engine::LoadLayerMask>("m_arPlaneSearchLayerMask", &ARModeManager::m_arPlaneSearchLayerMask);
    type.Field<engine::LoadLayerMask>("m_arGameplayLayerMask", &ARModeManager::m_arGameplayLayerMask);
}

// --- Its life

void ARModeManager::OnCreated() {
    OnAwake(this);
    ARView::Instance().arCamera = m_arCamera;
    m_listening.To(Messages::OnArenaLoadingComplete, this, &ARModeManager::OnArenaLoadingComplete);
    m_listening.To(Messages::OnARFullEnvironmentToggle, this, &ARModeManager::OnFullEnvironmentToggle);
    m_listening.To(Messages::OnARToggleReplayUI, this, &ARModeManager::OnToggleReplayUI);
    m_listening.To(Messages::OnReloadGame, this, &ARModeManager::DisableAR);  // whatever was on its way
    DisableAR();
    if (m_arRoot) {
        m_arRoot->SetActive(true);  // so that what lies there is created now, and not when somebody waits for it
        m_arRoot->SetActive(false);
    }
    if (m_arController) m_arController->CheckAvailability();
}

// No routine starts any more.
void ARModeManager::OnDestroyed() {
    SwitchOffNow();
    m_listening.Stop();
    SceneSingleton::OnDestroyed();
}

void ARModeManager::SetState(ARState state) {
    m_arState = state;
    OnARModeStateChanged.Raise(state);
}

// --- Switching

void ARModeManager::SetArActive(bool active, ARState startState) {
    // The mark can be locked only while a switching routine still holds it, and its value tells
    // the direction. A request to switch on is dropped during either. One to switch off is dropped
    // during SwitchOff, but during SwitchOn, say while the camera prompt is up, it stops the
    // routine and takes its place.
    if (const std::shared_ptr<const bool> on = m_switching.lock()) {
        if (active || !*on) return;
        StopRoutine(m_switchRoutine);
    }
    if (active) RemoteUSDZProvider::RequestUSDZ();
    // An inactive object runs no routines. Switching off is then done at once, without the second
    // of rest, and switching on does not happen.
    if (sceneObject().IsActiveInHierarchy()) {
        m_switchRoutine = StartRoutine(active ? SwitchOn(startState) : SwitchOff());
    } else if (!active) {
        SwitchOffNow();
    }
}

// The mark lives as long as the routine, so SetArActive turns requests away for one more second
// after the switch itself is done.
engine::Routine ARModeManager::SwitchOff() {
    const auto mark = std::make_shared<const bool>(false);
    m_switching = mark;
    SwitchOffNow();
    co_await engine::RealSeconds{1};
}

// The event is raised even if AR was not on, as after a refused camera, so listeners must bear
// hearing false twice.
void ARModeManager::SwitchOffNow() {
    if (IsARActive()) Leave();
    OnARModeChanged.Raise(false);
}

engine::Routine ARModeManager::SwitchOn(ARState startState) {
    const auto mark = std::make_shared<const bool>(true);
    m_switching = mark;
    SendArEvent("ArActivationStarted");
    m_sentPlaceItemError = false;
    AskForCamera();
    // Either callback lowers the flag. Before that, m_hasCameraPermission still holds the answer
    // to an earlier request, or none.
    co_await engine::Until{[this] { return !m_waitingForCameraPermissionCallback; }};
    if (!m_hasCameraPermission) {
        SendArEvent("ArCameraPermissionDenied");
        SwitchOffNow();
        UIDialogManager::Instance()->EnqueueInfoDialog(false, "STR_AR_CAMERAPERMISSION_TITLE",
                                                       "STR_AR_CAMERAPERMISSION_BODY", "STR_OK");
        co_return;
    }
    if (!IsARActive()) UIAssetRelease::Get().RequestUnloadUnusedAssets();
    if (!IsARActive() && IsOffered()) {
        if (!m_selectedWorldPivotProxy) co_await MakePivotProxy();
        // Asked again, because loading the marker can take many frames, in which the scene or its
        // cameras may have gone.
        if (IsOffered()) Enter(startState);
    }
    OnARModeChanged.Raise(true);
    SetState(IsARActive() ? startState : ARState::Idle);
}

// By the device, and by the scene.
bool ARModeManager::IsOffered() const {
    // Enter and ShowRig use these pointers without testing them, so whatever else they come to
    // need must be tested here too.
    return ARController::IsSupported() && m_sceneSettings && m_arController && m_arCamera && m_arRoot;
}

engine::Routine ARModeManager::MakePivotProxy() {
    using AssetBundles::AssetBundleManager;
    // Without a manifest the marker stays null, which HideMarkers allows for. AR starts all the
    // same, and the next entry tries again.
    if (!AssetBundleManager::IsManifestDownloaded()) co_return;
    const AssetBundles::AssetLoadPtr load =
        AssetBundleManager::LoadAssetAsync<engine::SceneObject>("ar_mode", "SelectedWorldPivotProxy");
    while (!load->IsDone()) co_await engine::NextFrame{};
    const auto* const marker = load->GetAsset<engine::SceneObject>();
    // Whoever left meanwhile, and came back, has asked twice.
    if (!marker || m_selectedWorldPivotProxy)
        co_return AssetBundleManager::ReleaseBundleReference(load->GetAssetBundleReference());
    // Its mesh lies in the bundle, which therefore stays as long as it does.
    m_selectedWorldPivotProxy = &engine::Instantiate(*marker, &sceneObject()).transform();
    m_selectedWorldPivotProxy->sceneObject().SetActive(false);
}

// Needs the controller, the camera and the root: SwitchOn asks IsOffered before Enter, and Leave
// tests them itself.
void ARModeManager::ShowRig(bool shown) const {
    m_arController->ResetTrackingTransforms();
    for (engine::SceneObject* const part : {&m_arController->sceneObject(), m_arRoot.Get(), &m_arCamera->sceneObject()})
        part->SetActive(shown);
}

namespace {

// One that was stored, or came from another device, may be anything.
bool IsUsableScale(float scale) {
    // The comparison alone refuses 0, negative numbers and NaN; isfinite is there for infinity.
    return std::isfinite(scale) && scale > 0;
}

void ShowGraphicsLevel(std::optional<PerformanceConfigType> level) {
    if (PerformanceManager* const levels = PerformanceManager::Instance()) levels->SetLevelForNow(level);
}

}  // namespace

void ARModeManager::Enter(ARState startState) {
    ARView& view = ARView::Instance();
    ShowRig(true);
    if (GameManager::IsInstanceValid() && GameManager::Instance()->IsInGame()) ShowArenaScene();
    view.showsUnit = ARUnitDetails::Current() != nullptr;
    ShowGraphicsLevel(view.showsUnit ? PerformanceConfigType::ARUnitViewer : PerformanceConfigType::ARGameplay);
    AllowARPostFX(false);
    m_arController->SetPointCloud(false);
    TakeFromScene();

    const float initialScale = m_sceneSettings->m_initialPlacedItemScale;
    // With an initial scale of 0.8, a saved 2.5 wins in WorldMatch, while a saved 0 leaves 0.8. An
    // unusable initial scale becomes 1. WorldScan also records the scale as the selected one.
    float scale = IsUsableScale(initialScale) ? initialScale : 1;
    if (const auto local = ARLocalMultiplayerManager::Instance()) {
        local->SetScanningWorld(startState == ARState::WorldScan);
        local->SetMatchingWorld(startState == ARState::WorldMatch);
        if (startState == ARState::WorldScan) local->SetSelectedCameraScale(scale);
        if (startState == ARState::WorldMatch && IsUsableScale(local->GetSavedWorldScale()))
            scale = local->GetSavedWorldScale();
    }
    m_arController->SetScale(scale);
    if (startState == ARState::WorldMatch && m_arWorldMapManager) m_arWorldMapManager->ActivateSavedWorldMap();

    view.isOn = true;
    HideMarkers();
    m_arCamera->layers = m_arPlaneSearchLayerMask;
    m_arController->SetPlaneDetection(true);
    m_planeHoverTimeCounter = m_worldScanningTimeCounter = 0;
}

void ARModeManager::Leave() {
    UIAssetRelease::Get().RequestUnloadUnusedAssets();
    // OnDestroyed can lead here too, when parts of the rig may already be gone, so what IsOffered
    // once found is tested again.
    if (m_arController && m_arCamera && m_arRoot) ShowRig(false);
    if (ARUnitDetails* const details = ARUnitDetails::Current()) {
        details->ResetStagedCharacter();
        if (const UnitDefinition* const unit = details->ActiveUnitDefinition())
            SendArEvent("ArUnitViewedExit", unit->UnitId());
    }
    StartArMocap(false);
    AllowARPostFX(false);
    if (m_arWorldMapManager) m_arWorldMapManager->ClearLoadedWorldMap();
    GiveBackToScene();
    ShowGraphicsLevel({});
    HideMarkers();
    m_planeHoverTimeCounter = 0;
    m_showingReplayUI = true;
    ARView::Instance().isOn = false;
    SetShowingNormalAREnvironment(true);  // or the next battle would come with its scenery
    SetState(ARState::Idle);
}

void ARModeManager::HideMarkers() const {
    if (m_selectedWorldPivotProxy) m_selectedWorldPivotProxy->sceneObject().SetActive(false);
    if (m_soloArControlsParent) m_soloArControlsParent->SetActive(false);
}

// --- The scene that is seen

void ARModeManager::SetARModeSettings(ARModeSettings settings) {
    // Gaps in the settings are filled: the main camera, then the UICamera on that camera's object
    // or its parent, and last a pivot of the manager's own, made once and used again.
    if (!settings.m_normalCamera) settings.m_normalCamera = engine::Camera::Main();
    if (settings.m_normalCamera && !settings.m_normalCamUIRef) {
        const engine::SceneObject& camera = settings.m_normalCamera->sceneObject();
        settings.m_normalCamUIRef = camera.GetComponent<UICamera>();
        if (!settings.m_normalCamUIRef && camera.Parent())
            settings.m_normalCamUIRef = camera.Parent()->GetComponent<UICamera>();
    }
    if (!settings.m_placedItemPivot) {
        if (!m_ownPivot) m_ownPivot = &engine::SceneObject::New("ARPIVOT");
        settings.m_placedItemPivot = m_ownPivot;
    }
    // The old settings must give back their camera and shadows before they are replaced, and the
    // new ones take over afterwards. Otherwise the old scene's camera would stay switched off.
    if (IsARActive()) GiveBackToScene();
    m_sceneSettings = std::move(settings);
    ARView::Instance().normalCamera = m_sceneSettings->m_normalCamera;
    if (IsARActive()) TakeFromScene();
}

void ARModeManager::TakeFromScene() {
    if (engine::Camera* const ui = UICamera::GetMainUICamera()) {
        // Kept for GiveBackToScene. A second call without giving back in between would keep the AR
        // layers as the original ones.
        m_originalUiCameraLayerMask = ui->layers;
        ui->layers = m_sceneSettings->m_arUiCameraLayerMask;
    }
    if (m_sceneSettings->m_shadowSettings) m_sceneSettings->m_shadowSettings->ArShadowSwitch();
    ShowNormalCamera(false);
}

void ARModeManager::GiveBackToScene() {
    engine::Camera* const ui = UICamera::GetMainUICamera();
    // The stored mask is empty unless TakeFromScene found a UI camera, and is emptied after use,
    // so that a second call cannot bring back stale layers.
    if (ui && m_originalUiCameraLayerMask) ui->layers = *m_originalUiCameraLayerMask;
    m_originalUiCameraLayerMask.reset();
    if (m_sceneSettings && m_sceneSettings->m_shadowSettings)
        m_sceneSettings->m_shadowSettings->RestoreOriginalShadowSettings();
    ShowNormalCamera(true);
}

void ARModeManager::ShowNormalCamera(bool shown) const {
    if (!m_sceneSettings) return;
    // Where there is a UICamera, its object is switched instead. That can be the camera's parent,
    // which then takes the camera with it.
    if (m_sceneSettings->m_normalCamUIRef) {
        m_sceneSettings->m_normalCamUIRef->sceneObject().SetActive(shown);
    } else if (m_sceneSettings->m_normalCamera) {
        m_sceneSettings->m_normalCamera->sceneObject().SetActive(shown);
    }
}

void ARModeManager::AllowARPostFX(bool allow) {
    auto* const effects = m_arCamera ? m_arCamera->GetComponent<PostFXManager>() : nullptr;
    if (effects) effects->SetEnable(allow);
}

// --- The system's prompt for the camera

void ARModeManager::AskForCamera() {
    // Raised before the request: should the answer come within the call, raising it afterwards
    // would wipe that answer out, and SwitchOn would go on waiting.
    m_waitingForCameraPermissionCallback = true;
    // The answer can come after this object is gone. The Ref is then null, and the answer is
    // dropped.
    services::ARKit::Get().AskForCamera([self = engine::Ref(this)](bool granted) {
        if (self) granted ? self->VerifyCameraPermission() : self->CameraPermissionCallback("false");
    });
}

void ARModeManager::VerifyCameraPermission() {
    m_waitingForCameraPermissionCallback = false;
    m_hasCameraPermission = true;
}

void ARModeManager::CameraPermissionCallback(const std::string& permissionWasGranted) {
    m_waitingForCameraPermissionCallback = false;
    m_hasCameraPermission = permissionWasGranted != "false";
}

bool ARModeManager::IsFtueMatch() {
    // The configuration is read only while a game is on; before there is a GameManager, or outside
    // a game, the answer is false.
    if (!GameManager::IsInstanceValid() || !GameManager::Instance()->IsInGame()) return false;
    const MatchConfiguration& match = GameManager::Instance()->MatchConfig();
    return match.IsValid() && match.m_isFtueMatch;
}
