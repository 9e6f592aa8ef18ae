/*
 * Runs the play, pause and fast-forward controls of a replay. OnUpdate polls the game manager for
 * the mode and the speed, while the button handlers change the speed there and refresh at once.
 * RefreshRate brings the label, the icons and the sound in line with the speed. It compares the
 * new speed with the one it last showed, so m_currentReplayRate should only be changed there.
 */
#include "game/battleview/toolbar/replay_controls.h"

#include <utility>

#include "game/ar/model/ar_mode_manager.h"
#include "game/audio/mix/audio_director_qm.h"
#include "game/audio/reactions/audio_director.h"
#include "game/core/text/text.h"
#include "game/match/flow/game_manager.h"
#include "game/ui/tweens/tweener.h"

void HUDToolbarReplayControls::Describe(engine::TypeBuilder<HUDToolbarReplayControls>& type) {
    type.Class<engine::Component>("HUDToolbarReplayControls");
    type.Operation("OnPlayPressed", &HUDToolbarReplayControls::OnPlayPressed);
    type.Operation("OnPausePressed", &HUDToolbarReplayControls::OnPausePressed);
    type.Operation("OnFastForwardPressed", &HUDToolbarReplayControls::OnFastForwardPressed);
    ENGINE_FIELDS(m_controlsRoot, m_canvasGroup, m_buttons, m_replayRate, m_defaultButtonColor, m_activeButtonColor,
                  m_playButtonImage, m_fastForwardButtonImage, m_pauseButtonImage, m_disabledCanvasAlpha);
}

void HUDToolbarReplayControls::OnUpdate() {
    if (!GameManager::Instance()->IsReplayMode()) return SetState(State::Hidden);
    // The first test keeps Instance from being asked for an AR manager that has not been created.
    const bool placesArena = ARModeManager::IsInstanceCreated() && ARModeManager::Instance()->IsPlacing();
    SetState(GameManager::Instance()->IsInResultsState() || placesArena ? State::Locked : State::Enabled);
    // Catches changes of speed made elsewhere, such as the reset by HUDArButton or the pause after
    // a recording is stopped.
    if (GameManager::Instance()->ReplaySpeed() != m_currentReplayRate) RefreshRate();
}

void HUDToolbarReplayControls::SetState(State state) {
    // Called in each frame, so an unchanged state has to cost nothing.
    if (std::exchange(m_state, state) == state) return;
    m_controlsRoot->SetActive(state != State::Hidden);
    // The rest can wait while the controls are hidden. Showing them again is a change of state and
    // passes through the lines below.
    if (state == State::Hidden) return;
    for (const auto& button : m_buttons) button->SetInteractable(IsEnabled());
    m_canvasGroup->SetAlpha(IsEnabled() ? 1 : m_disabledCanvasAlpha);
    RefreshRate();
}

void HUDToolbarReplayControls::RefreshRate() {
    // The exchange stores the new speed and yields the old one, so the sound reacts only to the
    // edge of a pause. From 0 to 2 it resumes, from 1 to 0 it pauses, and from 1 to 2 only the
    // pitch is refreshed.
    const bool wasPaused = std::exchange(m_currentReplayRate, GameManager::Instance()->ReplaySpeed()) == 0;
    // Cut to a whole number, so 1.5 still marks the play icon, while 2 marks fast-forward.
    const int rate = static_cast<int>(m_currentReplayRate);
    m_replayRate->SetText(rate < 1 ? QM::Text::Get("STR_HUD_REPLAY_PAUSED")
                                   : QM::Text::GetFormatted("STR_HUD_REPLAY_PLAYBACK", rate));
    Mark(*m_playButtonImage, rate == 1);
    Mark(*m_fastForwardButtonImage, rate > 1);
    Mark(*m_pauseButtonImage, rate < 1);

    // The sound comes last, so the label and icons are right even when there is no audio director.
    AudioDirector* const audio = AudioDirector_QM::IsInstanceValid() ? AudioDirector::Instance() : nullptr;
    if (!audio) return;
    audio->RefreshReplayPitch(m_currentReplayRate);
    // Whichever button ends a pause, the sound comes back.
    if (wasPaused != (m_currentReplayRate == 0)) wasPaused ? audio->UnpauseAllAudio() : audio->PauseAllAudio();
}

void HUDToolbarReplayControls::Mark(engine::Image& icon, bool active) const {
    icon.SetColor(active ? m_activeButtonColor : m_defaultButtonColor);
    // The tween is optional. An icon without one changes only its colour.
    if (auto* const tween = icon.GetComponent<Tweener>())
        active ? tween->Play(Tweener::Direction::Forward) : tween->Reset();
}

void HUDToolbarReplayControls::OnPlayPressed() {
    GameManager::Instance()->ResetReplaySpeed();
    RefreshRate();
}

void HUDToolbarReplayControls::OnPausePressed() {
    // A second press ends the pause at the speed that the play button gives, not at the one from
    // before: a replay paused at 2 does not go back to 2.
    GameManager::Instance()->ReplaySpeed() <= 0 ? GameManager::Instance()->ResetReplaySpeed()
                                                : GameManager::Instance()->PauseReplayPlayback();
    RefreshRate();
}

void HUDToolbarReplayControls::OnFastForwardPressed() {
    GameManager::Instance()->CycleReplaySpeeds();
    RefreshRate();
}
