/*
 * Chooses which battle camera is active and turns the fading mix into the pose and lens of the
 * main camera. Init gathers the cameras, activates the first gameplay one and lines up the intro.
 * In a frame OnUpdate moves the cameras, PreRigUpdate hands over from a finished camera to a
 * queued sequence or to gameplay, and OnLateUpdate blends. These steps share m_activeCamera and
 * the last camera remembered for gameplay, cinematic and ability use; comparing those with the
 * active one tells what is playing, so switches have to go through ActivateCamera.
 */
#include "game/camera/battle/camera_manager.h"

#include <algorithm>
#include <utility>

#include "engine/objects/layers.h"
#include "engine/time/clock.h"
#include "game/ar/session/ar_view.h"
#include "game/camera/battle/camera_math.h"
#include "game/camera/battle/camera_shake.h"
#include "game/camera/battle/hero_tracking_camera.h"
#include "game/camera/battle/zoomed_camera.h"
#include "game/camera/battle/zoomed_placement_camera.h"
#include "game/camera/looks/environment_modifier.h"
#include "game/camera/post/post_fx_manager.h"
#include "game/camera/sequences/rig_camera.h"
#include "game/core/settings/debug_values.h"
#include "game/match/flow/game_manager.h"
#include "game/match/players/player_input_handler.h"
#include "game/units/kinds/general_unit.h"

namespace {

// Seconds into a camera and back out of it.
struct Blends {
    float in;
    float out;
};
constexpr Blends c_placementBlends{0.75f, 2};
constexpr Blends c_zoomedBlends{0.5f, 0.375f};
constexpr Blends c_heroBlends{0.425f, 0.5f};
constexpr float c_gameplayBlend = 1;

// A radius of 20 still gets the middle camera, and 20.5 up to 30 the far one. Zero, negative or
// larger radii show the entire arena.
std::string_view HeroCameraFor(float targetAreaRadius) {
    if (targetAreaRadius <= 0 || targetAreaRadius > 30) return "hero_tracking_entirearena";
    return targetAreaRadius <= 20 ? "hero_tracking_mid" : "hero_tracking_far";
}

// Null when the player or the general is absent; TriggerRigCamera ignores that, so the sequence is
// simply left out.
RigCameraPlayer* RigOfGeneral(const Player* player) {
    const GeneralUnit* const general = player ? player->GetGeneralUnit() : nullptr;
    return general ? RigCameraPlayer::AttachedTo(*general) : nullptr;
}

void StartShake(CameraBase* camera, CameraShake size) {
    if (!camera) return;
    if (size == CameraShake::Small) camera->TriggerCameraSmallShake();
    if (size == CameraShake::Medium) camera->TriggerCameraMediumShake();
    if (size == CameraShake::Big) camera->TriggerCameraBigShake();
}

void TellInput(void (PlayerInputHandler::*step)()) {
    if (PlayerInputHandler* const input = GameManager::Instance()->GetPlayerInputHandler()) (input->*step)();
}

}  // namespace

void CameraManager::Describe(engine::TypeBuilder<CameraManager>& type) {
    type.Class<QM::SceneSingleton<CameraManager>>("CameraManager");
    type.UpdatePriority(c_updatePriority);
    ENGINE_FIELDS(m_mainCamera, m_DisableOnStart, m_cameraHasMovedThreshold, m_playerMappings, m_arenaPlayerParent);
}

// --- Its life

void CameraManager::OnCreated() {
    OnAwake(this);
    BattleCameras::Set(this);
    BattleShots::Set(this);
    for (const engine::Ref<engine::SceneObject>& object : m_DisableOnStart) {
        if (object) object->SetActive(false);
    }
    m_rigBrain = sceneObject().GetComponentBelow<engine::CameraBrain>(engine::Inactive::Include);
}

void CameraManager::OnDestroyed() {
    // Another manager's end must not take the services away from the current instance.
    if (Instance() == this) {
        BattleCameras::Set(nullptr);
        BattleShots::Set(nullptr);
    }
    // The copy may hang under m_arenaPlayerParent and not below this object, so it is destroyed
    // explicitly.
    if (m_arenaPlayer) engine::Destroy(&m_arenaPlayer->sceneObject());
    SceneSingleton::OnDestroyed();
}

