/*
 * Brings two players from the dialog into one match. ShowDialog clears the marks of who is ready,
 * and matches of the place, found here or reported by the other device, set them again. When both
 * are set, a routine closes the dialog, begins a search with the shared id and drops the nearby
 * connection once loading has begun. Failures heard from matchmaking end that routine, but only
 * while its own search is on. The rest reads the stored place and moves the marker by which a
 * player chooses it.
 */
#include "game/ar/model/local_match/ar_local_multiplayer_manager.h"

#include "game/ar/model/ar_event.h"
#include "game/ar/model/ar_mode_manager.h"
#include "game/ar/model/local_match/world_map_manager.h"
#include "game/audio/mix/audio_director_qm.h"
#include "game/core/text/device_time.h"
#include "game/online/session/game_server_backend.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/ui_surroundings.h"
#include "services/nearby_devices.h"

using engine::Vec3;
using MatchmakingResult = GameServerRealTime_QM::MatchmakingResult;

void ARLocalMultiplayerManager::Describe(engine::TypeBuilder<ARLocalMultiplayerManager>& type) {
    type.Class<QM::SceneSingleton<ARLocalMultiplayerManager>>("ARLocalMultiplayerManager");
}

// --- Its life

void ARLocalMultiplayerManager::OnStarted() {
    StartRoutine(AwaitModeManager());
}

engine::Routine ARLocalMultiplayerManager::AwaitModeManager() {
    while (!ARModeManager::IsInstanceCreated()) co_await engine::NextFrame{};
    // Raised only when ARModeManager exists. Listening to AR and matchmaking begins after that
    // too, so earlier messages pass unheard.
    OnAvailabilityChanged.Raise(ARController::IsSupported() ? FeatureAvailablity::Available
                                                            : FeatureAvailablity::Unavailable);
    m_modeChanged = ARView::Instance().OnARModeChanged.Add([this](bool on) {
        if (!on && !m_dialogInstance.IsOpen()) services::NearbyDevices::Get().Disconnect();  // nobody is left to talk
    });
    m_listening.To(Messages::OnMatchmakingFailure, this, &ARLocalMultiplayerManager::OnMatchmakingFailure);
    m_listening.To(Messages::OnMatchmakingStateUpdate, this, &ARLocalMultiplayerManager::OnMatchmakingStateUpdate);
}

void ARLocalMultiplayerManager::OnDestroyed() {
    ARView::Instance().OnARModeChanged.Remove(m_modeChanged);
    m_listening.Stop();
    SceneSingleton::OnDestroyed();
}

// --- The dialog

void ARLocalMultiplayerManager::ShowDialog() {
    // After closing, the dialog can't be opened again for the quarter of a second that CloseDialog
    // sets aside.
    if (m_dialogInstance.IsOpen() || m_isDialogClosing) return;
    m_scanningWorld = m_matchingWorld = m_mapSenderReady = m_mapRecieverReady = false;
    SetIsHost(false);
    OnDialogOpened.Raise();
    m_dialogInstance = DialogDefinition_ArLocalMultiplayer().EnqueueNow();
}

void ARLocalMultiplayerManager::CloseDialog() {
    constexpr float c_closingTime = 0.25f;
    if (!m_dialogInstance.IsOpen()) return;
    AudioDirector_QM::PlayUIAudio(UIAudioType::UI_Back);
    OnDialogClosed.Raise();
    m_dialogInstance.Close();
    m_isDialogClosing = true;
    CallLater(c_closingTime, [this] { m_isDialogClosing = false; });
}

// --- Who is ready

void ARLocalMultiplayerManager::OnLocalWorldMapMatched() {
    (IsHost() ? m_mapSenderReady : m_mapRecieverReady) = true;
    (IsHost() ? OnSenderWorldMapMatched : OnRecieverWorldMapMatched).Raise();
    // Comes after the event, because the other device learns of the match through it, and the
    // launch will end the connection.
    LaunchIfBothAreReady();
}

