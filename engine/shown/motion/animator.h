#pragma once

#include <vector>

#include "engine/objects/component.h"
#include "engine/shown/motion/animator_controller.h"

namespace engine {

// Plays the states of a controller on its object and what is below it. Code steers it by parameters. Whatever the
// controller doesn't have (parameters, states, layers) is ignored: not every model has every one. An object that was
// inactive begins again, with the parameters' own values.
class Animator : public Component {
public:
    static void Describe(TypeBuilder<Animator>& type);

    AnimatorController* Controller() const { return m_controller.Get(); }
    void SetController(Ref<AnimatorController> controller);  // another one starts afresh

    // Names as text or as a hash that was kept.
    bool HasParameter(NameHash name) const;
    float GetFloat(NameHash name) const;
    int GetInt(NameHash name) const { return static_cast<int>(GetFloat(name)); }
    bool GetBool(NameHash name) const { return GetFloat(name) != 0; }
    void SetFloat(NameHash name, float value);
    void SetInt(NameHash name, int value) { SetFloat(name, static_cast<float>(value)); }
    void SetBool(NameHash name, bool value) { SetFloat(name, value ? 1.0f : 0.0f); }
    void SetTrigger(NameHash name) { SetFloat(name, 1); }
    void ResetTrigger(NameHash name) { SetFloat(name, 0); }

    int LayerCount() const;
    float LayerWeight(int layer) const;
    void SetLayerWeight(int layer, float weight);

    // At once, without a transition. By the state's own name or "Layer.State".
    void Play(NameHash state, int layer = 0, double normalizedTime = 0);
    AnimatorStateInfo CurrentState(int layer = 0) const;  // during a transition: the one that is left
    bool IsInTransition(int layer = 0) const;
    AnimatorStateInfo NextState(int layer = 0) const;  // the one that a transition leads to; else empty
    float TransitionProgress(int layer = 0) const;     // from 0 to 1; 0 outside transitions

    float Speed() const { return m_speed; }
    void SetSpeed(float speed) { m_speed = speed; }
    bool IgnoresTimeScale() const { return m_ignoresTimeScale; }  // then it runs on while the game is paused
    void SetIgnoreTimeScale(bool ignores) { m_ignoresTimeScale = ignores; }

    void Advance(float seconds);  // by hand, beyond what the clock does
    void OnAnimate() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;

private:
    struct PlayedState {
        int index = -1;
        double passes = 0;  // normalised time
    };
    struct PlayedLayer {
        PlayedState current;
        PlayedState next;  // while in a transition
        float transitionLength = 0;
        float transitionLeft = 0;
        float weight = 1;
        const AnimatorLayer* described = nullptr;  // of the states that it was prepared for
    };
    struct Exit {
        const AnimatorTransition* transition = nullptr;
        float seconds = 0;  // until then
    };

    const AnimatorStates* Prepared() const;  // the controller's states, with the fields below made for them
    PlayedLayer* FindLayer(int layer) const;
    const AnimatorState& StateOf(const PlayedLayer& layer, const PlayedState& played) const;
    AnimatorStateInfo InfoOf(const PlayedLayer& layer, const PlayedState& played) const;
    void Notify(StateNotices::Kind kind, const PlayedLayer& layer, const PlayedState& played) const;

    float AdvanceTransition(const AnimatorLayer& layer, PlayedLayer& played, float seconds, DueEvents& due);
    float AdvanceToExit(const AnimatorLayer& layer, PlayedLayer& played, float seconds, DueEvents& due);
    void AdvanceState(const AnimatorState& state, PlayedState& played, float seconds, DueEvents& due) const;
    float PassesPerSecond(const AnimatorState& state) const;
    double StartOffset(const AnimatorState& state) const;
    Exit NextExit(const AnimatorLayer& layer, const PlayedState& played) const;
    float SecondsToExit(const AnimatorTransition& transition, const AnimatorState& state, double passes) const;
    bool Holds(const AnimatorCondition& condition) const;
    void Leave(PlayedLayer& played, const AnimatorTransition& transition);
    void Pose(const AnimatorStates& states);

    Ref<AnimatorController> m_controller;
    float m_speed = 1;
    bool m_ignoresTimeScale = false;
    bool m_startsAfresh = false;

    mutable std::uint64_t m_preparedFor = 0;
    mutable std::vector<float> m_parameters;
    mutable std::vector<PlayedLayer> m_layers;
    mutable StateNotices m_notices;
    ClipPose m_pose;
};

}  // namespace engine
