#pragma once

#include <functional>
#include <string>

#include "engine/shown/motion/curve.h"
#include "game/ui/tweens/tweenable.h"
#include "game/ui/tweens/tweener_util.h"

// A value that time moves between 0 and 1; each kind writes it to one property of its object. While it has nothing to
// do it switches itself off, and costs nothing.
class Tweener : public Tweenable_Base {
public:
    enum class Trigger { OnFirstFrame, OnEnabled, Manual, Boot };
    enum class LoopMode { PlayOnce, Loop, PingPong };
    enum class TimeMode { RealTime, ScaledTime };
    enum class EditorMode { ShowStart, ShowFinal };
    enum class InitialState { Start, End };

    static void Describe(engine::TypeBuilder<Tweener>& type);

    // One that is at that end already finishes inside the call. One of duration 0 jumps there and never finishes.
    void Play(Direction direction) override;
    void PlayReverse() override { Play(Direction::Reverse); }
    void PlayOrSkip(bool forwards, bool immediate) override;
    void Skip(Direction direction) override;
    void SkipReverse() override { Skip(Direction::Reverse); }
    void Reset() override;
    void Toggle() override;
    void SetDelay(float delay) override { m_delay = delay; }

    bool IsTweening() const override { return m_rate != 0 && IsActiveAndEnabled(); }
    float GetRate() const override { return m_rate; }
    float GetTweenValue() const override { return m_value; }
    float GetInternalTime() const override { return m_internalTime; }
    bool IsActive() const { return m_active; }                       // a play is under way
    bool Loops() const { return m_loopMode != LoopMode::PlayOnce; }  // then it never finishes

    // --- For tools that show a tween while it is made
    void EditorSetTweenValue(float value);
    void EditorSetTweenTime(float time, float direction);  // 1 forwards, -1 in reverse
    void EditorReset();                                    // to the pose in which the object was made
    void SetEditorIsPreviewing(bool previewing, bool drivenExternally);
    bool EditorIsPreviewing() const { return m_isPreviewing; }
    bool EditorPreviewIsDrivenExternally() const { return m_previewIsDrivenExternally; }

    void OnCreated() override;
    void OnEnabled() override;
    void OnStarted() override;
    void OnUpdate() override;
    void OnApplicationPaused(bool /*paused*/) override { m_gamePausingOrWasJustPaused = true; }

    Trigger m_trigger = Trigger::Manual;
    LoopMode m_loopMode = LoopMode::PlayOnce;
    TimeMode m_timeMode = TimeMode::RealTime;
    float m_duration = 0.5f;
    float m_delay = 0;
    std::string m_group;                 // a label for designers
    bool m_retriggerIfCompleted = true;  // a forward play from either end begins with the delay
    bool m_autoSetActive = false;        // a forward play activates the object, the end of a reverse one deactivates it
    EditorMode m_editorBaseState = EditorMode::ShowFinal;
    InitialState m_initialState = InitialState::Start;

    // At either end of a play, before the last value is written. It may replay, reset or destroy the tweener.
    std::function<void()> OnTweenFinish;

protected:
    virtual void Init() {}  // once: a kind looks for its target
    virtual void ApplyValue() = 0;
    void InitialiseIfNeeded();

private:
    void Restart();
    void StopAt(float value, float time);
    void Step(float seconds);
    float ValueAt(float passes) const;
    bool Finish();  // false when the callback destroyed the tweener

    bool m_initialised = false;
    bool m_active = false;
    float m_value = 0;
    float m_rate = 0;
    float m_internalTime = 0;
    bool m_isPreviewing = false;
    bool m_previewIsDrivenExternally = false;
    bool m_gamePausingOrWasJustPaused = false;
};
const engine::EnumTable& EnumTableOf(Tweener::Trigger);
const engine::EnumTable& EnumTableOf(Tweener::LoopMode);
const engine::EnumTable& EnumTableOf(Tweener::TimeMode);
const engine::EnumTable& EnumTableOf(Tweener::EditorMode);
const engine::EnumTable& EnumTableOf(Tweener::InitialState);

// A tweener whose value is shaped by a preset or a curve.
class SmoothTweener : public Tweener {
public:
    static void Describe(engine::TypeBuilder<SmoothTweener>& type);

    float GetModifiedValue() const;  // may overshoot
    void OverrideAnimation(engine::Curve newAnimation, TweenerUtil::TweenType2 newTweenType);

protected:
    float ClampedValue() const;  // the same, held between 0 and 1

private:
    TweenerUtil::TweenType2 m_animType = TweenerUtil::TweenType2::Linear;
    engine::Curve m_curve = engine::Curve::Linear(0, 0, 1, 1);
};

// Marks an object whose tweens a tool may preview. It does nothing in the game.
class TweenPreviewer : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<TweenPreviewer>& type);
};
