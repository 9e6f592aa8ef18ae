#pragma once

#include <memory>
#include <string>

#include "game/ar/model/ar_dialogs.h"
#include "game/ar/session/ar_view.h"
#include "game/core/messages/listening.h"
#include "game/core/services/singleton.h"
#include "game/online/matchmaking/matchmaking_manager.h"
#include "game/online/session/blocking_spinner.h"

// Leads two devices around one table into a match: one of them hosts and chooses the place, the other finds it. Once
// both have, each searches for an opponent under the id that they share.
class ARLocalMultiplayerManager : public QM::SceneSingleton<ARLocalMultiplayerManager> {
public:
    static void Describe(engine::TypeBuilder<ARLocalMultiplayerManager>& type);

    enum class FeatureAvailablity { Unavailable, Available };

    void ShowDialog();
    void CloseDialog();
    void LaunchLocalMultiplayerGame();  // nothing without an id that both devices have
    bool IsLaunching() const { return !m_launching.expired(); }
    void StopMatchMakingFlow();

    // --- Who is ready
    void OnLocalWorldMapMatched();
    void OnRemoteSenderWorldMapMatched();
    void OnRemoteRecieverWorldMapMatched();
    void OnPeerLost();  // before the launch both begin again; after it nothing changes

    bool IsHost() const { return ARView::IsHost(); }
    void SetIsHost(bool host) { ARView::Instance().isHost = host; }
    bool ScanningWorld() const { return m_scanningWorld; }  // as the host
    void SetScanningWorld(bool scanning) { m_scanningWorld = scanning; }
    bool MatchingWorld() const { return m_matchingWorld; }  // as the guest
    void SetMatchingWorld(bool matching) { m_matchingWorld = matching; }
    const std::string& MatchMakingId() const { return m_matchMakingId; }  // empty until the devices share one
    void SetMatchMakingId(std::string id) { m_matchMakingId = std::move(id); }
    const std::string& GenerateNewMatchMakingId();

    // --- The chosen place: where in the room, its Euler angles, and the AR scale
    engine::Vec3 SelectedWorldPivot() const { return m_selectedWorldPivot; }
    void SetSelectedWorldPivot(engine::Vec3 pivot) { m_selectedWorldPivot = pivot; }
    engine::Vec3 SelectedWorldRotation() const { return m_selectedWorldRotation; }
    void SetSelectedWorldRotation(engine::Vec3 rotation) { m_selectedWorldRotation = rotation; }
    float SelectedCameraScale() const { return m_selectedCameraScale; }
    void SetSelectedCameraScale(float scale) { m_selectedCameraScale = scale; }
    // As they were stored.
    engine::Vec3 GetSavedWorldPivot() const;
    engine::Vec3 GetSavedWorldRotation() const;
    float GetSavedWorldScale() const;

    // --- Its marker in the room
    void SetProxyPosition(engine::Vec3 position);
    void SetProxyRotation(engine::Vec3 axis, float turnAmount);
    void SetRotationFromUISlider(float value);  // 1 is a full turn
    void SetProxyScale(float scale);

    engine::Event<FeatureAvailablity> OnAvailabilityChanged;
    engine::Event<> OnDialogOpened, OnDialogClosed;
    engine::Event<> OnSenderWorldMapMatched, OnRecieverWorldMapMatched;  // this device's own place, as host or as guest
    engine::Event<> OnMapSyncComplete;
    engine::Event<> OnMatchMakingFailed;

    void OnCreated() override { OnAwake(this); }
    void OnStarted() override;
    void OnDestroyed() override;

private:
    engine::Routine AwaitModeManager();
    engine::Routine Launch();
    void LaunchIfBothAreReady();
    bool IsSearching() const;
    void CancelLaunch();
    void OnMatchmakingFailure(GameServerRealTime_QM::MatchmakingResult result);
    void OnMatchmakingStateUpdate(MatchmakingState state);

    OpenDialog<DialogInstance_ArLocalMultiplayer> m_dialogInstance;
    bool m_isDialogClosing = false;  // until it has gone from the screen
    bool m_scanningWorld = false, m_matchingWorld = false;
    std::string m_matchMakingId;
    bool m_mapSenderReady = false, m_mapRecieverReady = false;  // the host's place, and the guest's
    std::weak_ptr<const bool> m_launching;                      // does it search? Alive as long as the routine
    engine::Vec3 m_selectedWorldPivot, m_selectedWorldRotation;
    float m_selectedCameraScale = 0;
    QM::Listening m_listening;
    engine::Event<bool>::Token m_modeChanged{};
};
