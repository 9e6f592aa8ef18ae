/*
 * Describes controllers to the type system and, after loading, turns the names by which states,
 * transitions and conditions refer to each other into hashes and indices. AnimatorStates owns the
 * parameters and layers; ResolveNames walks them once, and FindParameter then works on the hashes
 * it stored. ClipOverrides has no states of its own: it points to another controller and replaces
 * clips by slot, falling back to that controller's choice where it has none.
 */
#include "engine/shown/motion/animator_controller.h"

#include <algorithm>

#include "engine/shown/new_asset.h"

namespace engine {

const EnumTable& EnumTableOf(ParameterKind) {
    static constexpr EnumMember members[] = {{"Float", 1}, {"Int", 3}, {"Bool", 4}, {"Trigger", 9}};
    static constexpr EnumTable table{"ParameterKind", members};
    return table;
}

const EnumTable& EnumTableOf(ConditionTest) {
    static constexpr EnumMember members[] = {{"On", 0},   {"Off", 1},    {"Greater", 2},
                                             {"Less", 3}, {"Equals", 4}, {"Differs", 5}};
    static constexpr EnumTable table{"ConditionTest", members};
    return table;
}

void AnimatorParameter::Describe(TypeBuilder<AnimatorParameter>& type) {
    type.Record("AnimatorParameter");
    ENGINE_FIELDS(name, kind, value);
}

void AnimatorCondition::Describe(TypeBuilder<AnimatorCondition>& type) {
    type.Record("AnimatorCondition");
    ENGINE_FIELDS(parameter, test, value);
}

void AnimatorTransition::Describe(TypeBuilder<AnimatorTransition>& type) {
    type.Record("AnimatorTransition");
    ENGINE_FIELDS(to, conditions, exitTime, duration);
}

void AnimatorState::Describe(TypeBuilder<AnimatorState>& type) {
    type.Record("AnimatorState");
    ENGINE_FIELDS(name, slot, clip, speed, speedParameter, offsetParameter, tag, transitions, behaviours);
}

void AnimatorLayer::Describe(TypeBuilder<AnimatorLayer>& type) {
    type.Record("AnimatorLayer");
    ENGINE_FIELDS(name, weight, states, fromAnyState);
}

void AnimatorController::Describe(TypeBuilder<AnimatorController>& type) {
    type.Class<Asset>("AnimatorController");
}

void AnimatorStates::Describe(TypeBuilder<AnimatorStates>& type) {
    type.Class<AnimatorController>("AnimatorStates");
    type.Field("parameters", &AnimatorStates::m_parameters);
    type.Field("layers", &AnimatorStates::m_layers);
    // The hashes and indices aren't among the described fields, so this step has to fill them
    // after each load.
    type.AfterLoad(&AnimatorStates::ResolveNames);
}

void ClipOverrides::Override::Describe(TypeBuilder<Override>& type) {
    type.Record("ClipOverride");
    ENGINE_FIELDS(slot, clip);
}

void ClipOverrides::Describe(TypeBuilder<ClipOverrides>& type) {
    type.Class<AnimatorController>("ClipOverrides");
    type.Field("controller", &ClipOverrides::m_controller);
    type.Field("overrides", &ClipOverrides::m_overrides);
}

// Compares hashes, so it finds nothing useful until ResolveNames has set them. Of several
// parameters with one name the first wins.
int AnimatorStates::FindParameter(NameHash name) const {
    for (std::size_t i = 0; i < m_parameters.size(); ++i) {
        if (m_parameters[i].hash == name) return static_cast<int>(i);
    }
    return -1;
}

void AnimatorStates::ResolveNames() {
    std::string faults;
    // Has to come before the layers: every lookup below goes through FindParameter, which compares
    // these hashes.
    for (AnimatorParameter& parameter : m_parameters) parameter.hash = parameter.name;
    for (AnimatorLayer& layer : m_layers) {
        for (AnimatorState& state : layer.states) {
            // Done before anything asks for clips, so that a state "Idle" without a slot can be
            // overridden under "Idle".
            if (state.slot.empty()) state.slot = state.name;
            state.hash = state.name;
            state.fullHash = layer.name + "." + state.name;
            state.tagHash = state.tag;
            const auto find = [&](const std::string& name, const char* what) {
                const int index = FindParameter(name);
                // An empty name means that the state doesn't use a parameter here, which is no
                // fault. A name that nothing has is noted, and its index stays -1.
                if (index < 0 && !name.empty())
                    faults += " no parameter \"" + name + "\" for " + what + state.name + ";";
                return index;
            };
            state.speedIndex = find(state.speedParameter, "the speed of ");
            state.offsetIndex = find(state.offsetParameter, "the offset of ");
            ResolveTransitions(layer, state.transitions, faults);
        }
        ResolveTransitions(layer, layer.fromAnyState, faults);
    }
    // Thrown only after all layers are through, so that one error gathers the faults of the whole
    // controller and what could be resolved already is.
    if (!faults.empty()) throw Error("animator states:" + faults);
}

// A transition to or by something that isn't there can't be taken: it goes.
void AnimatorStates::ResolveTransitions(const AnimatorLayer& layer, std::vector<AnimatorTransition>& transitions,
                                        std::string& faults) const {
    std::erase_if(transitions, [&](AnimatorTransition& transition) {
        // Looks only in the transition's own layer; a state of another layer counts as missing. Of
        // states with equal names the first is the target.
        const auto target = std::ranges::find(layer.states, transition.to, &AnimatorState::name);
        if (target == layer.states.end()) {
            faults += " no state \"" + transition.to + "\" in layer " + layer.name + ";";
            return true;
        }
        // A position in layer.states, so it holds only as long as that list keeps its order.
        transition.target = static_cast<int>(target - layer.states.begin());
        for (AnimatorCondition& condition : transition.conditions) {
            condition.index = FindParameter(condition.parameter);
            if (condition.index >= 0) continue;
            faults += " no parameter \"" + condition.parameter + "\" on the way to " + transition.to + ";";
            // The first missing parameter settles it: the transition is dropped and its later
            // conditions aren't looked at.
            return true;
        }
        return false;
    });
}

ClipOverrides& ClipOverrides::New(const AnimatorController& controller) {
    ClipOverrides& overrides = NewAsset<ClipOverrides>(controller.Name());
    // Takes the states themselves, not `controller`: when that is a ClipOverrides too, its
    // replaced clips don't carry over. The cast is needed because the reference is to a non-const
    // controller.
    overrides.m_controller = const_cast<AnimatorStates*>(controller.States());
    return overrides;
}

// Keeps one entry per slot. Setting no clip leaves the entry in place but empty, which ClipOf
// treats like no entry.
void ClipOverrides::Set(std::string_view slot, Ref<AnimationClip> clip) {
    const auto known = std::find_if(m_overrides.begin(), m_overrides.end(),
                                    [&](const Override& override) { return override.slot == slot; });
    if (known != m_overrides.end()) {
        known->clip = clip;
    } else {
        m_overrides.push_back({std::string(slot), clip});
    }
}

AnimationClip* ClipOverrides::Get(std::string_view slot) const {
    for (const Override& override : m_overrides) {
        if (override.slot == slot) return override.clip.Get();
    }
    return nullptr;
}

// With "Run" overridden by a clip, a state whose slot is "Run" gets that clip; other states get
// what the controller beneath gives, which may itself be a ClipOverrides. Null when neither has
// one.
AnimationClip* ClipOverrides::ClipOf(const AnimatorState& state) const {
    if (AnimationClip* const clip = Get(state.slot)) return clip;
    return m_controller ? m_controller->ClipOf(state) : nullptr;
}

}  // namespace engine
