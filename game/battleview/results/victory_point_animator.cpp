/*
 * Moves one victory point from where it stands to an anchor, changing position and size together.
 * BeginMovement records the start and arms a delay, OnUpdate counts through delay and flight, and
 * Land settles the final look. SkipConclude goes directly to that ending.
 */
#include "game/battleview/results/victory_point_animator.h"

#include <utility>

#include "engine/time/clock.h"
#include "game/audio/playback/audio_controller.h"

void GameResultsVictoryPointAnimator::Describe(engine::TypeBuilder<GameResultsVictoryPointAnimator>& type) {
    type.Class<QM::CachedComponent>("GameResultsVictoryPointAnimator");
    ENGINE_FIELDS(m_endAnchor, m_spinAnimator, m_fill, m_endPositionBackground, m_audioID);
}

void GameResultsVictoryPointAnimator::BeginMovement(float startDelay, engine::Curve movementSpeedCurve,
                                                    float duration) {
    m_animationState = AnimateState::DelayBeforeStart;
    m_moveSpeedCurve = std::move(movementSpeedCurve);
    // The timer starts below zero and counts up: a delay of 0.3 begins at -0.3, and the flight
    // begins once it reaches 0.
    m_timer = -startDelay;
    m_duration = duration;
    // Taken now and not after the delay, so the point must already stand at its starting place.
    m_startPosition = transform().Position();
    m_startSize = cachedRectTrans()->SizeDelta();
}

void GameResultsVictoryPointAnimator::OnUpdate() {
    if (!IsMoving()) return;
    m_timer += engine::Clock::DeltaTime();
    if (m_animationState == AnimateState::DelayBeforeStart) {
        if (m_timer < 0) return;
        m_animationState = AnimateState::Animating;
        // Drops what the frame ran past the delay, so the flight starts from exactly 0.
        m_timer = 0;
        m_spinAnimator->SetTrigger("startSpin");
        AudioController::Play(m_audioID, transform().Position());
    } else if (m_timer < m_duration) {
        // A duration of 0 never gets here, so there is no division by zero; the point lands
        // instead.
        Place(m_moveSpeedCurve.Evaluate(m_timer / m_duration));
    } else {
        Land();
        m_spinAnimator->SetEnabled(false);
    }
}

// Also works without BeginMovement, since at progress 1 the start values no longer count.
void GameResultsVictoryPointAnimator::SkipConclude() {
    m_spinAnimator->SetTrigger("startSpin");
    Land();
}

// It may overshoot.
void GameResultsVictoryPointAnimator::Place(float progress) {
    const engine::Rect end = m_endAnchor->GetRect();
    transform().SetPosition(engine::Lerp(m_startPosition, m_endAnchor->Position(), progress));
    // Size follows the same progress: from a width of 100 to 40, halfway gives 70.
    cachedRectTrans()->SetSizeDelta(
        {engine::Lerp(m_startSize.x, end.width, progress), engine::Lerp(m_startSize.y, end.height, progress)});
}

void GameResultsVictoryPointAnimator::Land() {
    // Puts the point exactly on its anchor, whatever value the curve ended with.
    Place(1);
    // Idle makes OnUpdate return early, so a skipped flight isn't carried on.
    m_animationState = AnimateState::Idle;
    m_fill->SetEnabled(false);
    m_endPositionBackground->SetEnabled(false);
    m_endAnchor->sceneObject().SetActive(true);
}
