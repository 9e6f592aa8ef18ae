/*
 * Casts a ray through the middle of the AR camera's view in each frame of a search and, once it
 * has rested on surfaces long enough, puts either the content or the local match's marker there.
 * One counter of hover time drives the states from searching to placed, and both progress values
 * derive from it. A finished world scan leads into the same search, and OnPlaceItem then decides
 * between marker and content. The rest shows the saved place of a match, aligns the view with it,
 * and loads or switches the battle's surroundings.
 */
#include <algorithm>
#include <utility>

#include "engine/base/error.h"
#include "engine/base/stack_trace.h"
#include "engine/objects/layers.h"
#include "engine/shown/bodies/collider.h"
#include "engine/time/clock.h"
#include "game/appflow/bundles/scene_loader.h"
#include "game/ar/model/ar_event.h"
#include "game/ar/model/ar_mode_manager.h"
#include "game/ar/model/ar_unit_details.h"
#include "game/ar/model/local_match/ar_local_multiplayer_manager.h"
#include "game/ar/session/ar_messages.h"
#include "game/match/flow/game_manager.h"
#include "game/player/catalogue/unit_definition.h"
#include "services/crypto.h"

using engine::Vec3;

bool ARModeManager::IsPlacing() const {
    return m_arState == ARState::SearchingForPlane || m_arState == ARState::HoveringOnPlane ||
           m_arState == ARState::PlaneSelected;
}

float ARModeManager::GetNormalisedPlaneSelectionProgress() const {
    return std::clamp(m_planeHoverTimeCounter / m_planeHoverTimeToSelect, 0.0f, 1.0f);
}

// Both phases share one counter, which is not reset when the surface is chosen. With 3 seconds to
// select and 2 to place, a counter of 3.5 gives a selection progress of 1 and 0.25 here; below 3
// the clamp keeps this at 0.
float ARModeManager::GetNormalisedPlaneItemPlaceProgress() const {
    return std::clamp((m_planeHoverTimeCounter - m_planeHoverTimeToSelect) / m_planeTimeToPlaceItem, 0.0f, 1.0f);
}

// --- The scale, as a share of what the scene allows

float ARModeManager::SetScale(float normalisedValue) {
    if (!m_arController) return 1;
    if (m_sceneSettings) {
        m_arController->SetScale(engine::Lerp(m_sceneSettings->m_minPlacedItemScale,
                                              m_sceneSettings->m_maxPlacedItemScale, normalisedValue));
    }
    return m_arController->Scale();
}

// The inverse of SetScale: with limits of 1 and 150, a scale of 75.5 gives 74.5 / 149 = 0.5. Equal
// limits would divide by zero, so they give 0. The result is not clamped: a scale outside the
// limits falls below 0 or above 1.
float ARModeManager::GetNormalisedScale() const {
    if (!m_sceneSettings || !m_arController) return 0;
    const float smallest = m_sceneSettings->m_minPlacedItemScale;
    const float range = m_sceneSettings->m_maxPlacedItemScale - smallest;
    return range != 0 ? (m_arController->Scale() - smallest) / range : 0;
}

// --- Each frame

void ARModeManager::OnUpdate() {
    if (!IsARActive() || !m_arController || !m_arCamera) return;
    if (IsPlacing()) SearchForPlane();
    if (m_arState == ARState::WorldMatch) m_arController->SetPointCloud(true);
    if (m_arState == ARState::WorldScan) ScanWorld();
    if (m_sceneSettings && m_sceneSettings->m_shadowSettings && m_sceneSettings->m_placedItemPivot) {
        // Set anew in each frame because the scale and the camera's distance from the content can
        // both change while AR is on.
        m_sceneSettings->m_shadowSettings->SetShadowDistanceForScale(
            GetNormalisedScale(), m_arCamera->transform().Position(),
            m_sceneSettings->m_placedItemPivot->transform().Position());
    }
}

void ARModeManager::SearchForPlane() {
    const engine::Ray ray = m_arCamera->ScreenRay(m_arCamera->PixelRect().Center());
    const auto hit = engine::FirstHit(ray, std::numeric_limits<float>::infinity(),
                                      engine::LayerMask(engine::LayerByName("ARSceneObject")));
    if (!hit) {
        // Losing the surface for one frame throws away all hover time, even after a surface was
        // chosen, and the wait starts from zero.
        m_planeHoverTimeCounter = 0;
        return SetState(ARState::SearchingForPlane);
    }
    m_planeRotation = hit->collider->transform().Rotation();
    const Vec3 point = hit->point;
    // A chosen surface stays chosen while the ray hits; without this test the state would fall
    // back to HoveringOnPlane and return to PlaneSelected in every frame.
    if (m_arState != ARState::PlaneSelected) SetState(ARState::HoveringOnPlane);
    m_planeHoverTimeCounter += engine::Clock::DeltaTime();
    if (m_planeHoverTimeCounter < m_planeHoverTimeToSelect || !IsARActive()) return;
    SetState(ARState::PlaneSelected);
    // With the default times this is reached after 5 seconds without a miss. The time is not tied
    // to one collider, so the ray may wander from surface to surface, and the point of the last
    // frame counts.
    if (m_planeHoverTimeCounter >= m_planeHoverTimeToSelect + m_planeTimeToPlaceItem) OnPlaceItem(point);
}

