/*
 * Moves a value between 0 and 1 along an internal time line and has the derived kind write it out.
 * Play sets a signed rate and switches the component on; each update then passes its seconds to
 * Step, which moves the time, derives the value from it and calls ApplyValue. While a play runs,
 * the time is the source and the value only follows. Reaching the end without looping goes through
 * Finish, whose callback may change or destroy the tweener, so the order of steps around it
 * matters.
 */
#include "game/ui/tweens/tweener.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/objects/scene_object.h"
#include "engine/time/clock.h"

const engine::EnumTable& EnumTableOf(Tweener::Trigger) {
    static constexpr engine::EnumMember members[] = {{"OnFirstFrame", 0}, {"OnEnabled", 1}, {"Manual", 2}, {"Boot", 3}};
    static constexpr engine::EnumTable table{"Tweener.Trigger", members};
    return table;
}

const engine::EnumTable& EnumTableOf(Tweener::LoopMode) {
    static constexpr engine::EnumMember members[] = {{"PlayOnce", 0}, {"Loop", 1}, {"PingPong", 2}};
    static constexpr engine::EnumTable table{"Tweener.LoopMode", members};
    return table;
}

const engine::EnumTable& EnumTableOf(Tweener::TimeMode) {
    static constexpr engine::EnumMember members[] = {{"RealTime", 0}, {"ScaledTime", 1}};
    static constexpr engine::EnumTable table{"Tweener.TimeMode", members};
    return table;
}

const engine::EnumTable& EnumTableOf(Tweener::EditorMode) {
    static constexpr engine::EnumMember members[] = {{"ShowStart", 0}, {"ShowFinal", 1}};
    static constexpr engine::EnumTable table{"Tweener.EditorMode", members};
    return table;
}

const engine::EnumTable& EnumTableOf(Tweener::InitialState) {
    static constexpr engine::EnumMember members[] = {{"Start", 0}, {"End", 1}};
    static constexpr engine::EnumTable table{"Tweener.InitialState", members};
    return table;
}

void Tweener::Describe(engine::TypeBuilder<Tweener>& type) {
    type.Class<Tweenable_Base>("Tweener");
    ENGINE_FIELDS(m_trigger, m_loopMode, m_timeMode, m_duration, m_delay, m_group, m_retriggerIfCompleted,
                  m_autoSetActive, m_editorBaseState, m_initialState);
    type.Member("IsActive", &Tweener::IsActive);
}

// --- Playing

void Tweener::Play(Direction direction) {
    // Must precede SetEnabled(true) below, as the first initialisation switches a manual tweener
    // off.
    InitialiseIfNeeded();
    const bool forwards = direction == Direction::Forward;
    if (forwards && m_autoSetActive) sceneObject().SetActive(true);
    if (m_duration > 0) {
        // A duration of 0.5 gives a rate of 2 forwards and -2 in reverse.
        m_rate = (forwards ? 1 : -1) / m_duration;
    } else {
        m_value = forwards ? 1 : 0;
        m_rate = 0;
    }
    // With a delay of 0.2 the time starts at -0.2, and the value stays 0 until it passes 0. A play
    // from a value such as 0.4 goes on from there. During the delay the value is still 0, so
    // playing again begins the delay anew.
    if (forwards && m_retriggerIfCompleted && (m_value >= 1 || m_value <= 0)) m_internalTime = -m_delay;
    m_active = true;  // first: switching it on may be what creates it
    SetEnabled(true);
    // Shows the pose without waiting for an update. It stays last, since a finish callback inside
    // it may destroy the tweener.
    Step(0);
}

void Tweener::PlayOrSkip(bool forwards, bool immediate) {
    if (!immediate) return forwards ? Play(Direction::Forward) : PlayReverse();
    return forwards ? Skip(Direction::Forward) : Reset();
}

void Tweener::Skip(Direction direction) {
    // Skipping back leaves the time at 0, while Reset leaves it at minus the delay. This matters
    // when m_retriggerIfCompleted is off, because Play then keeps the time it finds.
    return direction == Direction::Forward ? StopAt(1, m_duration) : StopAt(0, 0);
}

void Tweener::Reset() {
    StopAt(0, -m_delay);
}

void Tweener::Toggle() {
    // Exact comparison works because clamping yields exactly 0 or 1 at the ends. During the delay
    // the value is 0, so a toggle plays forwards again.
    if (m_value == 1) return PlayReverse();
    if (m_value == 0) Play(Direction::Forward);
}

void Tweener::Restart() {
    // Puts the time before the delay, so the delay is kept even with m_retriggerIfCompleted off.
    // It also overrides an initial state of End.
    Reset();
    Play(Direction::Forward);
}

void Tweener::StopAt(float value, float time) {
    InitialiseIfNeeded();
    m_value = value;
    m_rate = 0;
    m_internalTime = time;
    // Written directly instead of through Step, so no finish callback runs and the object is not
    // deactivated.
    ApplyValue();
    m_active = false;
}

// --- One step

void Tweener::OnUpdate() {
    if (!m_active) return;
    // The real time of the first frame after a pause is that of the whole absence.
    const bool wasPaused = std::exchange(m_gamePausingOrWasJustPaused, false);
    if (wasPaused || m_timeMode == TimeMode::ScaledTime) return Step(engine::Clock::DeltaTime());
    // A hitch of 2 seconds moves a tween of 0.5 by at most 0.5. The outer max keeps a negative
    // step from turning the time back.
    Step(std::max(std::min(engine::Clock::UnscaledDeltaTime(), m_duration), 0.0f));
}