void ARLocalMultiplayerManager::OnRemoteSenderWorldMapMatched() {
    m_mapSenderReady = true;
    LaunchIfBothAreReady();
}

void ARLocalMultiplayerManager::OnRemoteRecieverWorldMapMatched() {
    m_mapRecieverReady = true;
    LaunchIfBothAreReady();
}

void ARLocalMultiplayerManager::LaunchIfBothAreReady() {
    // Each of the three ways to get ready ends here, so the order doesn't matter: the first finds
    // one mark missing and returns, the second launches.
    if (!ARView::IsOn() || !m_mapSenderReady || !m_mapRecieverReady) return;
    OnMapSyncComplete.Raise();
    LaunchLocalMultiplayerGame();
}

void ARLocalMultiplayerManager::OnPeerLost() {
    // A launch closes the dialog before it disconnects, so the loss of the peer that follows is
    // expected and must not turn AR off under the match.
    if (!m_dialogInstance.IsOpen()) return;
    m_mapSenderReady = m_mapRecieverReady = false;
    if (ARModeManager::IsInstanceCreated()) ARModeManager::Instance()->DisableAR();
}

// --- The launch

void ARLocalMultiplayerManager::LaunchLocalMultiplayerGame() {
    // Without an id the two devices would have nothing to meet by. A second call during a launch
    // does nothing.
    if (!IsLaunching() && !m_matchMakingId.empty()) StartRoutine(Launch());
}

engine::Routine ARLocalMultiplayerManager::Launch() {
    // The routine owns this flag and m_launching only watches it, so the watch runs out by itself
    // when the routine ends.
    const auto isSearching = std::make_shared<bool>(false);
    m_launching = isSearching;
    CloseDialog();
    while (m_dialogInstance.IsOpen() || m_isDialogClosing) co_await engine::NextFrame{};
    MatchmakingManager& matchmaking = *MatchmakingManager::Instance();
    while (matchmaking.State() == MatchmakingState::Cancelling) co_await engine::NextFrame{};
    const bool isFree = matchmaking.State() == MatchmakingState::Idle;
    // A search is begun only from Idle; in another state matchmaking is busy with something else,
    // and the launch is given up. The flag is set before BeginMatch, so that a failure reported
    // while that call still runs is taken as this launch's own.
    if (isFree) {
        *isSearching = true;
        matchmaking.BeginMatch(LockstepManager::Mode::Multiplayer,
                               MatchmakingManager::MatchEntryPoint::BluetoothArMatch, m_matchMakingId);
    }
    if (!isFree || matchmaking.State() == MatchmakingState::Idle) co_return CancelLaunch();  // no search has begun
    while (UILoadingScreens::Get().NumActive() < 1) co_await engine::NextFrame{};
    services::NearbyDevices::Get().Disconnect();  // both have found each other on the server
    SendArEvent("ArLocalBattle", "Success");
    if (ARModeManager::IsInstanceCreated()) ARModeManager::Instance()->SwitchRenderSettingsForGameplay();
}

// Until then what matchmaking tells is about an earlier search.
bool ARLocalMultiplayerManager::IsSearching() const {
    const std::shared_ptr<const bool> isSearching = m_launching.lock();
    return isSearching && *isSearching;
}

void ARLocalMultiplayerManager::StopMatchMakingFlow() {
    // With the watch gone IsSearching is false at once, so matchmaking messages that arrive before
    // the routine is gone do nothing.
    m_launching.reset();  // the routine itself goes later
    StopAllRoutines();
}

// Once: a search that ends as it begins says so before the launch has noticed.
void ARLocalMultiplayerManager::CancelLaunch() {
    if (!IsLaunching()) return;
    StopMatchMakingFlow();
    if (ARModeManager::IsInstanceCreated()) ARModeManager::Instance()->DisableAR();
    OnMatchMakingFailed.Raise();
    UIDialogManager::Instance()->EnqueueGeneralDialog(false, "STR_ERROR", "", "STR_MATCHMAKING_ERROR", "STR_OK", false);
}