void ARModeManager::ScanWorld() {
    ARView::Instance().isHost = true;
    m_arController->SetPointCloud(true);
    m_worldScanningTimeCounter += engine::Clock::DeltaTime();
    // The search for a surface starts once the time is exceeded; the counter then goes back to
    // zero so that a later scan gets its full time.
    if (m_worldScanningTimeCounter <= m_worldScanningTime) return;
    SetState(ARState::SearchingForPlane);
    m_worldScanningTimeCounter = 0;
}

// --- Placing. One that fails is tried again in the next frame, and reported once.

namespace {

// Notes what is missing, for the report.
template <class T>
T& Present(const engine::Ref<T>& part, const char* name, std::string& trail) {
    // The note enters the trail before the throw, so the report names the part: without a pivot it
    // reads "m_placedItemPivot == null,there is no m_placedItemPivot".
    if (!part) trail += std::string(name) + " == null,";
    if (!part) throw engine::Error(std::string("there is no ") + name);
    return *part;
}

float YawOf(const engine::Camera& camera) {
    return camera.transform().Rotation().EulerAngles().y;
}

}  // namespace

// A throw while placing skips both the change to ItemPlaced and the reset of the counter. The
// state stays PlaneSelected and the time stays full, so SearchForPlane calls again as soon as the
// next frame's ray hits.
void ARModeManager::OnPlaceItem(Vec3 point) {
    std::string trail;
    try {
        const auto local = ARLocalMultiplayerManager::Instance();
        local && local->ScanningWorld() ? PlaceMarker(point, trail) : PlaceContent(point, trail);
        trail += "ItemPlaced,";
        SetState(ARState::ItemPlaced);
        m_planeHoverTimeCounter = 0;
        trail += "AllowARPostFX(true),";
        AllowARPostFX(true);
    } catch (const std::exception& error) {
        ReportFailedPlacement(trail + error.what());
    }
}

void ARModeManager::ReportFailedPlacement(const std::string& trail) {
    // The exchange sets the flag and answers its old value, so repeated failures stop here.
    if (std::exchange(m_sentPlaceItemError, true)) return;
    // The same guid goes into the log and into the event, so that the two can be matched.
    const std::string guid = services::NewGuid();
    const auto details =
        services::Json::Object({{"strings", trail}, {"stackTrace", engine::StackTrace()}, {"guid", guid}});
    GSRequestTracker::Send(GenericLogRequest("ARError", "OnPlaceItem", details));
    SendArEvent("ArError", guid);
}

void ARModeManager::PlaceMarker(Vec3 point, std::string& trail) {
    trail += "ScanningWorld,";
    const float turn = YawOf(*m_arCamera) + m_sceneSettings->m_initialPlacedItemRotationOffset;
    ARLocalMultiplayerManager& local = *ARLocalMultiplayerManager::Instance();
    local.SetSelectedWorldPivot(point);
    local.SetSelectedWorldRotation({0, turn, 0});
    if (!m_selectedWorldPivotProxy) trail += "m_selectedWorldPivotProxy == null,";
    ShowMarker(point, {0, turn, 0});
}

void ARModeManager::PlaceContent(Vec3 point, std::string& trail) {
    const engine::SceneObject& pivot = Present(m_sceneSettings->m_placedItemPivot, "m_placedItemPivot", trail);
    trail += "AlignWithPointOfInterest,";
    m_arController->SetPointOfIntrest(pivot.transform().Position());
    m_arController->AlignWithPointOfInterest(point);
    // Only the camera's yaw counts, so the content stays level however the device is tilted: a yaw
    // of 30 with an offset of 90 turns it to 120 degrees.
    const float turn = YawOf(*m_arCamera) + m_sceneSettings->m_initialPlacedItemRotationOffset;
    trail += "rotation,";
    m_arController->SetRotation(engine::Quat::Euler({0, turn, 0}));
    BeginGameplayView();

    if (GameManager::IsInstanceValid() && GameManager::Instance()->IsInGame()) {
        if (m_soloArControlsParent) m_soloArControlsParent->SetActive(true);
        // Sent once per match, as OnArenaLoadingComplete clears the flag.
        if (!std::exchange(m_arUsedThisMatch, true))
            SendArEvent("ArModeUsed", GameManager::Instance()->IsReplayMode() ? "Replay" : "Match");
    } else if (const ARUnitDetails* const details = ARUnitDetails::Current()) {
        if (const UnitDefinition* const unit = details->ActiveUnitDefinition())
            SendArEvent("ArUnitViewed", unit->UnitId(), "false");
    }
}