void Tweener::Step(float seconds) {
    if (m_rate != 0) {
        const bool forwards = m_rate > 0;
        m_internalTime += forwards ? seconds : -seconds;
        // Days of rounds would use up the number's precision.
        constexpr float c_long = 3600;
        const float round = (m_loopMode == LoopMode::PingPong ? 2 : 1) * m_duration;
        // Taking off whole rounds keeps the phase: a ping-pong of 0.5 has rounds of 1 second, so
        // 3600.25 becomes 0.25.
        if (Loops() && round > 0 && m_internalTime > c_long) m_internalTime = std::fmod(m_internalTime, round);
        // Divided, since a duration times its rate can fall just short of 1.
        m_value = ValueAt(m_duration > 0 ? m_internalTime / m_duration : m_internalTime);
        if (!Loops() && m_value == (forwards ? 1 : 0)) {
            // After a callback that destroyed the tweener no member may be touched, not even to
            // write the value.
            if (!Finish()) return;
            // A callback that played it again wants it seen.
            if (!forwards && m_autoSetActive && !m_active) sceneObject().SetActive(false);
        }
    }
    // Writes whatever value holds now, including one set by a replay or reset in the callback. It
    // also runs at rate 0, which is how a play of duration 0 shows its jump.
    ApplyValue();
}

// Turns a number of passes into a value. A ping-pong at 1.25 passes is on its way back, at 0.75.
// In reverse, -0.25 passes give 0.75 for a loop and 0.25 for a ping-pong. Without looping, the
// delay clamps to 0 and an overshoot to 1.
float Tweener::ValueAt(float passes) const {
    if (!Loops()) return std::clamp(passes, 0.0f, 1.0f);
    const float period = m_loopMode == LoopMode::Loop ? 1 : 2;
    // Time below 0 is the delay of a forward play, but the next round of a reverse one.
    if (passes < 0) passes = m_rate > 0 ? 0 : passes + period * std::ceil(-passes / period);
    const float phase = std::fmod(passes, period);
    return phase <= 1 ? phase : 2 - phase;
}

bool Tweener::Finish() {
    // The state is cleared before the callback, so that a play started there is not undone
    // afterwards.
    m_active = false;
    m_rate = 0;
    // With the OnEnabled trigger it stays on: switching it on again for a later play would restart
    // it forwards.
    if (m_trigger != Trigger::OnEnabled) SetEnabled(false);
    // Tells after the callback whether the tweener still exists, which a plain pointer could not.
    const engine::Ref<Tweener> self = this;
    if (const auto callback = OnTweenFinish) callback();  // a copy: it may replace itself
    return static_cast<bool>(self);
}

// --- Life

void Tweener::InitialiseIfNeeded() {
    // The flag is set before Init, so a call that comes back here from Init does not run it twice.
    if (std::exchange(m_initialised, true)) return;
    // Lets a first reverse play run the whole way instead of finishing at once at 0.
    if (m_initialState == InitialState::End) m_internalTime = m_duration;
    Init();
    if (m_trigger == Trigger::Manual) SetEnabled(false);
}

void Tweener::OnCreated() {
    InitialiseIfNeeded();
    // A play may have come before creation; m_active then keeps it from being switched off here.
    if (m_trigger == Trigger::Manual && !m_active) SetEnabled(false);
}

void Tweener::OnEnabled() {
    if (m_trigger == Trigger::OnEnabled) Restart();
}

void Tweener::OnStarted() {
    if (m_trigger == Trigger::OnFirstFrame) Restart();
}

// --- Previews

void Tweener::EditorSetTweenValue(float value) {
    InitialiseIfNeeded();
    // The internal time is left alone, so a later step derives its value from the old time.
    m_value = std::clamp(value, 0.0f, 1.0f);
    ApplyValue();
}

void Tweener::EditorSetTweenTime(float time, float direction) {
    InitialiseIfNeeded();
    // The rate is lent to Step only to give the direction, which decides how ValueAt reads a time
    // below 0.
    m_rate = m_duration > 0 ? direction / m_duration : direction;
    m_internalTime = time;
    Step(0);
    m_rate = 0;
}

void Tweener::EditorReset() {
    const float value = m_editorBaseState == EditorMode::ShowFinal ? 1 : 0;
    StopAt(value, m_duration * value);
    // Runs Init again, beyond its one run at initialisation, so a kind looks for its target anew.
    Init();
}

void Tweener::SetEditorIsPreviewing(bool previewing, bool drivenExternally) {
    m_isPreviewing = previewing;
    m_previewIsDrivenExternally = previewing && drivenExternally;
}

// --- Shaping

void SmoothTweener::Describe(engine::TypeBuilder<SmoothTweener>& type) {
    type.Class<Tweener>("SmoothTweener");
    ENGINE_FIELDS(m_animType, m_curve);
}

float SmoothTweener::GetModifiedValue() const {
    if (m_animType == TweenerUtil::TweenType2::Curve) return m_curve.Evaluate(GetTweenValue());
    return TweenerUtil::EvalTweenPreset(GetTweenValue(), m_animType);
}

float SmoothTweener::ClampedValue() const {
    return std::clamp(GetModifiedValue(), 0.0f, 1.0f);
}

void SmoothTweener::OverrideAnimation(engine::Curve newAnimation, TweenerUtil::TweenType2 newTweenType) {
    // Nothing is written here; the new shape shows at the next ApplyValue. The curve is read only
    // when the type is Curve.
    m_curve = std::move(newAnimation);
    m_animType = newTweenType;
}

void TweenPreviewer::Describe(engine::TypeBuilder<TweenPreviewer>& type) {
    type.Class<engine::Component>("TweenPreviewer");
}
