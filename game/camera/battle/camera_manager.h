#pragma once

#include <deque>
#include <string_view>
#include <vector>

#include "engine/shown/views/virtual_camera.h"
#include "game/camera/battle/camera_base.h"
#include "game/camera/sequences/rig_camera_player.h"
#include "game/core/services/singleton.h"
#include "game/match/surroundings/match_services.h"
#include "game/match/surroundings/match_surroundings.h"
#include "game/sim/host/battle_presentation.h"

// Owns the battle's cameras, which lie below it, and blends them into the one that draws. One of them is active and
// fades in while the others fade out. It plays the intro, and queues sequences that come while another one plays.
//
// Late in each frame: the next sequence starts (CameraManager_PreRigUpdate), the brain poses the cinematic camera, the
// manager blends. What follows the picture, such as health bars, needs a priority above c_updatePriority.
class CameraManager : public QM::SceneSingleton<CameraManager>, public BattleCameras, public BattleShots {
public:
    static void Describe(engine::TypeBuilder<CameraManager>& type);
    static constexpr int c_updatePriority = engine::CameraBrain::c_updatePriority + 100;
    using SequenceType = RigCameraSet::SequenceType;

    void Init(Player& player) override;
    void Disable() override { SetEnabled(false); }
    void ActivateCamera(CameraBase* cam, float blendTime);
    void CycleGameplayCameras() override;

    // --- Sequences
    void TriggerRigCamera(RigCameraPlayer* cameraPlayer, SequenceType sequenceType, HUDIntroPhase introPhase);
    void TriggerSpecialArenaCamera(SequenceType seqType);  // never waits: not at all while another one plays
    void RestoreGameplayCamera();                          // ends those that hold
    void CancelAbilityCamera();
    void PlayGeneralAbility(GeneralUnit& general) override;
    void PlayGeneralVictory(GeneralUnit& winner) override;
    void PlayGeneralDefeat(GeneralUnit& loser) override;
    void PlayArenaOutro() override;
    void PreRigUpdate();

    // --- For the player's input
    void InitHeroTrackingCamera(HeroUnit* hero, float targetAreaRadius) override;
    void InitPlacementCamera(bool enable);
    void LeavePlacementCamera() override { InitPlacementCamera(false); }
    void SetZoomedCamera(bool enable, engine::Vec3 targetPos) override;
    void SetZoomParams(bool zoomIn, bool constrainToTerritory, float cursorRaisePercent) override;
    bool IsCameraMoving(engine::Vec2 downPos) const;

    // --- For the simulation
    void ShakeCamera(CameraShake size) override;
    void ShakeActiveCamera(CameraShake size) override;
    void TriggerGeneralAbilitySequence() override;
    void BeginGeneralAbilitySequence() override;
    void EndGeneralAbilitySequence() override;
    void PlayGeneralAbilityCamera(LockstepEntity& general) override;

    bool HasIntroCameraFinished() const override { return m_isInitialised && !m_currentCinematicCamera; }
    bool IsCinematicCameraActive() const override {
        return m_currentCinematicCamera == m_activeCamera;
    }  // before Init too
    bool IsAbilityCameraActive() const override { return m_currentAbilityCamera == m_activeCamera; }
    bool IsArActive() const override;
    engine::Camera* GetMainCamera() const override;
    CameraBase* GetActiveCamera() const { return m_activeCamera.Get(); }
    CameraBase* GetCurrentGameplayCamera() const { return m_currentGameplayCamera.Get(); }
    engine::CameraBrain* GetRigBrain() const { return m_rigBrain.Get(); }
    RigCameraPlayer* RigCameraPlayerForCurrentArena() const { return m_arenaPlayer.Get(); }

    void OnCreated() override;
    void OnUpdate() override;
    void OnLateUpdate() override;
    void OnDestroyed() override;

private:
    struct RigCameraQueueItem {
        engine::Ref<RigCameraPlayer> m_cameraPlayer;
        SequenceType m_sequenceType;
        HUDIntroPhase m_introPhase;
    };

    template <class T = CameraBase>
    T* FindCamera(std::string_view id) const;
    void FindAndInstantiatePlayerForCurrentArena();
    void ReturnToGameplay(float blendTime);
    bool PlayQueued();
    CameraBase::CameraState BlendCameras();
    void PoseMainCamera(const CameraBase::CameraState& state) const;

    engine::Ref<engine::Camera> m_mainCamera;
    std::vector<engine::Ref<engine::SceneObject>> m_DisableOnStart;
    float m_cameraHasMovedThreshold = 5;  // pixels
    engine::Ref<RigPlayerMappings> m_playerMappings;
    engine::Ref<engine::Transform> m_arenaPlayerParent;  // none: this object

    bool m_isInitialised = false;
    std::vector<engine::Ref<CameraBase>> m_cameras;
    engine::Ref<CameraBase> m_activeCamera;
    engine::Ref<CameraBase> m_currentGameplayCamera;
    engine::Ref<CameraBase> m_currentCinematicCamera;
    engine::Ref<CameraBase> m_currentAbilityCamera;
    engine::Ref<engine::CameraBrain> m_rigBrain;
    engine::Ref<RigCameraPlayer> m_arenaPlayer;
    std::deque<RigCameraQueueItem> m_rigCameraQueue;
};

// Beside the manager: runs its PreRigUpdate before the brain's late step.
class CameraManager_PreRigUpdate : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<CameraManager_PreRigUpdate>& type);
    void OnLateUpdate() override;
};