void CameraManager::Init(Player& player) {
    const std::vector<CameraBase*> cameras = sceneObject().GetComponentsBelow<CameraBase>(engine::Inactive::Include);
    m_cameras.assign(cameras.begin(), cameras.end());
    // Init sets a camera's weight to 0, so it has to run before the activation below, which sets
    // the first one's weight to 1 without a fade.
    for (CameraBase* camera : cameras) camera->Init(player.PlayerIdx());
    const auto first = std::ranges::find(cameras, CameraBase::Usage::Gameplay, &CameraBase::CameraUsage);
    if (first != cameras.end()) ActivateCamera(*first, 0);
    m_isInitialised = true;

    FindAndInstantiatePlayerForCurrentArena();
    // The order of these three calls is the order of the intro. The first that has a player starts
    // at once; with a cinematic rig camera then active, the later ones join the queue.
    TriggerRigCamera(m_arenaPlayer.Get(), SequenceType::ArenaIntro, HUDIntroPhase::ArenaInfo);
    TriggerRigCamera(RigOfGeneral(&player), SequenceType::GeneralIntro, HUDIntroPhase::LocalPlayerInfo);
    TriggerRigCamera(RigOfGeneral(GameManager::Instance()->GetRemotePlayer()), SequenceType::GeneralIntro,
                     HUDIntroPhase::RemotePlayerInfo);
    // Moves the cameras once before the first picture. m_isInitialised has to be set by now, or
    // this would return at once.
    OnUpdate();
    if (!m_mainCamera) return;
    m_mainCamera->sceneObject().SetActive(!ARView::IsOn());  // augmented reality gives it back when it ends
    const EnvironmentModifier* const environment = EnvironmentModifier::Instance();
    const auto* const overrider = environment ? environment->GetComponent<PostFXManagerProfileOverrider>() : nullptr;
    if (overrider) overrider->ApplyOverride(m_mainCamera->GetComponent<PostFXManager>());
}

// Copies the camera player that the mappings name for this arena's environment. Without mappings
// or a match m_arenaPlayer stays null, and the arena's sequences are skipped.
void CameraManager::FindAndInstantiatePlayerForCurrentArena() {
    if (!m_playerMappings) return;
    const RigCameraPlayer* const original =
        m_playerMappings->GetCameraPlayerTemplateForArenaEnvironment(GameManager::Instance()->GetArenaEnvironmentId());
    if (!original) return;
    m_arenaPlayer =
        engine::Instantiate(*original, m_arenaPlayerParent ? &m_arenaPlayerParent->sceneObject() : &sceneObject());
}

// --- Which camera is active

template <class T>
T* CameraManager::FindCamera(std::string_view id) const {
    for (const engine::Ref<CameraBase>& camera : m_cameras) {
        // The first camera with the id decides: if it isn't a T the result is null, and the search
        // doesn't go on.
        if (camera && camera->CameraId() == id) return dynamic_cast<T*>(camera.Get());
    }
    return nullptr;
}

// Null is ignored and leaves the current camera active, so callers can pass a failed search
// straight in. The camera has to be one of m_cameras, since only those receive SetActive.
void CameraManager::ActivateCamera(CameraBase* cam, float blendTime) {
    if (!cam) return;
    for (const engine::Ref<CameraBase>& camera : m_cameras) {
        if (camera) camera->SetActive(camera == cam, blendTime);
    }
    m_activeCamera = cam;
    // The gameplay camera stays remembered while another kind is active; that is what the returns
    // go back to. A Special camera is not remembered.
    if (cam->CameraUsage() == CameraBase::Usage::Gameplay) m_currentGameplayCamera = cam;
    if (cam->CameraUsage() == CameraBase::Usage::Cinematic) m_currentCinematicCamera = cam;
    if (cam->CameraUsage() == CameraBase::Usage::Ability) m_currentAbilityCamera = cam;
}

void CameraManager::ReturnToGameplay(float blendTime) {
    // With a gameplay camera already active nothing happens, so a fade under way keeps its rate.
    if (!m_activeCamera || m_activeCamera->CameraUsage() == CameraBase::Usage::Gameplay) return;
    ActivateCamera(m_currentGameplayCamera.Get(), blendTime);
}