void ARLocalMultiplayerManager::OnMatchmakingFailure(MatchmakingResult result) {
    // Failures of searches that this launch didn't begin are passed over. CancelLaunch makes this
    // check false, so an Idle state that follows the same failure won't show a second error.
    if (!IsSearching()) return;
    CancelLaunch();
    SendArEvent("ArLocalBattle", std::string(engine::EnumName(result)));
}

void ARLocalMultiplayerManager::OnMatchmakingStateUpdate(MatchmakingState state) {
    if (IsSearching() && state == MatchmakingState::Idle) CancelLaunch();
}

// The host's player and the time, to the millisecond: 17 digits.
const std::string& ARLocalMultiplayerManager::GenerateNewMatchMakingId() {
    std::string digits;
    for (const char letter : QM::DeviceTime::ToText(QM::DeviceTime::Now())) {
        if (letter >= '0' && letter <= '9') digits += letter;
    }
    const auto sinceEpoch = QM::DeviceTime::Now().time_since_epoch();
    const auto milliseconds = std::chrono::duration_cast<std::chrono::milliseconds>(sinceEpoch).count() % 1000;
    // Adding 1000 and cutting the first digit keeps the leading zeros: 7 becomes 1007 and then
    // "007". The part thus has three digits at all times.
    const std::string fraction = std::to_string(1000 + milliseconds).substr(1);
    m_matchMakingId = GameServerBackend::Instance()->UserId() + digits + fraction;
    return m_matchMakingId;
}

// --- The place

namespace {

// May be null, as may Marker below, so callers test the result before they use it.
const WorldMapManager* Stored() {
    return ARModeManager::IsInstanceCreated() ? ARModeManager::Instance()->GetWorldMapManager() : nullptr;
}

engine::Transform* Marker() {
    return ARModeManager::IsInstanceCreated() ? ARModeManager::Instance()->GetSelectedWorldPivotProxy() : nullptr;
}

}  // namespace

Vec3 ARLocalMultiplayerManager::GetSavedWorldPivot() const {
    return Stored() ? Stored()->GetSavedPivot() : Vec3{};
}

Vec3 ARLocalMultiplayerManager::GetSavedWorldRotation() const {
    return Stored() ? Stored()->GetSavedMapRotation() : Vec3{};
}

float ARLocalMultiplayerManager::GetSavedWorldScale() const {
    // Without a store the scale is 0, not a neutral 1.
    return Stored() ? Stored()->GetSavedScale() : 0;
}

void ARLocalMultiplayerManager::SetProxyPosition(Vec3 position) {
    // Remembered even when there is no marker to move, unlike the rotation in SetProxyRotation,
    // which is read back from the marker.
    m_selectedWorldPivot = position;
    if (Marker()) Marker()->SetPosition(position);
}

void ARLocalMultiplayerManager::SetProxyRotation(Vec3 axis, float turnAmount) {
    if (!Marker()) return;
    // Multiplied from the right, so the turn goes about the marker's own axis as it stands now,
    // not about its parent's.
    Marker()->SetLocalRotation(Marker()->LocalRotation() * engine::Quat::AngleAxis(turnAmount, axis));
    // Kept as world angles, so that SetRotationFromUISlider goes on from them and changes y alone.
    m_selectedWorldRotation = Marker()->Rotation().EulerAngles();
}

void ARLocalMultiplayerManager::SetRotationFromUISlider(float value) {
    // A value of 0 to 1 is a whole turn: 0.25 gives 90 degrees.
    m_selectedWorldRotation.y = value * 360;
    if (Marker()) Marker()->SetRotation(engine::Quat::Euler(m_selectedWorldRotation));
}

void ARLocalMultiplayerManager::SetProxyScale(float scale) {
    // The scale lives in the marker alone; without one the call leaves no trace.
    if (Marker()) Marker()->SetLocalScale({scale, scale, scale});
}
