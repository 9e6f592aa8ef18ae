/*
 * Runs the toolbar's buttons for leaving, AR, replay display, photos and recording. The base class
 * asks ShouldEnable in each frame and touches the widgets only when the answer changes. Subclasses
 * that override it narrow the base's answer, and their work is done in OnClicked. Whether a button
 * is visible at all is a separate choice, which several of them make when they start. Init has to
 * come before anything that folds the toolbar, because the parent is used without a check.
 */
#include "game/battleview/toolbar/buttons.h"

#include <utility>

#include "engine/objects/scene.h"
#include "engine/time/clock.h"
#include "game/ar/model/ar_mode_manager.h"
#include "game/ar/session/ar_messages.h"
#include "game/battleview/hud/hud.h"
#include "game/battleview/hud_parts.h"
#include "game/battleview/toolbar/toolbar.h"
#include "game/match/flow/game_manager.h"
#include "game/ui/dialogs/dialog_displayer.h"

namespace {

// Can be null. The exit button and the sprite of the toggle button treat that as AR being idle:
// leaving stays possible, and the active sprite is shown.
const ARModeManager* ARMode() {
    return ARModeManager::Instance().Get();
}

// Shared by the microphone and record buttons, for their visibility as well as their use, so the
// two appear and vanish together.
bool CanRecordReplay() {
    return ScreenRecording::IsApiAvailable() && GameManager::Instance()->IsReplayMode();
}

}  // namespace

void HUDToolbarButton::Describe(engine::TypeBuilder<HUDToolbarButton>& type) {
    type.Class<engine::Component>("HUDToolbarButton");
    // A pointer to a virtual method calls the override of the actual object, so the subclasses
    // need not register OnClicked again.
    type.Operation("OnClicked", &HUDToolbarButton::OnClicked);
    ENGINE_FIELDS(m_canvasGroups, m_internalButton, m_enabledAlpha, m_disabledAlpha, m_baseImage, m_buttonImage);
}

void HUDToolbarButton::Init(HUDToolbar& parent) {
    m_parentToolbar = parent;
    // Forgets what was last applied, so the next update sets the widgets whatever the answer is.
    m_latestState.reset();
}

void HUDToolbarButton::OnUpdate() {
    const bool enabled = ShouldEnable();
    // An empty state equals neither true nor false, so the first update after Init always goes
    // through. Later ones stop here while the answer stays the same. Without an inner button
    // nothing is stored or applied.
    if (!m_internalButton || std::exchange(m_latestState, enabled) == enabled) return;
    m_internalButton->SetInteractable(enabled);
    for (const auto& group : m_canvasGroups) group->SetAlpha(enabled ? m_enabledAlpha : m_disabledAlpha);
}

void HUDToolbarButton::FoldAwayParentToolbar() {
    m_parentToolbar->SetFoldedState(false, false);
}

float HUDToolbarButton::ToolbarFoldDuration() const {
    return m_parentToolbar->FoldDuration();
}

void HUDToolbarButton::SetColor(engine::Color baseCol, engine::Color btnCol) {
    if (m_baseImage) m_baseImage->SetColor(baseCol);
    if (m_buttonImage) m_buttonImage->SetColor(btnCol);
}

void HUDExitButton::Describe(engine::TypeBuilder<HUDExitButton>& type) {
    type.Class<HUDToolbarButton>("HUDExitButton");
}

bool HUDExitButton::ShouldEnable() const {
    // Leaving is also held back while AR is being started, even if the match itself would allow an
    // early exit.
    return HUDToolbarButton::ShouldEnable() && GameManager::Instance()->EarlyExitAllowed() &&
           !(ARMode() && ARMode()->IsArActivationRunning());
}

void HUDExitButton::OnClicked() {
    if (HUD* const hud = HUD::Instance()) hud->OnQuitGameButton();
}

void HUDArButton::Describe(engine::TypeBuilder<HUDArButton>& type) {
    type.Class<HUDToolbarButton>("HUDArButton");
}

bool HUDArButton::ShouldEnable() const {
    // In a Bluetooth AR match the button works only while AR is on. In other matches it works in
    // either state, provided the device supports AR.
    return HUDToolbarButton::ShouldEnable() && ARController::IsSupported() &&
           (!MatchConfig().m_isBluetoothArMatch || ARView::IsOn());
}

void HUDArButton::OnClicked() {
    // The speed is reset before AR is toggled, so a paused or fast replay does not carry its speed
    // over. This and the folding happen even without an AR manager.
    GameManager::Instance()->ResetReplaySpeed();
    if (ARMode()) ARModeManager::Instance()->ToggleArActive(ARModeManager::ARState::SearchingForPlane);
    FoldAwayParentToolbar();
}

void HUDEnvButton::Describe(engine::TypeBuilder<HUDEnvButton>& type) {
    type.Class<HUDToolbarButton>("HUDEnvButton");
    type.Operation("UpdateButtonVisibility", &HUDEnvButton::UpdateButtonVisibility);
}

bool HUDEnvButton::ShouldEnable() const {
    return HUDToolbarButton::ShouldEnable() && ARView::IsOn() && ARMode()->GetFullArEnvironmentAvailable();
}

void HUDEnvButton::OnClicked() {
    Messaging::Dispatch(Messages::OnARFullEnvironmentToggle);
}

