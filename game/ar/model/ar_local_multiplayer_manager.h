#pragma once

#include <string>

#include "game/ar/session/ar_view.h"
#include "game/core/services/singleton.h"

// Leads two devices around one table into a match: one of them hosts and chooses the place, the other finds it. Once
// both have, each searches for an opponent under the id that they share.
class ARLocalMultiplayerManager : public QM::SceneSingleton<ARLocalMultiplayerManager> {
public:
    static void Describe(engine::TypeBuilder<ARLocalMultiplayerManager>& type);

    enum class FeatureAvailablity { Unavailable, Available };

    void ShowDialog() {}
    void CloseDialog() {}
    void LaunchLocalMultiplayerGame() {}
    void StopMatchMakingFlow() {}

    // --- Who is ready
    void OnLocalWorldMapMatched() {}
    void OnRemoteSenderWorldMapMatched() {}
    void OnRemoteRecieverWorldMapMatched() {}

    bool IsHost() const { return ARView::IsHost(); }
    void SetIsHost(bool host) { ARView::Instance().isHost = host; }
    bool ScanningWorld() const { return m_scanningWorld; }  // as the host
    void SetScanningWorld(bool scanning) { m_scanningWorld = scanning; }
    bool MatchingWorld() const { return m_matchingWorld; }  // as the guest
    void SetMatchingWorld(bool matching) { m_matchingWorld = matching; }
    const std::string& MatchMakingId() const { return m_matchMakingId; }  // empty until the devices share one
    void SetMatchMakingId(std::string id) { m_matchMakingId = std::move(id); }
    void GenerateNewMatchMakingId() {}

    // --- The chosen place: where in the room, its Euler angles, and the AR scale
    engine::Vec3 SelectedWorldPivot() const { return m_selectedWorldPivot; }
    void SetSelectedWorldPivot(engine::Vec3 pivot) { m_selectedWorldPivot = pivot; }
    engine::Vec3 SelectedWorldRotation() const { return m_selectedWorldRotation; }
    void SetSelectedWorldRotation(engine::Vec3 rotation) { m_selectedWorldRotation = rotation; }
    float SelectedCameraScale() const { return m_selectedCameraScale; }
    void SetSelectedCameraScale(float scale) { m_selectedCameraScale = scale; }
    engine::Vec3 GetSavedWorldPivot() const { return {}; }
    engine::Vec3 GetSavedWorldRotation() const { return {}; }
    float GetSavedWorldScale() const { return 0; }

    // --- Its marker in the room
    void SetProxyPosition(engine::Vec3 /*position*/) {}
    void SetProxyRotation(engine::Vec3 /*axis*/, float /*turnAmount*/) {}
    void SetRotationFromUISlider(float /*value*/) {}  // 1 is a full turn
    void SetProxyScale(float /*scale*/) {}

    engine::Event<FeatureAvailablity> OnAvailabilityChanged;
    engine::Event<> OnDialogOpened, OnDialogClosed;
    engine::Event<> OnSenderWorldMapMatched, OnRecieverWorldMapMatched;  // this device's own place, as host or as guest
    engine::Event<> OnMapSyncComplete;
    engine::Event<> OnMatchMakingFailed;

    void OnCreated() override { OnAwake(this); }

private:
    bool m_scanningWorld = false, m_matchingWorld = false;
    std::string m_matchMakingId;
    engine::Vec3 m_selectedWorldPivot, m_selectedWorldRotation;
    float m_selectedCameraScale = 0;
};