void CameraManager::CycleGameplayCameras() {
    const auto current = std::ranges::find(m_cameras, m_currentGameplayCamera);
    // With four cameras and the current one at index 2, the search goes 3, 0, 1, 2. The current
    // one comes last and is chosen again if no other gameplay camera exists. If it isn't found,
    // the search starts at 0.
    const std::size_t next = current == m_cameras.end() ? 0 : static_cast<std::size_t>(current - m_cameras.begin()) + 1;
    for (std::size_t i = 0; i < m_cameras.size(); ++i) {
        CameraBase* const camera = m_cameras[(next + i) % m_cameras.size()].Get();
        if (camera && camera->CameraUsage() == CameraBase::Usage::Gameplay)
            return ActivateCamera(camera, c_gameplayBlend);
    }
}

// --- Sequences

void CameraManager::TriggerRigCamera(RigCameraPlayer* cameraPlayer, SequenceType sequenceType,
                                     HUDIntroPhase introPhase) {
    if (!cameraPlayer) return;
    // Also true while both references are empty, so a sequence asked for before Init waits in the
    // queue.
    if (IsCinematicCameraActive()) return m_rigCameraQueue.push_back({cameraPlayer, sequenceType, introPhase});
    RigCamera* const rig = FindCamera<RigCamera>("rig");
    if (!rig) return;
    // Play runs before the switch, and its result is the time of the fade into the rig camera.
    ActivateCamera(rig, rig->Play(cameraPlayer, sequenceType));
    // Reached when the sequence starts, not when it is queued, so the intro phase keeps step with
    // the picture.
    MatchView::Get().TriggerIntroPhase(introPhase);
}

void CameraManager::TriggerSpecialArenaCamera(SequenceType seqType) {
    if (!IsCinematicCameraActive()) TriggerRigCamera(m_arenaPlayer.Get(), seqType, HUDIntroPhase::None);
}

void CameraManager::RestoreGameplayCamera() {
    if (m_activeCamera) ReturnToGameplay(m_activeCamera->GetBlendTimeToNextCamera());
    // Cleared before the queue is asked, so that the next sequence can start and isn't put back.
    // With nothing queued, HasIntroCameraFinished turns true here.
    m_currentCinematicCamera = nullptr;
    PlayQueued();
}

bool CameraManager::PlayQueued() {
    // One whose general is gone has nothing to show.
    std::erase_if(m_rigCameraQueue, [](const RigCameraQueueItem& item) { return !item.m_cameraPlayer; });
    if (m_rigCameraQueue.empty()) return false;
    // Copied and removed before it is triggered: if it has to wait again it goes to the back, and
    // no second entry remains at the front.
    const RigCameraQueueItem next = m_rigCameraQueue.front();
    m_rigCameraQueue.pop_front();
    TriggerRigCamera(next.m_cameraPlayer.Get(), next.m_sequenceType, next.m_introPhase);
    return true;
}

// Doesn't switch cameras itself; PreRigUpdate does so once the active camera reports that it is
// finished.
void CameraManager::CancelAbilityCamera() {
    if (RigCamera* const ability = FindCamera<RigCamera>("ability")) ability->Stop();
}

void CameraManager::PlayGeneralAbility(GeneralUnit& general) {
    TriggerRigCamera(RigCameraPlayer::AttachedTo(general), SequenceType::GeneralAbility, HUDIntroPhase::None);
}

// Like the other sequences it waits behind a cinematic camera that is active, so a victory and a
// defeat asked for in a row play in that order.
void CameraManager::PlayGeneralVictory(GeneralUnit& winner) {
    TriggerRigCamera(RigCameraPlayer::AttachedTo(winner), SequenceType::GeneralVictory, HUDIntroPhase::None);
}

void CameraManager::PlayGeneralDefeat(GeneralUnit& loser) {
    TriggerRigCamera(RigCameraPlayer::AttachedTo(loser), SequenceType::GeneralDefeat, HUDIntroPhase::None);
}

