#pragma once

#include "game/core/components/value_tweener.h"
#include "game/core/messages/messaging.h"
#include "game/core/services/singleton.h"

namespace QM {

// How a slow motion begins and ends, in seconds of real time. Those who fade the HUD for it read the fade times.
struct SlowMoParams {
    float SlowMoFactor = 0.2f;  // time scale
    float SlowMoEnterTime = 0.5f;
    float SlowMoExitTime = 0.25f;
    float SlowMoHUDFadeInTime = 0.5f;
    float SlowMoHUDFadeOutTime = 0.25f;

    static SlowMoParams PauseGameplay() { return {.SlowMoFactor = 0}; }
};

// The one owner of the game's time scale: whoever pauses, slows or freezes time asks here.
class TimeManager : public Singleton<TimeManager> {
public:
    static void Describe(engine::TypeBuilder<TimeManager>& type);

    static constexpr float c_defaultPhysicsStep = 0.02f;  // seconds, at scale 1

    // The instance's scale. While the application quits: what was last in force, and no change any more.
    static float timeScale();
    static void timeScale(float scale);

    float GetTimeScale() const { return m_timeScale; }
    void SetTimeScale(float scale);  // ends a blend; while paused it counts from the end of the pause
    void BlendTimeScale(float newTimeScale, float realtimeDuration);

    void EnterSlowMotion(const SlowMoParams& setup);
    void ExitSlowMotion(const SlowMoParams& setup);
    void ExitSlowMotionInstant();

    // Counted: time runs again, at the scale of before, when every pause was given back.
    void Pause(bool pause);
    void TogglePause();
    bool IsPaused() const { return m_isPaused || !(m_timeScale > 0); }
    bool IsSetPaused() const { return m_isPaused; }  // by Pause, not by a scale of 0

    float unscaledGameplayDeltaTime() const;  // real frame time; 0 while paused

    // For the lockstep loop: the speed of a developer's fast-forward or slow motion, 1 without.
    float DebugSpeedMultiplier() const;
    // Space runs time four times as fast while held, left Shift with S slows it down. For builds with a keyboard.
    void DEBUG_ValidateTimeScale();
    void ToggleDebugSlowMotion() { m_debugSloMotionToggled = !m_debugSloMotionToggled; }

    void OnStarted() override;
    void OnUpdate() override;

private:
    void SetTimeScale_(float timeScale);
    void ApplyToEngine() const;
    void AdvanceBlend();
    void AdvanceShaderTime();

    bool m_debugSloMotion = false;
    bool m_debugSloMotionToggled = false;  // until it is toggled again
    engine::Vec4 m_shaderTime;
    float m_timeScale = 1;
    ValueTweener m_blendTween;
    float m_blendFrom = 1;
    float m_blendTo = 1;
    float m_timeScaleBeforePause = 1;
    int m_pauseCount = 0;
    bool m_isPaused = false;
    bool m_debugFF = false;
};

}  // namespace QM

namespace Messages {
inline constexpr QM::Message<QM::SlowMoParams> OnBeginEnterSlowMo{"OnBeginEnterSlowMo"};
inline constexpr QM::Message<QM::SlowMoParams> OnBeginExitSlowMo{"OnBeginExitSlowMo"};
}  // namespace Messages
