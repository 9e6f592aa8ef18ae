#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/shown/materials/name_hash.h"
#include "engine/shown/motion/animation_clip.h"
#include "engine/shown/motion/state_behaviour.h"

namespace engine {

enum class ParameterKind { Float = 1, Int = 3, Bool = 4, Trigger = 9 };
const EnumTable& EnumTableOf(ParameterKind);

// What code tells an animator. A trigger is a switch that the transition which it causes turns off again.
struct AnimatorParameter {
    std::string name;
    ParameterKind kind = ParameterKind::Float;
    float value = 0;  // at the start; for switches 0 or 1
    NameHash hash;
    static void Describe(TypeBuilder<AnimatorParameter>& type);
};

enum class ConditionTest { On, Off, Greater, Less, Equals, Differs };
const EnumTable& EnumTableOf(ConditionTest);

struct AnimatorCondition {
    std::string parameter;
    ConditionTest test = ConditionTest::On;
    float value = 0;  // to compare with
    int index = -1;   // of the parameter
    static void Describe(TypeBuilder<AnimatorCondition>& type);
};

// A way out of a state: taken when every condition holds and, if it has an exit time, when the state gets there
// (1 is the end of its clip; below 1 a looping clip offers it in every pass).
struct AnimatorTransition {
    std::string to;
    std::vector<AnimatorCondition> conditions;
    std::optional<float> exitTime;
    float duration = 0;  // seconds in which the one state goes over into the other
    int target = -1;     // index of the state
    static void Describe(TypeBuilder<AnimatorTransition>& type);
};

struct AnimatorState {
    std::string name;
    std::string slot;  // under which overrides replace its clip; empty: the state's name
    Ref<AnimationClip> clip;
    float speed = 1;
    std::string speedParameter;   // multiplies the speed; empty: none
    std::string offsetParameter;  // how far into its clip it begins, 1 being the whole; empty: at the start
    std::string tag;              // what code can ask for, where several states mean the same to it
    std::vector<AnimatorTransition> transitions;
    InlineAssets<StateBehaviour> behaviours;

    NameHash hash;
    NameHash fullHash;  // of "Layer.State"
    NameHash tagHash;
    int speedIndex = -1;
    int offsetIndex = -1;
    static void Describe(TypeBuilder<AnimatorState>& type);
};

// States of which one at a time is played. Later layers are laid over earlier ones.
struct AnimatorLayer {
    std::string name = "Base";
    float weight = 1;
    std::vector<AnimatorState> states;             // starts in the first
    std::vector<AnimatorTransition> fromAnyState;  // asked before the state's own
    static void Describe(TypeBuilder<AnimatorLayer>& type);
};

class AnimatorStates;

// What an animator plays: states of its own, or those of another controller with other clips (ClipOverrides).
class AnimatorController : public Asset {
public:
    static void Describe(TypeBuilder<AnimatorController>& type);

    // The controller that has the states: itself, or the one under the overrides. None when that is gone.
    virtual const AnimatorStates* States() const = 0;
    virtual AnimationClip* ClipOf(const AnimatorState& state) const = 0;
};

class AnimatorStates : public AnimatorController {
public:
    static void Describe(TypeBuilder<AnimatorStates>& type);

    const std::vector<AnimatorParameter>& Parameters() const { return m_parameters; }
    const std::vector<AnimatorLayer>& Layers() const { return m_layers; }
    int FindParameter(NameHash name) const;  // -1 when there is none

    const AnimatorStates* States() const override { return this; }
    AnimationClip* ClipOf(const AnimatorState& state) const override { return state.clip.Get(); }

private:
    void ResolveNames();  // raises an error that lists the names that nothing has
    void ResolveTransitions(const AnimatorLayer& layer, std::vector<AnimatorTransition>& transitions,
                            std::string& faults) const;

    std::vector<AnimatorParameter> m_parameters;
    std::vector<AnimatorLayer> m_layers;
};

// Another controller's states with other clips in some of their slots: what makes one controller serve many models.
class ClipOverrides : public AnimatorController {
public:
    static void Describe(TypeBuilder<ClipOverrides>& type);

    // A new layer without overrides over the states that `controller` plays; it lives until destroyed.
    static ClipOverrides& New(const AnimatorController& controller);

    void Set(std::string_view slot, Ref<AnimationClip> clip);  // none: the state's own again
    AnimationClip* Get(std::string_view slot) const;

    const AnimatorStates* States() const override { return m_controller ? m_controller->States() : nullptr; }
    AnimationClip* ClipOf(const AnimatorState& state) const override;

private:
    struct Override {
        std::string slot;
        Ref<AnimationClip> clip;
        static void Describe(TypeBuilder<Override>& type);
    };
    Ref<AnimatorController> m_controller;
    std::vector<Override> m_overrides;
};

}  // namespace engine
