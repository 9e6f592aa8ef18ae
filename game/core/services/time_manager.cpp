/*
 * Keeps the game's time scale in m_timeScale and passes it on to the engine's clock. Direct
 * changes, blends and pauses all end in SetTimeScale_, which refuses bad values and holds a change
 * back while Pause is in force. OnUpdate moves a running blend forward and feeds the shader
 * clocks. The debug keys write to the engine's clock directly and leave m_timeScale alone, so the
 * game's own scale can be put back afterwards.
 */
#include "game/core/services/time_manager.h"

#include <algorithm>

#include "engine/device/input.h"
#include "engine/shown/materials/shader_values.h"
#include "engine/time/clock.h"

namespace QM {

void TimeManager::Describe(engine::TypeBuilder<TimeManager>& type) {
    type.Class<Singleton<TimeManager>>("QM.TimeManager");
}

float TimeManager::timeScale() {
    const engine::Ref<TimeManager> manager = Instance();
    // Asking creates the manager if there is none; it is absent only while the application quits.
    return manager ? manager->GetTimeScale() : engine::Clock::TimeScale();
}

void TimeManager::timeScale(float scale) {
    if (const engine::Ref<TimeManager> manager = Instance()) manager->SetTimeScale(scale);
}

void TimeManager::SetTimeScale(float scale) {
    m_blendTween.Stop();
    SetTimeScale_(scale);
}

void TimeManager::BlendTimeScale(float newTimeScale, float realtimeDuration) {
    m_blendFrom = m_timeScale;
    m_blendTo = newTimeScale;
    // The minimum keeps the tween's length above zero when a caller passes 0 or less.
    m_blendTween.Start(std::max(realtimeDuration, 0.001f));
}

void TimeManager::EnterSlowMotion(const SlowMoParams& setup) {
    BlendTimeScale(setup.SlowMoFactor, setup.SlowMoEnterTime);
    Messaging::Dispatch(Messages::OnBeginEnterSlowMo, setup);
}

void TimeManager::ExitSlowMotion(const SlowMoParams& setup) {
    BlendTimeScale(1, setup.SlowMoExitTime);
    Messaging::Dispatch(Messages::OnBeginExitSlowMo, setup);
}

void TimeManager::ExitSlowMotionInstant() {
    ExitSlowMotion({.SlowMoExitTime = 0.01f, .SlowMoHUDFadeOutTime = 0.01f});
}

void TimeManager::Pause(bool pause) {
    const bool alreadyPaused = IsPaused();
    if (pause) {
        if (!alreadyPaused) {
            // With scale 0.5, two Pause(true) give scale 0 and count 2. The first Pause(false)
            // only lowers the count to 1, the second brings 0.5 back.
            m_timeScaleBeforePause = m_timeScale;
            SetTimeScale_(0);
            m_isPaused = true;
        }
        ++m_pauseCount;
        return;
    }
    // Also while time runs: a pause that was asked for during a freeze is given back after it.
    m_pauseCount = std::max(0, m_pauseCount - 1);
    if (!alreadyPaused || m_pauseCount > 0) return;
    // Cleared first: while it is set, SetTimeScale_ would only store the scale for later and time
    // would stay stopped.
    m_isPaused = false;
    SetTimeScale_(m_timeScaleBeforePause);
}

void TimeManager::TogglePause() {
    Pause(!m_isPaused && m_timeScale > 0);
}

float TimeManager::unscaledGameplayDeltaTime() const {
    return IsPaused() ? 0 : engine::Clock::UnscaledDeltaTime();
}

float TimeManager::DebugSpeedMultiplier() const {
    // Only the debug keys count here, so a slow motion of the game itself still gives 1.
    return m_debugFF || m_debugSloMotion ? engine::Clock::TimeScale() : 1;
}

void TimeManager::DEBUG_ValidateTimeScale() {
    if (engine::Input::IsHeld(engine::Key::Space)) {
        engine::Clock::SetTimeScale(4);
        m_debugFF = true;
        return;
    }
    if (m_debugFF) {
        m_debugFF = false;
        ApplyToEngine();
    }
    m_debugSloMotion = m_debugSloMotionToggled ||
                       (engine::Input::IsHeld(engine::Key::LeftShift) && engine::Input::IsHeld(engine::Key::S));
    if (m_debugSloMotion) return engine::Clock::SetTimeScale(0.1f);
    // Once slow motion is released, the clock still stands at 0.1; this difference brings the
    // game's scale back.
    if (engine::Clock::TimeScale() != m_timeScale) ApplyToEngine();
}

void TimeManager::OnStarted() {
    // Read first, because SetTimeScale_ ignores a value equal to m_timeScale, and that starts at 1
    // whatever the clock says.
    m_timeScale = engine::Clock::TimeScale();
    if (m_timeScale != 1) SetTimeScale_(1);
    if (engine::Clock::FixedStep() != c_defaultPhysicsStep) engine::Clock::SetFixedStep(c_defaultPhysicsStep);
}

void TimeManager::OnUpdate() {
    // Tests m_isPaused and not IsPaused(), since a blend that starts from scale 0 has to be able
    // to leave it.
    if (!m_isPaused) AdvanceBlend();
    AdvanceShaderTime();
}

void TimeManager::SetTimeScale_(float timeScale) {
    // Written as a negation so that NaN is refused as well as negative numbers.
    if (!(timeScale >= 0)) throw engine::Error("a time scale can't be " + std::to_string(timeScale));
    if (timeScale == m_timeScale) return;
    if (m_isPaused) {
        m_timeScaleBeforePause = timeScale;
        return;
    }
    m_timeScale = timeScale;
    ApplyToEngine();
}

void TimeManager::ApplyToEngine() const {
    engine::Clock::SetTimeScale(m_timeScale);
    // The step shrinks with the scale, so physics keeps 50 steps per real second: at 0.2 a step is
    // 0.004 s.
    engine::Clock::SetFixedStep(m_timeScale * c_defaultPhysicsStep);
}

void TimeManager::AdvanceBlend() {
    if (!m_blendTween.IsActive()) return;
    m_blendTween.Update(true);
    const bool arrived = m_blendTween.GetValue() >= 1;
    // On arrival the target itself is set, so no rounding is left. Halfway from 1 to 0.2 the scale
    // is 0.6.
    SetTimeScale_(arrived ? m_blendTo : engine::Lerp(m_blendFrom, m_blendTo, m_blendTween.GetValue()));
}

// Four clocks in real time, running on during a pause. They wrap at 1 after about 1000, 100, 10
// and 1 seconds, which keeps the numbers small and precise in a long session.
void TimeManager::AdvanceShaderTime() {
    const float frame = engine::Clock::UnscaledDeltaTime();
    const auto advance = [](float& clock, float step) {
        clock += step;
        if (clock > 1) clock -= 1;
    };
    advance(m_shaderTime.x, frame * 0.001f);
    advance(m_shaderTime.y, frame * 0.01f);
    advance(m_shaderTime.z, frame * 0.1f);
    advance(m_shaderTime.w, frame);
    engine::GlobalShaderValues().SetVector("_QMTime", m_shaderTime);
}

}  // namespace QM