void CameraManager::PlayArenaOutro() {
    TriggerRigCamera(m_arenaPlayer.Get(), SequenceType::ArenaOutro, HUDIntroPhase::None);
}

void CameraManager::PreRigUpdate() {
    if (!m_isInitialised || !m_activeCamera || !m_activeCamera->IsFinished()) return;
    // The exchange empties the reference first; otherwise TriggerRigCamera would still see a
    // cinematic camera active and queue the item again. The queue is left alone if no cinematic
    // camera was remembered.
    if (std::exchange(m_currentCinematicCamera, nullptr) && PlayQueued()) return;
    // The finished camera itself says how long the fade back to gameplay takes.
    ActivateCamera(m_currentGameplayCamera.Get(), m_activeCamera->GetBlendTimeToNextCamera());
    m_currentAbilityCamera = nullptr;
}

// --- For the player's input

void CameraManager::InitHeroTrackingCamera(HeroUnit* hero, float targetAreaRadius) {
    // A null hero means that tracking ends.
    if (!hero) return ReturnToGameplay(c_heroBlends.out);
    CameraBase* const camera = FindCamera(HeroCameraFor(targetAreaRadius));
    ActivateCamera(camera, c_heroBlends.in);
    // A failed search or a camera of another type gives null here, and no hero is set.
    if (auto* const tracking = dynamic_cast<HeroTrackingCamera*>(camera)) tracking->SetHero(hero);
}

void CameraManager::InitPlacementCamera(bool enable) {
    if (!enable) return ReturnToGameplay(c_placementBlends.out);
    ActivateCamera(FindCamera("placement"), c_placementBlends.in);
}

void CameraManager::SetZoomedCamera(bool enable, engine::Vec3 targetPos) {
    ZoomedCamera* const zoomed = FindCamera<ZoomedCamera>("zoomed");
    if (!enable) {
        if (zoomed) zoomed->Deactivate();
        return ReturnToGameplay(c_zoomedBlends.out);
    }
    ActivateCamera(zoomed, c_zoomedBlends.in);
    if (zoomed) zoomed->SetTarget({targetPos.x, targetPos.y});
}

void CameraManager::SetZoomParams(bool zoomIn, bool constrainToTerritory, float cursorRaisePercent) {
    // Goes to the remembered gameplay camera, even while another one is active. Other kinds of
    // gameplay camera ignore the call.
    auto* const camera = dynamic_cast<ZoomedPlacementCamera*>(m_currentGameplayCamera.Get());
    if (camera) camera->SetZoomParams(zoomIn, constrainToTerritory, cursorRaisePercent);
}

bool CameraManager::IsCameraMoving(engine::Vec2 downPos) const {
    // With the default threshold of 5, a pointer that went from (100, 100) to (103, 104) has moved
    // exactly 5 pixels and counts as moving.
    return Length(CameraMath::PointerPosition() - downPos) >= m_cameraHasMovedThreshold;
}

bool CameraManager::IsArActive() const {
    return ARView::IsOn();
}

engine::Camera* CameraManager::GetMainCamera() const {
    // If augmented reality is on but has no camera, the main camera is the fallback.
    engine::Camera* const augmented = IsArActive() ? ARView::CurrentCamera() : nullptr;
    return augmented ? augmented : m_mainCamera.Get();
}

// --- For the simulation

void CameraManager::ShakeCamera(CameraShake size) {
    // Shakes the gameplay camera even when it isn't active; the shake then shows only as far as
    // that camera still has weight in the blend.
    StartShake(m_currentGameplayCamera.Get(), size);
}

void CameraManager::ShakeActiveCamera(CameraShake size) {
    StartShake(m_activeCamera.Get(), size);
}

void CameraManager::TriggerGeneralAbilitySequence() {
    TellInput(&PlayerInputHandler::OnTriggerGeneralAbilitySequence);
}

void CameraManager::BeginGeneralAbilitySequence() {
    TellInput(&PlayerInputHandler::OnBeginGeneralAbilitySequence);
}

void CameraManager::EndGeneralAbilitySequence() {
    TellInput(&PlayerInputHandler::OnEndGeneralAbilitySequence);
}