// OnStarted runs this once. It is also registered as an operation, so that visibility can be
// decided again when AR goes on or off later.
void HUDEnvButton::UpdateButtonVisibility() {
    sceneObject().SetActive(ARMode() && ARView::IsOn() && GameManager::Instance()->IsReplayMode() &&
                            ARMode()->GetFullArEnvironmentAvailable());
}

void HUDToggleButton::Describe(engine::TypeBuilder<HUDToggleButton>& type) {
    type.Class<HUDToolbarButton>("HUDToggleButton");
    ENGINE_FIELDS(m_replayModeOnly, m_hudImage, m_uiSpriteWhenActive, m_uiSpriteWhenInactive);
}

void HUDToggleButton::OnStarted() {
    sceneObject().SetActive(!m_replayModeOnly || GameManager::Instance()->IsReplayMode());
}

void HUDToggleButton::OnClicked() {
    // The message goes out first, because its listeners may change the state from which
    // RefreshSprite picks the image.
    Messaging::Dispatch(Messages::OnARToggleReplayUI);
    RefreshSprite();
}

void HUDToggleButton::RefreshSprite() {
    m_hudImage->SetSprite(ARMode() && !ARMode()->ShowingReplayUI() ? m_uiSpriteWhenInactive : m_uiSpriteWhenActive);
}

void HUDPhotoButton::Describe(engine::TypeBuilder<HUDPhotoButton>& type) {
    type.Class<HUDToolbarButton>("HUDPhotoButton");
}

// A replay that is watched outside the game has no dialogs, which would ask what becomes of the photo.
void HUDPhotoButton::OnStarted() {
    sceneObject().SetActive(GameManager::Instance()->IsReplayMode() && ScreenImageCapture::IsHandedIn() &&
                            engine::Scenes::FindFirst<DialogDisplayer>());
}

bool HUDPhotoButton::ShouldEnable() const {
    return HUDToolbarButton::ShouldEnable() && GameManager::Instance()->IsReplayMode() &&
           !ScreenRecording::IsRecording();
}

void HUDMicButton::Describe(engine::TypeBuilder<HUDMicButton>& type) {
    type.Class<HUDToolbarButton>("HUDMicButton");
    ENGINE_FIELDS(m_micImage, m_micSpriteWhenActive, m_micSpriteWhenInactive);
}

void HUDMicButton::OnStarted() {
    RefreshSprite();
    sceneObject().SetActive(CanRecordReplay());
}

bool HUDMicButton::ShouldEnable() const {
    // The microphone can only be switched between recordings, never during one.
    return HUDToolbarButton::ShouldEnable() && CanRecordReplay() && !ScreenRecording::IsRecording();
}

void HUDMicButton::OnClicked() {
    ScreenRecording::ToggleMicrophone();
    // The sprite is read back from the recorder and not simply flipped, so it stays right even if
    // the switch did not take effect.
    RefreshSprite();
}

void HUDMicButton::RefreshSprite() {
    m_micImage->SetSprite(ScreenRecording::IsMicrophoneEnabled() ? m_micSpriteWhenActive : m_micSpriteWhenInactive);
}

void HUDRecButton::Describe(engine::TypeBuilder<HUDRecButton>& type) {
    type.Class<HUDToolbarButton>("HUDRecButton");
    ENGINE_FIELDS(m_idleColor, m_idleColorButton, m_recordingColor, m_recordingColorButton);
}

void HUDRecButton::OnStarted() {
    sceneObject().SetActive(CanRecordReplay());
}

// Unlike the photo and microphone buttons, this one stays usable during a recording, since the
// same button ends it.
bool HUDRecButton::ShouldEnable() const {
    return HUDToolbarButton::ShouldEnable() && CanRecordReplay();
}

// One button for both ways. A stop hands over a callback that pauses the replay unless the game is
// already finished. It captures nothing, so it does not depend on this button still existing. A
// start folds the toolbar away and only sets a timer: a fold of 0.5 seconds gives a wait of 0.75.
// Another click during the wait starts it over, because nothing is being recorded yet.
void HUDRecButton::OnClicked() {
    if (ScreenRecording::IsRecording()) {
        return ScreenRecording::StopAndPreview([] {
            if (!GameManager::Instance()->IsInGameFinishedState()) GameManager::Instance()->PauseReplayPlayback();
        });
    }
    FoldAwayParentToolbar();
    m_recTimer = ToolbarFoldDuration() + c_recTimerBuffer;
}

void HUDRecButton::OnUpdate() {
    // The override replaces the base's update, so without this call the button would no longer
    // follow ShouldEnable.
    HUDToolbarButton::OnUpdate();
    // Unscaled time keeps the countdown going at its own pace even when the game's time is stopped
    // or sped up. The timer is emptied before the start, so one click begins one recording.
    if (m_recTimer && (*m_recTimer -= engine::Clock::UnscaledDeltaTime()) <= 0) {
        m_recTimer.reset();
        ScreenRecording::StartRecording();
    }
    // Set from the recorder's state in each frame, so the colours are also right when a recording
    // ends by other means than this button.
    ScreenRecording::IsRecording() ? SetColor(m_recordingColor, m_recordingColorButton)
                                   : SetColor(m_idleColor, m_idleColorButton);
}