void ARModeManager::BeginGameplayView() const {
    m_arCamera->layers = m_arGameplayLayerMask;
    m_arController->SetPlaneDetection(false);
}

void ARModeManager::ShowMarker(Vec3 point, Vec3 eulerAngles) const {
    if (!m_selectedWorldPivotProxy) return;
    m_selectedWorldPivotProxy->SetPosition(point);
    m_selectedWorldPivotProxy->SetRotation(engine::Quat::Euler(eulerAngles));
    m_selectedWorldPivotProxy->sceneObject().SetActive(true);
}

// --- The local match

void ARModeManager::OnWorldScanComplete(bool loadedFromCache) {
    if (m_arState == ARState::WorldMatchComplete) return;
    ARView::Instance().isHost = true;
    SetState(ARState::WorldScanComplete);
    loadedFromCache ? DisableAR() : OnARSharedMultiplayerDialogVisibilitySwitch.Raise(true);
}

void ARModeManager::OnWorldMatchComplete() {
    const auto local = ARLocalMultiplayerManager::Instance();
    // A repeated call finds the state already set and leaves, so the local manager is not told of
    // the same match again.
    if (m_arState == ARState::WorldMatchComplete || !local) return;
    ShowMarker(local->GetSavedWorldPivot(), local->GetSavedWorldRotation());
    SetState(ARState::WorldMatchComplete);
    local->OnLocalWorldMapMatched();
    OnARSharedMultiplayerDialogVisibilitySwitch.Raise(false);
}

void ARModeManager::SwitchRenderSettingsForGameplay() {
    const auto local = ARLocalMultiplayerManager::Instance();
    if (!local || !m_arController || !m_arCamera) return;
    BeginGameplayView();
    if (m_selectedWorldPivotProxy) m_selectedWorldPivotProxy->sceneObject().SetActive(false);
    // Aligns a default point, not a pivot's position, with the saved place, and takes over only
    // the yaw of the saved rotation.
    m_arController->SetPointOfIntrest({});
    m_arController->AlignWithPointOfInterest(local->GetSavedWorldPivot());
    m_arController->SetRotation(engine::Quat::Euler({0, local->GetSavedWorldRotation().y, 0}));
}

// --- The battle on the table

void ARModeManager::OnArenaLoadingComplete() {
    m_arUsedThisMatch = false;
    if (IsARActive()) ShowArenaScene();
}

void ARModeManager::ShowArenaScene() {
    // A load still running is left to finish; a second one could add the scene twice, since
    // LoadArenaScene skips only a scene that is loaded already.
    if (m_arenaSceneLoad.IsDone()) m_arenaSceneLoad = StartRoutine(LoadArenaScene());
}

// It goes with the match, as all scenes do when the next one is loaded alone.
engine::Routine ARModeManager::LoadArenaScene() {
    constexpr const char* c_scene = "arena_sidelane_ar_meadow";
    const engine::Scene* const loaded = engine::Scenes::Find(c_scene);
    if ((loaded && loaded->IsLoaded()) || !QM::SceneLoader::Exists(c_scene)) co_return;
    const QM::SceneLoadPtr load = QM::SceneLoader::LoadSceneAsync(c_scene, engine::LoadSceneMode::Additive, false);
    co_await load->Wait();
    load->ActivateScene();
}

void ARModeManager::SetShowingNormalAREnvironment(bool shown) {
    ARView& view = ARView::Instance();
    // The new value is stored before the listeners are told, and setting the same value again
    // raises nothing.
    if (std::exchange(view.showsNormalEnvironment, shown) != shown) view.OnEnvironmentChanged.Raise();
}

void ARModeManager::OnFullEnvironmentToggle() {
    SetShowingNormalAREnvironment(!IsShowingNormalAREnvironment());
    Messaging::Dispatch(Messages::OnARFullEnvironmentToggleResult, IsShowingNormalAREnvironment());
}

void ARModeManager::OnToggleReplayUI() {
    m_showingReplayUI = !m_showingReplayUI;
    Messaging::Dispatch(Messages::OnARToggleReplayUIResult, m_showingReplayUI);
}
