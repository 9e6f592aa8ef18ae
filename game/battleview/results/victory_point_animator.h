/*
 * Declares a component that flies one victory point to its anchor and can be told to finish early.
 * The owner calls BeginMovement once and then polls IsMoving; the component does the rest in its
 * own updates.
 */
#pragma once

#include "engine/base/math.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/shown/motion/animator.h"
#include "engine/shown/motion/curve.h"
#include "game/audio/playback/audio_id.h"
#include "game/core/components/cached_component.h"

// A victory point that flies from the HUD to its place among the results.
class GameResultsVictoryPointAnimator : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<GameResultsVictoryPointAnimator>& type);

    enum class AnimateState { Idle, DelayBeforeStart, Animating };

    // Delay and duration are in seconds of game time. The curve gets values from 0 up to 1 and
    // returns the share of the way.
    void BeginMovement(float startDelay, engine::Curve movementSpeedCurve, float duration);
    void SkipConclude();
    // True during the delay as well, before anything is seen to move.
    bool IsMoving() const { return m_animationState != AnimateState::Idle; }

    void OnUpdate() override;

private:
    void Place(float progress);
    void Land();

    // Gives the final position and size, and its object is activated on landing.
    engine::Ref<engine::RectTransform> m_endAnchor;
    engine::Ref<engine::Animator> m_spinAnimator;
    engine::Ref<engine::Image> m_fill;
    engine::Ref<engine::Image> m_endPositionBackground;
    AudioID m_audioID;

    AnimateState m_animationState = AnimateState::Idle;
    engine::Curve m_moveSpeedCurve;
    engine::Vec3 m_startPosition;
    engine::Vec2 m_startSize;
    // Negative during the delay, then the seconds since the flight began.
    float m_timer = 0;
    float m_duration = 0;
};