// Speaks to the general's own rig player, past the queue and ActivateCamera, so the active camera
// isn't changed here.
void CameraManager::PlayGeneralAbilityCamera(LockstepEntity& general) {
    if (!DebugValues::Get().EnableAbilityCameras) return;
    if (RigCameraPlayer* const rig = RigCameraPlayer::AttachedTo(general))
        rig->Play(SequenceType::GeneralAbility, true);
}

// --- Each frame

void CameraManager::OnUpdate() {
    if (!m_isInitialised) return;
    for (const engine::Ref<CameraBase>& camera : m_cameras) {
        // Inactive cameras move too, so that they are up to date when a fade brings them in. Input
        // is never offered to them from here.
        if (camera) camera->ProcessCameraMovement(engine::Clock::UnscaledDeltaTime(), false);
    }
}

void CameraManager::OnLateUpdate() {
    if (m_isInitialised && m_activeCamera) PoseMainCamera(BlendCameras());
}

// Each camera that is fading out pulls the active one's picture towards its own, by its share of all weights.
CameraBase::CameraState CameraManager::BlendCameras() {
    float sum = 0;
    for (const engine::Ref<CameraBase>& camera : m_cameras) {
        if (!camera) continue;
        // The weights are updated in a loop of their own, because the shares below need the
        // complete sum.
        camera->UpdateBlendWeight(engine::Clock::UnscaledDeltaTime());
        sum += camera->BlendWeight();
    }
    // A copy, since the pulls below change it. The units layer flag isn't blended: it follows the
    // active camera from the first frame.
    CameraBase::CameraState blend = m_activeCamera->GetCameraState();
    for (const engine::Ref<CameraBase>& camera : m_cameras) {
        if (!camera || camera == m_activeCamera || camera->BlendWeight() <= 0) continue;
        const CameraBase::CameraState& other = camera->GetCameraState();
        // At the start of a fade the old camera holds the whole sum and the pull is 1, so the
        // picture doesn't jump. With weights 0.25 for the active and 0.75 for the old one, the
        // pull is about 0.84. The sum can't be zero here, as this camera's weight is above zero.
        const float pull = CameraMath::SmoothStep(camera->BlendWeight() / sum);
        blend.m_pos = Lerp(blend.m_pos, other.m_pos, pull);
        blend.m_rot = Slerp(blend.m_rot, other.m_rot, pull);
        blend.m_fov = engine::Lerp(blend.m_fov, other.m_fov, pull);
        blend.m_near = engine::Lerp(blend.m_near, other.m_near, pull);
        blend.m_far = engine::Lerp(blend.m_far, other.m_far, pull);
    }
    return blend;
}

void CameraManager::PoseMainCamera(const CameraBase::CameraState& state) const {
    constexpr float c_nearest = 2, c_farthest = 2000;
    if (!m_mainCamera) return;
    engine::Camera& camera = *m_mainCamera;
    camera.transform().SetPosition(state.m_pos);
    camera.transform().SetRotation(state.m_rot);
    // Has to follow SetPosition, because the shake displaces the position it finds. Setting the
    // pose anew each time keeps the displacements from adding up.
    if (auto* const shake = camera.GetComponent<CameraShake_New>()) shake->PostProcess();
    camera.fieldOfView = state.m_fov;
    // The default near plane of 1 becomes 2 here, while the default far plane of 1000 passes
    // unchanged.
    camera.nearPlane = std::max(state.m_near, c_nearest);
    camera.farPlane = std::min(state.m_far, c_farthest);
    const int units = engine::LayerMask(engine::LayerByName("Units"));
    // Touches just the bit for units, so other changes to the mask survive.
    camera.layers = state.m_showUnitsLayer ? camera.layers | units : camera.layers & ~units;
}

void CameraManager_PreRigUpdate::Describe(engine::TypeBuilder<CameraManager_PreRigUpdate>& type) {
    type.Class<engine::Component>("CameraManager_PreRigUpdate");
    type.UpdatePriority(engine::CameraBrain::c_updatePriority - 100);
}

void CameraManager_PreRigUpdate::OnLateUpdate() {
    if (CameraManager* const manager = GetComponent<CameraManager>()) manager->PreRigUpdate();
}
